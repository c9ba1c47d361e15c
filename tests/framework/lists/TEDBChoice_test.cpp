#include "framework/lists/TEDBChoice.h"

#include "../data/TestShells.h"
#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/grids/TAutoFieldFilter.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "support/TTestKeys.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

namespace {

class TEDBChoiceTest : public TShellTest
{
protected:
    void SetUp() override
    {
        TShellTest::SetUp();
        Contractors.CheckFieldName = "checked";
        Contractors.Reopen();
    }

    TDefaultDBScreenApplication Screen;
    TTestUser User;
    TContractors Contractors;
};

} // namespace

TEST_F(TEDBChoiceTest, GivesTheRecordChosen)
{
    User.Expect([](QDialog &dialog) {
        EXPECT_EQ(QStringList(), DoubleKeys(dialog));
        TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    const QString first = Contractors["Symbol"]->AsString();
    EXPECT_TRUE(EDBChoiceExecute("Wybierz kontrahenta", Contractors));
    EXPECT_NE(first, Contractors["Symbol"]->AsString());

    User.Expect([](QDialog &dialog) { TTestUser::Key(dialog, Qt::Key_Escape); });
    EXPECT_FALSE(EDBChoiceExecute("Wybierz kontrahenta", Contractors));
}

TEST_F(TEDBChoiceTest, TicksSeveral)
{
    User.Expect([](QDialog &dialog) {
        for (int row = 0; row < 3; ++row)
            TTestUser::Key(dialog, Qt::Key_Space);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EDBChoiceExecuteChecked("Zaznacz kontrahentów", Contractors));
    EXPECT_EQ((QList<int>{0, 1, 2}), Contractors.CheckedRows());
}

/// It was meant for another question: no row is taken here for it.
TEST_F(TEDBChoiceTest, AStrayLetterHoldsTheTicksBackOnlyOnce)
{
    User.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Space);
        TTestUser::Type(dialog, "§");
        TTestUser::Key(dialog, Qt::Key_Return);
        EXPECT_TRUE(dialog.isVisible());
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EDBChoiceExecuteChecked("Zaznacz kontrahentów", Contractors));
    EXPECT_EQ(Contractors.CheckedRows(), QList<int>{0});
}

TEST_F(TEDBChoiceTest, WaitsForATickWhereItNeedsOne)
{
    User.Expect([this](QDialog &dialog) {
        User.Expect([](QDialog &told) {
            EXPECT_TRUE(TTestUser::Sees(told, "Nic nie jest zaznaczone"));
            TTestUser::Press(told, "OK");
        });
        TTestUser::Key(dialog, Qt::Key_Return);
        TTestUser::TurnTo(dialog);
        TTestUser::Key(dialog, Qt::Key_Space);
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(EDBChoiceExecuteChecked("Zaznacz kontrahentów", Contractors, {.NeedsTick = true}));
    EXPECT_EQ(Contractors.CheckedRows().size(), 1);
}

TEST_F(TEDBChoiceTest, TicksCountThatAFilterHides)
{
    for (const char *const field : {"checked", ""}) {
        Contractors.CheckFieldName = field;
        Contractors.Reopen();
        const int all = Contractors.GetDataSet()->RecordCount();
        QStringList ticked;
        User.Expect([&](QDialog &dialog) {
            auto &list = *dialog.findChild<TFGridList *>();
            const auto tickOnly = [&](const QVariant &key) {
                Contractors.LocateKey(key);
                list.GL()->HeaderFilter().Apply(*Contractors["Symbol"],
                                                {QVariantList{Contractors["Symbol"]->Value()}, {}});
                EXPECT_EQ(Contractors.GetDataSet()->RecordCount(), 1);
                TTestUser::Key(dialog, Qt::Key_Space);
                ticked += key.toString();
                list.GL()->HeaderFilter().Clear();
            };
            const QVariant first = Contractors.KeyValue();
            Contractors.Next();
            const QVariant second = Contractors.KeyValue();
            tickOnly(first);
            tickOnly(second);
            list.GL()->HeaderFilter().Apply(*Contractors["Symbol"], {QVariantList{Contractors["Symbol"]->Value()}, {}});
            QStringList read;
            for (const int row : Contractors.CheckedRows())
                Contractors.GetDataSet()->ReadRow(row, [&] { read += Contractors.KeyValue().toString(); });
            read.sort();
            ticked.sort();
            EXPECT_EQ(read, ticked);
            for (const QVariant &key : {first, second})
                Contractors.RefreshRow(key);
            EXPECT_EQ(Contractors.GetDataSet()->RecordCount(), 1);
            EXPECT_EQ(Contractors.CheckedRows().size(), 2) << "also when they are read again";
            TTestUser::Press(dialog, "OK");
        });
        EXPECT_TRUE(EDBChoiceExecuteChecked("Zaznacz kontrahentów", Contractors));
        EXPECT_EQ(Contractors.GetDataSet()->RecordCount(), all) << "its filter went with the dialog";
        EXPECT_EQ(Contractors.CheckedRows().size(), 2);
        Contractors.UncheckAll();
    }
}

TEST_F(TEDBChoiceTest, BeginsOnWhatWasTickedBefore)
{
    Contractors.GetDataSet()->Last();
    const int last = Contractors.GetDataSet()->RecNo();
    Contractors.CheckCurrent();
    Contractors.First();
    User.Expect([&](QDialog &dialog) {
        EXPECT_EQ(Contractors.GetDataSet()->RecNo(), last);
        TTestUser::Press(dialog, "Anuluj");
    });
    EDBChoiceExecuteChecked("Zaznacz kontrahentów", Contractors);
    Contractors.UncheckAll();
}

TEST_F(TEDBChoiceTest, LetsOnlyTheNamedColumnsBeFilledIn)
{
    Contractors["kredyt"]->SetReadOnly(true);
    User.Expect([this](QDialog &dialog) {
        EXPECT_FALSE(Contractors["kredyt"]->ReadOnly());
        EXPECT_TRUE(Contractors["Symbol"]->ReadOnly());
        TTestUser::Press(dialog, "Anuluj");
    });
    EXPECT_FALSE(EDBChoiceExecuteEditable("Ustal kredyt", Contractors, "KREDYT"));
    EXPECT_FALSE(Contractors["Symbol"]->ReadOnly());
    EXPECT_TRUE(Contractors["kredyt"]->ReadOnly());
}

/// Who ends his lists by Escape believes that he has typed it.
TEST_F(TEDBChoiceTest, AFigureTakenBackBeforeItIsAcceptedIsNamed)
{
    const TShownMain main;
    User.Expect([](QDialog &dialog) {
        auto &table = *dialog.findChild<TGridList *>();
        table.FocusFieldColumn("kredyt");
        TTestUser::Type(table, "24");
        TTestUser::Key(*table.indexWidget(table.currentIndex()), Qt::Key_Escape);
        TTestUser::Key(dialog, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_TRUE(EDBChoiceExecuteEditable("Ustal kredyt", Contractors, "KREDYT"));
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: 24"));
}

TEST_F(TEDBChoiceTest, AValueThatIsRefusedKeepsItOpen)
{
    Contractors["nazwa"]->SetRequired(true);
    User.Expect([this](QDialog &dialog) {
        Contractors.EditIfNeeded();
        Contractors["nazwa"]->SetValue({});
        TTestUser::Press(dialog, "OK");
        WaitForErrors();
        EXPECT_TRUE(dialog.isVisible());
        Contractors["nazwa"]->SetValue("Nowa");
        TTestUser::Press(dialog, "OK");
    });
    User.Expect([](QDialog &message) { TTestUser::Press(message, "OK"); });
    EXPECT_TRUE(EDBChoiceExecuteDeletable("Popraw nazwy", Contractors));
    EXPECT_EQ(Contractors["nazwa"]->AsString(), "Nowa");
}

TEST_F(TEDBChoiceTest, AFigureTypedBesideItsColumnKeepsItOpen)
{
    User.Expect([](QDialog &dialog) {
        auto &table = *dialog.findChild<TGridList *>();
        table.setFocus();
        table.setCurrentIndex(table.currentIndex().siblingAtColumn(table.ColumnIndexOfField("Symbol")));
        TTestUser::Type(dialog, "5");
        TTestUser::Press(dialog, "OK");
        WaitForErrors();
        EXPECT_TRUE(dialog.isVisible());
        TTestUser::Press(dialog, "OK"); // he knows it now
    });
    User.Expect([](QDialog &message) {
        EXPECT_TRUE(TTestUser::Sees(message, "nie trafiło do żadnego pola"));
        TTestUser::Press(message, "OK");
    });
    EXPECT_TRUE(EDBChoiceExecuteEditable("Ustal kredyt", Contractors, "KREDYT"));
}

TEST_F(TEDBChoiceTest, ADatasetStaysWithItsShell)
{
    User.Expect([](QDialog &dialog) { TTestUser::Press(dialog, "OK"); });
    EXPECT_TRUE(EDBChoiceExecuteDataSet("Wybierz kontrahenta", *Contractors.GetDataSet()));
    EXPECT_EQ(static_cast<TJClientDataSet *>(Contractors.GetDataSet())->Shell(), &Contractors);
}
