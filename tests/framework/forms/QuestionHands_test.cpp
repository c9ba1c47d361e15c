// From a question back to the work.

#include <QListWidget>
#include <QShortcut>
#include <QThread>

#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/forms/TPersistForm.h"
#include "platform/forms/Later.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TypedWork.h"
#include "support/TTestHands.h"
#include "support/TTestUser.h"
#include "support/Waits.h"

namespace {

class TQuestionHands : public testing::TestWithParam<int> // the pause
{
};

TEST_P(TQuestionHands, ACommandBehindALetterThatAnswersIsForTheWindowBelow)
{
    for (const char *const command : {"ctrl+n", "alt+d"}) {
        SCOPED_TRACE(command);
        QWidget window;
        int commands = 0;
        const QShortcut shortcut(QKeySequence(command), &window, [&] { ++commands; });
        TTestUser::TurnTo(window);
        TMessageDialog question("Czy drukować dokument?", {}, mkYesNo);
        Later(&question, [&] {
            TTestHands(1000).Wait(1000).Go(); // he reads
            TTestHands(GetParam()).Key("n").Key(command).Go();
        });
        EXPECT_EQ(question.Ask(), mrNo);
        EXPECT_SOON(commands == 1);
    }
}

TEST(QuestionHands, TheNextLetterBehindACommandAnswersAndAWordDoesNot)
{
    const TShownMain main;
    for (const auto &[typed, answer, left] : {std::tuple("t", mrYes, ""), {"t82", mrYes, "82"}, {"teo", mrNo, ""}}) {
        SCOPED_TRACE(typed);
        QLineEdit figure;
        TModalResult given = mrNone;
        QObject::connect(new QShortcut(QKeySequence("Ctrl+Del"), &figure), &QShortcut::activated, [&] {
            TMessageDialog question("Czy usunąć zaznaczone pozycje?", {}, mkYesNo);
            QTimer::singleShot(3000, &question, [&] { question.done(mrNo); });
            given = question.Ask();
        });
        TTestUser::TurnTo(figure);
        EXPECT_TRUE(QTest::qWaitForWindowActive(&figure));
        TTestHands(0).Key("ctrl+Delete").Wait(500).Type(typed).Go();
        EXPECT_SOON(given != mrNone);
        EXPECT_EQ(given, answer);
        EXPECT_SOON(figure.text() == left);
        EXPECT_EQ(TTestUser::Sees(main, "nie wpisano nigdzie: teo"), answer == mrNo);
    }
}

TEST(QuestionHands, EscapeLeavesAQuestionAlsoWhenAWordHasComeTooEarly)
{
    const QScopedValueRollback keeps(AskToKeepWork, std::function([] {
                                         ADD_FAILURE() << "there is nothing to keep";
                                         return mrNo;
                                     }));
    QWidget window;
    QObject::connect(new QShortcut(QKeySequence("F6"), &window), &QShortcut::activated, [] {
        TMessageDialog question("Czy zmienić zaznaczone?", {}, mkYesNoCancel);
        QTimer::singleShot(4000, &question, [&] { question.done(mrYes); });
        EXPECT_EQ(question.Ask(), mrCancel);
    });
    TTestUser::TurnTo(window);
    TTestHands(0).Key("F6").Type("Wysłane").Wait(1500).Key("Escape").Wait(500).Go();
}

TEST_P(TQuestionHands, WhatIsTypedBeforeAnybodyHasSeenTheQuestionIsToldBehindIt)
{
    const TShownMain main;
    QLineEdit number;
    QObject::connect(&number, &QLineEdit::returnPressed, [] {
        TMessageDialog warning("Błędna suma kontrolna", {}, mkWarning);
        QTimer::singleShot(4000, &warning, [&] { warning.done(mrOk); });
        warning.Ask();
    });
    TTestUser::TurnTo(number);
    TTestHands(GetParam()).Type("1234").Key("Return").Type("567890").Key("Return").Type("12").Go();
    EXPECT_SOON(TTestUser::Sees(main, "90; 12"));
}

TEST(QuestionHands, TheValueThatItIsAboutIsNamedBeforeWhatHasFollowedIt)
{
    const TShownMain main;
    TMessageDialog::Subject = "K/203";
    TMessageDialog question("Nie ma towaru o takim symbolu. Czy otworzyć listę?", {}, mkYesNo);
    Later(&question, [&] {
        TTestHands hands(100);
        hands.Type("HALMET").Key("Return").Type("24").Key("ctrl+n").Type("TEO");
        hands.Key("Return").Key("ctrl+n").Type("5").Go();
        question.done(mrNo);
    });
    question.Ask();
    EXPECT_TRUE(TTestUser::Sees(main, "nie wpisano nigdzie: K/203; HALMET; 24; TEO; 5"));
}

TEST_P(TQuestionHands, WhatIsTypedBeforeARemarkIsReadGoesOnBehindIt)
{
    QWidget window;
    QLineEdit customer(&window), goods(&window);
    QString remark = "Płatne z góry";
    QObject::connect(&customer, &QLineEdit::returnPressed, &goods, [&] {
        ShowRemark(remark);
        goods.setFocus();
    });
    TTestUser::TurnTo(window);
    customer.setFocus();
    TTestHands(GetParam()).Type("KOMPOL").Key("Return").Type("SRU-0005").Wait(2000).Key("Return").Go();
    EXPECT_SOON(goods.text() == "SRU-0005");
    if (GetParam() > 300)
        return;                                              // he has read it
    remark = "Dzwoni " + QString(1 + GetParam() / 100, 'x'); // another one each time
    for (const char *const expected : {"", "SRU"}) {         // he may have passed it; then he knows it
        goods.clear();
        customer.setFocus();
        TTestHands(GetParam()).Key("Return").Key("Return").Type("SRU").Wait(2000).Key("Return").Wait(300).Go();
        EXPECT_EQ(goods.text(), expected);
    }
}

TEST_P(TQuestionHands, WhatIsTypedBehindAClickBesideARemarkComesToNoOtherField)
{
    const TShownMain main;
    QWidget window;
    window.resize(1500, 900);
    QLineEdit customer(&window), goods(&window);
    QObject::connect(&customer, &QLineEdit::returnPressed, &goods, [&] {
        ShowRemark("Płatne z góry");
        goods.setFocus();
    });
    TTestUser::TurnTo(window);
    customer.setFocus();
    TTestHands hands(GetParam());
    hands.Type("KOMPOL").Key("Return").Type("SRU-0005").Wait(200).Click(window, {5, 800});
    hands.Type("24").Key("Return").Type("36").Key("Return").Wait(2000).Key("Return").Go();
    EXPECT_SOON(goods.text() == "SRU-0005");
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: 24; 36"));
}

/// The card stays in sight, and nobody believes that it was saved.
TEST(QuestionHands, AClickOnTheListBelowLeavesTheCardAboveIt)
{
    QWidget list;
    list.resize(1500, 900);
    TTestUser::TurnTo(list);
    TPersistForm card("Karta"), positions("Pozycje");
    auto *const tick = new QCheckBox("Tymczasowa");
    card.setCentralWidget(tick);
    Later(&card, [&] {
        Later(&positions, [&] {
            TTestHands(500).Click(list, {5, 5}).Go();
            positions.close();
        });
        positions.ShowModal();
        TTestHands(500).Wait(500).Click(*tick, {10, tick->height() / 2}).Go();
        EXPECT_TRUE(tick->isChecked());
        card.close();
    });
    card.ShowModal();
}

/// The first time he has to read it.
TEST_P(TQuestionHands, ALetterAnswersAtOnceWhatHeHasAnsweredBefore)
{
    if (GetParam() == 0)
        return; // nobody answers before he is asked
    QLineEdit day, vatDay;
    QList<int> answers;
    QObject::connect(&day, &QLineEdit::returnPressed, [&] {
        vatDay.setFocus();
        TMessageDialog question(QString("Czy przepisać \"%1\" do pola %2?").arg(day.text()).arg(GetParam()), {},
                                mkYesNo);
        QTimer::singleShot(5000, &question, [&] { question.done(mrRetry); });
        answers += question.Ask();
        day.clear();
    });
    TTestUser::TurnTo(day);
    TTestHands(GetParam()).Type("15.01").Key("Return").Wait(1500).Type("t").Wait(1000).Go();
    for (const char *const next : {"16.01", "17.01"})
        TTestHands(GetParam()).Type(next).Key("Return").Type("n").Wait(1000).Go();
    EXPECT_SOON(answers == (QList<int>{mrYes, mrNo, mrNo}));
}

/// He leaves a window as he always does.
TEST_P(TQuestionHands, ALetterBehindEscapeAnswersAndAWordDoesNot)
{
    for (const char *const typed : {"n", "nowy"}) {
        const bool isWord = typed[1];
        QWidget window;
        TModalResult given = mrNone;
        QObject::connect(new QShortcut(Qt::Key_Escape, &window), &QShortcut::activated, [&] {
            TMessageDialog question("Czy zachować zmiany?", {}, mkYesNoCancel);
            QTimer::singleShot(6000, &question, [&] { question.done(mrCancel); });
            given = question.Ask();
        });
        TTestUser::TurnTo(window);
        TTestHands(GetParam()).Key("Escape").Type(typed).Go();
        EXPECT_SOON(given != mrNone);
        EXPECT_EQ(given, isWord ? mrCancel : mrNo) << typed;
    }
}

/// He hasn't seen that his card was refused, and chooses in the list of the next one.
TEST_P(TQuestionHands, AnArrowBehindACommandLeadsToNoOtherAnswer)
{
    QWidget window;
    TModalResult given = mrNone;
    QObject::connect(new QShortcut(QKeySequence("Ctrl+N"), &window), &QShortcut::activated, [&] {
        TMessageDialog question("Czy zachować zmiany?", {}, mkYesNoCancel);
        QTimer::singleShot(3000, &question, [&] { question.done(mrCancel); });
        given = question.Ask();
    });
    TTestUser::TurnTo(window);
    TTestHands(GetParam()).Key("ctrl+n").Key("Down").Key("Return").Go();
    EXPECT_SOON(given != mrNone);
    EXPECT_NE(given, mrNo);
}

TEST_P(TQuestionHands, EnterBehindACommandGoesOnWithIt)
{
    for (const auto &[command, kind] :
         {std::pair("ctrl+F8", mkGoOn), {"ctrl+Down", mkYesNoCancel}, {"ctrl+n", mkYesNoCancel}}) {
        SCOPED_TRACE(command);
        QLineEdit next;
        TModalResult given = mrNone;
        const QShortcut goesOn(QKeySequence(command), &next, [&] {
            QThread::msleep(100); // the last one is looked at
            TMessageDialog question("Czy chcesz zapisać i przejść dalej?", {}, kind);
            QTimer::singleShot(3000, &question, [&] { question.done(mrCancel); });
            given = question.Ask();
        });
        TTestUser::TurnTo(next);
        TTestHands(GetParam()).Key(command).Key("Return").Type("NOWAK").Go();
        EXPECT_SOON(given != mrNone);
        EXPECT_EQ(given, mrYes);
        EXPECT_SOON(next.text() == "NOWAK");
    }
}

/// Which he hasn't answered: he adds the same words to each name.
TEST_P(TQuestionHands, ABlankBehindNextIsNoAnswer)
{
    if (GetParam() > 300)
        return; // he has read it
    for (const char *const key : {"End", "space"}) {
        QLineEdit name;
        TModalResult given = mrNone;
        const QShortcut goesOn(QKeySequence("Ctrl+Down"), &name, [&] {
            TMessageDialog question("Czy chcesz zachować zmiany?", {}, mkYesNoCancel);
            QTimer::singleShot(4000, &question, [&] { question.done(mrCancel); });
            given = question.Ask();
        });
        TTestUser::TurnTo(name);
        TTestHands(GetParam()).Key("ctrl+Down").Key(key).Type(" S.A.").Go();
        EXPECT_SOON(given != mrNone);
        EXPECT_EQ(given, mrCancel) << key;
        EXPECT_EQ(name.text(), "");
    }
}

/// He has typed what already stood there.
TEST_P(TQuestionHands, EnterBehindNextLeadsNowhereWhereNothingHasToBeSaved)
{
    QDialog card;
    card.setModal(true);
    card.setProperty(Signs::ShowsNext, true);
    QLineEdit field(&card), other(&card);
    QObject::connect(&field, &QLineEdit::returnPressed, &other, [&] { other.setFocus(); });
    int records = 0;
    const QShortcut goesOn(QKeySequence("Ctrl+Down"), &card, [&] {
        if (++records == 1)
            TMessageDialog("Czy chcesz zapisać zmiany?", {}, mkYesNoCancel).Ask();
        field.clear();
    });
    TTestUser::TurnTo(card);
    field.setFocus();
    TTestHands(GetParam()).Key("ctrl+Down").Key("Return").Type("5").Key("ctrl+Down").Key("Return").Type("7").Go();
    EXPECT_SOON(field.text() == "7");
    EXPECT_EQ(other.text(), "");
    TTestHands(GetParam()).Key("Return").Type("8").Go();
    EXPECT_SOON(other.text() == "8");
    field.setFocus();
    TTestHands(GetParam()).Key("ctrl+Down").Key("Return").Key("ctrl+Down").Key("Return").Type("9").Go();
    EXPECT_SOON(other.text() == "89"); // in a record that he passes over he expects no question
    card.setProperty(Signs::TypesOne, true);
    field.setFocus();
    TTestHands(GetParam()).Key("ctrl+Down").Key("Return").Key("ctrl+Down").Key("Return").Type("6").Go();
    EXPECT_SOON(field.text() == "6"); // nor is there a value to pass
}

/// From a list, where each is about another row.
TEST_P(TQuestionHands, AnArrowBehindAnAnswerOrAnOfferIsForTheList)
{
    if (GetParam() == 0)
        return; // nobody works through a list so fast
    for (const char *const answer : {"", "n"}) {
        SCOPED_TRACE(answer);
        QListWidget rows;
        rows.addItems({"ZO/1", "ZO/2", "ZO/3"});
        rows.setCurrentRow(0);
        QStringList realised;
        const QShortcut realise(QKeySequence("F9"), &rows, [&] {
            realised += rows.currentItem()->text();
            TMessageDialog question("Czy drukować dokument?", {}, mkOffer);
            QTimer::singleShot(5000, &question, [&] { question.done(mrRetry); });
            question.Ask();
        });
        TTestUser::TurnTo(rows);
        TTestHands hands(GetParam());
        for (int order = 0; order < 3; ++order)
            hands.Key("F9").Type(answer).Key("Down");
        hands.Go();
        EXPECT_SOON(realised.join(' ') == "ZO/1 ZO/2 ZO/3");
    }
}

TEST_P(TQuestionHands, TheNextCommandDeclinesAnOffer)
{
    QLineEdit next;
    QObject::connect(new QShortcut(QKeySequence("Ctrl+N"), &next), &QShortcut::activated, &next, &QLineEdit::clear);
    for (const auto &[answer, isAccepted] : {std::pair("", false), {"t", true}}) {
        if (isAccepted && GetParam() == 0)
            break; // nobody answers before he is asked
        SCOPED_TRACE(answer);
        next.setText("KOWALSKI");
        TModalResult result = mrNone;
        const QShortcut save(QKeySequence("Ctrl+F10"), &next, [&] {
            QThread::msleep(100);
            TMessageDialog question("Czy drukować dokument?", {}, mkOffer);
            QTimer::singleShot(3000, &question, [&] { question.done(mrRetry); });
            result = question.Ask();
        });
        TTestUser::TurnTo(next);
        TTestHands(GetParam()).Key("ctrl+F10").Type(answer).Key("ctrl+n").Type("NOWAK").Go();
        EXPECT_SOON(result != mrNone);
        EXPECT_EQ(result == mrYes, isAccepted);
        EXPECT_NE(result, mrRetry) << "nobody has answered";
        EXPECT_SOON(next.text() == "NOWAK");
    }
}

/// Each value of his paper ends so.
TEST(QuestionHands, EnterBehindAValueTakesNothingAboutItAsRead)
{
    const std::function<void()> warns = [] { TMessageDialog("Sprawdź datę pracy.", {}, mkWarning).Ask(); }, asks = [] {
        TDefaultDBScreenApplication().AskYesNo("Nie ma takiego towaru. Otworzyć listę?", false);
    };
    for (const auto &tell : {warns, asks}) {
        QLineEdit value;
        QList<bool> stands;
        QObject::connect(&value, &QLineEdit::returnPressed, &value, [&] {
            QTimer::singleShot(3000, &value, [&] {
                auto *const told = qobject_cast<QDialog *>(QApplication::activeModalWidget());
                stands += told != nullptr;
                if (told)
                    told->reject();
            });
            tell();
        });
        TTestUser::TurnTo(value);
        TTestHands(450).Type("31.12.2025").Key("Return").Key("Return").Key("Return").Go();
        EXPECT_SOON(!stands.isEmpty());
        EXPECT_EQ(stands, QList{true}) << "until he looks up";
    }
}

/// His next paper begins with a row of the list behind it.
TEST(QuestionHands, EnterBehindAClickOnWhatWaitsIsNoAnswer)
{
    QListWidget rows;
    rows.resize(1000, 700);
    TTestUser::TurnTo(rows);
    TMessageDialog question("Czy mimo to zapisać?", {}, mkYesNo);
    Later(&question, [&] {
        TTestHands(200).Wait(600).Click(rows, {10, 10}).Key("Return").Go();
        EXPECT_TRUE(question.isVisible());
        question.reject();
    });
    question.Ask();
}

/// Which he hasn't expected: his next paper begins with the kind of a document.
TEST(QuestionHands, EnterBehindACommandForTheNextPaperIsNoAnswer)
{
    TMessageDialog question("Czy tak zapisać?", {}, mkYesNo);
    Later(&question, [&] {
        TTestHands(200).Wait(1000).Key("ctrl+n").Key("Home").Key("Return").Key("Home").Key("Down").Key("Return").Go();
        EXPECT_TRUE(question.isVisible());
        question.reject();
    });
    question.Ask();
}

/// He types on in the next record, where that letter leads to a field. When he has paused it may be an answer.
TEST_P(TQuestionHands, TheLetterOfAFieldIsNoAnswerToAQuestionThatNobodyHasSeen)
{
    const TShownMain main;
    for (const char *const typed : {"614243300", ""}) {
        QVariantMap values{{"telefon", ""}, {"uwagi", ""}};
        TFormDialog card("Kontrahent");
        card.SetForm(Form{Field("telefon", "&Telefon:"), Field("uwagi", "Uwagi:")}, ValuesOf(values));
        TModalResult given = mrNone;
        QObject::connect(new QShortcut(QKeySequence("Ctrl+Down"), &card), &QShortcut::activated, [&] {
            TMessageDialog question("Czy chcesz zachować zmiany?", {}, mkYesNoCancel);
            QTimer::singleShot(5000, &question, [&] { question.done(mrCancel); });
            given = question.Ask();
        });
        Later(&card, [&] {
            TTestHands hands(qMin(GetParam(), 100));
            hands.Key("ctrl+Down").Wait(GetParam()).Key("alt+t");
            if (*typed)
                hands.Type(typed).Key("alt+u").Type("7 szt").Key("Down").Type("8");
            hands.Go();
            EXPECT_SOON(given != mrNone);
            card.reject();
        });
        card.exec();
        EXPECT_EQ(given, GetParam() > 300 && !*typed ? mrYes : mrCancel);
    }
    EXPECT_TRUE(TTestUser::Sees(main, "nie wpisano nigdzie: 614243300; 7 szt; 8"));
}

/// Esc, Alt+N is one movement of the hand.
TEST_P(TQuestionHands, BehindEscapeAltAndALetterAnswersAtOnce)
{
    QVariantMap values{{"nazwa", ""}};
    TFormDialog card("Kontrahent");
    card.SetForm(Form{Field("nazwa", "&Nazwa:")}, ValuesOf(values));
    TModalResult given = mrNone;
    QObject::connect(new QShortcut(QKeySequence("Escape"), &card), &QShortcut::activated, [&] {
        TMessageDialog question("Czy chcesz zachować zmiany?", {}, mkYesNoCancel);
        QTimer::singleShot(5000, &question, [&] { question.done(mrCancel); });
        given = question.Ask();
    });
    Later(&card, [&] {
        TTestHands(GetParam()).Key("Escape").Key("alt+n").Go();
        EXPECT_SOON(given != mrNone);
        card.reject();
    });
    card.exec();
    EXPECT_EQ(given, mrNo);
}

/// There the answer "Nie" is meant for what is asked next.
TEST(QuestionHands, AltNAnswersNoQuestionBeforeAnOffer)
{
    const QScopedValueRollback printsNext(TMessageDialog::OfferFollows, true);
    TMessageDialog question("Czy chcesz przeliczać ceny zakupu?", {}, mkYesNo);
    Later(&question, [&] { TTestHands(600).Wait(600).Key("alt+n").Key("Return").Go(); });
    EXPECT_EQ(question.Ask(), mrYes);
}

TEST(QuestionHands, TheLetterOfNoIsTheSameThere)
{
    const QScopedValueRollback printsNext(TMessageDialog::OfferFollows, true);
    TMessageDialog question("Czy chcesz przeliczać ceny zakupu?", {}, mkYesNo);
    Later(&question, [&] { TTestHands(1000).Wait(1000).Key("n").Go(); });
    QTimer::singleShot(5000, &question, [&] { question.done(mrCancel); });
    EXPECT_EQ(question.Ask(), mrNo);
}

/// He hasn't seen that his goods were refused, and types the next ones.
TEST_P(TQuestionHands, WhatIsTypedBehindACommandThatAMessageHasTakenReplacesNothing)
{
    if (GetParam() > 300)
        return; // he has read it
    QVariantMap values{{"symbol", "KUT-001"}, {"nazwa", "Łańcuch"}};
    TFormDialog card("Towar");
    card.SetForm(Form{Field("symbol", "Symbol:"), Field("nazwa", "Nazwa:")}, ValuesOf(values));
    QObject::connect(new QShortcut(QKeySequence("Ctrl+F10"), &card), &QShortcut::activated, [&] {
        TMessageDialog("Istnieje towar o podanym symbolu.", {}, mkError).Ask();
        card.View()->GoTo("symbol");
    });
    Later(&card, [&] {
        TTestHands hands(GetParam());
        hands.Key("ctrl+F10").Wait(500).Key("ctrl+n").Key("Return").Type("ODK-004").Key("Tab").Wait(300);
        if (GetParam() < 300) // he still hasn't looked
            hands.Key("Tab").Type("Odkuwka").Key("Tab").Wait(300);
        hands.Go();
        card.View()->TakeOver();
        card.reject();
    });
    card.exec();
    EXPECT_EQ(values["symbol"], "KUT-001");
    EXPECT_EQ(values["nazwa"], "Łańcuch");
}

INSTANTIATE_TEST_SUITE_P(Pauses, TQuestionHands, testing::Values(0, 100, 300, 1000));

} // namespace
