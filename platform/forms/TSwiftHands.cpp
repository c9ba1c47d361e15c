#include "TSwiftHands.h"

#include <QAbstractButton>
#include <QAbstractEventDispatcher>
#include <QAbstractItemView>
#include <QApplication>
#include <QCheckBox>
#include <QClipboard>
#include <QComboBox>
#include <QDialog>
#include <QHeaderView>
#include <QLineEdit>
#include <QMenu>
#include <QMimeData>
#include <QMouseEvent>
#include <QStyleHints>
#include <QThread>
#include <QWindow>

#include "DroppedDown.h"
#include "PressedCell.h"
#include "Signs.h"
#include "TDBGridMT.h"
#include "TFieldNote.h"
#include "TFormView.h"
#include "TModalResult.h"
#include "TViewSearch.h"
#include "TypedRow.h"

QT_BEGIN_NAMESPACE
/// As the window system gives them, with the shortcuts that they mean; Qt's own tests type by it.
Q_GUI_EXPORT void qt_handleKeyEvent(QWindow *window, QEvent::Type type, int key, Qt::KeyboardModifiers modifiers,
                                    const QString &text, bool isRepeated, ushort count);
QT_END_NAMESPACE

/// Whoever waits that long has forgotten what he typed.
constexpr int Remembered = 10000;

/// Nobody has read anything before.
constexpr int Glance = 300;

/// And nobody who ends each value on his paper by Enter has looked up from it before.
constexpr int Reading = 700;

/// Enter would give an answer. Where there is something to type or to tick, the keys were meant for it.
static bool IsQuestion(const QWidget &window)
{
    const QWidget *const focus = window.focusWidget();
    return qobject_cast<const QAbstractButton *>(focus) && !qobject_cast<const QCheckBox *>(focus);
}

static bool IsEnter(int key)
{
    return key == Qt::Key_Return || key == Qt::Key_Enter;
}

/// A window that shows that work goes on, and leaves by itself: keys wait for whatever comes then.
static bool IsPassing(const QWidget *window)
{
    return window && window->property(Signs::Passing).toBool();
}

/// Told about what somebody has just chosen, who goes on with his paper until he looks up (`Signs::Remark`): what he
/// types waits for the window below.
static bool IsRemark(const QWidget *window)
{
    return window && window->property(Signs::Remark).toBool();
}

/// Tool tips come and go without anybody meaning them.
static bool IsOwnWindow(const QWidget &widget)
{
    return widget.isWindow() && widget.windowType() != Qt::ToolTip;
}

/// The keyboard is where it stays for now.
static bool IsSettled()
{
    const QWindow *const focus = QGuiApplication::focusWindow();
    const QWidget *const modal = QApplication::activeModalWidget();
    if (QApplication::activePopupWidget())
        return true;
    return focus && focus->isVisible() && (!modal || focus == modal->windowHandle());
}

/// What has come from the window system, also when Qt takes it for known because it is busy with its neighbours.
static void ProcessEvents(QEventLoop::ProcessEventsFlags which)
{
    QAbstractEventDispatcher::instance()->wakeUp();
    QCoreApplication::processEvents(which | QEventLoop::X11ExcludeTimers | QEventLoop::ExcludeSocketNotifiers);
}

/// From the window above it that is about to close. Until the desktop has chosen a successor, keys would go nowhere.
static void TakeKeyboard(QWindow &window)
{
    if (const QWindow *const closing = QGuiApplication::focusWindow(); closing && closing->transientParent() == &window)
        window.requestActivate();
}

TSwiftHands::TSwiftHands()
{
    FDelivery.setSingleShot(true);
    FDelivery.callOnTimeout(this, &TSwiftHands::Deliver);
    connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, this,
            [this] { FGiven = 0; });
    // Whoever comes back to a word that a question has cut off sees that he types it anew.
    connect(qApp, &QApplication::focusChanged, this, [this](QWidget *, QWidget *now) {
        if (now && !qobject_cast<QAbstractButton *>(now) && std::exchange(FIsCut, false) &&
            qobject_cast<QLineEdit *>(now))
            SelectText(now);
    });
}

/// Since log-on nothing was copied, or the program is gone that had it. Qt would end this one too, or take away what is
/// selected.
static bool PastesNothing(const QEvent &event)
{
    const bool isKey =
        event.type() == QEvent::KeyPress && static_cast<const QKeyEvent &>(event).matches(QKeySequence::Paste);
    const bool isClick = event.type() == QEvent::MouseButtonRelease &&
                         static_cast<const QMouseEvent &>(event).button() == Qt::MiddleButton;
    if (!isKey && !isClick)
        return false;
    const QMimeData *const copied =
        QApplication::clipboard()->mimeData(isKey ? QClipboard::Clipboard : QClipboard::Selection);
    return !copied || copied->formats().isEmpty() ||
           (isKey && qobject_cast<QLineEdit *>(QApplication::focusWidget()) && copied->text().isEmpty());
}

bool TSwiftHands::Keeps(QObject *receiver, QEvent *event)
{
    if (event->type() == QEvent::Hide && receiver->isWidgetType() && IsOwnWindow(*static_cast<QWidget *>(receiver))) {
        WindowChanged();
        if (IsPassing(static_cast<QWidget *>(receiver)) || IsRemark(static_cast<QWidget *>(receiver)))
            FFirstKey.start(); // he has seen why he waits, and counts on the rest of his word
        if (IsRemark(static_cast<QWidget *>(receiver)))
            FBeside.invalidate();
        if (IsRemark(static_cast<QWidget *>(receiver)) && static_cast<QDialog *>(receiver)->result() == mrCancel)
            receiver->setProperty(Signs::Unseen, GiveUpKeys()); // what they were for isn't there
        FIsBehindRemark |= IsRemark(static_cast<QWidget *>(receiver)) && !FKeys.isEmpty();
    }
    if (event->type() == QEvent::WindowUnblocked && receiver->isWindowType())
        TakeKeyboard(*static_cast<QWindow *>(receiver));
    if (!receiver->isWindowType() || !event->spontaneous())
        return false;
    const auto &window = *static_cast<const QWindow *>(receiver);
    switch (event->type()) {
    case QEvent::ShortcutOverride:
    case QEvent::KeyPress:
    case QEvent::KeyRelease:
        return KeepsKey(window, *static_cast<QKeyEvent *>(event)) || PastesNothing(*event);
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseButtonRelease:
    case QEvent::MouseMove:
        return KeepsMouse(window, *static_cast<const QMouseEvent *>(event)) || PastesNothing(*event);
    case QEvent::Wheel:
        return FOpens;
    case QEvent::Close:
        event->setAccepted(!FOpens);
        return FOpens;
    default:
        return false;
    }
}

// Keys

/// In a card one Enter chooses and goes on, as from a list of suggestions.
static bool LeadsOnFrom(const QWidget &list)
{
    const auto *const field = qobject_cast<const QComboBox *>(list.parentWidget());
    return field && EnterLeadsOn(field) && !qobject_cast<QAbstractItemView *>(field->parentWidget()->parentWidget());
}

static bool IsCalled(const QWidget *question)
{
    return question->property(Signs::Called).toBool();
}

/// Enter and Tab take a row of the list that a typed text has opened, since it goes with several.
static bool TakesFound(const QWidget *list, int key)
{
    return list->property(Signs::Found).toBool() && QList{Qt::Key_Return, Qt::Key_Enter, Qt::Key_Tab}.contains(key);
}

/// Letters may be the answer to what their command asks, and another Escape leaves all as it is.
static bool MayAnswer(int key, const QString &text)
{
    return key == Qt::Key_Escape || (!text.isEmpty() && text.front().isPrint() && key != Qt::Key_Space);
}

bool IsCommand(int key, Qt::KeyboardModifiers modifiers)
{
    return modifiers.testFlag(Qt::ControlModifier) || (key >= Qt::Key_F1 && key <= Qt::Key_F35);
}

bool IsForBelow(const QWidget &question, int key, Qt::KeyboardModifiers modifiers)
{
    const QKeySequence letter(Qt::ALT | Qt::Key(key));
    const auto isAnswer = [&](const QAbstractButton *one) { return QKeySequence::mnemonic(one->text()) == letter; };
    return IsCommand(key, modifiers) || (modifiers == Qt::AltModifier && !IsModifier(key) &&
                                         std::ranges::none_of(question.findChildren<QAbstractButton *>(), isAnswer));
}

/// Whoever goes on with his next command, or to the next row, wants nothing of it.
bool IsDeclined(const QWidget &question, int key, Qt::KeyboardModifiers modifiers)
{
    return question.property(Signs::Offers).toBool() &&
           (IsForBelow(question, key, modifiers) || key == Qt::Key_Up || key == Qt::Key_Down);
}

/// A text, and "; " behind it when a key has led on.
static QString WithKey(const QString &typed, int key, Qt::KeyboardModifiers modifiers, const QString &text)
{
    const bool isText =
        !text.isEmpty() && text.front().isPrint() && !(modifiers & (Qt::ControlModifier | Qt::AltModifier));
    const bool endsValue = !isText && !IsModifier(key) && !typed.isEmpty() && !typed.endsWith(u' ');
    return typed + (isText ? text : endsValue ? QStringLiteral("; ") : QString());
}

/// What was typed before anybody saw the question is told behind it, value by value (`Signs::Unseen`).
static void NoteTyped(QWidget &question, int key, Qt::KeyboardModifiers modifiers, const QString &text)
{
    question.setProperty(Signs::Unseen, WithKey(question.property(Signs::Unseen).toString(), key, modifiers, text));
}

/// Who clicks on what stands behind a window looks there, and goes on there by Enter. Once he has typed something, each
/// Enter belongs to that until he pauses, clicks or gives a command. Behind a remark all of it would come where he was
/// before his click.
bool TSwiftHands::IsForBeside(const QWidget &modal, const QKeyEvent &key)
{
    constexpr int pause = 2000;
    const bool isText = UseOf(key) == kuText, isEnter = IsPlainEnter(key);
    if (!FBeside.isValid() || UseOf(key) == kuModifier || key.type() == QEvent::KeyRelease)
        return false;
    if (IsRemark(&modal))
        return !IsReadBy(key);
    if (FBeside.hasExpired(isText || FGoesOnBeside ? pause : Reading) || !IsQuestion(modal) || !(isText || isEnter)) {
        FBeside.invalidate();
        return false;
    }
    FGoesOnBeside |= isText;
    FBeside.start();
    return isEnter;
}

/// Keys that were given to a window before it closed, or before another one opened above it.
bool TSwiftHands::KeepsKey(const QWindow &window, QKeyEvent &key)
{
    FTyped |= key.type() == QEvent::KeyPress;
    const std::tuple before(FIsCommand, FIsNext, FIsNew);
    if (key.type() != QEvent::KeyRelease && UseOf(key) != kuModifier) {
        FIsBehindNext = key.type() == QEvent::ShortcutOverride ? FIsNext : FIsBehindNext;
        FIsEscape = key.key() == Qt::Key_Escape;
        FIsCommand = FIsEscape || (key.modifiers() & (Qt::ControlModifier | Qt::AltModifier));
        const bool isWithControl = key.modifiers().testFlag(Qt::ControlModifier);
        FIsNext = isWithControl && (key.key() == Qt::Key_Up || key.key() == Qt::Key_Down);
        FIsNew = isWithControl && key.key() == Qt::Key_N;
    }
    // An open menu would swallow a command, and what is typed for its window would choose in the menu.
    if (key.type() == QEvent::ShortcutOverride && IsCommand(key.key(), key.modifiers()) && !IsModifier(key.key()))
        while (auto *const menu = qobject_cast<QMenu *>(QApplication::activePopupWidget()))
            menu->close();
    // Qt's drop-down lists take Enter while shortcuts are looked up: the key itself would confirm the window below.
    if (key.type() == QEvent::ShortcutOverride)
        FList = QApplication::activePopupWidget();
    const bool isTaken =
        key.type() == QEvent::KeyPress && FList && !FList->isVisible() && IsPlainEnter(key) && !LeadsOnFrom(*FList);
    if (key.nativeScanCode() == 0) // typed by the program, as below
        return isTaken || HasLedOn(key);
    FGives = false;
    if (key.type() != QEvent::KeyPress) // which follows the question about shortcuts
        --FGiven;
    QWidget *const modal = QApplication::activeModalWidget();
    // Something about the value that he has just typed, and no command of his has led to it.
    const bool isTold = modal && modal->property(Signs::Tells).toBool() && !IsCalled(modal);
    const bool isMissed = modal && IsForBeside(*modal, key);
    const bool isFound = modal && TakesFound(modal, key.key());
    const qint64 toRead = isFound || (isTold && IsPlainEnter(key)) ? Reading : Glance;
    const bool isUnseen = isMissed || (modal && modal == FQuestion && !FAsked.hasExpired(toRead) &&
                                       (isFound || !modal->property(Signs::Found).toBool()));
    if (isTaken || (isUnseen && !(IsCalled(modal) && MayAnswer(key.key(), key.text())) &&
                    !(UseOf(key) != kuModifier && IsDeclined(*modal, key.key(), key.modifiers())))) {
        key.accept();
        if (key.type() != QEvent::KeyRelease && UseOf(key) != kuModifier)
            FAsked.start(); // the rest of what was typed at one go is no answer either
        if (key.type() == QEvent::KeyPress && UseOf(key) == kuText)
            FIsCut = true;
        if (isUnseen && key.type() == QEvent::KeyPress)
            NoteTyped(*modal, key.key(), key.modifiers(), key.text());
        if (isUnseen && UseOf(key) != kuModifier && key.modifiers().testFlag(Qt::ControlModifier))
            modal->setProperty(Signs::Missed, QDateTime::currentDateTime()); // a command
        return true;
    }
    if (key.type() != QEvent::KeyRelease)
        FQuestion = nullptr; // it has been read
    // A question that is answered goes by itself, too, and has nothing to stop.
    const bool isQuestion = modal && modal->property(Signs::Keeps).isValid();
    const bool stopsWork = !isQuestion && (key.key() == Qt::Key_Escape || key.modifiers().testFlag(Qt::AltModifier));
    const bool waits = IsRemark(modal)    ? !IsReadBy(key)
                       : IsPassing(modal) ? !stopsWork
                                          : FOpens || !FKeys.isEmpty() || !window.isVisible();
    if (!waits)
        return HasLedOn(key);
    std::tie(FIsCommand, FIsNext, FIsNew) = before; // till it is given to a window
    key.accept();
    if (key.type() == QEvent::ShortcutOverride)
        return true; // the key itself follows
    if (FKeys.isEmpty())
        FFirstKey.start();
    FKeys += TKey{key.type(), key.key(), key.modifiers(), key.text(), key.isAutoRepeat()};
    FDelivery.start(0);
    return true;
}

/// They go nowhere, and that is told behind what was so before.
QString TSwiftHands::GiveUpKeys(QString typed)
{
    for (const TKey &key : std::exchange(FKeys, {}))
        if (key.Type == QEvent::KeyPress)
            typed = WithKey(typed, key.Key, key.Modifiers, key.Text);
    return typed;
}

const TSwiftHands::TKey *TSwiftHands::LastTyped() const
{
    const auto last = std::find_if(FKeys.crbegin(), FKeys.crend(), [](const TKey &key) {
        return key.Type == QEvent::KeyPress && !IsModifier(key.Key);
    });
    return last == FKeys.crend() ? nullptr : &*last;
}

/// The Enter that confirms a remark: behind a pause, in which nobody was in the middle of a value.
bool TSwiftHands::IsReadBy(const QKeyEvent &key)
{
    const TKey *const last = LastTyped();
    if (!last && IsPlainEnter(key) && QApplication::activeModalWidget()->property(Signs::Known).toBool())
        return true;
    const bool isWithinValue = last && !last->Text.isEmpty() && last->Text.front().isPrint();
    if ((IsPlainEnter(key) || key.key() == Qt::Key_Escape) && FAsked.hasExpired(isWithinValue ? 2 * Reading : Reading))
        return true;
    if (key.type() == QEvent::KeyPress)
        FAsked.start();
    return false;
}

/// In which somebody types, or in a cell of it.
static const TDBGridMT *TableInUse()
{
    const TDBGridMT *table = nullptr;
    for (const QWidget *widget = QApplication::focusWidget(); widget && !table; widget = widget->parentWidget())
        table = qobject_cast<const TDBGridMT *>(widget);
    return table;
}

/// Down has taken the only value that was left in a cell's list, and has led along the row: Enter, by which others are
/// taken, leads no further. Nor does one by which somebody saves each record on his way, where there was nothing to
/// ask. Behind a record passed over it may lead over a value of the next one, but where he types only one in each.
bool TSwiftHands::HasLedOn(const QKeyEvent &key)
{
    if (key.type() != QEvent::KeyPress || UseOf(key) == kuModifier)
        return false;
    const TDBGridMT *const table = TableInUse();
    if (std::exchange(FIsBehindNext, false)) {
        const QWidget *const modal = QApplication::activeModalWidget();
        const bool asks = modal && modal->property(Signs::Keeps).toBool(), hasTyped = std::exchange(FHasTyped, false),
                   isThere = modal && modal->property(Signs::ShowsNext).toBool(), // and no row of this one
            expectsIt = isThere && hasTyped;
        if (IsPlainEnter(key) && FSavesByEnter && isThere) {
            if (hasTyped || modal->property(Signs::TypesOne).toBool())
                return true;
            if (!table || !IsNewAndEmpty(table->DataSet())) // where he takes what it begins with
                HoldTypingIn(*modal);
        }
        if (expectsIt || asks)
            FSavesByEnter = IsPlainEnter(key) && asks;
    }
    FHasTyped |= ChangesText(key);
    const QModelIndex cell = table ? table->currentIndex() : QModelIndex(), left = std::exchange(FLeft, {});
    if (table && !table->hasFocus() && key.keyCombination() == QKeyCombination(Qt::Key_Down) &&
        !HoldsNumbers(*table->Model(), cell.column()) && table->Model()->RecordLines() == 1)
        FLeft = cell;
    return left.isValid() && IsPlainEnter(key) && cell.model() == left.model() && cell.row() == left.row() &&
           cell.column() != left.column();
}

/// One that came before anybody had read the remark may have confirmed that, or be for a field below it: nobody knows
/// where he goes on. Before the first row of a table there is none to pass.
void TSwiftHands::PassEnter()
{
    if (const TDBGridMT *const table = TableInUse();
        table && IsNewAndEmpty(table->DataSet()) && table->Model()->rowCount() == 1)
        while (!FKeys.isEmpty() && IsEnter(FKeys.first().Key))
            FKeys.removeFirst();
    else if (const QWidget *const window = QApplication::activeWindow())
        TellUnplaced(*window, GiveUpKeys().remove(QRegularExpression(QStringLiteral("(; )+$"))));
}

/// One at a time, because each may open or close a window.
void TSwiftHands::Deliver()
{
    if (IsRemark(QApplication::activeModalWidget()))
        return FDelivery.start(5);
    if (FFirstKey.hasExpired(Remembered))
        FKeys.clear();
    if (FKeys.isEmpty())
        return;
    if (!IsSettled() || IsPassing(QApplication::activeModalWidget()))
        return FDelivery.start(5);
    const auto first = std::ranges::find(FKeys, QEvent::KeyPress, &TKey::Type);
    if (std::exchange(FIsBehindRemark, false) && first != FKeys.end() && IsEnter(first->Key))
        PassEnter();
    if (FKeys.isEmpty())
        return;
    const TKey key = FKeys.takeFirst();
    FGives = true;
    FDelivery.start(0);
    if (QWindow *const window = QGuiApplication::focusWindow())
        qt_handleKeyEvent(window, key.Type, key.Key, key.Modifiers, key.Text, key.IsRepeated, 1);
}

/// What was typed before a click is for the field that it leaves.
void TSwiftHands::DeliverText()
{
    for (qsizetype before = 0; before != FKeys.size() && !FKeys.isEmpty() && !FKeys.first().Text.isEmpty() &&
                               FKeys.first().Text.front().isPrint();) {
        before = FKeys.size();
        Deliver();
    }
}

void TSwiftHands::WindowChanged()
{
    FChanged.start();
    FComes = true;
}

void TSwiftHands::Shows(QWidget &widget)
{
    if (IsOwnWindow(widget))
        WindowChanged();
    if (!widget.isWindow() || !widget.isModal())
        return;
    if (FGiven > 0) { // they are for the window below, and would be dropped once this one is there
        const QScopedValueRollback<bool> opens(FOpens, true);
        ProcessEvents(QEventLoop::AllEvents);
    }
    if (widget.property(Signs::Found).toBool()) { // letters and arrows choose in it, but nobody has read it yet
        while (!FKeys.isEmpty() && TakesFound(&widget, FKeys.first().Key))
            FKeys.removeFirst();
        widget.setProperty(Signs::Called, true);
        FQuestion = &widget;
        FAsked.start();
    }
    if (IsRemark(&widget))
        FAsked.start();
    if (!IsQuestion(widget) || IsRemark(&widget))
        return;
    const bool isCalled = FIsCommand || widget.property(Signs::Known).toBool();
    widget.setProperty(Signs::Called, isCalled);
    widget.setProperty(Signs::Leaves, FIsEscape);
    if (widget.property(Signs::Foreseen).toBool() || ((FIsNext || FIsNew) && widget.property(Signs::Keeps).toBool()))
        return;
    QList<TKey> typed = FKeys;
    typed.removeIf([](const TKey &key) { return key.Type != QEvent::KeyPress || IsModifier(key.Key); });
    if (!typed.isEmpty() && IsDeclined(widget, typed.first().Key, typed.first().Modifiers)) {
        widget.setProperty(Signs::Passing, true);
        QTimer::singleShot(0, &widget, &QWidget::close);
        return;
    }
    if (!isCalled || !std::ranges::all_of(typed, [](const TKey &key) { return MayAnswer(key.Key, key.Text); })) {
        FIsCut |= !typed.isEmpty();
        widget.setProperty(Signs::Unseen, GiveUpKeys(widget.property(Signs::Unseen).toString()));
    }
    FQuestion = &widget;
    FAsked.start();
}

/// On a window that has to wait for this one: Qt tells nobody of it.
static bool IsClickBeside(const QWidget &modal, const void *message)
{
    struct TNativeClick
    {
        quint8 Kind, Extension;
        quint16 Sequence;
        quint32 Length;
        quint16 Type, Device;
        quint32 Time, Button, Root, Window;
    };
    constexpr int ofExtension = 35, pressed = 4, wheel = 4;
    const auto *const click = static_cast<const TNativeClick *>(message);
    return (click->Kind & 0x7f) == ofExtension && click->Type == pressed && click->Button < wheel &&
           !QApplication::activePopupWidget() && click->Window != modal.effectiveWinId();
}

/// The desktop has put the main window above the card that waits behind this one: it would seem to be closed.
static void RaiseWithItsCards(QWindow &window)
{
    if (QWindow *const below = window.transientParent(); below && below->transientParent())
        RaiseWithItsCards(*below);
    window.raise();
}

/// Where there is no row, title, button or field that he could have meant.
static bool IsSlip()
{
    const QPoint place = QCursor::pos();
    const QWidget *const target = QApplication::widgetAt(place);
    const auto *const rows = target ? qobject_cast<const QAbstractItemView *>(target->parentWidget()) : nullptr;
    return rows && !qobject_cast<const QHeaderView *>(rows) && !rows->indexAt(target->mapFromGlobal(place)).isValid();
}

/// While a window is on its way to the screen, X11 still sends keys to the one before it. They are read once it is
/// there, each with the Shift and AltGr it was typed with.
bool TSwiftHands::nativeEventFilter(const QByteArray &type, void *message, qintptr *)
{
    struct TNativeKey
    {
        quint8 Kind, Code;
        quint16 Sequence;
        quint32 Time, Root, Window;
    };
    constexpr int pressed = 2, released = 3, bearsItsModifiers = 0x80;
    auto *const key = static_cast<TNativeKey *>(message);
    QWidget *const modal = QApplication::activeModalWidget();
    if (type == "xcb_generic_event_t" && modal && IsClickBeside(*modal, message)) {
        FBeside.start();
        FGoesOnBeside = false;
        QTimer::singleShot(0, modal, [modal] { RaiseWithItsCards(*modal->windowHandle()); });
        // It may not have closed, as he believes. Within a value he goes on with it only behind a slip of the mouse.
        if (!IsQuestion(*modal) && !(IsWithinValue(*modal) && IsSlip()))
            QTimer::singleShot(0, modal, [modal] { HoldTypingIn(*modal, true); });
    }
    if (type != "xcb_generic_event_t" || ((key->Kind & 0x7f) != pressed && (key->Kind & 0x7f) != released))
        return false;
    key->Kind |= bearsItsModifiers;
    if (modal && modal->isMinimized()) {
        modal->setWindowState(modal->windowState() & ~Qt::WindowMinimized); // nobody types into what he doesn't see
        modal->activateWindow();
        return true;
    }
    if (!IsSettled()) {
        if (modal && modal == FQuestion && !IsCalled(modal)) {
            if ((key->Kind & 0x7f) == pressed) {
                FAsked.start();
                FIsCut = true;
                if (!modal->property(Signs::Unseen).toString().endsWith(u'…'))
                    NoteTyped(*modal, 0, {}, QStringLiteral("…")); // nobody has read which keys
            }
            return true;
        }
        WaitForWindow();
    }
    // Its own one may be gone, and Qt would take no key from there.
    if (const QWindow *const focus = QGuiApplication::focusWindow(); focus && focus->handle())
        key->Window = quint32(focus->winId());
    ++FGiven;
    return false;
}

void TSwiftHands::WaitForWindow()
{
    const QDeadlineTimer limit(FComes ? 1000 : 0); // the desktop may have kept it back
    QDeadlineTimer patience(100);
    for (; !IsSettled() && !limit.hasExpired(); QThread::msleep(1)) {
        ProcessEvents(QEventLoop::ExcludeUserInputEvents);
        if (const QWidget *const modal = QApplication::activeModalWidget(); modal && patience.hasExpired()) {
            modal->windowHandle()->requestActivate(); // it has overlooked the first wish
            patience.setRemainingTime(100);
        }
    }
    FComes = false;
}

// The mouse

/// The end of a click goes astray while the field that it has left is looked up slowly: to the list that has dropped
/// down from there, or nowhere, below "Proszę czekać...". Whoever has answered a question meanwhile has gone on.
void TSwiftHands::Pressed(const QMouseEvent &press)
{
    const QPoint place = press.globalPosition().toPoint();
    // The screen isn't asked: on it a window that has just closed may still cover this one.
    const QWidget *const window = FTarget ? FTarget->window() : nullptr;
    QWidget *const target = window ? window->childAt(window->mapFromGlobal(place)) : nullptr;
    if (!target || QGuiApplication::mouseButtons().testFlag(press.button()) || FPressed != press.timestamp() || FTyped)
        return;
    QMouseEvent release(QEvent::MouseButtonRelease, target->mapFromGlobal(place), place, press.button(),
                        press.buttons() & ~press.button(), press.modifiers());
    release.setTimestamp(press.timestamp());
    QCoreApplication::sendEvent(target, &release);
}

void TSwiftHands::ContentsChanged(bool areMoved)
{
    FWindow = nullptr;
    FChanged.start();
    FAreMoved = areMoved;
    FTyped &= !areMoved; // he hasn't seen that yet
}

/// What the tip covers is meant: the row below it, or a button.
static void PressBelowTip(const QMouseEvent &press)
{
    const QPoint place = press.globalPosition().toPoint();
    if (QWidget *const tip = QApplication::widgetAt(place))
        tip->window()->hide();
    if (const QWidget *const below = QApplication::widgetAt(place))
        SeePress(*below, press);
    PassOn(press);
}

bool TSwiftHands::KeepsMouse(const QWindow &window, const QMouseEvent &mouse)
{
    if (window.type() == Qt::ToolTip && mouse.type() == QEvent::MouseButtonPress) {
        PressBelowTip(mouse);
        return true;
    }
    if (mouse.type() == QEvent::MouseButtonRelease && !FOpens) // also from a list that the press has closed
        return std::exchange(FIsNoClick, false);
    const bool isFromClosedList =
        !window.isVisible() && window.type() == Qt::Popup && mouse.type() == QEvent::MouseButtonPress;
    if (FOpens || (!window.isVisible() && !isFromClosedList))
        return true;
    if (mouse.type() == QEvent::MouseMove)
        return FIsNoClick;
    FBeside.invalidate();
    DeliverText();
    const QPoint place = mouse.globalPosition().toPoint();
    const QWidget *const target = QApplication::widgetAt(place);
    const int twice = QGuiApplication::styleHints()->mouseDoubleClickInterval();
    const bool isSoon = mouse.timestamp() - std::exchange(FPressed, mouse.timestamp()) < ulong(twice) ||
                        (FChanged.isValid() && !FChanged.hasExpired(twice));
    const bool isSecond = !std::exchange(FTyped, false) && isSoon; // who has typed between means what he sees
    const bool areMoved = std::exchange(FAreMoved, false);
    const bool isThere = areMoved || (place - FPlace).manhattanLength() < QApplication::startDragDistance();
    // They have moved to the side: a row is where it was.
    const bool isRow = areMoved && target && qobject_cast<const TDBGridMT *>(target->parentWidget());
    const QWidget *const owner = target ? target->window() : nullptr;
    const bool isOther = FWindow != owner || (FTarget != target && qobject_cast<const QAbstractButton *>(target));
    FIsNoClick = isSecond && isThere && isOther && !isRow;
    if (FIsNoClick)
        return true;
    const auto *const button = qobject_cast<const QAbstractButton *>(target);
    FIsCommand = (button && !button->isCheckable()) || qobject_cast<const QMenu *>(target);
    FPlace = place;
    FWindow = owner;
    FTarget = target;
    if (isFromClosedList && target) {
        SeePress(*target, mouse);
        PassOn(mouse);
    }
    return isFromClosedList;
}
