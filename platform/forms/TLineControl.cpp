#include "TLineControl.h"

#include <QStyle>
#include <QToolTip>

#include "platform/data/EError.h"

#include "SafeLinks.h"
#include "TFormView.h"

TEditLine::TEditLine(QWidget *owner) : QLineEdit(owner)
{
    connect(this, &QLineEdit::returnPressed, this, [this] {
        if (Done && !EnterLeadsOn(this)) // else the form takes it over before it goes on
            Done();
    });
}

QSize TEditLine::sizeHint() const
{
    constexpr int ofQt = 17;
    const QSize usual = QLineEdit::sizeHint();
    const int characters = Characters > 0 ? Characters : ofQt;
    // Qt counts the buttons inside only once they are seen, and the page of a wizard is laid out before.
    const int button = style()->pixelMetric(QStyle::PM_LineEditIconSize, nullptr, this) + 10;
    const int buttons = isVisible() ? 0 : int(actions().size()) * button;
    return {usual.width() + buttons + (characters - ofQt) * fontMetrics().horizontalAdvance(QLatin1Char('x')),
            usual.height()};
}

/// Where room is short, long texts give way before short ones.
QSize TEditLine::minimumSizeHint() const
{
    constexpr int shortest = 8, shortOnes = 18;
    const bool isLong = sizePolicy().horizontalPolicy() & QSizePolicy::ExpandFlag;
    const int least = fontMetrics().horizontalAdvance(QLatin1Char('x')) * (isLong ? shortest : shortOnes);
    return {qMin(sizeHint().width(), least), QLineEdit::minimumSizeHint().height()};
}

/// Qt takes the selection away when the next window comes in front at once, as it does when the server is slow. Then
/// the user would add to the text that he means to replace.
bool TEditLine::event(QEvent *event)
{
    const bool returns = event->type() == QEvent::WindowActivate && window()->focusWidget() == this;
    FPasted |= event->type() == QEvent::Drop || event->type() == QEvent::ContextMenu ||
               (event->type() == QEvent::KeyPress && static_cast<QKeyEvent *>(event)->matches(QKeySequence::Paste)) ||
               (event->type() == QEvent::MouseButtonRelease &&
                static_cast<QMouseEvent *>(event)->button() == Qt::MiddleButton);
    const QPointer<TEditLine> line = this; // a key may close it
    const bool result = returns ? QWidget::event(event) : QLineEdit::event(event);
    if (!line)
        return result;
    const int place = returns || event->type() == QEvent::KeyPress ? std::exchange(FGoesOnAt, -1) : -1;
    if (returns && place >= 0)
        setCursorPosition(place);
    FUntouched |= returns;                                                       // who clicks once more begins anew
    FUntouched &= event->type() != QEvent::KeyPress || selectedText() == text(); // copying and Shift alone type nothing
    return result;
}

QString TEditLine::Value(const QString &before) const
{
    static const QRegularExpression between(QStringLiteral("[\\t\\r\\n\u2028\u2029]"));
    const QString value = FPasted ? text().trimmed() : text();
    if (value.contains(between) && !before.contains(between))
        throw EError(QStringLiteral("Wklejono kilka wartości naraz, a w tym polu mieści się jedna."));
    return value;
}

void TEditLine::TakeAll()
{
    selectAll();
    FUntouched = true;
    FGoesOnAt = -1;
}

void TEditLine::TakeForCommand()
{
    const int place = isModified() && !hasSelectedText() ? cursorPosition() : -1;
    TakeAll();
    FGoesOnAt = place;
}

void TEditLine::focusInEvent(QFocusEvent *event)
{
    FUntouched |= event->reason() != Qt::ActiveWindowFocusReason && event->reason() != Qt::PopupFocusReason;
    QLineEdit::focusInEvent(event);
}

void TEditLine::focusOutEvent(QFocusEvent *event)
{
    QLineEdit::focusOutEvent(event);
    // Its own menu, or the list of the combo box that it stands in.
    const QWidget *const popup = QApplication::activePopupWidget();
    const QWidget *const owner = popup ? popup->parentWidget() : nullptr;
    const bool isOwnMenu = event->reason() == Qt::PopupFocusReason && owner && !owner->isWindow() &&
                           (owner == this || owner->isAncestorOf(this));
    if (Done && event->reason() != Qt::ActiveWindowFocusReason && !isOwnMenu)
        Done();
}

void TEditLine::mousePressEvent(QMouseEvent *event)
{
    FFirstPress.reset();
    QLineEdit::mousePressEvent(event);
    if (!std::exchange(FUntouched, false) || event->button() != Qt::LeftButton)
        return;
    FFirstPress = event->position().toPoint();
    selectAll();
}

/// A hand slips; who draws on means a part of the text.
void TEditLine::mouseMoveEvent(QMouseEvent *event)
{
    const QPoint place = event->position().toPoint();
    if (FFirstPress && (place - *FFirstPress).manhattanLength() < QApplication::startDragDistance())
        return;
    if (FFirstPress)
        setCursorPosition(cursorPositionAt(*FFirstPress));
    FFirstPress.reset();
    QLineEdit::mouseMoveEvent(event);
}

/// Qt would take the figures up to a comma or a blank.
void TEditLine::mouseDoubleClickEvent(QMouseEvent *event)
{
    QLineEdit::mouseDoubleClickEvent(event);
    if (!(IsSentence && text().contains(u' ')) && event->button() == Qt::LeftButton)
        selectAll();
}

/// Characters a field shows when its description does not say.
static int UsualWidth(TEditKind kind)
{
    switch (kind) {
    case ekInteger:
        return 8;
    case ekNumber:
        return 12;
    case ekDate:
        return 12;
    case ekTime:
        return 6;
    case ekDuration:
        return 16;
    case ekDateTime:
        return 18;
    default:
        return 24;
    }
}

TLineControl::TLineControl(const TElementProps &field, QWidget *owner)
    : TFormControl(new TEditLine(owner)), FLine(static_cast<TEditLine *>(Widget()))
{
    FLine->Characters = field.Width > 0 ? field.Width : UsualWidth(field.Edit);
    FLine->setSizePolicy(field.Wide ? QSizePolicy::Expanding : QSizePolicy::Maximum, QSizePolicy::Fixed);
    FLine->IsSentence = field.Edit == ekText || field.Edit == ekAuto;
    if (field.Password)
        FLine->setEchoMode(QLineEdit::Password);
    if (field.Edit == ekInteger || field.Edit == ekNumber || field.Edit == ekDuration)
        FLine->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    connect(FLine, &QLineEdit::textEdited, this, [this, field](const QString &text) {
        const bool begins = field.Capitalize && FLine->cursorPosition() == 1;
        const int capitals = field.UpperCase ? int(text.size()) : begins;
        if (const QString wanted = text.left(capitals).toUpper() + text.mid(capitals); wanted != text) {
            const int cursor = FLine->cursorPosition();
            FLine->setText(wanted);
            FLine->setCursorPosition(cursor);
        }
        Typed();
    });
    FLine->Done = [this] { Done(); };
}

void TLineControl::Show(const TFormValue &value)
{
    FLine->Display(value.Text(FLine->isReadOnly()));
}

void TEditLine::Display(const QString &shown)
{
    setModified(false);
    if (shown == text())
        return;
    const QWidget *const typedIn = window()->focusWidget(); // also the combo box that it stands in
    const bool isReplaced = hasSelectedText() || (typedIn && typedIn->isAncestorOf(this));
    setText(shown);
    setCursorPosition(0);
    if (isReplaced)
        TakeAll();
}

void TLineControl::Enter(const QString &text)
{
    Typed();
    FLine->setText(text);
}

void TLineControl::Allow(bool enabled, bool change)
{
    FLine->setEnabled(enabled);
    if (FLine->isReadOnly() != change)
        return;
    FLine->setReadOnly(!change);
    Shade(FLine, !change);
}

QAction *TLineControl::AddButton(const char *icon, const QString &hint, const std::function<void()> &action)
{
    QAction *const button = FLine->addAction(QIcon::fromTheme(QString::fromLatin1(icon)), QLineEdit::TrailingPosition);
    button->setToolTip(hint);
    connect(button, &QAction::triggered, this, action);
    return button;
}

TLinkControl::TLinkControl(const TElementProps &field, QWidget *owner) : TLineControl(field, owner)
{
    FOpen = AddButton("internet-services", QStringLiteral("Otwórz (Ctrl+Enter)"), [this] { Open(); });
    connect(FLine, &QLineEdit::textChanged, FOpen, [this](const QString &text) { FOpen->setVisible(!text.isEmpty()); });
    FOpen->setVisible(false);
    QPalette colours = FLine->palette();
    colours.setColor(QPalette::Text, colours.color(QPalette::Link));
    FLine->setPalette(colours);
}

void TLinkControl::Show(const TFormValue &value)
{
    TLineControl::Show(value);
    FLine->setToolTip(UrlOf(FLine->text()).toDisplayString());
}

QUrl TLinkControl::UrlOf(const QString &text)
{
    const QString typed = text.trimmed();
    static const QRegularExpression telephone(QStringLiteral(R"(^\+?[\d\s()/-]{6,}$)"));
    if (typed.isEmpty())
        return {};
    if (telephone.match(typed).hasMatch())
        return QUrl(QStringLiteral("tel:") + QString(typed).remove(QRegularExpression(QStringLiteral("[^+\\d]"))));
    if (typed.contains(QLatin1Char('@')) && !typed.contains(QLatin1Char(':')))
        return QUrl(QStringLiteral("mailto:") + typed);
    return QUrl::fromUserInput(typed);
}

/// Pages and documents only: somebody else may have typed the address.
void TLinkControl::Open() const
{
    const QUrl url = UrlOf(FLine->text());
    if (!IsPageOrDocument(url))
        return QToolTip::showText(FLine->mapToGlobal(QPoint()), ProgramsAreNotRun);
    QDesktopServices::openUrl(url);
}

bool TLinkControl::eventFilter(QObject *watched, QEvent *event)
{
    const auto *const key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event) : nullptr;
    const bool enter = key && (key->key() == Qt::Key_Return || key->key() == Qt::Key_Enter);
    if (event->type() == QEvent::MouseButtonDblClick || (enter && key->modifiers() & Qt::ControlModifier)) {
        Open();
        return true;
    }
    return TLineControl::eventFilter(watched, event);
}
