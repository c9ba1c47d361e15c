// Somebody presses keys at random in every window, and answers questions so. Errors of the program itself fail: a
// statement that the server doesn't understand, an unknown field, books out of order, a crash. It takes ten minutes and
// isn't run with the others. What he has done stands in the output, what he has saved in files beside the program:
//
//     MONKEY=7 build/release/tests/test_app app/Monkey_test.cpp

#include "TWalk.h"

#include <QFileDialog>
#include <QMenu>
#include <QRandomGenerator>

#include "platform/data/TSQLConnection.h"
#include "shell/places/AppCenter.h"
#include "shell/window/TFTesmarSubMain.h"
#include "support/TTestBooks.h"

namespace {

class TMonkey : public TWalker
{
public:
    TMonkey()
    {
        TApplication::ShowError = [](const std::exception &error) {
            EXPECT_FALSE(dynamic_cast<const EUnknownField *>(&error) || !dynamic_cast<const EError *>(&error))
                << error.what();
        };
        QObject::connect(&FMenus, &QTimer::timeout, [this] { ChooseInMenu(); });
        FMenus.start(30);
    }

    void Play(QWidget &window, int steps)
    {
        static const QStringList texts{"7", "12,5", "0", "-3", "100", "Abc", "a", "h", "1.12.2026", "8:15"};
        static const QStringList keys =
            QString("Return Return Tab Tab Tab Down Down Up Left Right F2 Space Del Backspace Esc Home End PgDown Menu "
                    "F4 F5 F6 F7 F8 F9 F12 Ins Shift+Tab Ctrl+N Ctrl+Del Ctrl+Return Ctrl+Down Ctrl+Up Ctrl+F10 Ctrl+S "
                    "Ctrl+C Ctrl+V Ctrl+T Ctrl+A Alt+Backspace Alt+D Alt+1 Alt+2 Alt+3 Alt+4")
                .split(u' ');
        const QPointer<QWidget> open = &window;
        for (int step = 0; open && open->isVisible() && step < steps; ++step) {
            FLeaves = false;
            if (Any(3) == 0) {
                const QString text = texts[Any(int(texts.size()))];
                Tell('"' + text + '"');
                TTestUser::Type(window, text);
            } else {
                const QString key = keys[Any(int(keys.size()))];
                Tell(key);
                const QKeyCombination combination = QKeySequence(key)[0];
                TTestUser::Key(window, combination.key(), combination.keyboardModifiers());
            }
            if (Any(2))
                QCoreApplication::processEvents();
            if (Any(20) == 0)
                QTest::qWait(Any(400));
        }
    }

    void LookAt(QWidget &window) override
    {
        if (qobject_cast<QFileDialog *>(&window)) // he would delete what he finds there
            return;
        constexpr int deepest = 5, patience = 50;
        const QScopedValueRollback deeper(FDepth, FDepth + 1);
        Tell('[' + window.windowTitle());
        window.activateWindow();
        QTest::qWait(20);
        if (FDepth <= deepest)
            Play(window, patience / FDepth);
        FLeaves = true;
        Tell("]");
    }

protected:
    void Heard(const QString &, TMessageKind) override {}
    void Measure(QWidget &) override {}
    bool AskYesNo(const QString &, bool) override { return FLeaves || Any(3) > 0; }
    TModalResult MessageBoxKind(const QString &, const QString &, TMessageKind) override
    {
        return FLeaves || Any(2) ? mrNo : mrYes;
    }

private:
    int Any(int below) { return int(FDice.bounded(below)); }
    static void Tell(const QString &what) { std::cerr << what.toStdString() << ' '; }

    void ChooseInMenu()
    {
        auto *const menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
        if (!menu)
            return;
        static const QRegularExpression ends("^(Zako|Wylog)");
        const QAction *const action = menu->activeAction();
        const QString name = action ? action->text().remove(u'&') : QString();
        const Qt::Key key = Any(3)                               ? Qt::Key_Down
                            : Any(3) == 0 || name.contains(ends) ? Qt::Key_Escape
                                                                 : Qt::Key_Return;
        if (key == Qt::Key_Return)
            Tell('<' + name + '>');
        QTest::keyClick(menu, key);
    }

    QRandomGenerator FDice{quint32(qEnvironmentVariableIntValue("MONKEY"))};
    QTimer FMenus;
    int FDepth = 0;
    bool FLeaves = false; // and gives up what he has typed
};

class TMonkeys : public TWalk<TMonkey>
{
protected:
    TMonkeys()
    {
        TSQLConnection *const connection = SqlWork->GetConnection();
        QObject::disconnect(connection, &TSQLConnection::StatementFailed, nullptr, nullptr);
        QObject::connect(connection, &TSQLConnection::StatementFailed, [](const ESqlError &error) {
            constexpr int duplicateKey = 1062;
            EXPECT_TRUE(error.Code == duplicateKey || error.SqlState == "45000") // refused in words
                << error.ServerText.toStdString() << '\n'
                << error.Statement.toStdString();
        });
    }
};

TEST_F(TMonkeys, PlayInEveryWindow)
{
    if (!qEnvironmentVariableIsSet("MONKEY"))
        GTEST_SKIP();
    for (const TAppNode &node : QList(AppCenter->Nodes())) {
        if (!node.NewWindow)
            continue;
        std::cerr << "\n=== " << qPrintable(node.Caption) << '\n';
        Step(node.Caption, [&] {
            FTesmarSubMain->OpenSysId(node.SysId);
            TTestUser::TurnTo(*FTesmarSubMain);
            constexpr int patience = 150;
            Walker.Play(*FTesmarSubMain, patience);
        });
        ExpectBooksInOrder();
    }
}

} // namespace
