#include "Mnemonics.h"

#include <QElapsedTimer>
#include <QMenuBar>
#include <QStackedWidget>
#include <QToolTip>

#include "Signs.h"
#include "TFormView.h"

namespace {

/// A text that can carry a mnemonic, and how to change it.
struct TCaption
{
    QString Text;
    std::function<void(const QString &)> Set;
    bool Needed; // also without a mark of its own
    bool IsTick = false;
};

struct TScope
{
    QList<TCaption> Captions;
    QList<QWidget *> Pages; // scopes of their own, one seen at a time
};

int MarkOf(const QString &text)
{
    for (int i = 0; i + 1 < text.size(); ++i) {
        if (text[i] != QLatin1Char('&'))
            continue;
        if (text[i + 1] != QLatin1Char('&'))
            return i;
        ++i;
    }
    return -1;
}

/// Letters with accents are typed with Alt themselves.
bool CanBePressed(QChar letter)
{
    return letter.isLetterOrNumber() && letter.unicode() < 128;
}

void Collect(QWidget *widget, TScope &scope)
{
    for (QObject *const object : widget->children()) {
        auto *const child = qobject_cast<QWidget *>(object);
        // Commands in bars have keys of their own.
        if (!child || child->isWindow() || qobject_cast<QToolBar *>(child))
            continue;
        // Nobody types into a text that is only shown.
        if (auto *const label = qobject_cast<QLabel *>(child);
            label && label->buddy() && !qobject_cast<const QLabel *>(label->buddy()))
            scope.Captions += {label->text(), [label](const QString &text) { label->setText(text); }, true};
        const auto hasKey = [](const QAbstractButton *button) { // a new text would take it away
            return button->shortcut() != QKeySequence::mnemonic(button->text());
        };
        if (auto *const button = qobject_cast<QAbstractButton *>(child);
            button && !button->text().isEmpty() && !hasKey(button)) {
            // Enter and Escape press a dialog's answers already.
            const bool needed = !button->property(Signs::Answers).toBool();
            scope.Captions += {button->text(), [button](const QString &text) { button->setText(text); }, needed,
                               button->isCheckable()};
        }
        if (auto *const tabs = qobject_cast<QTabWidget *>(child)) {
            for (int i = 0; i < tabs->count(); ++i) {
                // A hidden page may have the letter of the one that is shown in its place.
                if (tabs->isTabVisible(i) || MarkOf(tabs->tabText(i)) < 0)
                    scope.Captions +=
                        {tabs->tabText(i), [tabs, i](const QString &text) { tabs->setTabText(i, text); }, true};
                scope.Pages += tabs->widget(i);
            }
        } else if (const auto *const pages = qobject_cast<QStackedWidget *>(child)) {
            for (int i = 0; i < pages->count(); ++i)
                scope.Pages += pages->widget(i);
        } else {
            Collect(child, scope);
        }
    }
}

/// The first letter of a word if one is free, else any; -1 when the text has none left.
int FreePlace(const QString &text, const QSet<QChar> &used)
{
    int other = -1;
    const int end = int(text.section(u'\t', 0, 0).size()); // behind a tab menus have a key
    for (int i = 0; i < end; ++i) {
        if (!CanBePressed(text[i]) || used.contains(text[i].toUpper()))
            continue;
        if (i == 0 || text[i - 1].isSpace())
            return i;
        if (other < 0)
            other = i;
    }
    return other;
}

void Mark(const QList<TCaption> &captions, QSet<QChar> &used)
{
    QList<TCaption> open;
    for (const TCaption &caption : captions) {
        const int mark = MarkOf(caption.Text);
        const QChar letter = mark < 0 ? QChar() : caption.Text[mark + 1].toUpper();
        if (mark >= 0 && CanBePressed(letter) && !used.contains(letter))
            used += letter;
        else if (mark >= 0 || caption.Needed)
            open += caption;
    }
    // Who means a field and gets a tick would type on in another one.
    std::ranges::stable_partition(open, [](const TCaption &caption) { return !caption.IsTick; });
    for (const TCaption &caption : std::as_const(open)) {
        QString text = caption.Text;
        if (const int mark = MarkOf(text); mark >= 0)
            text.remove(mark, 1);
        if (const int place = FreePlace(text, used); place >= 0) {
            used += text[place].toUpper();
            text.insert(place, QLatin1Char('&'));
        }
        if (text != caption.Text)
            caption.Set(text);
    }
}

/// A menu that is hidden now comes with its entries.
QList<TCaption> CaptionsOf(const QWidget &menu)
{
    QList<TCaption> captions;
    for (QAction *const action : menu.actions())
        if ((action->isVisible() || action->menu()) && !action->isSeparator())
            captions += {action->text(), [action](const QString &text) { action->setText(text); }, true};
    return captions;
}

void Assign(QWidget *holder, QSet<QChar> used)
{
    TScope scope;
    Collect(holder, scope);
    Mark(scope.Captions, used);
    for (QWidget *const page : scope.Pages)
        Assign(page, used);
}

} // namespace

void AssignMnemonics(QWidget *window)
{
    QSet<QChar> used;
    for (const QAction *const action : window->findChildren<QAction *>())
        for (const QKeySequence &keys : action->shortcuts())
            if (const QKeyCombination key = keys[0]; key.keyboardModifiers() == Qt::AltModifier && key.key() < 128)
                used += QChar(key.key());
    // Two menus of one letter would open in turn.
    for (const QMenuBar *const menus : window->findChildren<QMenuBar *>(Qt::FindDirectChildrenOnly))
        Mark(CaptionsOf(*menus), used);
    Assign(window, used);
}

void AssignMnemonics(QMenu *menu)
{
    QSet<QChar> used;
    Mark(CaptionsOf(*menu), used);
}

/// Arrows lead among the answers, and up from them to where the keyboard was. To a command, which the next Enter would
/// give, one goes by Tab or its letter.
static void LeadFrom(QPushButton &button, int key)
{
    const auto isStop = [](const QWidget *one) {
        return one && one->focusPolicy() & Qt::TabFocus && one->isVisible() && one->isEnabled() &&
               (!qobject_cast<const QPushButton *>(one) || one->property(Signs::Answers).toBool());
    };
    if (key == Qt::Key_Up)
        for (const TFormView *const form : button.window()->findChildren<TFormView *>())
            if (form->isVisible() && !form->isAncestorOf(&button) && isStop(form->focusWidget()))
                return form->focusWidget()->setFocus(Qt::BacktabFocusReason);
    const bool isBack = key == Qt::Key_Up || key == Qt::Key_Left;
    // As one sees them: Tab may take those of a wizard in another order.
    const auto row = button.parentWidget()->findChildren<QPushButton *>(Qt::FindDirectChildrenOnly);
    for (qsizetype i = row.indexOf(&button) + (isBack ? -1 : 1); i >= 0 && i < row.size(); i += isBack ? -1 : 1)
        if (isStop(row[i]))
            return row[i]->setFocus(isBack ? Qt::BacktabFocusReason : Qt::TabFocusReason);
    QWidget *next = &button;
    do
        next = isBack ? next->previousInFocusChain() : next->nextInFocusChain();
    while (next != &button && !isStop(next));
    next->setFocus(isBack ? Qt::BacktabFocusReason : Qt::TabFocusReason);
}

void TellToTypeElsewhere(const QPushButton &button)
{
    QToolTip::showText(button.mapToGlobal(QPoint(0, button.height())),
                       QStringLiteral("To przycisk. Wpisuje się i zaznacza w polach powyżej."));
}

void LetEnterPress(QPushButton *button)
{
    struct TGoneTo : QObject
    {
        using QObject::QObject;
        bool eventFilter(QObject *watched, QEvent *event) override
        {
            auto *const button = static_cast<QPushButton *>(watched);
            if (event->type() == QEvent::FocusIn) {
                const Qt::FocusReason reason = static_cast<QFocusEvent *>(event)->reason();
                button->setAutoDefault(reason != Qt::MouseFocusReason);
                reason == Qt::OtherFocusReason ? FLed.start() : FLed.invalidate();
            }
            const int key = event->type() == QEvent::KeyPress ? static_cast<QKeyEvent *>(event)->key() : 0;
            if (key == Qt::Key_Space && GoesOn(FLed)) { // Enter has led him past the tick that he means
                TellToTypeElsewhere(*button);
                return true;
            }
            if (key != 0 && IsWithinText(*static_cast<QKeyEvent *>(event)))
                return true;
            if (key < Qt::Key_Left || key > Qt::Key_Down)
                return false;
            LeadFrom(*button, key);
            return true;
        }

    private:
        static bool GoesOn(const QElapsedTimer &since)
        {
            constexpr int pause = 700;
            return since.isValid() && !since.hasExpired(pause);
        }
        /// Behind letters, which no button takes, a space or an Enter belongs to a text that was meant for elsewhere.
        bool IsWithinText(const QKeyEvent &key)
        {
            const bool goesOn = GoesOn(FText), isSpace = key.key() == Qt::Key_Space;
            if ((UseOf(key) == kuText && !isSpace && !(key.modifiers() & (Qt::ControlModifier | Qt::AltModifier))) ||
                (isSpace && goesOn))
                FText.start();
            return goesOn && (isSpace || IsPlainEnter(key));
        }

        QElapsedTimer FText; // since its last letter
        QElapsedTimer FLed;  // since the program brought the keyboard here
    };
    button->setAutoDefault(false);
    button->installEventFilter(new TGoneTo(button));
}

QKeySequence LetterOf(const QWidget &field)
{
    const QList<QLabel *> captions = field.window()->findChildren<QLabel *>();
    const auto isIts = [&](const QLabel *caption) {
        return caption->buddy() && caption->buddy()->isAncestorOf(&field);
    };
    const auto caption = std::ranges::find_if(captions, isIts);
    return caption == captions.end() ? QKeySequence() : QKeySequence::mnemonic((*caption)->text());
}

bool HasFieldOf(const QWidget &part, const QKeySequence &letter)
{
    return std::ranges::any_of(part.findChildren<QLabel *>(), [&](const QLabel *caption) {
        return caption->buddy() && QKeySequence::mnemonic(caption->text()) == letter;
    });
}
