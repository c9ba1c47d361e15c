#include "TWalk.h"

#include <QFileDialog>
#include <QLineEdit>
#include <QMenu>
#include <QRandomGenerator>

#include <csignal>
#include <typeinfo>

#include "platform/data/EError.h"
#include "platform/data/TSQLConnection.h"
#include "shell/places/AppCenter.h"
#include "shell/window/TFTesmarSubMain.h"
#include "support/TTestBooks.h"

namespace {

QRandomGenerator Dice;
QStringList Trail;

int Any(int below) { return int(Dice.bounded(below)); }

class TMonkey : public TWalker
{
public:
    TMonkey()
    {
        QObject::connect(&Menus, &QTimer::timeout, [this] { PlayMenu(); });
        Menus.start(30);
        TApplication::ShowError = [](const std::exception &error) {
            if (!dynamic_cast<const EError *>(&error) || dynamic_cast<const EUnknownField *>(&error))
                std::cerr << "STRANGE " << typeid(error).name() << ' ' << error.what() << "\n  "
                          << qPrintable(Trail.join(" ")) << std::endl;
        };
    }
    int Depth = 0;
    QTimer Menus;

    void PlayMenu()
    {
        auto *const menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
        if (!menu)
            return;
        static const QRegularExpression leaves("Zako|Wylog|Zamknij prog|Uruchom pono");
        const QAction *const action = menu->activeAction();
        const Qt::Key key = Any(3) ? Qt::Key_Down : Any(3) == 0 ? Qt::Key_Escape : Qt::Key_Return;
        if (key == Qt::Key_Return && action && (action->text().remove('&').contains(leaves)))
            return;
        if (key == Qt::Key_Return && action)
            Trail += "<" + action->text() + ">";
        QTest::keyClick(menu, key);
    }

    void Play(QWidget &window, int steps)
    {
        static const std::pair<Qt::Key, Qt::KeyboardModifiers> keys[] = {
            {Qt::Key_Return, {}},   {Qt::Key_Return, {}},          {Qt::Key_Tab, {}},
            {Qt::Key_Tab, {}},      {Qt::Key_Tab, {}},             {Qt::Key_Down, {}},
            {Qt::Key_Down, {}},     {Qt::Key_Up, {}},              {Qt::Key_Right, {}},
            {Qt::Key_Left, {}},     {Qt::Key_F2, {}},              {Qt::Key_Space, {}},
            {Qt::Key_Delete, {}},   {Qt::Key_Backspace, {}},       {Qt::Key_Escape, {}},
            {Qt::Key_Home, {}},     {Qt::Key_End, {}},             {Qt::Key_F4, {}},
            {Qt::Key_F5, {}}, {Qt::Key_Menu, {}}, {Qt::Key_D, Qt::AltModifier},       {Qt::Key_F6, {}},              {Qt::Key_F7, {}},
            {Qt::Key_F8, {}},       {Qt::Key_F9, {}},              {Qt::Key_F12, {}},
            {Qt::Key_Insert, {}},   {Qt::Key_PageDown, {}},        {Qt::Key_Backtab, Qt::ShiftModifier},
            {Qt::Key_N, Qt::ControlModifier},      {Qt::Key_Delete, Qt::ControlModifier},
            {Qt::Key_Return, Qt::ControlModifier}, {Qt::Key_Down, Qt::ControlModifier},
            {Qt::Key_Up, Qt::ControlModifier},     {Qt::Key_F10, Qt::ControlModifier},
            {Qt::Key_S, Qt::ControlModifier},      {Qt::Key_C, Qt::ControlModifier},
            {Qt::Key_V, Qt::ControlModifier},      {Qt::Key_T, Qt::ControlModifier},
            {Qt::Key_A, Qt::ControlModifier},      {Qt::Key_Backspace, Qt::AltModifier},
            {Qt::Key_1, Qt::AltModifier},          {Qt::Key_2, Qt::AltModifier},
            {Qt::Key_3, Qt::AltModifier},          {Qt::Key_4, Qt::AltModifier}};
        static const char *const texts[] = {"7", "12,5", "0", "-3", "100", "Abc", "a", "h", "m", "1.12.2026", "8:15", "1", "2", "st"};
        const QPointer<QWidget> open = &window;
        for (int step = 0; open && open->isVisible() && step < steps; ++step) {
            if (Any(3) == 0) {
                const QString text = texts[Any(std::size(texts))];
                Trail += '"' + text + '"';
                TTestUser::Type(window, text);
            } else {
                const auto &[key, modifiers] = keys[Any(std::size(keys))];
                Trail += QKeySequence(key | modifiers).toString();
                TTestUser::Key(window, key, modifiers);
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
        const QScopedValueRollback deeper(Depth, Depth + 1);
        Trail += "[" + window.windowTitle() + "]";
        const QPointer<QWidget> open = &window;
        if (Depth < 6) {
            window.activateWindow();
            std::ignore = QTest::qWaitFor([&] { return !open || open->isActiveWindow() || !open->isVisible(); }, 1000);
            Play(window, 50 / Depth);
        }
        Trail += "[/]";
    }

protected:
    void Heard(const QString &, TMessageKind) override {}
    void Measure(QWidget &) override {}
    bool AskYesNo(const QString &text, bool) override
    {
        const bool yes = Any(3);
        Trail += QString("{%1? %2}").arg(text.left(40)).arg(yes);
        return yes;
    }
    TModalResult MessageBoxKind(const QString &text, const QString &, TMessageKind) override
    {
        const TModalResult answers[] = {mrYes, mrNo, mrCancel};
        const int answer = Any(3);
        Trail += QString("{%1: %2}").arg(text.left(40)).arg(answer);
        return answers[answer];
    }
    void ShowErrorReport(const QString &text, const std::exception *error) override
    {
        std::cerr << "REPORT " << qPrintable(text.left(300)) << (error ? error->what() : "") << "\n  "
                  << qPrintable(Trail.join(" ")) << std::endl;
    }
};

class TMonkeys : public TWalk<TMonkey>
{
};

TEST_F(TMonkeys, Play)
{
    std::signal(SIGSEGV, [](int) {
        std::cerr << "CRASH " << qPrintable(Trail.join(" ")) << std::endl;
        std::ignore = std::system(
            ("gdb -p " + std::to_string(QCoreApplication::applicationPid()) + " -batch -ex bt 2>/dev/null | grep '^#' >&2")
                .c_str());
        std::_Exit(9);
    });
    std::signal(SIGABRT, [](int) { std::raise(SIGSEGV); });
    const int seed = qEnvironmentVariableIntValue("SEED");
    Dice = QRandomGenerator(seed);
    QObject::disconnect(SqlWork->GetConnection(), &TSQLConnection::StatementFailed, nullptr, nullptr);
    QObject::connect(SqlWork->GetConnection(), &TSQLConnection::StatementFailed, [](const ESqlError &error) {
        if (error.Code != 1062 && error.SqlState != "45000")
            std::cerr << "SQL " << error.Code << ' ' << qPrintable(error.ServerText.left(300)) << "\n "
                      << qPrintable(error.Statement.left(500)) << "\n  " << qPrintable(Trail.join(" ")) << std::endl;
    });
    const QList<TAppNode> nodes = AppCenter->Nodes();
    for (int turn = 0; turn < nodes.size(); ++turn) {
        const TAppNode &node = nodes[(turn * 7 + seed) % nodes.size()];
        if (!node.NewWindow)
            continue;
        Trail = {QString("SEED %1 %2 %3:").arg(seed).arg(node.SysId).arg(node.Caption)};
        std::cerr << "NODE " << qPrintable(Trail[0]) << std::endl;
        Step("opening", [&] { FTesmarSubMain->OpenSysId(node.SysId); });
        TTestUser::TurnTo(*FTesmarSubMain);
        Step("play", [&] { Walker.Play(*FTesmarSubMain, 150); });
        const auto failures = [] {
            return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count();
        };
        const int before = failures();
        ExpectBooksInOrder();
        if (failures() > before) {
            std::cerr << "BOOKS " << qPrintable(Trail.join(" ")) << std::endl;
            break;
        }
    }
}

} // namespace
