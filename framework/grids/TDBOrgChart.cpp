#include "TDBOrgChart.h"

#include <QDrag>

#include "platform/forms/TViewCursor.h"
#include "platform/forms/TViewSearch.h"
#include "platform/forms/ViewColours.h"

TDBOrgChart::TDBOrgChart(QWidget *owner) : QAbstractItemView(owner), FModel(new TDataSetModel(this))
{
    setModel(FModel);
    FCursor = new TViewCursor(this);
    (new TViewSearch(this))->Field = [this] { return FModel->FieldAt(0); };
    setEditTriggers(NoEditTriggers);
    setSelectionMode(SingleSelection);
    setDragEnabled(true);
    setAcceptDrops(true);
    setHorizontalScrollMode(ScrollPerPixel);
    setVerticalScrollMode(ScrollPerPixel);
    connect(FModel, &QAbstractItemModel::modelReset, this, [this] {
        FModel->SetOpenLevels(INT_MAX);
        Arrange();
    });
    connect(FModel, &QAbstractItemModel::layoutChanged, this, &TDBOrgChart::Arrange);
    connect(FModel, &QAbstractItemModel::rowsInserted, this, &TDBOrgChart::Arrange);
    connect(FModel, &QAbstractItemModel::rowsRemoved, this, &TDBOrgChart::Arrange);
}

void TDBOrgChart::SetFields(const QString &keyField, const QString &parentField, const QString &nameField,
                            const QString &symbolField)
{
    FKeyField = keyField;
    FModel->SetTree(keyField, parentField);
    FModel->SetColumns({Field(nameField), Field(symbolField)});
}

QString TDBOrgChart::TextOf(const QModelIndex &index) const
{
    return index.data().toString() + QStringLiteral(" - ") + index.siblingAtColumn(1).data().toString();
}

QVariant TDBOrgChart::KeyOf(const QModelIndex &index) const
{
    return FModel->DataSet()->ValueAt(FModel->PlaceOf(index), FModel->DataSet()->FieldByName(FKeyField));
}

// Where nodes stand

/// Nodes without others below them follow each other from top to bottom; the rest stands in the middle before its own.
void TDBOrgChart::Arrange()
{
    const int line = fontMetrics().height();
    FNodeSize = {line * 9, line * 3};
    FNodes.clear();
    int next = 0;
    const int bottom = FModel->DataSet() ? AddNodes(next, -1, 0, line / 2) : 0;
    int deepest = 0;
    for (const TNode &node : FNodes)
        deepest = std::max(deepest, node.Place.right());
    FAll = {deepest + line * 2, bottom};
    updateGeometries();
    viewport()->update();
}

int TDBOrgChart::AddNodes(int &next, int parent, int depth, int top)
{
    const int gap = fontMetrics().height();
    while (next < FModel->rowCount() && FModel->LevelOf(FModel->index(next, 0)) == depth) {
        const QModelIndex index = FModel->index(next++, 0);
        const int number = int(FNodes.size()), begin = top;
        const bool hasBelow = FModel->HasBelow(index), isClosed = hasBelow && !FModel->IsOpen(index);
        FNodes.push_back({index, parent, depth, {}, hasBelow, isClosed});
        top = hasBelow && !isClosed ? AddNodes(next, number, depth + 1, top) : top + FNodeSize.height() + gap / 2;
        const int middle = (begin + top - gap / 2) / 2;
        FNodes[number].Place = {
            QPoint(gap + depth * (FNodeSize.width() + gap * 5 / 2), middle - FNodeSize.height() / 2), FNodeSize};
    }
    return top;
}

int TDBOrgChart::NodeOf(const QModelIndex &index) const
{
    const QModelIndex first = index.siblingAtColumn(0);
    const auto found =
        std::find_if(FNodes.begin(), FNodes.end(), [&](const TNode &node) { return node.Index == first; });
    return found == FNodes.end() ? -1 : int(found - FNodes.begin());
}

QRect TDBOrgChart::visualRect(const QModelIndex &index) const
{
    const int node = NodeOf(index);
    return node < 0 ? QRect() : FNodes[node].Place.translated(-horizontalOffset(), -verticalOffset());
}

QModelIndex TDBOrgChart::indexAt(const QPoint &point) const
{
    const QPoint place = point + QPoint(horizontalOffset(), verticalOffset());
    for (const TNode &node : FNodes)
        if (node.Place.contains(place))
            return node.Index;
    return {};
}

QSize TDBOrgChart::sizeHint() const
{
    return QSize(fontMetrics().height() * 40, fontMetrics().height() * 24);
}

// Scrolling

int TDBOrgChart::horizontalOffset() const
{
    return horizontalScrollBar()->value();
}

int TDBOrgChart::verticalOffset() const
{
    return verticalScrollBar()->value();
}

void TDBOrgChart::updateGeometries()
{
    const QSize seen = viewport()->size();
    horizontalScrollBar()->setPageStep(seen.width());
    horizontalScrollBar()->setRange(0, std::max(0, FAll.width() - seen.width()));
    verticalScrollBar()->setPageStep(seen.height());
    verticalScrollBar()->setRange(0, std::max(0, FAll.height() - seen.height()));
    horizontalScrollBar()->setSingleStep(fontMetrics().height() * 2);
    verticalScrollBar()->setSingleStep(fontMetrics().height() * 2);
    QAbstractItemView::updateGeometries();
}

void TDBOrgChart::scrollTo(const QModelIndex &index, ScrollHint hint)
{
    const QRect seen = viewport()->rect(), place = visualRect(index);
    if (place.isNull() || (hint == EnsureVisible && seen.contains(place)))
        return;
    horizontalScrollBar()->setValue(horizontalOffset() + place.center().x() - seen.center().x());
    verticalScrollBar()->setValue(verticalOffset() + place.center().y() - seen.center().y());
}

void TDBOrgChart::resizeEvent(QResizeEvent *event)
{
    QAbstractItemView::resizeEvent(event);
    updateGeometries();
}

void TDBOrgChart::changeEvent(QEvent *event)
{
    QAbstractItemView::changeEvent(event);
    if (event->type() == QEvent::FontChange)
        Arrange();
}

// Painting

/// Opens and closes what is below a node.
QRect TDBOrgChart::ButtonOf(const TNode &node) const
{
    const int size = fontMetrics().height() * 3 / 4;
    return {node.Place.right() - size / 2, node.Place.center().y() - size / 2, size, size};
}

void TDBOrgChart::PaintNode(QPainter &painter, const TNode &node) const
{
    const bool isCurrent = node.Index == currentIndex().siblingAtColumn(0);
    const QPalette &colours = palette();
    painter.setPen(QPen(isCurrent ? colours.highlight().color() : LineColour(colours), isCurrent ? 2 : 1));
    painter.setBrush(isCurrent         ? colours.highlight()
                     : node.Depth == 0 ? colours.alternateBase()
                                       : colours.toolTipBase());
    if (!node.HasBelow)
        painter.drawEllipse(node.Place);
    else if (node.Depth == 0)
        painter.drawRect(node.Place);
    else
        painter.drawRoundedRect(node.Place, 8, 8);

    QFont type = font();
    type.setBold(!node.HasBelow);
    painter.setFont(type);
    painter.setPen(isCurrent         ? colours.highlightedText().color()
                   : node.Depth == 0 ? colours.text().color()
                                     : colours.toolTipText().color());
    const int margin = node.HasBelow ? fontMetrics().height() / 2 : fontMetrics().height();
    const QRect room = node.Place.adjusted(margin, 2, -margin, -2);
    const QString text = TextOf(node.Index);
    const QRect needed = painter.boundingRect(room, Qt::AlignCenter | Qt::TextWordWrap, text);
    if (room.contains(needed))
        painter.drawText(room, Qt::AlignCenter | Qt::TextWordWrap, text);
    else
        painter.drawText(room, Qt::AlignCenter, painter.fontMetrics().elidedText(text, Qt::ElideRight, room.width()));

    if (!node.HasBelow)
        return;
    const QRect button = ButtonOf(node);
    const int arm = button.width() / 4;
    painter.setPen(colours.text().color());
    painter.setBrush(colours.base());
    painter.drawEllipse(button);
    painter.drawLine(button.center() - QPoint(arm, 0), button.center() + QPoint(arm, 0));
    if (node.IsClosed)
        painter.drawLine(button.center() - QPoint(0, arm), button.center() + QPoint(0, arm));
}

void TDBOrgChart::paintEvent(QPaintEvent *event)
{
    QPainter painter(viewport());
    painter.setRenderHint(QPainter::Antialiasing);
    painter.translate(-horizontalOffset(), -verticalOffset());
    const QRect seen = event->rect().translated(horizontalOffset(), verticalOffset());
    if (FNodes.empty()) {
        painter.drawText(viewport()->rect(), Qt::AlignCenter, QStringLiteral("(Brak zasobów)"));
        return;
    }
    painter.setPen(QPen(Qt::gray, 1));
    for (const TNode &node : FNodes) {
        if (node.Above < 0)
            continue;
        const QPoint from(FNodes[node.Above].Place.right(), FNodes[node.Above].Place.center().y());
        const QPoint to(node.Place.left(), node.Place.center().y());
        const int middle = to.x() - fontMetrics().height();
        if (seen.intersects(QRect(from, to).normalized().adjusted(-2, -2, 2, 2)))
            painter.drawPolyline(QPolygon{from, QPoint(middle, from.y()), QPoint(middle, to.y()), to});
    }
    for (const TNode &node : FNodes)
        if (seen.intersects(node.Place.adjusted(-2, -2, fontMetrics().height(), 2)))
            PaintNode(painter, node);
}

// Keys and mouse

QModelIndex TDBOrgChart::moveCursor(CursorAction action, Qt::KeyboardModifiers)
{
    const int now = NodeOf(currentIndex());
    if (FNodes.empty())
        return {};
    if (now < 0 || action == MoveHome)
        return FNodes.front().Index;
    if (action == MoveEnd)
        return FNodes.back().Index;
    const TNode &node = FNodes[now];
    if (action == MoveLeft)
        return node.Above < 0 ? QModelIndex(node.Index) : QModelIndex(FNodes[node.Above].Index);
    if (action == MoveRight) {
        if (node.IsClosed)
            Toggle(FNodes[now]);
        return now + 1 < int(FNodes.size()) && FNodes[now + 1].Above == now ? FNodes[now + 1].Index : FNodes[now].Index;
    }
    // The next one of the same level.
    const int step = action == MoveUp || action == MovePageUp || action == MovePrevious ? -1 : 1;
    for (int next = now + step; next >= 0 && next < int(FNodes.size()); next += step)
        if (FNodes[next].Depth == node.Depth)
            return FNodes[next].Index;
    return node.Index;
}

void TDBOrgChart::setSelection(const QRect &rect, QItemSelectionModel::SelectionFlags flags)
{
    selectionModel()->select(indexAt(rect.topLeft()), flags);
}

QRegion TDBOrgChart::visualRegionForSelection(const QItemSelection &) const
{
    return viewport()->rect();
}

void TDBOrgChart::Toggle(TNode &node)
{
    FModel->SetOpen(node.Index, node.IsClosed);
}

void TDBOrgChart::mousePressEvent(QMouseEvent *event)
{
    const QPoint place = event->pos() + QPoint(horizontalOffset(), verticalOffset());
    for (TNode &node : FNodes)
        if (node.HasBelow && ButtonOf(node).contains(place))
            return Toggle(node);
    QAbstractItemView::mousePressEvent(event);
}

void TDBOrgChart::startDrag(Qt::DropActions)
{
    if (!OnMove || !currentIndex().isValid())
        return;
    auto *const drag = new QDrag(this);
    auto *const data = new QMimeData;
    data->setText(TextOf(currentIndex().siblingAtColumn(0)));
    drag->setMimeData(data);
    drag->setPixmap(viewport()->grab(visualRect(currentIndex())));
    drag->exec(Qt::MoveAction);
}

void TDBOrgChart::dragMoveEvent(QDragMoveEvent *event)
{
    const QModelIndex target = indexAt(event->position().toPoint());
    event->setAccepted(event->source() == this && target.isValid() && target != currentIndex().siblingAtColumn(0));
}

void TDBOrgChart::dropEvent(QDropEvent *event)
{
    const QModelIndex target = indexAt(event->position().toPoint());
    if (event->source() != this || !OnMove || !target.isValid())
        return;
    event->accept();
    // A question must not wait inside the drag.
    QMetaObject::invokeMethod(
        this, [this, key = KeyOf(target)] { OnMove(key); }, Qt::QueuedConnection);
}

void TDBOrgChart::UpdateGUIAction(QAction *action, TDBGUIType type, bool execute)
{
    if (!execute)
        action->setEnabled(IsGUIEnabled(type));
    else if (IsGUIEnabled(type))
        ExecuteGUI(type);
}
