// Rows looked for by typing: whoever goes on after a search that found nothing doesn't mean the row that is current.

#include "platform/forms/TViewSearch.h"

#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TDBGridMT.h"
#include "platform/forms/TFormDialog.h"
#include "platform/forms/TypedWork.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

#include <QMenuBar>
#include <QShortcut>

namespace {

class TSearchHands : public testing::TestWithParam<int> // the pause
{
protected:
    TSearchHands()
    {
        auto *const name = new TStringField;
        name->SetFieldName("towar");
        name->SetDataSet(&Rows);
        auto *const pieces = new TFMTBCDField;
        pieces->SetFieldName("sztuk");
        pieces->SetDataSet(&Rows);
        Rows.CreateDataSet();
        for (const char *const goods : {"Blacha", "Kątownik", "Rura", "Śruba"}) {
            Rows.Append();
            Rows["towar"]->SetValue(goods);
            Rows.Post();
        }
        Rows.First();
        auto *const grid = new TDBGridMT;
        grid->SetDataSource(&Source);
        (new TViewSearch(grid))->Field = [this] { return Rows["towar"]; };
        Dialog.SetForm(Form{Control(grid)});
        Ok = Dialog.AddButton("OK", mrOk);
        Dialog.AddButton("Anuluj", mrCancel);
        Dialog.resize(600, 400);
        TTestUser::TurnTo(Dialog);
        grid->setFocus();
    }

    TClientDataSet Rows;
    TDataSource Source{nullptr, &Rows};
    TFormDialog Dialog{"Wybierz towar"};
    QPushButton *Ok;
    TTestHands Hands{GetParam()};
};

TEST_P(TSearchHands, WhatIsNotFoundIsNotChosen)
{
    Hands.Type("zuraw").Key("ctrl+F10").Go();
    EXPECT_TRUE(Dialog.isVisible());
    Hands.Click(*Ok).Go();
    EXPECT_TRUE(Dialog.isVisible());
    Hands.Type("ru").Key("ctrl+F10").Go(); // looked for anew
    EXPECT_FALSE(Dialog.isVisible());
    EXPECT_EQ(Rows["towar"]->AsString(), "Rura");
}

TEST_P(TSearchHands, AWholeNameIsFoundBeforeThoseThatBeginSoInWhateverOrder)
{
    Rows.Append();
    Rows["towar"]->SetValue("Rur");
    Rows.Post();
    Rows.AddIndex({"malejąco", "towar", "towar", {}});
    for (const char *const order : {"", "malejąco"}) {
        Rows.SetIndexName(order);
        Rows.First();
        Hands.Type("rur").Go();
        EXPECT_EQ(Rows["towar"]->AsString(), "Rur") << order;
        Hands.Type("a").Key("Escape").Go();
        EXPECT_EQ(Rows["towar"]->AsString(), "Rura") << order;
    }
}

TEST_P(TSearchHands, WhoeverPointsAtARowOrGivesUpHisTextMeansTheCurrentOne)
{
    Hands.Type("zuraw").Key("Escape").Click(*Ok).Go();
    EXPECT_FALSE(Dialog.isVisible());
    EXPECT_EQ(Dialog.result(), mrOk);
}

TEST_P(TSearchHands, AFigureBehindAClickBelongsToThatColumnAndLooksForNothing)
{
    Rows.Append();
    Rows["towar"]->SetValue("3 mm");
    Rows.First();
    Dialog.View()->EnterMovesOn = true;
    const auto &grid = *Dialog.findChild<TDBGridMT *>();
    Hands.Click(*grid.viewport(), grid.visualRect(grid.Model()->index(1, 1)).center()).Type("3").Go();
    EXPECT_EQ(Rows["towar"]->AsString(), "Kątownik");
}

TEST_P(TSearchHands, ACommandOfAMenuDoesntMeanTheRowBeforeEither)
{
    auto *const menu = new QMenuBar(&Dialog);
    bool isMeant = true;
    menu->addMenu("&Dane")->addAction("&Ceny", [&] { isMeant = EndSearches(Dialog); });
    menu->show();
    Hands.Type("zuraw").Key("alt+d").Key("c").Wait(300).Go();
    EXPECT_FALSE(isMeant);
}

TEST_P(TSearchHands, NorDoesOneBehindAFieldThatHasFoundNone)
{
    QString sought;
    TFormElement field = Input(sought, "Szukaj:").As(ekLookup);
    field.P.List = {&Rows, "towar", "towar"};
    auto *const grid = new TDBGridMT;
    grid->SetDataSource(&Source);
    Dialog.SetForm(Form{field, Control(grid)});
    Dialog.View()->FocusFirst();
    Hands.Type("zuraw").Key("Return").Go();
    EXPECT_FALSE(EndSearches(Dialog));
    Hands.Click(*grid->viewport(), grid->visualRect(grid->model()->index(2, 0)).center()).Go();
    EXPECT_TRUE(EndSearches(Dialog)) << "he points at a row";
}

/// A panel beside it has folded away.
TEST_P(TSearchHands, ARowThatHasJustMovedToTheSideTakesItsClick)
{
    auto *const grid = Dialog.findChild<TDBGridMT *>();
    QTimer moves;
    moves.callOnTimeout([] { TApplication::ContentsChanged(true); });
    moves.start(50);
    Hands.Click(*grid->viewport(), grid->visualRect(grid->model()->index(2, 0)).center()).Go();
    EXPECT_EQ(Rows["towar"]->AsString(), "Rura");
}

/// A new record is not what he believes to have opened.
TEST_P(TSearchHands, ACommandBehindEnterOnAWordThatIsNotFoundGoesNowhere)
{
    Dialog.findChild<TDBGridMT *>()->setEditTriggers(QAbstractItemView::NoEditTriggers);
    int given = 0;
    const QShortcut command(QKeySequence("Ctrl+N"), &Dialog, [&given] { ++given; });
    Hands.Type("zuraw").Key("Return").Key("ctrl+n").Type("ru").Wait(1500).Go();
    EXPECT_EQ(given, 0);
    EXPECT_EQ(Rows["towar"]->AsString(), "Blacha");
    Hands.Type("ru").Wait(500).Key("ctrl+n").Go();
    EXPECT_EQ(given, 1);
    EXPECT_EQ(Rows["towar"]->AsString(), "Rura") << "another word is looked for";
}

TEST_P(TSearchHands, ASpaceTicksTheOnlyNameThatBeginsSo)
{
    for (const char *const name : {"Zak Monika", "Zuk Ewa", "Zuk Jan"}) {
        Rows.Append();
        Rows["towar"]->SetValue(name);
        Rows.Post();
    }
    Rows.First();
    QStringList ticked;
    auto *const grid = Dialog.findChild<TDBGridMT *>();
    grid->SetReadOnly(true);
    grid->SetIndicators(inCheck);
    grid->Model()->IsChecked = [](int) { return false; };
    grid->Model()->SetChecked = [&](int row, bool) { ticked += Rows.DisplayTextAt(row, Rows["towar"]); };
    Dialog.setModal(true);
    Hands.Type("Zak ").Wait(1000).Type("Zuk Jan ").Wait(1000).Type("Zuk ").Wait(1000).Key("Escape").Go();
    EXPECT_EQ(ticked.join(", ").toStdString(), "Zak Monika, Zuk Jan");
    Hands.Type("Zak ").Click(*Ok).Go();
    EXPECT_EQ(ticked.size(), 3) << "he had no need to wait";
}

TEST_P(TSearchHands, SeveralWordsThatNoRowHasAreNamed)
{
    const TShownMain main;
    Dialog.findChild<TDBGridMT *>()->setEditTriggers(QAbstractItemView::NoEditTriggers);
    TTestUser::TurnTo(Dialog);
    Dialog.setModal(true);
    Hands.Type("zuraw").Key("Return").Type("18.1").Key("Return").Key("Escape").Key("Escape").Go();
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: zuraw; 18.1"));
}

/// The next paper, behind a save that has asked for a choice.
TEST_P(TSearchHands, SoAreThoseOfARecordTypedWhereRowsAreTicked)
{
    const TShownMain main;
    auto *const grid = Dialog.findChild<TDBGridMT *>();
    grid->setEditTriggers(QAbstractItemView::NoEditTriggers);
    grid->setProperty(Signs::OnlyTicks, true);
    TTestUser::TurnTo(Dialog);
    Dialog.setModal(true);
    Hands.Type("n").Key("ctrl+n").Type("RW").Key("Return").Type("12").Key("Return").Key("ctrl+F10").Go();
    EXPECT_FALSE(Dialog.isVisible());
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: n; RW; 12"));
}

TEST_P(TSearchHands, CtrlAMarksAMistypedWordAndNoRows)
{
    auto *const grid = Dialog.findChild<TDBGridMT *>();
    grid->setEditTriggers(QAbstractItemView::NoEditTriggers);
    grid->setSelectionMode(QAbstractItemView::ExtendedSelection);
    const QShortcut marksAll(QKeySequence::SelectAll, &Dialog, [grid] { grid->selectAll(); });
    Hands.Type("rurq").Key("ctrl+a").Type("ru").Go();
    EXPECT_EQ(Rows["towar"]->AsString(), "Rura");
    EXPECT_EQ(grid->selectionModel()->selectedRows().size(), 1);
    Hands.Key("ctrl+a").Type("bl").Go();
    EXPECT_EQ(Rows["towar"]->AsString(), "Blacha") << "one that was found, too";
}

INSTANTIATE_TEST_SUITE_P(Pauses, TSearchHands, testing::Values(0, 100, 300));

} // namespace
