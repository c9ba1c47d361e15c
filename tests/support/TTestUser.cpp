#include "TTestUser.h"

#include <QProgressBar>
#include <QWindow>
#include <QtTest/QTest>

#include "TTestServer.h"

#include "platform/data/TSqlText.h"

static QString Plain(QString text)
{
    return text.remove(QLatin1Char('&'));
}

TTestUser::TTestUser()
{
    qApp->installEventFilter(this);
}

TTestUser::~TTestUser()
{
    EXPECT_TRUE(FAnswers.empty()) << FAnswers.size() << " expected dialogs did not open";
}

void TTestUser::Expect(TAnswer answer)
{
    FAnswers.push_back(std::move(answer));
}

/// Progress windows go by themselves, unless they have turned into a report with an answer to give.
static bool WaitsForAnswer(const QDialog &dialog)
{
    const QList<QPushButton *> buttons = dialog.findChildren<QPushButton *>();
    return !dialog.findChild<QProgressBar *>() ||
           std::any_of(buttons.begin(), buttons.end(), [](const QPushButton *button) { return button->isDefault(); });
}

bool TTestUser::eventFilter(QObject *watched, QEvent *event)
{
    auto *const dialog = qobject_cast<QDialog *>(watched);
    if (dialog && event->type() == QEvent::Show && dialog->isModal() && WaitsForAnswer(*dialog))
        QTimer::singleShot(20, dialog, [this, dialog] { Meet(*dialog); });
    return false;
}

void TTestUser::TakePicture(QWidget &window)
{
    const QString folder = qEnvironmentVariable("TEST_PICTURES");
    if (folder.isEmpty())
        return;
    // As people see it: the program has had a moment to itself.
    QEventLoop idle;
    QTimer::singleShot(150, &idle, &QEventLoop::quit);
    idle.exec();
    static int number = 0;
    const QString test = testing::UnitTest::GetInstance()->current_test_info()->name();
    window.grab().save(QString("%1/%2-%3.png").arg(folder, test).arg(++number));
}

static std::string WordsOf(const QDialog &dialog)
{
    QStringList words{dialog.windowTitle()};
    for (const QWidget *const part : dialog.findChildren<QWidget *>())
        for (const char *const text : {"text", "plainText"})
            words += part->property(text).toString();
    words.removeAll({});
    return words.join(u'\n').left(500).toStdString();
}

void TTestUser::Meet(QDialog &dialog)
{
    if (dialog.cursor().shape() == Qt::BusyCursor) { // it shows first what is there already
        QTimer::singleShot(20, &dialog, [this, &dialog] { Meet(dialog); });
        return;
    }
    const QPointer<QDialog> open = &dialog;
    // Its shortcuts work only once it is in front.
    std::ignore = QTest::qWaitFor(
        [&] {
            return !open || !open->isVisible() || open->isActiveWindow() || QApplication::activeModalWidget() != open;
        },
        2000);
    if (!open)
        return;
    TakePicture(dialog);
    if (FAnswers.empty()) {
        ADD_FAILURE() << "nobody expected the dialog \"" << WordsOf(dialog) << '"';
        constexpr int patience = 20; // some come back until they are answered
        if (static int unexpected = 0; ++unexpected > patience)
            std::_Exit(1);
    } else {
        const TAnswer answer = std::move(FAnswers.front());
        FAnswers.pop_front();
        answer(dialog);
        if (!open || !open->isVisible())
            return;
        ADD_FAILURE() << "the dialog \"" << dialog.windowTitle().toStdString() << "\" was left open";
    }
    dialog.done(QDialog::Rejected);
}

void TTestUser::TurnTo(QWidget &window)
{
    window.show();
    window.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
    // Qt's widgets hear of it a moment after its windows.
    EXPECT_TRUE(QTest::qWaitFor([&] { return QApplication::activeWindow() == window.window(); }));
}

/// Where the keyboard leads: a list that has dropped down hears it first.
static QWidget *KeyboardOf(QWidget &window)
{
    if (QWidget *const popup = QApplication::activePopupWidget())
        return popup->focusWidget() ? popup->focusWidget() : popup;
    return window.focusWidget() ? window.focusWidget() : &window;
}

void TTestUser::Type(QWidget &window, const QString &text)
{
    // Qt's own helper knows no Polish letters.
    for (const QChar letter : text)
        QTest::sendKeyEvent(QTest::Click, KeyboardOf(window), Qt::Key_unknown, QString(letter), Qt::NoModifier);
}

void TTestUser::Key(QWidget &window, Qt::Key key, Qt::KeyboardModifiers modifiers)
{
    QTest::keyClick(KeyboardOf(window), key, modifiers);
}

/// Stories run a second time so: whatever the program keeps on the server for a window must stand again.
static void CutConnections()
{
    static const bool cuts = qEnvironmentVariableIsSet("TEST_CUTS_CONNECTIONS");
    if (!cuts)
        return;
    QTest::qWait(20); // the program has come to rest
    TTestServer::Instance().Administer("KILL USER verolan");
    QTest::qWait(20);
}

void TTestUser::Press(QWidget &window, const QString &caption)
{
    CutConnections();
    for (QAbstractButton *const button : window.findChildren<QAbstractButton *>())
        if (button->isVisible() && button->isEnabled() && Plain(button->text()) == Plain(caption))
            return QTest::mouseClick(button, Qt::LeftButton);
    ADD_FAILURE() << "there is no button \"" << caption.toStdString() << '"';
}

void TTestUser::Drop(QWidget &widget, const QMimeData &what)
{
    const QPoint place = widget.mapTo(widget.window(), widget.rect().center());
    const Qt::DropActions actions = Qt::CopyAction | Qt::MoveAction;
    QDragEnterEvent enter(place, actions, &what, Qt::LeftButton, {});
    QDragMoveEvent move(place, actions, &what, Qt::LeftButton, {});
    QDropEvent drop(place, actions, &what, Qt::LeftButton, {});
    for (QEvent *const event : std::initializer_list<QEvent *>{&enter, &move, &drop})
        QCoreApplication::sendEvent(widget.window()->windowHandle(), event);
}

bool TTestUser::Sees(const QWidget &window, const QString &text)
{
    for (const QWidget *const widget : window.findChildren<QWidget *>()) {
        const QString shown = widget->property("plainText").toString() + Plain(widget->property("text").toString());
        if (widget->isVisible() && shown.contains(text))
            return true;
    }
    return false;
}
