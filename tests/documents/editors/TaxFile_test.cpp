#include "documents/editors/E_MultiCheckedDlg.h"
#include "documents/editors/E_OpngJPKDlg.h"
#include "documents/vat/C_NonDeductibleVat.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "support/TTestDocuments.h"
#include "support/TTestTable.h"

class TaxFile : public TTestDocuments
{
protected:
    /// The user does that with the list, and presses a button.
    bool Choose(const std::function<void(QDialog &)> &work, const char *button)
    {
        Person.Expect([=](QDialog &list) {
            work(list);
            TTestUser::Press(list, button);
        });
        return EditMultiChecked((*Header)["jpkgtu"], *TDSlowniki::OpenJPKGTU(), "Kody GTU", u',');
    }

    TTestTable Header{"opng", {"jpkgtu=02;99,05"}};
};

TEST_F(TaxFile, GoodsGroupsAreTickedInTheirList)
{
    const auto tickFirst = [](QDialog &list) {
        TTestUser::Key(list, Qt::Key_Home, Qt::ControlModifier);
        TTestUser::Key(list, Qt::Key_T, Qt::ControlModifier);
    };
    EXPECT_FALSE(Choose(tickFirst, "Anuluj"));
    EXPECT_EQ((*Header)["jpkgtu"]->AsString(), "02;99,05");
    EXPECT_TRUE(Choose(tickFirst, "OK"));
    EXPECT_EQ((*Header)["jpkgtu"]->AsString(), "01,02,05"); // there is no 99
}

TEST_F(TaxFile, MarksAreThoseOfTheDocumentsGroup)
{
    SqlWork->ExecSQL("UPDATE slowniki_pierwotne SET param1 = IF(`value` = 'SW', '11;21', '1') "
                     "WHERE Slownik_GUID = 'JPKFLAGS' AND `value` IN ('SW', 'EE')");
    const auto offers = [](int group, const char *mark) {
        return TDSlowniki::OpenJPKFlags(group)->Locate("value", mark);
    };
    EXPECT_FALSE(offers(1, "SW")); // it is for 11
    EXPECT_TRUE(offers(11, "SW") && offers(-1, "SW") && offers(1, "EE") && offers(1, "TP"));
    SqlWork->ExecSQL("UPDATE slowniki_pierwotne SET param1 = '' WHERE Slownik_GUID = 'JPKFLAGS'");
}

TEST_F(TaxFile, ExemptionsAreKeptBesideTheDocument)
{
    const auto rows = [] { return SqlWork->GetIntegerValue("SELECT COUNT(*) FROM opng_ext WHERE guid = 'exempt'"); };
    Person.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "Anuluj"); });
    EXPECT_FALSE(EditOpngJPK("exempt"));
    EXPECT_EQ(rows(), 0);
    Person.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Space);
        TTestUser::Key(dialog, Qt::Key_Tab);
        TTestUser::Type(dialog, "art. 113 ust. 1");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EditOpngJPK("exempt"));
    EXPECT_EQ(SqlWork->GetStringValue("SELECT CONCAT(jpkP19, jpkP19a) FROM opng_ext WHERE guid = 'exempt'"),
              "1art. 113 ust. 1");
    DropOpngJPK("exempt");
    EXPECT_EQ(rows(), 0);
}

/// What of 100 zł can be deducted tells "odliczenieVAT": all, half, nothing, 75 %, 20 %.
TEST(NonDeductible, IsWhatTheDeductionLeaves)
{
    for (const auto &[deduction, left] : {std::pair{0, 0}, {1, 50}, {2, 100}, {3, 25}, {4, 80}})
        EXPECT_TRUE(NonDeductibleVat({{100, deduction}}) == left) << deduction;
    EXPECT_TRUE(NonDeductibleVat({{D("0.01"), 1}, {D("0.01"), 3}, {D("0.01"), 1}}) == D("0.01")); // 0.0125
    EXPECT_TRUE(PercentOfVat(D("0.01"), 50) == D("0.01"));
}
