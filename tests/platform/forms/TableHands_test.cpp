// Tables, filled in as fast and as slowly as people do.
// Processes: 2

#include "platform/forms/TDBGridMT.h"

#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormDialog.h"
#include "platform/forms/TViewSearch.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"

#include <QScopedValueRollback>
#include <QVariantList>
#include <QtTest/QTest>

namespace {

/// Goods are given; their quantities, prices and days are typed.
class TTableHands : public testing::TestWithParam<int> // the pause
{
protected:
    TTableHands()
    {
        const std::pair<TField *, const char *> fields[] = {{new TStringField, "towar"},
                                                            {new TFMTBCDField, "ilosc"},
                                                            {new TFMTBCDField, "cena"},
                                                            {new TDateField, "termin"}};
        for (const auto &[field, name] : fields) {
            field->SetFieldName(name);
            field->SetDataSet(&Rows);
        }
        Rows.CreateDataSet();
        for (const char *const name : {"Blacha", "Kątownik", "Rura", "Śruba"}) {
            Rows.Append();
            Rows.SetFieldValues("towar;ilosc;cena", QVariantList{name, 1230, 10});
            Rows.Post();
        }
        Rows["towar"]->SetReadOnly(true);
        Rows.First();
        Grid.SetOption(dgEditing, true);
        Grid.SetDataSource(&Source);
        Grid.resize(700, 300);
        (new TViewSearch(&Grid))->Field = [this] { return Rows["towar"]; };
        TTestUser::TurnTo(Grid);
    }

    TTestHands &Click(const char *field, int row) { return Hands.Click(*Grid.viewport(), PlaceOf(field, row)); }
    QPoint PlaceOf(const char *field, int row)
    {
        return Grid.visualRect(Grid.Model()->IndexOf(row - 1, Grid.ColumnIndexOfField(field))).center();
    }
    std::string Column(const char *name)
    {
        QStringList texts;
        for (int row = 0; row < Rows.RecordCount(); ++row)
            texts += Rows.DisplayTextAt(row, Rows[name]);
        return texts.join(' ').toStdString();
    }

    TClientDataSet Rows;
    TDataSource Source{nullptr, &Rows};
    TDBGridMT Grid;
    TTestHands Hands{GetParam()};
};

TEST_P(TTableHands, DeleteTakesAValueAway)
{
    Click("ilosc", 1).Key("Delete").Key("Return").Key("BackSpace").Key("Return").Key("Delete").Key("Escape").Go();
    EXPECT_EQ(Column("ilosc"), "  1230 1230");
}

TEST_P(TTableHands, WhoGoesBackInTheRowThatHeTypesMendsWhatCanBeMended)
{
    Rows["towar"]->SetReadOnly(false);
    Rows["cena"]->SetReadOnly(true);
    Rows.Append();
    Grid.BeginRow();
    Hands.Type("Gwint").Key("Return").Type("55").Key("Return").Key("Left").Type("5").Key("Return").Go();
    EXPECT_EQ(Rows.DisplayTextAt(4, Rows["ilosc"]), "5");
}

TEST_P(TTableHands, WhoMendsTheValueAboveANewRowGoesOnInIt)
{
    Rows["towar"]->SetReadOnly(false);
    Rows.Append();
    Grid.BeginRow();
    Hands.Type("Gwint").Key("Return").Type("55").Key("Up").Type("12").Key("Return").Type("7").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1230 1230 12 55");
    EXPECT_EQ(Column("cena"), "10 10 10 10 7");
}

TEST_P(TTableHands, WhoMendsOneOfTheValuesTypedDownGoesOnWhereHeWas)
{
    Click("ilosc", 1).Type("3").Key("Return").Type("4").Key("Return").Type("5").Key("Return").Go();
    Click("ilosc", 2).Type("6").Key("Return").Type("7").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "3 6 5 7");
    Click("cena", 1).Type("3").Key("Return").Key("Return").Type("5").Key("Return").Go();
    Click("cena", 2).Type("4").Key("Return").Type("6").Key("Return").Go();
    EXPECT_EQ(Column("cena"), "3 4 5 6") << "also who has passed over it";
}

TEST_P(TTableHands, WhoMendsAValueAboveGoesOnInAColumnThatOtherRowsLack)
{
    Rows["towar"]->SetReadOnly(false);
    Rows.Append();
    Grid.BeginRow();
    Hands.Type("Gwint").Key("Return").Type("5").Key("Down").Type("Lina").Key("Return").Type("6").Key("Return").Go();
    Click("ilosc", 5).Type("7").Key("Return").Type("9").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1230 1230 1230 7 6");
    EXPECT_EQ(Column("cena"), "10 10 10 10  9");
}

/// A card has opened with its rows, some were pasted, or one beside was deleted.
TEST_P(TTableHands, WhatARowIsAboutIsReplacedOnlyByWhoHasGoneThere)
{
    Rows["towar"]->SetReadOnly(false);
    Grid.FocusFieldColumn("towar");
    Grid.PassSubject();
    Hands.Type("Lina").Key("Return").Type("4").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1230 1230 1230 4");
    Rows.First();
    Grid.FocusFieldColumn("towar");
    Grid.PassSubject();
    Hands.Key("Down").Type("Drut").Key("Return").Go();
    EXPECT_TRUE(Column("towar").starts_with("Blacha Drut Rura ")) << Column("towar");
}

TEST_P(TTableHands, AColumnThatNobodyHasTypedInYetIsTypedDownFromWhereHeClicks)
{
    Rows["towar"]->SetReadOnly(false);
    Rows.Append();
    Grid.BeginRow();
    Hands.Type("Gwint").Key("Return").Type("55").Go();
    Click("cena", 1).Type("3").Key("Return").Type("4").Key("Return").Go();
    EXPECT_TRUE(Column("cena").starts_with("3 4 10 10")) << Column("cena");
}

TEST_P(TTableHands, AClickChoosesACellAndAKeyBeginsItsValue)
{
    Click("ilosc", 1).Type("50").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "50 1230 1230 1230");
    Click("cena", 2).Go(); // of the row where he is
    Click("ilosc", 2).Type("7").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "50 7 1230 1230");
    Click("ilosc", 3).Type("8").Key("Return").Go(); // where he is already: it opens
    EXPECT_EQ(Column("ilosc"), "50 7 8 1230");
    EXPECT_EQ(Column("cena"), "10 10 10 10");
}

TEST_P(TTableHands, WhatACellDoesNotTakeGoesNowhere)
{
    Click("towar", 2).Type("ru/00022").Key("Return").Go();
    EXPECT_EQ(Column("towar"), "Blacha Kątownik Rura Śruba");
    EXPECT_EQ(Column("ilosc"), "1230 1230 1230 1230");

    Click("towar", 2).Type("5").Wait(100).Click(*Grid.viewport(), PlaceOf("towar", 3)).Go();
    EXPECT_EQ(Rows["towar"]->AsString(), "Rura") << "which the reason covers";

    // A text that is refused keeps him where he is, and says why.
    QString told;
    const QScopedValueRollback<decltype(::TApplication::ShowError)> show(
        ::TApplication::ShowError, [&](const std::exception &error) { told = error.what(); });
    Click("ilosc", 2).Type("7x").Go();
    Click("cena", 2).Type("8").Key("Return").Go();
    EXPECT_EQ(told.toStdString(), "Pole \"ilosc\": \"7x\" to nie liczba.");
    EXPECT_EQ(Column("ilosc"), "1230 8 1230 1230");
    EXPECT_EQ(Column("cena"), "10 10 10 10");
}

TEST_P(TTableHands, WhatIsTypedBesideTheRowsIsForNone)
{
    Click("ilosc", 2).Click(*Grid.viewport(), {50, Grid.viewport()->height() - 5}).Type("5").Key("Return").Go();
    Hands.Type("6").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1230 1230 1230");
    Click("ilosc", 3).Type("7").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1230 7 1230");
}

TEST_P(TTableHands, EnterLeadsOnFromBehindAValueThatIsOnlyRead)
{
    Rows["cena"]->SetReadOnly(true);
    Rows["termin"]->SetReadOnly(true);
    Grid.DisableDownKeyAppend = true;
    Grid.Paper.LeadsDown = true;
    Grid.Paper.TabStays = true;
    Click("ilosc", 1).Type("3").Key("Tab").Type("13").Key("Return").Type("4").Key("Tab").Type("16").Key("Return").Go();
    Hands.Type("90").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "3 4 90 1230");
}

TEST_P(TTableHands, WhoTypesDownAColumnStaysInIt)
{
    Click("ilosc", 1).Type("5").Key("Return").Type("13").Key("Return").Type("25").Key("Down").Type("7").Key("Up").Go();
    EXPECT_EQ(Column("ilosc"), "5 13 25 7");
    EXPECT_EQ(Column("cena"), "10 10 10 10");
    Click("ilosc", 3).Type("6").Key("Return").Type("8").Key("Return").Key("Up").Type("9").Key("Up").Go();
    EXPECT_EQ(Column("ilosc"), "5 13 6 9") << "back from the new row that Enter has led to";
    Click("ilosc", 4).Key("Right").Key("Left").Type("7").Key("Return").Key("Down").Key("Up").Type("8").Key("Up").Go();
    EXPECT_EQ(Column("ilosc"), "5 13 6 8") << "from one that Down has led to";
    EXPECT_EQ(Column("cena"), "10 10 10 10");
    Click("ilosc", 1).Type("1").Key("Return").Type("2").Key("Return").Go();
    Rows.SetRecNo(2); // the save has refused it
    Grid.FocusFieldColumn("ilosc");
    Hands.Type("3").Key("Return").Type("4").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1 3 4 8") << "and he goes on down";
    EXPECT_EQ(Column("cena"), "10 10 10 10");
    Click("termin", 1).Type("28.12.2026").Key("Down").Type("29.12.2026").Key("Down").Type("30.12").Key("Return").Go();
    EXPECT_EQ(Column("termin"), "28.12.2026 29.12.2026 30.12.2026 ");
}

TEST_P(TTableHands, FiguresBehindAWordThatNoRowHasAreForNoOtherRow)
{
    for (const auto &[row, word] : {std::pair{2, "Lina"}, {1, "q12"}}) {
        Click("ilosc", row).Type(word).Key("Return").Type("7").Key("Down").Type("8").Key("Return").Go();
        Hands.Type("Rura").Key("Return").Type("9").Key("Return").Go();
        EXPECT_EQ(Column("ilosc"), "1230 1230 1230 1230") << word;
        EXPECT_EQ(Column("cena"), "10 10 10 10") << word;
    }
    Hands.Key("Escape").Type("Rura").Key("Return").Type("5").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1230 5 1230");
}

/// He looks at his paper, not at where the keyboard has gone.
TEST_P(TTableHands, TheEndOfAColumnIsNoWayOut)
{
    QWidget window;
    auto *const both = new QVBoxLayout(&window);
    both->addWidget(&Grid);
    both->addWidget(new QPushButton("Cofnij wszystkie"));
    const auto apart = qScopeGuard([this] { Grid.setParent(nullptr); });
    TTestUser::TurnTo(window);
    Grid.DisableDownKeyAppend = true;
    Click("ilosc", 3).Type("7").Key("Return").Type("8").Key("Return").Type("9").Key("Up").Type("14").Go();
    Hands.Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1230 14 8");
    Click("ilosc", 3).Key("Down").Key("Down").Type("6").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1230 14 8") << "who passes the last row by means another one";
    Rows.Last();
    Rows.Edit();
    Rows["ilosc"]->SetValue(0);
    Rows.Post();
    Click("ilosc", 3).Key("Down").Key("Down").Type("6").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1230 14 6") << "but for a cell without a value";
}

/// As above it, where Enter has led on.
TEST_P(TTableHands, UpBehindTheLastRowLeadsBackToTheFigureJustTyped)
{
    Grid.DisableDownKeyAppend = true;
    Click("ilosc", 3).Type("45").Key("Return").Type("7").Key("Return").Key("Up").Type("70").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1230 45 70");
    Hands.Key("Up").Key("Up").Type("46").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1230 46 70") << "and from there on up";
}

TEST_P(TTableHands, WhatFollowsARefusedValueIsForOtherCells)
{
    Click("ilosc", 1).Type("1:30").Key("Return").Wait(200); // the longest pause is as long as a look
    Hands.Type("8").Key("Return").Type("9").Key("Return").Wait(1200).Type("7").Key("Return").Key("Escape").Go();
    EXPECT_EQ(Column("ilosc"), GetParam() < 1000 ? "1230 1230 1230 1230" : "8 9 7 1230") << "else he has looked up";
}

TEST_P(TTableHands, ATipCoversNoReason)
{
    if (GetParam() >= 1000)
        return; // he has looked up, and mends it
    Click("ilosc", 1).Type("1:30").Key("Return").Wait(200).Type("8").Key("Return").Type("9").Go();
    const QWidgetList windows = QApplication::topLevelWidgets();
    const auto tip = std::ranges::find_if(
        windows, [](const QWidget *window) { return window->inherits("QTipLabel") && window->isVisible(); });
    const QList<QLabel *> labels = Grid.findChildren<QLabel *>();
    const auto reason =
        std::ranges::find_if(labels, [](const QLabel *label) { return label->text().contains("to nie liczba"); });
    ASSERT_TRUE(tip != windows.end() && reason != labels.end());
    EXPECT_FALSE((*tip)->geometry().intersects({(*reason)->mapToGlobal(QPoint()), (*reason)->size()}));
    Hands.Key("Escape").Go();
}

TEST_P(TTableHands, NoKeyLeavesARefusedValueBehind)
{
    for (const char *const far : {"Next", "ctrl+End"}) {
        Click("ilosc", 1).Type("1a").Key(far).Wait(1200).Type("5").Key("Return").Go();
        EXPECT_EQ(Column("ilosc"), "5 1230 1230 1230") << far;
        Rows.First();
    }
    Click("ilosc", 1).Type("1a").Key("Return").Go();
    Grid.HoldTyping("Najpierw popraw ten wiersz."); // he has answered a question by which he goes to the next card
    Hands.Type("7").Key("Return").Key("Escape").Go();
    EXPECT_EQ(Column("ilosc"), "5 1230 1230 1230");
}

TEST_P(TTableHands, EnterBehindTabReturnsToTheColumnWhereTheRowWasBegun)
{
    Grid.Paper.LeadsDown = true;
    Click("ilosc", 1).Type("1").Key("Tab").Type("11").Key("Return").Type("2").Key("Tab").Type("12").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1 2 1230 1230");
    EXPECT_EQ(Column("cena"), "11 12 10 10");
}

TEST_P(TTableHands, WhoHasGoneOnBehindARefusedValueIsElsewhereAlsoAfterAPause)
{
    Click("ilosc", 1)
        .Type("1a")
        .Key("Down")
        .Wait(200)
        .Type("8")
        .Key("Down")
        .Wait(1200)
        .Type("7")
        .Key("Down")
        .Key("Escape")
        .Go();
    EXPECT_EQ(Column("ilosc"), GetParam() < 1000 ? "1230 1230 1230 1230" : "8 7 1230 1230") << "else he has looked up";
}

TEST_P(TTableHands, AFigureBegunOverARefusedOneIsWhole)
{
    Click("ilosc", 1)
        .Type("1:30")
        .Key("Return")
        .Wait(500)
        .Type("19")
        .Key("BackSpace")
        .Wait(1200)
        .Type("25")
        .Key("Return")
        .Go();
    EXPECT_EQ(Column("ilosc"), "125 1230 1230 1230");
}

TEST_P(TTableHands, HeadingsTakeNoValue)
{
    Grid.SetOption(dgExpandGroups, true);
    Grid.Model()->SetGroups({"towar"});
    Click("ilosc", 1).Type("41").Key("Down").Type("42").Key("Return").Type("43").Key("Down").Type("44").Key("Up").Go();
    EXPECT_EQ(Column("ilosc"), "41 42 43 44");
}

TEST_P(TTableHands, WhoCorrectsTheLastRowGoesOnAlongIt)
{
    Click("ilosc", 4).Type("7").Key("Return").Type("12").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1230 1230 7");
    EXPECT_EQ(Column("cena"), "10 10 10 12");
}

TEST_P(TTableHands, EnterEndsARowTypedAlongByTabAndTheNextOneBeginsWhereItDid)
{
    Grid.DisableDownKeyAppend = true;
    Click("ilosc", 2).Type("1").Key("Tab").Type("2").Key("Return").Type("3").Key("Tab").Type("4").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1 3 1230");
    EXPECT_EQ(Column("cena"), "10 2 4 10");
    Click("cena", 1).Type("5").Key("Return").Type("6").Key("Return").Type("7").Key("Return").Type("8").Go();
    Hands.Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1 3 1230") << "another column is typed down now";
    EXPECT_EQ(Column("cena"), "5 6 7 8");
}

TEST_P(TTableHands, EnterEndsANewRowTypedAlongByTab)
{
    Rows["towar"]->SetReadOnly(false);
    Click("ilosc", 4).Key("Insert").Type("Drut").Key("Tab").Type("1").Key("Return").Type("Lina").Key("Tab");
    Hands.Type("2").Key("Tab").Type("22").Key("Return").Type("Klej").Key("Return").Type("3").Key("Return").Type("33");
    Hands.Key("Return").Go();
    EXPECT_EQ(Column("towar"), "Blacha Kątownik Rura Drut Śruba Lina Klej");
    EXPECT_EQ(Column("ilosc"), "1230 1230 1230 1 1230 2 3");
    EXPECT_EQ(Column("cena"), "10 10 10  10 22 33") << "Enter alone leads on";
    Hands.Key("Return").Key("Up").Type("Nit").Key("Return").Go();
    EXPECT_EQ(Column("towar"), "Blacha Kątownik Rura Drut Śruba Lina Nit") << "Up keeps to the column that he sees";
}

TEST_P(TTableHands, BehindTheLastTextOfARowTheSameOfTheNextOneFollows)
{
    Rows["towar"]->SetReadOnly(false);
    for (const char *const field : {"ilosc", "cena", "termin"})
        Grid.DisableColumnEdit(field, QLatin1String(field) != "ilosc");
    Grid.horizontalHeader()->moveSection(0, 3);
    Click("towar", 2).Type("Drut").Key("Return").Type("Lina").Key("Return").Go();
    EXPECT_EQ(Column("towar"), "Blacha Drut Lina Śruba");
}

TEST_P(TTableHands, WhoBeginsAtATextBeginsTheNextRowThere)
{
    Rows["towar"]->SetReadOnly(false);
    Grid.horizontalHeader()->moveSection(0, 1);
    Click("towar", 1).Type("Drut").Key("Return").Type("5").Key("Return").Type("28.12.2026").Key("Return").Go();
    Hands.Type("Lina").Key("Return").Type("6").Key("Return").Go();
    EXPECT_EQ(Column("towar"), "Drut Lina Rura Śruba");
    EXPECT_EQ(Column("ilosc"), "1230 1230 1230 1230");
    EXPECT_EQ(Column("cena"), "5 6 10 10");
}

/// He thinks better of it, and there is one more.
TEST_P(TTableHands, WhatIsTypedBehindANewRowThatWasGivenUpIsNoneOfItsNeighbours)
{
    Click("ilosc", 4).Key("Down").Key("Escape").Type("7").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1230 1230 1230 7");
}

TEST_P(TTableHands, WhatIsTypedBehindAChoiceIsForItsRow)
{
    Rows["towar"]->SetReadOnly(false);
    Rows["towar"]->OnSetText = [](TField *goods, const QString &) {
        TFormDialog list("Wybierz towar");
        list.AddButton("OK", mrOk);
        EXPECT_EQ(list.exec(), mrOk);
        goods->SetValue("Drut");
    };
    for (const char *const key : {"Down", "Return"})
        Click("towar", 2).Type("Dr").Key(key).Wait(500).Key("Return").Wait(300).Type("3").Key("Return").Type("4").Go();
    Hands.Key("Return").Go();
    EXPECT_EQ(Column("towar"), "Blacha Drut Rura Śruba");
    EXPECT_EQ(Column("ilosc"), "1230 3 1230 1230");
    EXPECT_EQ(Column("cena"), "10 4 10 10");
}

TEST_P(TTableHands, WhatFollowsOnPaperIsTypedIntoNoOtherColumn)
{
    Grid.Paper.Followed = {"ilosc", "termin"};
    Rows["termin"]->SetReadOnly(true);
    Click("ilosc", 2).Type("1").Key("Tab").Type("31.12").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1230 1 1230 1230");
    EXPECT_EQ(Column("cena"), "10 10 10 10");
}

TEST_P(TTableHands, SortedRowsKeepTheirPlacesWhileSomebodyTypes)
{
    QWidget window;
    auto *const other = new QLineEdit;
    auto *const both = new QVBoxLayout(&window);
    both->addWidget(other);
    both->addWidget(&Grid);
    const auto apart = qScopeGuard([this] { Grid.setParent(nullptr); });
    TTestUser::TurnTo(window);
    Rows.SetIndexFieldNames("ilosc;towar");
    Click("ilosc", 1).Type("9").Key("Return").Type("7").Key("Down").Type("8").Key("Return").Type("6").Key("Down").Go();
    Hands.Type("5").Key("Up").Go(); // a new row
    EXPECT_EQ(Column("ilosc"), "9 7 8 6 5");
    Hands.Click(*other).Go();
    EXPECT_EQ(Column("ilosc"), "5 6 7 8 9");
}

TEST_P(TTableHands, SortedRowsKeepTheirPlacesAlsoWhereTheyAreTypedInFields)
{
    Rows.SetIndexFieldNames("ilosc;towar");
    TFormElement quantity = Field("ilosc", "Ilość:");
    quantity.P.Rows = &Source;
    ::TFormView card(Form{::Grid(&Source, {Field("towar"), Field("ilosc")}).ReadOnly().Lines(6), quantity}, nullptr,
                     ValuesOf(&Source));
    TTestUser::TurnTo(card);
    const auto &table = *card.findChild<TDBGridMT *>();
    for (int line = 0; line < 3; ++line) {
        Hands.Click(*table.viewport(), table.visualRect(table.model()->index(line, 0)).center());
        Hands.Click(*card.ControlOf("ilosc")).Type(QString::number(5000 - line)).Go();
    }
    Hands.Key("Tab").Go();
    Rows.SetIndexFieldNames("towar");
    EXPECT_EQ(Column("ilosc"), "5000 4999 4998 1230");
}

TEST_P(TTableHands, AClickIsForTheRowThatWasSeenThere)
{
    Rows["towar"]->SetReadOnly(false);
    Rows.SetIndexFieldNames("towar");
    Rows.Append();
    Rows["towar"]->SetValue("Anoda");
    Hands.DoubleClick(*Grid.viewport(), PlaceOf("ilosc", 2)).Type("50").Key("Return").Go();
    EXPECT_EQ(Column("towar"), "Anoda Blacha Kątownik Rura Śruba");
    EXPECT_EQ(Column("ilosc"), " 1230 50 1230 1230");
}

TEST_P(TTableHands, WhoLooksIntoAnotherWindowGoesOnTyping)
{
    QWidget other;
    Click("ilosc", 1).Type("12").Go();
    TTestUser::TurnTo(other);
    TTestUser::TurnTo(Grid);
    Hands.Type("50").Key("Return").Go();
    EXPECT_EQ(Column("ilosc"), "1250 1230 1230 1230");
}

INSTANTIATE_TEST_SUITE_P(Pauses, TTableHands, testing::Values(0, 100, 300, 1000));

} // namespace
