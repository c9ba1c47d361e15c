#pragma once

#include <QLayout>

/// Blocks of a form beside each other, equally high and, if they grow at all, equally wide. Where there is no room for
/// all of them, the last ones go below: a window on a small screen, or with large type, need not be scrolled sideways.
class TBlocksLayout : public QLayout
{
public:
    using QLayout::QLayout;
    ~TBlocksLayout() override;

    void AddBlock(QWidget *block, bool grows);

    void addItem(QLayoutItem *item) override { FBlocks.append({item, false}); }
    int count() const override { return int(FBlocks.size()); }
    QLayoutItem *itemAt(int index) const override { return index < count() ? FBlocks.value(index).Item : nullptr; }
    QLayoutItem *takeAt(int index) override;
    QSize sizeHint() const override;
    QSize minimumSize() const override;
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override;
    void setGeometry(const QRect &place) override;

private:
    struct TBlock
    {
        QLayoutItem *Item = nullptr;
        bool Grows = false;
        int LeastWidth() const;
    };
    using TLine = QList<TBlock>;

    QList<TLine> LinesIn(int width) const;
    QList<int> WidthsIn(const TLine &line, int width) const;
    int HeightOf(const TLine &line, const QList<int> &widths) const;

    QList<TBlock> FBlocks;
};
