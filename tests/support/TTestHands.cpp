#include "TTestHands.h"

#include <QGuiApplication>
#include <QStyleHints>
#include <QWidget>

#include <csignal>
#include <sys/prctl.h>

#include "Waits.h"

static void Start(QProcess &process, const QString &program, const QStringList &arguments)
{
    process.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGKILL); });
    process.start(program, arguments);
    if (!process.waitForStarted())
        qFatal("%s is missing", qPrintable(program));
}

/// Which it says once it is there
static QByteArray FirstWord(QProcess &process)
{
    while (!process.canReadLine())
        if (!process.waitForReadyRead(60'000))
            qFatal("%s: %s", qPrintable(process.program()), process.readAllStandardError().constData());
    return process.readLine().trimmed();
}

TRealScreen::TRealScreen()
{
    Start(FScreen, "Xvfb", {"-displayfd", "1", "-screen", "0", "1600x1000x24", "-nolisten", "tcp", "-noreset"});
    qputenv("DISPLAY", ":" + FirstWord(FScreen));
    qputenv("QT_QPA_PLATFORM", "xcb");
    Start(FWindows, "openbox", {"--startup", "echo ready"});
    FirstWord(FWindows);
}

TRealScreen::~TRealScreen()
{
    for (QProcess *const process : {&FWindows, &FScreen}) {
        process->kill();
        process->waitForFinished();
    }
}

/// Nobody clicks into a window that he hasn't seen: where the hands before have clicked it takes none so soon.
TTestHands::TTestHands(int pause) : FPause(pause)
{
    Wait(QGuiApplication::styleHints()->mouseDoubleClickInterval());
}

TTestHands &TTestHands::Do(const QStringList &what)
{
    FOrders += what;
    return FPause > 0 ? Wait(FPause) : *this;
}

TTestHands &TTestHands::Wait(int milliseconds)
{
    FOrders += {"sleep", QString::number(milliseconds / 1000.0)};
    return *this;
}

TTestHands &TTestHands::Move(const QWidget &widget, QPoint place)
{
    const QPoint on = widget.mapToGlobal(place == QPoint(-1, -1) ? widget.rect().center() : place);
    FOrders += {"mousemove", QString::number(on.x()), QString::number(on.y())};
    return *this;
}

TTestHands &TTestHands::Click(const QWidget &widget, QPoint place)
{
    return Move(widget, place).Do({"click", "1"});
}

TTestHands &TTestHands::DoubleClick(const QWidget &widget, QPoint place)
{
    return Move(widget, place).Do({"click", "--repeat", "2", "--delay", "70", "1"});
}

TTestHands &TTestHands::RightClick(const QWidget &widget, QPoint place)
{
    return Move(widget, place).Do({"click", "3"});
}

TTestHands &TTestHands::Drag(const QWidget &widget, QPoint from, QPoint to)
{
    Move(widget, from).FOrders += {"mousedown", "1"};
    Move(widget, (from + to) / 2);
    return Move(widget, to).Do({"mouseup", "1"});
}

TTestHands &TTestHands::Type(const QString &text)
{
    return Do({"type", "--delay", "20", "--args", "1", text});
}

TTestHands &TTestHands::Key(const QString &key)
{
    return Do({"key", key});
}

TTestHands &TTestHands::Hold(const QString &key, int milliseconds)
{
    FOrders += {"keydown", key};
    return Wait(milliseconds).Do({"keyup", key});
}

void TTestHands::Go()
{
    QProcess hands;
    hands.setProcessChannelMode(QProcess::ForwardedChannels);
    Start(hands, "xdotool", std::exchange(FOrders, {}));
    EXPECT_SOON(hands.state() == QProcess::NotRunning);
    QTest::qWait(50); // the screen's last word is still on its way
}
