#include "TMemoControl.h"

#include <QPlainTextEdit>

#include "Signs.h"
#include "TFormView.h"

namespace {

/// Qt's editor, as large as the text it is to hold.
class TEditLines : public QPlainTextEdit
{
public:
    TEditLines(QWidget *owner, int characters, int lines)
        : QPlainTextEdit(owner), FCharacters(characters), FLines(lines)
    {
        setTabChangesFocus(true);
        connect(this, &QPlainTextEdit::cursorPositionChanged, this, [this] { setProperty(Signs::AddsLine, false); });
    }

    QSize sizeHint() const override { return Size(FCharacters, FLines); }
    QSize minimumSizeHint() const override { return Size(qMin(FCharacters, 10), qMin(FLines, 2)); }

protected:
    void keyPressEvent(QKeyEvent *event) override
    {
        if (event->modifiers().testFlag(Qt::ControlModifier) &&
            (event->key() == Qt::Key_Up || event->key() == Qt::Key_Down)) // to another record, of which the card knows
            return event->ignore();
        if (property(Signs::AddsLine).toBool() && UseOf(*event) == kuText && !event->text().trimmed().isEmpty())
            BeginLine(event->text().front());
        QPlainTextEdit::keyPressEvent(event);
    }

private:
    /// In front of the text, or behind it unless that goes on with a comma or the like; one that is selected is
    /// replaced.
    void BeginLine(QChar typed)
    {
        const QString text = toPlainText();
        const bool isInFront = textCursor().atStart(), isBehind = textCursor().atEnd() && typed.isLetterOrNumber() &&
                                                                  !text.isEmpty() && !text.back().isSpace();
        if (isReadOnly() || text.isEmpty() || textCursor().hasSelection() || (!isInFront && !isBehind))
            return;
        insertPlainText(QStringLiteral("\n"));
        if (isInFront)
            moveCursor(QTextCursor::Start);
    }

    QSize Size(int characters, int lines) const
    {
        const int frame = 2 * (frameWidth() + qCeil(document()->documentMargin()));
        return {fontMetrics().averageCharWidth() * characters + frame, fontMetrics().lineSpacing() * lines + frame};
    }

    int FCharacters, FLines;
};

} // namespace

/// As the editor gives it back: other programs end lines in their own way.
static QString InLines(QString text)
{
    return text.replace(QStringLiteral("\r\n"), QStringLiteral("\n"))
        .replace(u'\r', u'\n')
        .replace(QChar::LineSeparator, u'\n')
        .replace(QChar::ParagraphSeparator, u'\n')
        .replace(QChar::Nbsp, u' ');
}

TMemoControl::TMemoControl(const TElementProps &field, QWidget *owner)
    : TFormControl(new TEditLines(owner, field.Width > 0 ? field.Width : 40, qMax(field.Lines, 2)))
{
    FMemo = static_cast<QPlainTextEdit *>(Widget());
    FMemo->viewport()->installEventFilter(this); // hears of what is dropped
    connect(FMemo, &QPlainTextEdit::textChanged, this, [this] {
        if (!FShowing)
            Typed();
    });
}

void TMemoControl::Show(const TFormValue &value)
{
    const QString text = InLines(value.Text(false));
    if (text == FMemo->toPlainText())
        return;
    const QScopedValueRollback showing(FShowing, true);
    FMemo->setPlainText(text);
    if (FTaken.contains(text)) { // he comes back to what he has just typed
        FMemo->document()->setModified(true);
        FMemo->moveCursor(QTextCursor::End);
    } else if (FMemo->hasFocus()) // he has gone on to another record
        SelectText(FMemo);
}

void TMemoControl::Take(TFormValue &value)
{
    if (const QString before = InLines(value.Text(false)); !before.isEmpty() && before != FMemo->toPlainText())
        FMemo->setProperty(Signs::AddsOn, FMemo->toPlainText().startsWith(before));
    FTaken += FMemo->toPlainText();
    value.SetText(FMemo->toPlainText());
}

void TMemoControl::Allow(bool enabled, bool change)
{
    FMemo->setEnabled(enabled);
    if (FMemo->isReadOnly() != change)
        return;
    FMemo->setReadOnly(!change);
    Shade(FMemo, !change);
}

static bool IsByKey(Qt::FocusReason reason)
{
    return reason == Qt::TabFocusReason || reason == Qt::BacktabFocusReason || reason == Qt::ShortcutFocusReason;
}

bool TMemoControl::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::FocusOut && static_cast<QFocusEvent *>(event)->reason() != Qt::ActiveWindowFocusReason)
        Done();
    if (event->type() == QEvent::FocusIn && IsByKey(static_cast<QFocusEvent *>(event)->reason()))
        SelectText(FMemo);
    return TFormControl::eventFilter(watched, event);
}
