#include "TRowDrag.h"

#include "platform/data/TDataSet.h"

#include "TApplication.h"
#include "TDBGridMT.h"

TRowDrag::TRowDrag(TDBGridMT *view, TMove move) : QObject(view), FView(view), FMove(std::move(move))
{
    view->setDragDropMode(QAbstractItemView::DragDrop);
    view->viewport()->installEventFilter(this);
}

std::vector<int> TRowDrag::Dragged() const
{
    std::vector<int> rows;
    for (const QModelIndex &index : FView->selectionModel()->selectedRows())
        rows.push_back(FView->Model()->PlaceOf(index));
    return rows;
}

std::optional<int> TRowDrag::ParentAt(const QPoint &point) const
{
    const TDataSetModel &model = *FView->Model();
    QModelIndex target = FView->indexAt(point).siblingAtColumn(0);
    // Its upper and lower edge stand for the places beside it.
    const QRect row = FView->visualRect(target);
    if (const int edge = row.height() / 4; point.y() < row.top() + edge || point.y() > row.bottom() - edge)
        target = model.Above(target);
    for (const QModelIndex &dragged : FView->selectionModel()->selectedRows())
        for (QModelIndex above = target; above.isValid(); above = model.Above(above))
            if (above.row() == dragged.row())
                return std::nullopt;
    return model.PlaceOf(target);
}

bool TRowDrag::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::Drop && event->type() != QEvent::DragMove)
        return QObject::eventFilter(watched, event);
    auto &drop = *static_cast<QDropEvent *>(event);
    const std::optional<int> parent =
        drop.source() == FView ? ParentAt(drop.position().toPoint()) : std::optional<int>();
    drop.setAccepted(parent.has_value());
    if (event->type() == QEvent::DragMove)
        return !parent; // else the view shows where it would go
    if (parent)
        TApplication::Safely([&] {
            // Rows may change their places meanwhile.
            TDataSet &dataSet = *FView->DataSet();
            const quint64 above = *parent < 0 ? 0 : dataSet.RowIdAt(*parent);
            std::vector<quint64> rows;
            for (const int row : Dragged())
                rows.push_back(dataSet.RowIdAt(row));
            for (const quint64 row : rows)
                FMove(dataSet.RowOfId(row), above ? dataSet.RowOfId(above) : -1);
        });
    return true;
}
