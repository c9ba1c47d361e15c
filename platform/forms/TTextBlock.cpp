#include "TTextBlock.h"

static constexpr int ReadableCharacters = 70;

TTextBlock::TTextBlock(QWidget *owner, bool heading, int lines) : QTextEdit(owner), FHeading(heading), FLines(lines)
{
    setReadOnly(true);
    setFrameShape(QFrame::NoFrame);
    viewport()->setAutoFillBackground(false);
    document()->setDocumentMargin(0);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setFocusPolicy(Qt::NoFocus); // what is typed behind a click on it is for the field or table as before
    QSizePolicy policy(QSizePolicy::Preferred, QSizePolicy::Preferred);
    policy.setHeightForWidth(true);
    setSizePolicy(policy);
    document()->setDefaultFont(TextFont());
}

/// A heading is larger than the type around it.
QFont TTextBlock::TextFont() const
{
    QFont result = font();
    if (FHeading)
        result.setPointSizeF(result.pointSizeF() * 1.25);
    return result;
}

void TTextBlock::SetText(const QString &text)
{
    if (text == toPlainText())
        return;
    setPlainText(text);
    ChooseScrollBar();
    updateGeometry();
}

std::unique_ptr<QTextDocument> TTextBlock::LaidOut(int width) const
{
    std::unique_ptr<QTextDocument> text(document()->clone());
    text->setDefaultFont(TextFont());
    text->setDocumentMargin(0);
    text->setTextWidth(width);
    return text;
}

/// Qt keeps one that came while the window took shape: it makes the text narrower, and so too high for ever.
void TTextBlock::ChooseScrollBar()
{
    const bool fits = LaidOut(width())->size().height() <= height();
    setVerticalScrollBarPolicy(fits ? Qt::ScrollBarAlwaysOff : Qt::ScrollBarAsNeeded);
}

QSize TTextBlock::Measured(int width) const
{
    const auto text = LaidOut(width);
    const int highest = screen()->availableSize().height() * 6 / 10;
    const int height = FLines > 0 ? FLines * fontMetrics().lineSpacing() : qCeil(text->size().height());
    const int scrollBar = height > highest ? style()->pixelMetric(QStyle::PM_ScrollBarExtent) : 0;
    return {qMin(width, qCeil(text->idealWidth()) + 1) + scrollBar, qMin(height, highest)};
}

QSize TTextBlock::sizeHint() const
{
    return Measured(fontMetrics().averageCharWidth() * ReadableCharacters);
}

QSize TTextBlock::minimumSizeHint() const
{
    const QSize wanted = sizeHint();
    return {qMin(wanted.width(), fontMetrics().averageCharWidth() * 20), qMin(wanted.height(), fontMetrics().height())};
}

int TTextBlock::heightForWidth(int width) const
{
    return Measured(width).height();
}

void TTextBlock::resizeEvent(QResizeEvent *event)
{
    ChooseScrollBar();
    QTextEdit::resizeEvent(event);
}

/// What was marked can be copied.
void TTextBlock::mouseReleaseEvent(QMouseEvent *event)
{
    QTextEdit::mouseReleaseEvent(event);
    if (textCursor().hasSelection())
        setFocus(Qt::MouseFocusReason);
}

void TTextBlock::changeEvent(QEvent *event)
{
    QTextEdit::changeEvent(event);
    if (event->type() != QEvent::FontChange)
        return;
    document()->setDefaultFont(TextFont());
    updateGeometry();
}
