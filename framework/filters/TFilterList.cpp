#include "TFilterList.h"

#include <QTreeWidgetItem>
#include <QTreeWidgetItemIterator>

#include "TFilterItem.h"

enum { SentenceColumn, NegColumn };

namespace {

class TRow : public QTreeWidgetItem
{
public:
    TRow(QTreeWidgetItem *above, TFilterItem &item) : QTreeWidgetItem(above), Item(item) {}

    void Show()
    {
        const bool isGroup = Item.HasNestedFilters(), isActive = Item.IsActive();
        setText(SentenceColumn, isActive && !isGroup ? Item.GetSentence() : Item.GetDisplayLabel());
        setToolTip(SentenceColumn, text(SentenceColumn));
        if (isGroup) {
            setText(NegColumn, QStringLiteral("[%1]").arg(Item.NestedFilters.CountVisible()));
        } else {
            setCheckState(SentenceColumn, isActive ? Qt::Checked : Qt::Unchecked);
            setText(NegColumn, Item.Neg ? "nie" : isActive ? "neguj" : "");
            setToolTip(NegColumn, QStringLiteral("Neguj logicznie powyższy warunek"));
        }
        setTextAlignment(NegColumn, Qt::AlignCenter);
        const QPalette palette = treeWidget()->palette();
        const bool dark = palette.color(QPalette::Base).lightness() < 128;
        const QColor colour = isActive && Item.Neg ? QColor(dark ? 0xff8a80 : 0xc62828) : palette.color(QPalette::Text);
        setForeground(SentenceColumn, colour);
        setForeground(NegColumn, Item.Neg || isGroup ? colour : palette.color(QPalette::PlaceholderText));
        QFont font = treeWidget()->font();
        font.setBold(isActive);
        setFont(SentenceColumn, font);
    }

    TFilterItem &Item;
};

TFilterItem &ItemOf(QTreeWidgetItem *row)
{
    return static_cast<TRow *>(row)->Item;
}

void AddRows(QTreeWidgetItem *above, const TFilterCollection &filters, bool paramsOnly)
{
    for (const auto &item : filters) {
        if (!item->GetVisible() || (item->KindFilter == kfParam) != paramsOnly)
            continue;
        auto *const row = new TRow(above, *item);
        row->Show();
        AddRows(row, item->NestedFilters, paramsOnly);
    }
}

} // namespace

TFilterList::TFilterList(QWidget *owner) : QTreeWidget(owner)
{
    setColumnCount(2);
    setHeaderHidden(true);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    header()->setStretchLastSection(false);
    header()->setSectionResizeMode(SentenceColumn, QHeaderView::Stretch);
    header()->setSectionResizeMode(NegColumn, QHeaderView::ResizeToContents);
    connect(this, &QTreeWidget::itemChanged, this, &TFilterList::Switched);
    connect(this, &QTreeWidget::itemClicked, this, [this](QTreeWidgetItem *row, int column) {
        if (column == NegColumn) {
            ToggleNeg(row);
            setCurrentItem(row, SentenceColumn); // where the space bar ticks
        }
    });
}

QSize TFilterList::sizeHint() const
{
    constexpr int characters = 80, rows = 9;
    return {fontMetrics().averageCharWidth() * characters, fontMetrics().lineSpacing() * rows * 5 / 4};
}

void TFilterList::Fill(const TFilterCollection &filters, bool paramsOnly)
{
    const QSignalBlocker silent(this);
    clear();
    AddRows(invisibleRootItem(), filters, paramsOnly);
    setRootIsDecorated(
        std::any_of(filters.begin(), filters.end(), [](const auto &item) { return item->HasNestedFilters(); }));
    expandAll();
}

void TFilterList::GoTo(const QString &fieldName)
{
    for (QTreeWidgetItemIterator row(this); *row; ++row) {
        if (ItemOf(*row).FieldName == fieldName)
            return setCurrentItem(*row);
    }
    setCurrentItem(topLevelItem(0));
}

void TFilterList::GoTo(const TFilterItem *item)
{
    for (QTreeWidgetItemIterator row(this); *row; ++row) {
        if (&ItemOf(*row) == item)
            return setCurrentItem(*row);
    }
}

TFilterItem *TFilterList::Current() const
{
    return currentItem() ? &ItemOf(currentItem()) : nullptr;
}

void TFilterList::Refresh()
{
    const QSignalBlocker silent(this);
    for (QTreeWidgetItemIterator row(this); *row; ++row)
        static_cast<TRow *>(*row)->Show();
    viewport()->update();
}

/// The user has ticked it, or taken the tick away.
void TFilterList::Switched(QTreeWidgetItem *row)
{
    TFilterItem &item = ItemOf(row);
    const bool active = row->checkState(SentenceColumn) == Qt::Checked;
    if (item.HasNestedFilters() || active == item.Active)
        return;
    item.Active = active;
    item.MarkChanged();
    setCurrentItem(row);
    Refresh();
    Q_EMIT Changed();
}

void TFilterList::ToggleNeg(QTreeWidgetItem *row)
{
    TFilterItem &item = ItemOf(row);
    if (item.HasNestedFilters())
        return;
    item.Neg = !item.Neg;
    item.MarkChanged();
    Refresh();
    Q_EMIT Changed();
}

void TFilterList::keyPressEvent(QKeyEvent *event)
{
    const QString text = event->text();
    const bool isLetter = !text.isEmpty() && text.front().isPrint() && text != u" " &&
                          !(event->modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier));
    if (event->key() == Qt::Key_Space && event->modifiers() == Qt::ControlModifier && currentItem())
        ToggleNeg(currentItem());
    else if (isLetter && currentItem())
        Q_EMIT Typed(text);
    else
        QTreeWidget::keyPressEvent(event);
}
