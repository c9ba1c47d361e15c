#include "framework/filters/TEFilters.h"

#include <QTreeWidget>
#include <QVariantList>
#include <QtTest/QTest>

#include "framework/props/JClasses.h"
#include "framework/props/TDProfile.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSQLConnection.h"
#include "support/TTestServer.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

namespace {

/// Documents of a company, filtered by who does what when.
class TEFilters : public testing::Test
{
protected:
    TEFilters() : Filters("cdsDokumenty")
    {
        CreateDataSetField<TStringField>("GUID");
        CreateDataSetField<TStringField>("Nazwa");
        CreateDataSetField<TStringField>("Miasto");
        Contractors.CreateDataSet();
        const char *const rows[][3] = {{"{1}", "Brzezina", "Łódź"},
                                       {"{2}", "Stalmet Sp. z o.o.", "Katowice"},
                                       {"{3}", "Alfa", "Radom"},
                                       {"{4}", "Stalprofil", "Gliwice"}};
        for (const auto &row : rows) {
            Contractors.Append();
            Contractors.SetFieldValues("GUID;Nazwa;Miasto", QVariantList{row[0], row[1], row[2]});
            Contractors.Post();
        }
        Filters.Filters.Define({
            Filter("K.kontrGUID", "Kontrahent")
                .Flags({ffEqu, ffIN})
                .LookUp("GUID", "Nazwa;Miasto", [this] { return &Contractors; }),
            Filter("D.data", "Data wystawienia").Type(ftDate).Flags({ffEqu, ffLess, ffGreater, ffBetween}),
            Filter("D.temat", "Temat").Flags({ffEqu, ffLike}, ffLike),
            Filter("D.netto", "Kwota netto").Type(ftFMTBcd),
            Filter("D.wydruk", "Tylko niewydrukowane").Flags({ffLogic}),
            Filter("Zlecenia", "Zlecenia").Nested({Filter("inwestor", "Inwestor"), Filter("miasto", "Miasto")}, oaOR),
            Filter("D.oddzial", "Oddział").Hidden(),
        });
        Filters.Stored_IdStored = "cdsDokumenty";
    }

    template <class T>
    void CreateDataSetField(const char *name)
    {
        auto *const field = new T(&Contractors);
        field->SetFieldName(name);
        field->SetSize(60);
        field->SetDataSet(&Contractors);
    }

    bool Edit(const TTestUser::TAnswer &answer)
    {
        User.Expect(answer);
        return TCustomFiltersEditor().Edit(Filters);
    }
    QString Where() { return Filters.GetSQLWhere().ToString(); }
    static void Down(QDialog &dialog, int rows)
    {
        for (; rows > 0; --rows)
            TTestUser::Key(dialog, Qt::Key_Down);
    }

    TClientDataSet Contractors;
    TFilterConteners Filters;
    TTestUser User;
};

static bool IsDown(const QAbstractButton *button)
{
    return button->isDown();
}

TEST_F(TEFilters, AreSetByKeyboardAlone)
{
    EXPECT_TRUE(Edit([](QDialog &dialog) {
        EXPECT_EQ(dialog.windowTitle(), "Filtracja...\"<domyślny>\"");
        TTestUser::Type(dialog, "stalp"); // switches the condition on and goes to the row
        TTestUser::Key(dialog, Qt::Key_Down, Qt::ControlModifier);
        TTestUser::Key(dialog, Qt::Key_Space);
        TTestUser::Key(dialog, Qt::Key_F7, Qt::ControlModifier);
        TTestUser::Key(dialog, Qt::Key_K, Qt::AltModifier);
        // A button pressed so stays down for a moment.
        const auto buttons = dialog.findChildren<QAbstractButton *>();
        EXPECT_TRUE(QTest::qWaitFor([&] { return std::none_of(buttons.begin(), buttons.end(), &IsDown); }));
        TTestUser::Key(dialog, Qt::Key_Return);
    }));
    const QDate today = QDate::currentDate(), first = today.addDays(1 - today.day());
    EXPECT_EQ(Where(), QString("((K.kontrGUID = '{4}') AND (D.data >= '%1' AND D.data < '%2'))")
                           .arg(first.toString(Qt::ISODate), first.addMonths(1).toString(Qt::ISODate)));
}

TEST_F(TEFilters, TabLeadsFromADayToWhatIsTypedNext)
{
    EXPECT_FALSE(Edit([](QDialog &dialog) {
        Down(dialog, 1);
        TTestUser::Type(dialog, "1.12.2026");
        TTestUser::Key(dialog, Qt::Key_Tab);
        EXPECT_TRUE(dialog.focusWidget()->property("text").toString().contains("Neguj"));
        TTestUser::Press(dialog, "Anuluj");
    }));
}

TEST_F(TEFilters, EnterLeadsToTheEndOfARangeAndThenCloses)
{
    Filters.Filters[1].Flag = ffBetween;
    EXPECT_TRUE(Edit([](QDialog &dialog) {
        Down(dialog, 1);
        for (const char *const day : {"1.12.2026", "31.12.2026"}) {
            TTestUser::Type(dialog, day);
            TTestUser::Key(dialog, Qt::Key_Return);
        }
    }));
    EXPECT_EQ(Where(), "((D.data >= '2026-12-01' AND D.data < '2027-01-01'))");
}

TEST_F(TEFilters, TheSpaceBarTicksAConditionThatWasDeniedWithTheMouse)
{
    EXPECT_TRUE(Edit([](QDialog &dialog) {
        auto *const list = dialog.findChild<QTreeWidget *>();
        const QModelIndex denial = list->model()->index(4, 1);
        QTest::mouseClick(list->viewport(), Qt::LeftButton, {}, list->visualRect(denial).center());
        TTestUser::Key(dialog, Qt::Key_Space);
        TTestUser::Press(dialog, "OK");
    }));
    EXPECT_EQ(Where(), "(not (D.wydruk))");
}

TEST_F(TEFilters, AValueThatIsGoneStaysUntilAnotherIsChosen)
{
    Filters.Filters.SetEqualFilter("kontrGUID", "{9}");
    EXPECT_TRUE(Edit([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, "Wybrana wartość pola \"Kontrahent\": {9}"));
        TTestUser::Press(dialog, "OK");
    }));
    EXPECT_EQ(Where(), "((K.kontrGUID = '{9}'))");

    EXPECT_TRUE(Edit([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_F7, Qt::ControlModifier);
        TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Press(dialog, "OK");
    }));
    EXPECT_NE(Where(), "((K.kontrGUID = '{9}'))");
}

TEST_F(TEFilters, SeveralValuesAreTicked)
{
    ::TFilterItem &item = Filters.Filters[0];
    item.Flag = ffIN;
    EXPECT_TRUE(Edit([](QDialog &dialog) {
        TTestUser::Type(dialog, "stalm");
        TTestUser::Key(dialog, Qt::Key_Insert);
        TTestUser::Key(dialog, Qt::Key_Space); // on the next one
        TTestUser::Type(dialog, "alf");
        TTestUser::Key(dialog, Qt::Key_Insert);
        auto *const chosen = dialog.findChild<QListWidget *>();
        ASSERT_EQ(chosen->count(), 3);
        chosen->setFocus();
        chosen->setCurrentRow(0);
        TTestUser::Key(dialog, Qt::Key_Delete, Qt::ControlModifier);
        TTestUser::Press(dialog, "OK");
    }));
    EXPECT_EQ(Where(), "((K.kontrGUID in ('{4}','{3}')))");
    EXPECT_EQ(item.GetSentence(), "Kontrahent to \"Stalprofil,Alfa\"");
}

TEST_F(TEFilters, RangesOfKeysAreFoundByName)
{
    Filters.Filters[0].Flags({ffBetween, ffLike});
    EXPECT_TRUE(Edit([](QDialog &dialog) {
        TTestUser::Type(dialog, "stalp");
        TTestUser::Key(dialog, Qt::Key_Tab);
        TTestUser::Type(dialog, "alf");
        TTestUser::Press(dialog, "OK");
    }));
    EXPECT_EQ(Filters.Filters[0].GetSentence(), "Kontrahent od \"Stalprofil\" do \"Alfa\"");
    EXPECT_EQ(Where(), "((K.kontrGUID >= '{4}' AND K.kontrGUID <= '{3}'))");
}

TEST_F(TEFilters, WhatIsNoValueKeepsTheDialogOpen)
{
    Filters.LastFieldName = "netto";
    EXPECT_FALSE(Edit([](QDialog &dialog) {
        TTestUser::Type(dialog, "1o");
        TTestUser::Press(dialog, "OK");
        EXPECT_TRUE(dialog.isVisible());
        TTestUser::Key(dialog, Qt::Key_Down, Qt::ControlModifier);
        EXPECT_SOON(TTestUser::Sees(dialog, "„1o” to nie jest liczba"));
        TTestUser::Key(dialog, Qt::Key_Escape);
    }));
    EXPECT_FALSE(Filters.Filters.HasActive());
}

TEST_F(TEFilters, CancelGivesUpWhatWasNotSaved)
{
    TSQLConnection connection;
    connection.SetParams(TTestServer::Instance().Params());
    connection.Open();
    ::TDProfile profiles(connection, "jan", "{JAN}");
    const QScopedValueRollback store(ProfileStore, &profiles);
    Filters.LastFieldName = "temat";
    EXPECT_FALSE(Edit([](QDialog &dialog) {
        const auto *const conditions = dialog.findChild<QTreeWidget *>();
        const int place = conditions->indexOfTopLevelItem(conditions->currentItem());
        TTestUser::Type(dialog, "oferta");
        TTestUser::Press(dialog, "Zachowaj");
        EXPECT_EQ(conditions->indexOfTopLevelItem(conditions->currentItem()), place) << "where he sees it";
        TTestUser::Type(dialog, "umowa");
        TTestUser::Press(dialog, "Anuluj");
    }));
    EXPECT_EQ(Where(), "((D.temat LIKE '%oferta%'))");
}

TEST_F(TEFilters, OfSavedQueriesAskForParametersOnly)
{
    Filters.ParamsOnly = true;
    Filters.HideProfileActions = true;
    Filters.Filters.Define({Filter("od", "Od dnia").Type(ftDate)});
    Filters.Filters.FindByName("od")->KindFilter = kfParam;
    Edit([](QDialog &dialog) {
        const auto *const list = dialog.findChild<QTreeWidget *>();
        EXPECT_EQ(list->topLevelItemCount(), 1);
        EXPECT_EQ(list->topLevelItem(0)->text(0), "Od dnia");
        EXPECT_FALSE(TTestUser::Sees(dialog, "Przywróć ustawienia początkowe"));
        TTestUser::Press(dialog, "Anuluj");
    });
}

TEST_F(TEFilters, QuestionsOfTheirOwnAreStepsBesideTheConditions)
{
    for (const auto &[type, name] : {std::pair(eitPage, "Jednostki"), {eitValue, "Jednostka"}}) {
        TEditVarItem *const item = Filters.ExtraValues.Add();
        item->VarEditItemType = type;
        item->SetVarId(name);
        if (type == eitValue)
            item->SetPageName("Jednostki");
    }
    Filters.LastFieldName = "temat";
    for (const int place : {0, 1}) { // of the conditions
        Filters.EditorPagePosition = place;
        const QString unit = place == 0 ? "kg" : "szt.", subject = place == 0 ? "oferta" : "umowa";
        EXPECT_TRUE(Edit([&](QDialog &dialog) {
            EXPECT_EQ(dialog.windowTitle(), "Selekcja danych (filtracja) ...");
            TTestUser::Type(dialog, place == 0 ? subject : unit);
            TTestUser::Press(dialog, "Następny >");
            TTestUser::Type(dialog, place == 0 ? unit : subject);
            TTestUser::Press(dialog, "OK");
        }));
        EXPECT_EQ(Filters.ExtraValues[1].Value, unit);
        EXPECT_TRUE(Where().contains(subject)) << Where().toStdString();
    }
    EXPECT_FALSE(Edit([](QDialog &dialog) {
        TTestUser::Type(dialog, "m2");
        TTestUser::Press(dialog, "Anuluj");
    }));
    EXPECT_EQ(Filters.ExtraValues[1].Value, "szt.");
}

TEST_F(TEFilters, ShowsEachKindOfCondition)
{
    for (const char *const name : {"kontrGUID", "data", "temat", "netto", "wydruk", "Zlecenia"}) {
        Filters.LastFieldName = name;
        EXPECT_FALSE(Edit([](QDialog &dialog) { TTestUser::Press(dialog, "Anuluj"); }));
        Filters.Filters.FindByName(name)->Active = true;
        Filters.Filters.FindByName(name)->Neg = name == QString("temat");
        if (name == QString("kontrGUID"))
            Filters.Filters[0].Flag = ffIN;
        if (name == QString("data"))
            Filters.Filters[1].Flag = ffBetween;
        Edit([](QDialog &dialog) { TTestUser::Press(dialog, "Anuluj"); });
    }
}

} // namespace
