#include "TFieldNote.h"

#include <QAbstractButton>
#include <QApplication>
#include <QClipboard>
#include <QMenuBar>
#include <QToolTip>

#include "platform/data/TDataSet.h"

#include "Colours.h"
#include "Mnemonics.h"
#include "Signs.h"
#include "TFormView.h"
#include "TSwiftHands.h"

TFieldNote::TFieldNote(QWidget *field, const QString &text) : QLabel(field->window()), FField(field)
{
    setTextFormat(Qt::PlainText);
    setText(text);
    setMargin(fontMetrics().height() / 4);
    setAttribute(Qt::WA_TransparentForMouseEvents);
    QPalette colours = palette();
    colours.setColor(QPalette::Window, GroundOf(colours, ErrorGround));
    colours.setColor(QPalette::WindowText, LegibleOn(colours.color(QPalette::Window), ErrorColour));
    setPalette(colours);
    setAutoFillBackground(true);
    for (QWidget *widget = field; widget; widget = widget->isWindow() ? nullptr : widget->parentWidget())
        widget->installEventFilter(this);
    connect(qApp, &QApplication::focusChanged, this, &TFieldNote::Follow);
    Follow();
}

bool TFieldNote::eventFilter(QObject *, QEvent *event)
{
    const QEvent::Type type = event->type();
    if (type == QEvent::Move || type == QEvent::Resize || type == QEvent::Show || type == QEvent::Hide)
        Follow();
    return false;
}

void TFieldNote::Follow()
{
    if (text().isEmpty() || !FField || !FField->isVisible() || FField->window() != parentWidget())
        return hide();
    const QRect room = parentWidget()->rect();
    setWordWrap(false);
    const int whole = sizeHint().width();
    int wide = qMin(whole, qMin(room.width(), fontMetrics().averageCharWidth() * 80));
    setWordWrap(wide < whole);
    if (wordWrap() && heightForWidth(wide) > room.height() / 2)
        wide = qMin(whole, room.width());
    const QSize size(wide, wordWrap() ? heightForWidth(wide) : sizeHint().height());

    const auto placeOf = [this](const QWidget *widget) {
        return widget ? QRect(widget->mapTo(parentWidget(), QPoint()), widget->size()) : QRect();
    };
    const QRect field = placeOf(FField), inUse = placeOf(parentWidget()->focusWidget());
    const int left = qMax(0, qMin(field.left(), room.width() - wide));
    const QRect places[] = {{{left, field.bottom() + 1}, size},
                            {{left, field.top() - size.height()}, size},
                            {{field.right() + 1, field.top()}, size}};
    const auto free = std::find_if(std::begin(places), std::end(places), [&](const QRect &place) {
        return room.contains(place) && !place.intersects(inUse);
    });
    QRect place = free == std::end(places) ? places[0] : *free;
    place.moveBottom(qMin(place.bottom(), room.bottom()));
    setGeometry(place);
    show();
    raise();
}

void TFieldNote::paintEvent(QPaintEvent *event)
{
    QLabel::paintEvent(event);
    QPainter painter(this);
    painter.setPen(palette().color(QPalette::WindowText));
    painter.drawRect(rect().adjusted(0, 0, -1, -1));
}

static bool IsPassword(const QWidget *widget)
{
    const auto *const line = qobject_cast<const QLineEdit *>(widget);
    return line && line->echoMode() != QLineEdit::Normal;
}

/// Alt with the letter or number of a page that isn't in front.
static bool LeadsToPassword(const QWidget &place, const QKeyEvent &key)
{
    for (const QTabWidget *const pages : place.window()->findChildren<QTabWidget *>())
        for (int page = 0; page < pages->count(); ++page)
            if (QKeySequence::mnemonic(pages->tabText(page)) == QKeySequence(key.keyCombination()) &&
                std::ranges::any_of(pages->widget(page)->findChildren<QWidget *>(), IsPassword))
                return true;
    return false;
}

static bool IsPasswordInSight()
{
    return std::ranges::any_of(QApplication::allWidgets(),
                               [](const QWidget *widget) { return widget->isVisible() && IsPassword(widget); });
}

namespace {

/// Values that went nowhere, by a command behind which nobody sees where. They stand on the main window until somebody
/// has looked at it.
class TUnplaced : public TFieldNote
{
public:
    /// Those of one paper stand in one line.
    static void Add(const QWidget &place, const QString &values, bool mayBeSecret = false, bool goOn = false);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    TUnplaced(QWidget *window, const QString &text) : TFieldNote(window, text) { qApp->installEventFilter(this); }

    static inline QPointer<TUnplaced> FShown;
};

/// Nobody reads what may be meant for a password: also that of the window below a message.
void TUnplaced::Add(const QWidget &place, const QString &values, bool mayBeSecret, bool goOn)
{
    const QWidgetList windows = QApplication::topLevelWidgets();
    const auto main = std::ranges::find_if(windows, [](const QWidget *window) {
        return qobject_cast<const QMainWindow *>(window) && window->isVisible() && !window->isModal();
    });
    if (main == windows.end())
        return;
    mayBeSecret |= IsPasswordInSight();
    QStringList lines = FShown ? FShown->text().split(u'\n') : QStringList();
    const QString where = QStringLiteral("%1 – nie wpisano nigdzie: ").arg(place.window()->windowTitle()),
                  text = mayBeSecret ? QStringLiteral("…") : values;
    if (goOn && !lines.isEmpty() && lines.last().startsWith(where))
        lines.last() += QStringLiteral("; ") + text;
    else
        lines += where + text;
    QString all = lines.join(u'\n');
    if (lines.size() > 15) // whoever types them anew needs each of them
        all.replace(u'\n' + where, QStringLiteral("; "));
    delete FShown;
    FShown = new TUnplaced(*main, all);
}

bool TUnplaced::eventFilter(QObject *watched, QEvent *event)
{
    const auto *const widget = qobject_cast<const QWidget *>(watched);
    const bool looks = event->type() == QEvent::MouseButtonPress ||
                       (event->type() == QEvent::KeyPress && static_cast<QKeyEvent *>(event)->key() == Qt::Key_Escape);
    if (looks && widget && widget->window() == parentWidget())
        deleteLater();
    return watched == parentWidget() && TFieldNote::eventFilter(watched, event);
}

} // namespace

void TellUnplaced(const QWidget &place, const QString &values)
{
    TUnplaced::Add(place, values);
}

constexpr int Look = 1000;

void TellLost(QWidget &place, const QString &letter)
{
    static QString lost;
    static bool isSecret = false;
    lost += letter;
    isSecret |= IsPasswordInSight();
    QTimer::singleShot(Look, qApp, [at = QPointer(&place), length = lost.size()] {
        const QWidget *const there = at ? at.get() : QApplication::activeWindow();
        if (there && lost.size() == length) // else he types on
            TUnplaced::Add(*there, std::exchange(lost, {}), std::exchange(isSecret, false));
    });
}

TRefusal::TRefusal()
{
    FTyping.setSingleShot(true);
    FTyping.callOnTimeout([this] { GiveBegun(); });
}

TRefusal::~TRefusal()
{
    if (FLast == this)
        FLast = nullptr;
}

void TRefusal::Begin(QWidget &place, const QString &why, bool isFollowed)
{
    TellBegun();
    // Refused once more by an Enter behind the next value, or by a key to another row: the text is still the first one.
    FIsElsewhere = why.isEmpty() && ((FPlace == &place && IsPassed()) || (FRefused == &place && FLeaves));
    FRefused = why.isEmpty() ? &place : nullptr;
    FPlace = &place;
    FWhy = why;
    FIsFollowed = isFollowed;
    place.setProperty(Signs::Chosen, false);
    FHoldsAll = FMayBeSecret = FIsOther = false;
    FBegun.clear();
    FTypes = false;
    FTyping.start(Look);
}

void TRefusal::End()
{
    TellBegun();
    FBegun.clear();
    if (FPlace && FWhy.isEmpty())
        QToolTip::hideText(); // another Esc would close the window
    FPlace = nullptr;
}

void TRefusal::EndHold()
{
    if (FHoldsAll)
        End();
}

/// What he has typed went nowhere, and only Enter has followed, or Tab: he hasn't looked yet.
constexpr int Unread = std::numeric_limits<int>::max();

bool TRefusal::HasLost()
{
    return std::exchange(FLostBy, -1) >= HandPresses; // he is told once
}

/// Without its beginning the rest of a figure would be another one.
void TRefusal::GiveBegun()
{
    const QPointer place = FPlace;
    if (!place || FBegun.isEmpty() || FIsElsewhere || !FWhy.isEmpty())
        return;
    const QString begun = std::exchange(FBegun, {});
    End();
    for (const QChar letter : begun)
        if (QKeyEvent key(QEvent::KeyPress, 0, Qt::NoModifier, letter); place)
            QCoreApplication::sendEvent(place, &key);
}

/// Unless he has looked behind its beginning, and there where it went.
bool TRefusal::TellBegun()
{
    const bool isTold = FPlace && !FBegun.isEmpty() && (FTyping.isActive() || FIsOther || !FTypes);
    if (isTold)
        TUnplaced::Add(*FPlace, std::exchange(FBegun, {}), FMayBeSecret);
    return isTold;
}

void TRefusal::SeeMouse(const QWidget &target, QEvent::Type type)
{
    static bool hasLost = false;
    if (qobject_cast<const QMenuBar *>(&target) || qobject_cast<const QMenu *>(&target))
        return; // no command yet
    if (type == QEvent::MouseButtonPress) {
        hasLost = std::exchange(FLostBy, -1) == Unread;
        hasLost |= FLast && FLast->TellBegun();
    } else if (std::exchange(hasLost, false)) // only now a button gives its command
        FLostBy = HandPresses;
}

void TRefusal::Tell() const
{
    const QString why = FIsElsewhere && FWhy.isEmpty()
                            ? QStringLiteral("Najpierw popraw tę wartość: kliknij ją albo naciśnij Esc.")
                            : FWhy;
    if (!FPlace || why.isEmpty())
        return;
    QPoint place = FPlace->mapToGlobal(FPlace->inputMethodQuery(Qt::ImCursorRectangle).toRect().bottomLeft());
    // A tip that comes up under the mouse is gone before anybody has read it.
    const int below = QCursor::pos().y() - place.y();
    if (below > 0 && below < 3 * FPlace->fontMetrics().height())
        place.ry() += below;
    // Nor does it cover the reason of the refusal.
    for (const QLabel *const label : FPlace->window()->findChildren<QLabel *>())
        if (const QRect note(label->mapToGlobal(QPoint()), label->size());
            dynamic_cast<const TFieldNote *>(label) && label->isVisible() &&
            note.intersects({place, QSize(1, 2 * label->fontMetrics().height())}))
            place.setY(note.bottom());
    QToolTip::showText(place, why);
}

/// Behind a value that went nowhere.
static bool LeadsElsewhere(const QKeyEvent &key)
{
    const Qt::KeyboardModifiers modifiers = key.modifiers() & ~Qt::KeypadModifier;
    const QList<int> records{Qt::Key_Home, Qt::Key_End, Qt::Key_Up, Qt::Key_Down},
        rows{Qt::Key_Down, Qt::Key_Up, Qt::Key_PageDown, Qt::Key_PageUp, Qt::Key_Insert};
    return (!modifiers && rows.contains(key.key())) ||
           (modifiers == Qt::ControlModifier && records.contains(key.key()));
}

bool TRefusal::Stops(const QObject &place, QEvent &event)
{
    const QEvent::Type type = event.type();
    const bool isKey = type == QEvent::KeyPress || type == QEvent::ShortcutOverride;
    if (!isKey && type != QEvent::MouseButtonPress && type != QEvent::FocusIn)
        return false; // such come while the place is still being made
    if (type == QEvent::KeyPress && FLostBy > 0 && FLostBy == HandPresses - 1)
        FLostBy = HandPresses; // in a dialog the command itself comes as a key
    if (!isKey) {
        FRefused = type == QEvent::MouseButtonPress ? nullptr : FRefused;
    } else if (const auto &key = static_cast<const QKeyEvent &>(event); UseOf(key) != kuModifier) {
        FRefused = ChangesText(key) ? nullptr : FRefused;
        FLeaves = LeadsElsewhere(key);
        if (FLostBy == Unread && ChangesText(key))
            FLostBy = -1;
    }
    const auto &widget = static_cast<const QWidget &>(place);
    if (type == QEvent::MouseButtonPress && widget.isVisible() && widget.isEnabled()) // it may just have gone
        End();
    if (!FPlace || FPlace != &place)
        return false;
    if (type == QEvent::FocusIn) {
        const Qt::FocusReason reason = static_cast<const QFocusEvent &>(event).reason();
        // Else the program has led him here, or he has read a message.
        if (reason != Qt::OtherFocusReason && reason != Qt::PopupFocusReason &&
            (reason != Qt::ActiveWindowFocusReason || FWhy.isEmpty()))
            End();
    }
    if (!isKey)
        return false;
    if (place.property(Signs::Chosen).toBool()) // by its letter, where he stands already
        End();
    if (!FPlace)
        return false;
    if (!FTyping.isActive() && qobject_cast<const QAbstractButton *>(&place)) { // a space is a press again
        End();
        return false;
    }
    const auto &key = static_cast<const QKeyEvent &>(event);
    const TKeyUse use = UseOf(key);
    // By Home and End he adds to a value that isn't there. In another record the next value stands below.
    const bool isText = FWhy.isEmpty(), isPasted = key.matches(QKeySequence::Paste),
               leadsDown = !isText && FIsOther && (FTyping.isActive() || !FBegun.isEmpty()) && !key.modifiers() &&
                           (key.key() == Qt::Key_Down || key.key() == Qt::Key_Insert),
               leadsOn = IsPlainEnter(key) || key.key() == Qt::Key_Tab || leadsDown ||
                         ((isText ? FTypes || FIsElsewhere : FHoldsAll && FTypes && FTyping.isActive()) &&
                          LeadsElsewhere(key)),
               corrects = key.key() == Qt::Key_Backspace && !FBegun.isEmpty(),
               isPassing = leadsOn && !FTypes && FHoldsAll && FTyping.isActive(),
               isWithin = FHoldsAll && FTyping.isActive() && !IsCommand(key.key(), key.modifiers()) &&
                          (key.key() == Qt::Key_Home || key.key() == Qt::Key_End),
               isHeld = leadsOn ? isText || isPassing || leadsDown || (FTypes && !(FIsFollowed && IsPlainEnter(key)))
                                : corrects || isPasted || (!isText && (isWithin || ChangesText(key)));
    const bool isHis = type != QEvent::KeyPress || key.nativeScanCode() != 0 || TSwiftHands::Gives(),
               hasLooked = isText && !FIsElsewhere && (!FTyping.isActive() || !isHis);
    // A command is given before it comes here as a key, which is held only where nobody has taken it.
    const bool isCommand = IsCommand(key.key(), key.modifiers()) && use != kuModifier,
               isUnread = !isText && FTyping.isActive(),
               leaves = isCommand || LeadsElsewhere(key) || (isUnread && (leadsOn || key.key() == Qt::Key_Escape)),
               goesOn = isHeld ? isCommand && type == QEvent::ShortcutOverride : leaves;
    // Where something follows, his paper only has a value that nobody needs here.
    const bool isPassed = leadsOn && !isHeld && !FIsFollowed, isLost = (goesOn || isPassed) && !FBegun.isEmpty();
    if (isLost && (!isText || (FHoldsAll && FIsElsewhere)))
        FLostBy = isPassed ? Unread : HandPresses + (type == QEvent::ShortcutOverride ? 1 : 0);
    if (isLost)
        TUnplaced::Add(*FPlace, std::exchange(FBegun, {}), FMayBeSecret, isText);
    if ((use == kuOther && !isHeld) || (use != kuModifier && hasLooked))
        End();
    if (!FPlace || use == kuModifier)
        return false;
    if (type != QEvent::KeyPress) { // to another field of his paper, and so is what he types there
        // Whoever has read why insists on that field.
        const bool insists = FTyping.remainingTime() < Look && LetterOf(*FPlace) == QKeySequence(key.keyCombination());
        const bool isWay = leadsDown || // also where a command adds the row
                           (FHoldsAll && FTyping.isActive() && !insists && key.modifiers() == Qt::AltModifier &&
                            (isText || (FIsOther && !FBegun.isEmpty()) || (isHeld && (FTypes || !FBegun.isEmpty()))));
        FMayBeSecret |= isWay && LeadsToPassword(*FPlace, key);
        FTypes &= !isWay || isText; // another value follows
        event.setAccepted(event.isAccepted() || isWay);
        return isWay;
    }
    if (!isPassing)
        FTyping.start(FHoldsAll ? 2 * Look : Look); // the next paper takes longer than the next value
    FIsElsewhere |= isText && leadsOn && FTypes;
    const bool isNext = !isText && !FTypes && !FBegun.isEmpty();
    FTypes = !leadsOn;
    static const QRegularExpression between(QStringLiteral("[\\t\\n]")); // a row is told by its first value
    const QString text = isPasted ? QApplication::clipboard()->text().trimmed().section(between, 0, 0)
                         : use == kuText && !key.modifiers().testFlag(Qt::AltModifier) ? key.text()
                                                                                       : QString();
    if (leadsOn && isText && !FBegun.isEmpty())
        TUnplaced::Add(*FPlace, FBegun, FMayBeSecret, true);
    FLast = this;
    if (!leadsOn)
        FBegun = corrects ? FBegun.chopped(1) : FBegun + (isNext ? QStringLiteral("; ") : QString()) + text;
    else if (isText)
        FBegun.clear();
    Tell();
    return true;
}
