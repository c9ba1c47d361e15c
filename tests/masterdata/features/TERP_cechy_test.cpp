#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "masterdata/features/C_ERP_cechy.h"
#include "masterdata/features/E_ERP_cechy.h"
#include "platform/data/EError.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"
#include "support/TTestCard.h"
#include "support/TTestKeys.h"
#include "support/TTestLogin.h"
#include "support/TTestModules.h"
#include "support/Waits.h"

namespace {

class TERP_cechy : public testing::Test
{
protected:
    TTestLogin Login;
    TTestUser User;
    const TTestModules Modules{AreaModules()};
};

TEST_F(TERP_cechy, ClassWithItsFeatures)
{
    TTestMain main(AppCenter->Find(siERP_cechy_def)->NewWindow());
    TTestCard::With(main, Qt::Key_N, [](TEData &card) {
        EXPECT_EQ(QStringList(), DoubleKeys(card));
        TTestCard::Enter(card, "nazwa", "Atest");
        TTestCard::Enter(card, "kontekst_tabel", "Tow");
        TShellERP_cechy &features = static_cast<TShellEERP_cechy_def *>(card.Shell())->Features;
        for (const char *const name : {"2.2", "3.1"}) {
            features.Append();
            features["opis"]->SetValue(name);
            features.Post();
        }
        TTestUser::TakePicture(card);
        TTestCard::Save(card);
    });
    TTestUser::TakePicture(main);
    EXPECT_EQ(SqlWork->GetStringValue("SELECT GROUP_CONCAT(c.opis ORDER BY c.opis) FROM erp_cechy_def d "
                                      "JOIN erp_cechy c ON c.IdnCechyDef = d.idn WHERE d.nazwa = 'Atest'"),
              "2.2,3.1");
}

TEST_F(TERP_cechy, AFeatureStaysWhileRecordsHaveIt)
{
    TShellEERP_cechy_def steel;
    const QVariant used = SqlWork->GetIntegerValue("SELECT MIN(Cecha_IDN) FROM erp_cechy_links");
    ASSERT_TRUE(steel.OpenForKeyWithDetails(
        SqlWork->GetIntegerValue({"SELECT IdnCechyDef FROM erp_cechy WHERE idn = ?", used}), omEdit));
    ASSERT_TRUE(steel.Features.LocateKey(used));
    EXPECT_THROW(steel.Features.Delete(), EError);
    // So does its class, for the records that have it and perhaps for more.
    EXPECT_THROW(steel.GetDataSet()->Delete(), EError);
    steel.EditIfNeeded();
    steel["kontekst_tabel"]->SetValue("kontrah;TowrNg;towrng_instancje;");
    EXPECT_THROW(steel["kontekst_tabel"]->SetValue("oferty;"), EError);
}

TEST_F(TERP_cechy, NewClassAppliesToTheRecordsItIsMadeFor)
{
    TShellEERP_cechy_def classes;
    for (const auto &[table, applies] :
         {std::pair("kontrah", "kontrah;"), std::pair("TowrNg", "TowrNg;towrng_instancje;"), std::pair("", "")}) {
        classes.Context = table;
        ASSERT_TRUE(classes.OpenForKey({}, omNew));
        EXPECT_EQ(classes["kontekst_tabel"]->AsString(), applies);
        classes.CancelChanges();
    }
}

TEST_F(TERP_cechy, TwoWhoChooseFeaturesOfOneRecordKeepEachOthers)
{
    constexpr int iso = 2, welding = 3, framework = 4, single = 5;
    const auto stored = [] {
        return SqlWork->GetStringValue("SELECT GROUP_CONCAT(Cecha_IDN, `Value` ORDER BY Cecha_IDN) "
                                       "FROM erp_cechy_links WHERE objGUID = 'K1'");
    };
    const auto colleagueSaves = [](int feature, const char *value) {
        SqlWork->ExecSQL(
            {"INSERT INTO erp_cechy_links (objGUID, objTable, Cecha_IDN, `Value`) VALUES ('K1', 'kontrah', "
             "?, ?) ON DUPLICATE KEY UPDATE `Value` = VALUES(`Value`)",
             feature, value});
    };
    TShellErpCechyLinks mine("K1", "kontrah");
    const auto type = [&](int feature, const char *value) {
        ASSERT_TRUE(mine.LocateKey(feature));
        mine.EditIfNeeded();
        mine["Value"]->SetValue(value);
        mine.Recompute();
    };
    mine.Prepare();
    colleagueSaves(iso, "X1");
    type(welding, "Y3");
    mine.Save();
    EXPECT_EQ(stored(), "2X1,3Y3");

    mine.Prepare();
    colleagueSaves(iso, "X2");
    mine.Save();
    EXPECT_EQ(stored(), "2X2,3Y3") << "nothing was changed here";
    type(iso, "Z1");
    colleagueSaves(welding, "X3");
    EXPECT_THROW(mine.Save(), EError);
    EXPECT_EQ(stored(), "2X2,3X3");
    ASSERT_TRUE(mine.LocateKey(welding));
    EXPECT_EQ(mine["Value"]->AsString(), "X3") << "what the colleague has made of the others is there";
    type(iso, "Z2");
    mine.Save();
    EXPECT_EQ(stored(), "2Z2,3X3") << "who has been told has the last word";

    // Of a class with one option both would have chosen.
    mine.Prepare();
    colleagueSaves(single, "");
    ASSERT_TRUE(mine.LocateKey(framework));
    mine.Choose(true);
    EXPECT_THROW(mine.Save(), EError);
    EXPECT_EQ(stored(), "2Z2,3X3,5");
    mine.Save();
    EXPECT_EQ(stored(), "2Z2,3X3,4");
}

TEST_F(TERP_cechy, FeaturesOfGoods)
{
    SqlWork->ExecSQL("DELETE FROM erp_cechy_def");
    SqlWork->ExecSQL(
        "INSERT INTO erp_cechy_def (idn, nazwa, kontekst_tabel, radio_button, EditValue, ma_DataOd) VALUES "
        "(801, 'Kolor', 'TowrNg;', 1, 0, 0), (802, 'Parametry', 'TowrNg;', 0, 2, 1)");
    SqlWork->ExecSQL("INSERT INTO erp_cechy (idn, IdnCechyDef, opis) VALUES (811, 801, 'biały'), (812, 801, 'czarny'), "
                     "(821, 802, 'grubość'), (822, 802, 'twardość')");
    User.Expect([this](QDialog &dialog) {
        auto *const grid = dialog.findChild<TGridList *>();
        TDataSet &rows = *grid->DataSet();
        TTestUser::TakePicture(dialog);
        User.Expect([](QDialog &warning) { TTestUser::Press(warning, "OK"); });
        TTestUser::Press(dialog, "OK");
        WaitForErrors();
        ASSERT_TRUE(dialog.isVisible()) << "one colour must be chosen";
        TTestUser::TurnTo(dialog);
        grid->setFocus();
        for (const int colour : {811, 812}) {
            rows.Locate("Cecha_IDN", colour);
            TTestUser::Key(dialog, Qt::Key_Space);
            EXPECT_EQ(rows.Lookup("Cecha_IDN", colour, "Checked").toInt(), 2);
        }
        EXPECT_EQ(rows.Lookup("Cecha_IDN", 811, "Checked").toInt(), 0);
        rows.Locate("Cecha_IDN", 821);
        rows.Edit();
        for (const char *const wrong : {"12a", ",5"})
            EXPECT_THROW(rows["Value"]->SetValue(wrong), EError);
        rows["Value"]->SetValue("12,5");
        rows.Post();
        WaitForErrors();
        rows.Locate("Cecha_IDN", 822);
        rows.Edit();
        rows["DataOd"]->SetValue(QDate(2026, 2, 1)); // and at once:
        TTestUser::TakePicture(dialog);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EditErpCechyLinks("T1", "TowrNg", "Blacha"));
    EXPECT_EQ(
        SqlWork->GetStringValue("SELECT GROUP_CONCAT(Cecha_IDN, '=', Value ORDER BY Cecha_IDN) FROM erp_cechy_links "
                                "WHERE objGUID = 'T1'"),
        "812=,821=12,5,822=");
}

} // namespace
