#include "TBlocksLayout.h"

TBlocksLayout::~TBlocksLayout()
{
    for (const TBlock &block : FBlocks)
        delete block.Item;
}

void TBlocksLayout::AddBlock(QWidget *block, bool grows)
{
    addWidget(block);
    FBlocks.last().Grows = grows;
}

QLayoutItem *TBlocksLayout::takeAt(int index)
{
    return index >= 0 && index < count() ? FBlocks.takeAt(index).Item : nullptr;
}

QSize TBlocksLayout::sizeHint() const
{
    QSize size(-spacing(), 0);
    for (const TBlock &block : FBlocks) {
        if (block.Item->isEmpty())
            continue;
        const QSize wanted = block.Item->sizeHint();
        size = QSize(size.width() + spacing() + wanted.width(), qMax(size.height(), wanted.height()));
    }
    return size.expandedTo({0, 0});
}

QSize TBlocksLayout::minimumSize() const
{
    QSize size;
    for (const TBlock &block : FBlocks)
        if (!block.Item->isEmpty())
            size = size.expandedTo(block.Item->minimumSize());
    return size;
}

/// Long texts may become a little shorter before a block has to leave the line.
int TBlocksLayout::TBlock::LeastWidth() const
{
    const int wanted = Item->sizeHint().width();
    return Grows ? qMax(Item->minimumSize().width(), wanted * 8 / 10) : wanted;
}

QList<TBlocksLayout::TLine> TBlocksLayout::LinesIn(int width) const
{
    QList<TLine> lines;
    int left = -1;
    for (const TBlock &block : FBlocks) {
        if (block.Item->isEmpty())
            continue;
        const int needed = block.LeastWidth();
        if (lines.isEmpty() || needed > left) {
            lines.append(TLine());
            left = width;
        }
        lines.last().append(block);
        left -= needed + spacing();
    }
    return lines;
}

QList<int> TBlocksLayout::WidthsIn(const TLine &line, int width) const
{
    QList<int> widths;
    int left = width - spacing() * int(line.size() - 1), open = 0, wanted = 0;
    for (const TBlock &block : line)
        wanted += block.Item->sizeHint().width();
    const bool roomy = wanted <= left;
    for (const TBlock &block : line) {
        const int fixed = block.Grows ? -1 : qMin(block.Item->sizeHint().width(), left);
        widths += fixed;
        left -= qMax(fixed, 0);
        open += fixed < 0;
    }
    // Those that need more than an equal share take it first.
    for (bool found = true; found && open > 0;) {
        found = false;
        for (int i = 0; i < line.size(); ++i) {
            const int least = roomy ? line[i].Item->sizeHint().width() : line[i].LeastWidth();
            if (widths[i] >= 0 || open <= 1 || least <= left / open)
                continue;
            widths[i] = least;
            left -= least;
            --open;
            found = true;
        }
    }
    for (int &one : widths)
        if (one < 0) {
            one = left / open--;
            left -= one;
        }
    return widths;
}

int TBlocksLayout::HeightOf(const TLine &line, const QList<int> &widths) const
{
    int height = 0;
    for (int i = 0; i < line.size(); ++i) {
        QLayoutItem *const item = line[i].Item;
        height = qMax(height, item->hasHeightForWidth() ? item->heightForWidth(widths[i]) : item->sizeHint().height());
    }
    return height;
}

int TBlocksLayout::heightForWidth(int width) const
{
    int height = -spacing();
    for (const TLine &line : LinesIn(width))
        height += HeightOf(line, WidthsIn(line, width)) + spacing();
    return qMax(height, 0);
}

void TBlocksLayout::setGeometry(const QRect &place)
{
    QLayout::setGeometry(place);
    const QList<TLine> lines = LinesIn(place.width());
    int top = place.top();
    for (const TLine &line : lines) {
        const QList<int> widths = WidthsIn(line, place.width());
        const bool last = &line == &lines.last();
        const int height = last ? place.bottom() + 1 - top : HeightOf(line, widths);
        int x = place.left();
        for (int i = 0; i < line.size(); ++i) {
            line[i].Item->setGeometry({x, top, widths[i], height});
            x += widths[i] + spacing();
        }
        top += height + spacing();
    }
}
