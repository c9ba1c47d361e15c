#include <QFileDialog>
#include <QProgressBar>
#include <QtTest/QTest>

#include "framework/forms/TDefaultDBScreenApplication.h"
#include "framework/forms/TMessageDialog.h"

#include "framework/forms/TApplicationSupport_.h"
#include "platform/data/EError.h"
#include "platform/data/TDecimal.h"
#include "platform/forms/TApplication.h"
#include "support/TTestServer.h"
#include "support/TTestUser.h"

namespace {

class TDefaultDBScreenApplicationTest : public testing::Test
{
protected:
    TDefaultDBScreenApplication Service;
    IDBScreenApplication &Screen = Service;
    TTestUser User;

    /// What the user types over the value offered, and confirms.
    void Answer(const QString &text)
    {
        User.Expect([text](QDialog &dialog) {
            TTestUser::Type(dialog, text);
            TTestUser::Key(dialog, Qt::Key_Return);
        });
    }
    void Answer(Qt::Key key)
    {
        User.Expect([key](QDialog &dialog) { TTestUser::Key(dialog, key); });
    }
};

TEST_F(TDefaultDBScreenApplicationTest, ALetterIsGivenUpOnlyInWords)
{
    User.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "Szanowni Państwo");
        TTestUser::Press(dialog, "Anuluj");
        EXPECT_TRUE(dialog.isVisible());
        TTestUser::Key(dialog, Qt::Key_Escape);
    });
    for (const char *const answer : {"Anuluj", "Nie"})
        User.Expect([answer](QDialog &question) { TTestUser::Press(question, answer); });
    QString letter;
    EXPECT_FALSE(Screen.EditMemo(letter, "List"));
    EXPECT_EQ(letter, "");
}

TEST_F(TDefaultDBScreenApplicationTest, QuestionsAreAnsweredByEnterEscapeAndLetters)
{
    const struct
    {
        bool DefaultYes;
        Qt::Key Key;
        bool Answer;
    } cases[] = {
        {true, Qt::Key_Return, true}, {false, Qt::Key_Return, false}, {true, Qt::Key_Escape, false},
        {true, Qt::Key_N, false},     {false, Qt::Key_T, true},
    };
    for (const auto &one : cases) {
        User.Expect([&](QDialog &question) {
            if (one.Key >= Qt::Key_Escape)
                return TTestUser::Key(question, one.Key);
            // A letter of what is still being typed means nothing, nor does the first one of a new text.
            TTestUser::Key(question, one.Key);
            QTest::qWait(TMessageDialog::TypingPause + 50);
            TTestUser::Key(question, one.Key);
            TTestUser::Type(question, "owa 4");
            QTest::qWait(TMessageDialog::TypingPause + 50);
            EXPECT_TRUE(question.isVisible());
            TTestUser::Key(question, one.Key);
            EXPECT_TRUE(QTest::qWaitFor([&] { return !question.isVisible(); }));
        });
        const char *const question =
            one.DefaultYes ? "Czy przerwać odczyt?" : "Czy przerwać zapis?"; // each is new to him
        EXPECT_EQ(Screen.AskYesNo(question, one.DefaultYes), one.Answer) << one.Key;
    }
    User.Expect([](QDialog &dialog) {
        QTest::qWait(TMessageDialog::TypingPause + 50); // before he has read it, the keys are for something else
        TTestUser::Key(dialog, Qt::Key_Tab);
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_TRUE(Screen.AskYesNo("Czy przerwać proces?", false)); // the button with the focus, not the usual one
    Answer(Qt::Key_Escape);
    EXPECT_EQ(Screen.MessageBoxKind("Dokonano modyfikacji danych!", "Czy zachować?", mkYesNoCancel), mrCancel);
    Answer(Qt::Key_Escape);
    EXPECT_EQ(Screen.MessageBoxKind("Brak połączenia.", {}, mkRetry), mrCancel);
}

TEST_F(TDefaultDBScreenApplicationTest, AMessageStandsUntilWhoeverTypesOnLooksUp)
{
    Screen.ShowWarning({}); // a rule that has nothing to say
    User.Expect([](QDialog &message) {
        for (const char *const typed : {"Brama prz", "12", ""}) {
            TTestUser::Type(message, typed);
            TTestUser::Key(message, Qt::Key_Return);
        }
        EXPECT_TRUE(message.isVisible());
        QTest::qWait(TMessageDialog::TypingPause + 50);
        TTestUser::Key(message, Qt::Key_Return);
        EXPECT_FALSE(message.isVisible());
    });
    Screen.ShowWarning("Cena jest mniejsza od ceny zakupu.");
}

TEST_F(TDefaultDBScreenApplicationTest, AnErrorSaysWhatWentOnAndWhere)
{
    QObject module;
    module.setObjectName("DTowary");
    Screen.SetProcessInfo("Zapis karty towaru", &module);
    Screen.SetProcessInfo({}, &module);
    QTimer::singleShot(0, [&] {
        Screen.ProgressWait("Zapis");
        throw ESqlError(1062, "23000", "Taki symbol już jest.", "INSERT INTO TowrNg ...");
    });

    bool seen = false;
    User.Expect([&](QDialog &dialog) {
        for (const char *text : {"Taki symbol już jest.", "\"Zapis karty towaru\"", "\"DTowary\""})
            EXPECT_TRUE(TTestUser::Sees(dialog, text)) << text;
        EXPECT_FALSE(TTestUser::Sees(dialog, "INSERT INTO"));
        TTestUser::Press(dialog, "Szczegóły");
        EXPECT_TRUE(TTestUser::Sees(dialog, "INSERT INTO"));
        TTestUser::Press(dialog, "OK");
        seen = true;
    });
    for (int i = 0; i < 100 && !seen; ++i)
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    EXPECT_EQ(QApplication::activeModalWidget(), nullptr) << "the progress window of the failed work is still there";
}

TEST_F(TDefaultDBScreenApplicationTest, ValuesChangeOnlyWithOK)
{
    QString name = "Wzorzec 1";
    Answer("Moje ustawienia");
    EXPECT_TRUE(Screen.InputQuery("Zapisz profil jako...", "Podaj nazwę:", name));
    EXPECT_EQ(name, "Moje ustawienia");
    User.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "Inne");
        TTestUser::Press(dialog, "Anuluj");
    });
    EXPECT_FALSE(Screen.InputQuery("Zapisz profil jako...", "Podaj nazwę:", name));
    EXPECT_EQ(name, "Moje ustawienia");

    int copies = 1;
    Answer("3");
    EXPECT_TRUE(Screen.EditInteger(copies, "Liczba kopii"));
    EXPECT_EQ(copies, 3);

    TDecimal price;
    User.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "dwa złote");
        TTestUser::Key(dialog, Qt::Key_Return);
        EXPECT_TRUE(TTestUser::Sees(dialog, "to nie jest liczba"));
        dialog.findChild<QLineEdit *>()->selectAll();
        TTestUser::Type(dialog, "1 234,50");
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_TRUE(Screen.EditFloat(price));
    EXPECT_EQ(price, TDecimal::FromUnits(123450, 2));

    QDate day(2026, 12, 26);
    Answer("31.01");
    EXPECT_TRUE(Screen.EditDate("Data inwentaryzacji", day));
    const QDate today = QDate::currentDate();
    EXPECT_EQ(day, QDate(today.year() + (today.month() > 7), 1, 31)) << "the nearest one";

    day = today;
    User.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "32.13");
        TTestUser::Press(dialog, "Dzisiaj");
        TTestUser::Press(dialog, "OK");
    });
    EXPECT_TRUE(Screen.EditDate("Data inwentaryzacji", day));
    EXPECT_EQ(day, today);
}

TEST_F(TDefaultDBScreenApplicationTest, AFileIsProposedUnderTheWholeName)
{
    QString name = "Plan 1/2027";
    User.Expect([](QDialog &dialog) {
        EXPECT_TRUE(dynamic_cast<QFileDialog &>(dialog).selectedFiles().value(0).endsWith("/Plan 1_2027.xml"));
        dialog.reject();
    });
    EXPECT_FALSE(Screen.SaveFileDialog(name, "xml", "*.xml|*.xml"));
}

TEST_F(TDefaultDBScreenApplicationTest, AMonthIsFoundUnderAnyDateFormat)
{
    const QLocale polish;
    for (const QLocale &locale : {polish, QLocale(QLocale::English, QLocale::UnitedStates)}) {
        QLocale::setDefault(locale);
        QDate month;
        User.Expect([](QDialog &dialog) { TTestUser::Key(dialog, Qt::Key_F10, Qt::ControlModifier); });
        EXPECT_TRUE(Screen.ChooseYearMonth(month, {}, QDate(2026, 2, 28)));
        EXPECT_EQ(month, QDate(2026, 2, 1));
    }
    QLocale::setDefault(polish);
}

TEST_F(TDefaultDBScreenApplicationTest, WordsThatNoChoiceHasAreNamed)
{
    const TShownMain main;
    User.Expect([](QDialog &dialog) {
        for (const char *const value : {"303", "ENEA"}) {
            TTestUser::Type(dialog, value);
            TTestUser::Key(dialog, Qt::Key_Return);
        }
        TTestUser::Press(dialog, "Anuluj");
    });
    EXPECT_EQ(Screen.ChooseRadio("Wybierz rachunek", {"Podstawowy", "Walutowy"}, -1), -1);
    EXPECT_TRUE(TTestUser::Sees(main, "nie wpisano nigdzie: 303; ENEA"));
}

TEST_F(TDefaultDBScreenApplicationTest, ChoicesAreMadeByKeyboard)
{
    const QStringList ways = {"&Pozostaw", "&Usuń rozliczenia", "&Korekta"};
    Answer(Qt::Key_Return);
    EXPECT_EQ(Screen.ChooseRadio("Co z pozycjami?", ways, 7), 0);
    User.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_K, Qt::AltModifier);
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_EQ(Screen.ChooseRadio("Co z pozycjami?", ways, 1), 2);
    Answer(Qt::Key_Escape);
    EXPECT_EQ(Screen.ChooseRadio("Co z pozycjami?", ways, 1), -1);
    User.Expect([](QDialog &dialog) {
        // None is proposed, nor meant by a word that only begins like one.
        for (const Qt::Key key : {Qt::Key_Return, Qt::Key_P, Qt::Key_X, Qt::Key_Return, Qt::Key_Return})
            TTestUser::Key(dialog, key);
        ASSERT_TRUE(dialog.isVisible());
        TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_EQ(Screen.ChooseRadio("Co z pozycjami?", ways, -1), 0);

    QString name;
    User.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_EQ(Screen.ChooseRadioValues("Wybierz", "0=A\r\n\r\n2=B", name), 1);
    EXPECT_EQ(name, "2");

    QStringList roles = {"Odbiorca"};
    User.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Key(dialog, Qt::Key_Space);
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_TRUE(Screen.ChooseCheckList(roles, {"Dostawca", "Odbiorca", "Spedytor"}, "Kategorie"));
    EXPECT_EQ(roles, (QStringList{"Odbiorca", "Spedytor"}));
    User.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "Nowa blacha"); // for the window that he waits for
        TTestUser::Key(dialog, Qt::Key_Return); // is told
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_TRUE(Screen.ChooseCheckList(roles, {"Dostawca", "Odbiorca", "Spedytor"}, "Kategorie"));
    EXPECT_EQ(roles, (QStringList{"Odbiorca", "Spedytor"}));
}

TEST_F(TDefaultDBScreenApplicationTest, ReportsAreFoundInSubMenus)
{
    QMenu menu;
    menu.addAction("Faktura")->setData(1);
    menu.addAction("Ukryty")->setVisible(false);
    menu.addMenu("&Zestawienia")->addAction("Rejestr VAT")->setData(7);
    User.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Press(dialog, "Dalej >");
        TTestUser::Press(dialog, "< Wróć");
        TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Press(dialog, "Dalej >");
        TTestUser::Press(dialog, "Wybierz");
    });
    int tag = 0;
    EXPECT_TRUE(Screen.ChooseReportFromMenu(tag, &menu, {}, {}));
    EXPECT_EQ(tag, 7);

    User.Expect([](QDialog &dialog) {
        TTestUser::Key(dialog, Qt::Key_Down);
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_TRUE(Screen.ChooseReportFromList(tag, "Krótki=3;Pełny", {}, {}));
    EXPECT_EQ(tag, 1);
    EXPECT_FALSE(Screen.ChooseReportFromList(tag, "", {}, {}));
}

TEST_F(TDefaultDBScreenApplicationTest, LongWorkIsStoppedByItsButton)
{
    Screen.ProgressText("Nic nie ma");
    EXPECT_EQ(QApplication::activeModalWidget(), nullptr);

    Screen.ProgressStart(akRecycleFile, "Usuwanie");
    Screen.ProgressSetRange(1, 8);
    Screen.ProgressSetCancelVisible(true);
    QWidget &window = *QApplication::activeModalWidget();
    Screen.ProgressSetPosition(3, "Usuwam pozycję...");
    EXPECT_EQ(window.findChild<QProgressBar *>()->text(), " 3 z 8  (37 %)");
    EXPECT_FALSE(Screen.ProgressCancelled());

    // What was typed for another window does not stop it.
    TTestUser::Key(window, Qt::Key_Return);
    TTestUser::Key(window, Qt::Key_Space);
    EXPECT_FALSE(Screen.ProgressCancelled());
    TTestUser::Press(window, "Anuluj");
    EXPECT_TRUE(Screen.ProgressCancelled());
    EXPECT_TRUE(window.isVisible());
    Screen.ProgressSetCancelled(false); // the next piece of work
    TTestUser::Key(window, Qt::Key_A, Qt::AltModifier);
    EXPECT_TRUE(Screen.ProgressCancelled());
    Screen.ProgressEnd();
    EXPECT_EQ(QApplication::activeModalWidget(), nullptr);
}

/// Presses "Anuluj" as soon as he sees it. Timers rest while a statement is waited for, so he watches the painting.
class TImpatientUser : public QObject
{
public:
    TImpatientUser() { qApp->installEventFilter(this); }
    bool eventFilter(QObject *watched, QEvent *event) override
    {
        auto *const button = qobject_cast<QPushButton *>(watched);
        if (button && event->type() == QEvent::Paint && !std::exchange(Pressed, true))
            QMetaObject::invokeMethod(button, &QPushButton::click, Qt::QueuedConnection);
        return false;
    }
    bool Pressed = false;
};

TEST_F(TDefaultDBScreenApplicationTest, AStatementThatTakesLongCanBeGivenUp)
{
    TSQLConnection connection;
    connection.SetParams(TTestServer::Instance().Params());
    connection.SetStatementWait(Screen.StatementWait());
    connection.Open();
    int ticks = 0;
    QTimer timer;
    timer.callOnTimeout([&] { ++ticks; });
    timer.start(1);

    TImpatientUser user;
    QElapsedTimer taken;
    taken.start();
    EXPECT_THROW(connection.Select("SELECT SLEEP(20)"), ESqlError);
    EXPECT_TRUE(user.Pressed);
    EXPECT_LT(taken.elapsed(), 10000);
    EXPECT_EQ(ticks, 0) << "something else ran in the middle of the statement";
    EXPECT_EQ(QApplication::activeModalWidget(), nullptr);
}

TEST_F(TDefaultDBScreenApplicationTest, ProgramsRunWhileWindowsStayAlive)
{
    int ticks = 0;
    QTimer timer;
    timer.callOnTimeout([&] { ++ticks; });
    timer.start(10);
    EXPECT_EQ(Screen.RunAndWait("/bin/sh", {"-c", "sleep 0.2; exit 3"}), 3);
    EXPECT_GT(ticks, 3);
    EXPECT_EQ(Screen.RunAndWait("/nie/ma/takiego", {}), -1);
}

TEST_F(TDefaultDBScreenApplicationTest, NothingWaitsForTheUserDuringASave)
{
    TSQLConnection connection;
    connection.SetParams(TTestServer::Instance().Params());
    connection.Open();
    for (const bool commits : {true, false}) {
        bool told = false;
        User.Expect([&](QDialog &message) {
            told = TTestUser::Sees(message, "Stan poniżej minimum");
            EXPECT_FALSE(connection.InTransaction());
            TTestUser::Key(message, Qt::Key_Return);
        });
        {
            TSaveScope save(connection);
            Screen.ShowWarning("Stan poniżej minimum");
            QString text;
            EXPECT_THROW(Screen.AskYesNo("Czy mimo to zapisać?"), EError);
            EXPECT_THROW(Screen.EditString(text, "Powód"), EError);
            EXPECT_FALSE(told);
            if (commits)
                save.Commit();
        }
        EXPECT_TRUE(told);
    }
}

} // namespace
