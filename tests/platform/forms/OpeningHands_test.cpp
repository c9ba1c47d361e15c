// Hands go on while windows open and close.

#include "platform/forms/TApplication.h"
#include "platform/forms/TFormDialog.h"

#include "support/TTestHands.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

#include <QHeaderView>
#include <QScopedValueRollback>
#include <QShortcut>
#include <QThread>

namespace {

/// A list whose commands open a card, or ask a question. All of them take their time, as behind a slow line.
class TWindowHands : public testing::TestWithParam<std::tuple<int, int>>
{
protected:
    TWindowHands()
    {
        List.addItems({"Huta", "Stalownia", "Walcownia", "Kuźnia"});
        List.setCurrentRow(0);
        List.resize(900, 700);
        new QShortcut(QKeySequence("Ctrl+N"), &List, [this] { OpenCard("nowa"); });
        new QShortcut(QKeySequence("Ctrl+D"), &List, [this] { Ask(); });
        QObject::connect(&List, &QListWidget::itemActivated, &List,
                         [this](const QListWidgetItem *item) { OpenCard(item->text()); });
        TTestUser::TurnTo(List);
        EXPECT_TRUE(QTest::qWaitForWindowActive(&List));
    }

    static void Wait() { QThread::msleep(std::get<1>(GetParam())); }

    void OpenCard(const QString &name)
    {
        Wait();
        QString text;
        TFormDialog card(name);
        card.SetForm(Form{Input(text, "Opis:")});
        card.AddButton("Zapisz", mrOk);
        card.AddButton("Anuluj", mrCancel);
        const int result = card.exec();
        Wait();
        Story += name + ": " + (result == mrOk ? text : "-");
    }

    void Ask()
    {
        Wait();
        TFormDialog question("Usunąć?");
        question.SetForm(Form{Text("Czy usunąć tę pozycję?")});
        question.AddButton("Tak", mrYes);
        question.AddButton("Nie", mrNo);
        QTimer::singleShot(Patience, &question, [&] { question.done(mrNo); }); // nobody has answered
        Story += question.exec() == mrYes ? "usunięta" : "została";
    }

    int Patience = 600;
    QListWidget List;
    QStringList Story;
    TTestHands Hands{std::get<0>(GetParam())};
};

TEST_P(TWindowHands, ATickIsNoAnswerThatSomebodyHasToReadFirst)
{
    bool isOurs = false, isWorker = false;
    const QShortcut wizard(QKeySequence("Ctrl+P"), &List, [&] {
        Wait();
        TFormDialog person("Nowa osoba");
        person.SetForm(Form{Input(isOurs, "Z naszej firmy"), Input(isWorker, "Pracownik")});
        person.AddButton("Zapisz", mrOk);
        Story += person.exec() == mrOk ? "nowa" : "-";
    });
    Hands.Key("ctrl+p").Key("space").Key("Down").Key("space").Key("ctrl+F10").Go();
    EXPECT_SOON(Story.join(", ") == "nowa");
    EXPECT_TRUE(isOurs && isWorker);
}

TEST_P(TWindowHands, KeysReachTheWindowThatComesInTheirOrder)
{
    Hands.Key("ctrl+n").Type("ABCDEfghij").Key("ctrl+F10").Key("Down").Key("Return").Type("druga").Key("Return");
    Hands.Key("Down").Key("Return").Type("trzecia").Key("Return").Go();
    EXPECT_SOON(Story.size() == 3);
    EXPECT_EQ(Story.join(", "), "nowa: ABCDEfghij, Stalownia: druga, Walcownia: trzecia");
}

/// He believes that it has closed, and reads each value from his paper.
TEST_P(TWindowHands, WhoClicksAndTypesBesideAQuestionDoesNotAnswerIt)
{
    if (std::get<0>(GetParam()) > 100 || std::get<1>(GetParam()) > 100)
        return; // the pauses are those below
    Patience = 3000;
    Hands.Key("ctrl+d").Wait(900).Click(List, {40, 660}).Type("Huta").Wait(900).Key("Return").Go();
    EXPECT_SOON(Story.size() == 1);
    EXPECT_EQ(Story.join(", "), "została");
}

TEST_P(TWindowHands, NobodyAnswersAQuestionThatHeHasNotSeen)
{
    if (std::get<0>(GetParam()) > 100)
        return;                                                                   // he has
    Hands.Key("ctrl+d").Key("Right").Key("Right").Key("Left").Key("Return").Go(); // at one go
    EXPECT_SOON(Story.size() == 1);
    EXPECT_EQ(Story.join(", "), "została");
}

/// The keys of the command are let go while he reads.
TEST_P(TWindowHands, WhoHasSeenTheQuestionAnswersIt)
{
    if (GetParam() != std::tuple(0, 0))
        return; // he looks at the screen
    Patience = 3000;
    Hands.Hold("ctrl+d", 280).Wait(250).Key("Return").Go();
    EXPECT_SOON(Story.size() == 1);
    EXPECT_EQ(Story.join(", "), "usunięta");
}

/// The card's button lies over a row of the list.
TEST_P(TWindowHands, ADoubleClickIsNoneForWhatLiesBelow)
{
    if (GetParam() != std::tuple(0, 0))
        return; // one is as quick as another
    const QRect row = List.visualItemRect(List.item(2));
    QTimer::singleShot(0, &List, [&] {
        QWidget &card = *QApplication::activeModalWidget();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&card));
        const QPushButton &save = *card.findChild<QPushButton *>();
        const QPoint shift = List.viewport()->mapToGlobal(row.center()) - save.mapToGlobal(save.rect().center());
        List.move(List.pos() - shift);
        EXPECT_SOON(
            (List.viewport()->mapToGlobal(row.center()) - save.mapToGlobal(save.rect().center())).manhattanLength() <
            20);
        Hands.Wait(500).DoubleClick(save).Go(); // else the card itself has come up under the mouse
    });
    OpenCard("nowa");
    EXPECT_EQ(Story.size(), 1);
    EXPECT_EQ(List.currentRow(), 0);
    Hands.Wait(500).Click(*List.viewport(), row.center()).Go();
    EXPECT_EQ(List.currentRow(), 2);
}

TEST_P(TWindowHands, AClickIsNoneForWhatHasJustMovedThere)
{
    if (GetParam() != std::tuple(0, 0))
        return;
    const QPoint row = List.visualItemRect(List.item(2)).center();
    QTimer moves;
    moves.callOnTimeout([] { TApplication::ContentsChanged(true); });
    moves.start(50);
    Hands.Click(*List.viewport(), row).Go();
    moves.stop();
    EXPECT_EQ(List.currentRow(), 0);
    Hands.Wait(500).Click(*List.viewport(), row).Go();
    EXPECT_EQ(List.currentRow(), 2);
}

/// On the list, which waits for the card: a colleague has asked something.
TEST_P(TWindowHands, AClickBesideTheCardCutsNoValue)
{
    if (std::get<0>(GetParam()) == 0 || std::get<1>(GetParam()) > 0)
        return; // nobody clicks that soon, and the card is there
    const QPoint corner(5, List.viewport()->height() - 5);
    Hands.Key("ctrl+n").Type("12").Click(*List.viewport(), corner).Type("34,56").Key("Return").Go();
    EXPECT_SOON(Story.size() == 1);
    EXPECT_EQ(Story.join(", "), "nowa: 1234,56");
}

/// On a row or a title, by which he means to look for something.
TEST_P(TWindowHands, WhatIsTypedForTheListIsNotGluedToAValue)
{
    if (std::get<0>(GetParam()) == 0 || std::get<1>(GetParam()) > 0)
        return;
    QHeaderView titles(Qt::Horizontal, &List);
    titles.setModel(List.model());
    titles.setGeometry(0, 600, 100, 30);
    titles.show();
    const QPoint row = List.visualItemRect(List.item(2)).center();
    int refused = 0;
    const QScopedValueRollback<decltype(::TApplication::ShowError)> show(::TApplication::ShowError,
                                                                         [&](const std::exception &) { ++refused; });
    for (const auto &[place, point] : {std::pair(List.viewport(), row), {titles.viewport(), {80, 15}}}) {
        Story.clear();
        Hands.Key("ctrl+n").Type("1200").Click(*place, point).Type("0968").Key("ctrl+F10").Wait(1500);
        Hands.Key("ctrl+F10").Go();
        EXPECT_SOON(Story.size() == 1);
        EXPECT_EQ(Story.join(", "), "nowa: 1200");
    }
    EXPECT_EQ(refused, 2) << "once in each card";
}

INSTANTIATE_TEST_SUITE_P(PausesAndLines, TWindowHands,
                         testing::Combine(testing::Values(0, 100, 300), testing::Values(0, 60, 400)));

} // namespace
