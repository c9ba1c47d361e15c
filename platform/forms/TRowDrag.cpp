#include "TRowDrag.h"

#include <QRubberBand>

#include "platform/data/TDataSet.h"

#include "TApplication.h"
#include "TDBGridMT.h"

TRowDrag::TRowDrag(TDBGridMT *view, TMove move)
    : QObject(view), FView(view), FTarget(new QRubberBand(QRubberBand::Rectangle, view->viewport())),
      FMove(std::move(move))
{
    view->viewport()->installEventFilter(this);
}

/// The upper and lower edge of a row stand for the places beside it.
static bool IsAtEdge(const QRect &row, int y)
{
    const int edge = row.height() / 4;
    return y < row.top() + edge || y > row.bottom() - edge;
}

std::optional<int> TRowDrag::ParentAt(const QPoint &point) const
{
    const TDataSetModel &model = *FView->Model();
    QModelIndex target = FView->indexAt(point).siblingAtColumn(0);
    if (target.isValid() && IsAtEdge(FView->visualRect(target), point.y()))
        target = model.Above(target);
    for (const QModelIndex &dragged : FView->selectionModel()->selectedRows())
        for (QModelIndex above = target; above.isValid(); above = model.Above(above))
            if (above.row() == dragged.row())
                return std::nullopt;
    return model.PlaceOf(target);
}

void TRowDrag::ShowTarget(const QPoint &point)
{
    const bool canDrop = ParentAt(point).has_value();
    FView->viewport()->setCursor(canDrop ? Qt::DragMoveCursor : Qt::ForbiddenCursor);
    QRect row = FView->visualRect(FView->indexAt(point));
    if (IsAtEdge(row, point.y()))
        row = {row.left(), point.y() < row.center().y() ? row.top() - 1 : row.bottom(), row.width(), 2};
    row.setLeft(0);
    row.setRight(FView->viewport()->width() - 1);
    FTarget->setGeometry(row);
    FTarget->setVisible(canDrop && FView->indexAt(point).isValid());
}

void TRowDrag::Drop(const QPoint &point)
{
    const std::optional<int> parent = ParentAt(point);
    if (!parent)
        return;
    QList<int> rows;
    for (const QModelIndex &dragged : FView->selectionModel()->selectedRows())
        rows += FView->Model()->PlaceOf(dragged);
    FMove(rows, *parent);
}

bool TRowDrag::eventFilter(QObject *watched, QEvent *event)
{
    const auto point = [event] { return static_cast<QMouseEvent *>(event)->position().toPoint(); };
    switch (event->type()) {
    case QEvent::MouseButtonPress:
        FFrom = point();
        break;
    case QEvent::MouseMove:
        if (!(static_cast<QMouseEvent *>(event)->buttons() & Qt::LeftButton) || !FView->indexAt(FFrom).isValid())
            break;
        FDragging |= (point() - FFrom).manhattanLength() >= FView->rowHeight(0); // else a click has slipped
        if (FDragging)
            ShowTarget(point());
        return true; // else the view selects what lies between
    case QEvent::MouseButtonRelease:
        if (!std::exchange(FDragging, false))
            break;
        FTarget->hide();
        FView->viewport()->unsetCursor();
        TApplication::Safely([&] { Drop(point()); });
        return true;
    default:
        break;
    }
    return QObject::eventFilter(watched, event);
}
