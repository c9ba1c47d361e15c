#include "TViewEdge.h"

#include <QTableView>
#include <QTreeView>

#include "platform/data/TDataSet.h"

#include "TDataSetModel.h"
#include "ViewColours.h"

namespace {
/// Views keep the room around their rows to themselves.
struct TMargins : QAbstractScrollArea
{
    static QMargins Of(const QAbstractScrollArea *area) { return (area->*&TMargins::viewportMargins)(); }
    static void Set(QAbstractScrollArea *area, const QMargins &margins)
    {
        void (QAbstractScrollArea::*const set)(const QMargins &) = &TMargins::setViewportMargins;
        (area->*set)(margins);
    }
};
} // namespace

TViewEdge::TViewEdge(QAbstractItemView *view, TSide side) : QWidget(view), FView(view), FSide(side)
{
    hide();
    view->viewport()->installEventFilter(this);
    const auto repaint = qOverload<>(&QWidget::update);
    const QScrollBar *const bar = side == Left ? view->verticalScrollBar() : view->horizontalScrollBar();
    connect(bar, &QScrollBar::valueChanged, this, repaint);
    connect(view->model(), &QAbstractItemModel::dataChanged, this, repaint);
    connect(view->model(), &QAbstractItemModel::layoutChanged, this, repaint);
    connect(view->model(), &QAbstractItemModel::modelReset, this, repaint);
    connect(Titles(), &QHeaderView::sectionResized, this, repaint);
}

QHeaderView *TViewEdge::Titles() const
{
    auto *const table = qobject_cast<QTableView *>(FView);
    return table ? table->horizontalHeader() : qobject_cast<QTreeView *>(FView)->header();
}

/// Whenever a view arranges itself it forgets the room that others take. It does so by a change of its viewport's size:
/// the answer is another one, before the view has measured anything.
bool TViewEdge::TakePlace()
{
    const QMargins now = TMargins::Of(FView);
    QMargins wanted = now;
    if (FSide == Left)
        wanted.setLeft(Extent());
    else
        wanted.setBottom(Extent());
    if (wanted == now)
        return false;
    TMargins::Set(FView, wanted);
    return true;
}

void TViewEdge::Relayout()
{
    TakePlace();
    Place();
    update();
}

void TViewEdge::Place()
{
    const QRect rows = FView->viewport()->geometry();
    const int extent = Extent(), titles = Titles()->isVisible() ? Titles()->height() : 0;
    if (FSide == Left)
        setGeometry(rows.left() - extent, rows.top() - titles, extent,
                    rows.height() + titles + TMargins::Of(FView).bottom());
    else
        setGeometry(rows.left(), rows.bottom() + 1, rows.width(), extent);
    setVisible(extent > 0);
}

bool TViewEdge::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::Resize && TakePlace())
        return true;
    if (event->type() == QEvent::Resize || event->type() == QEvent::Move)
        Place();
    // What the view did on its way into sight came without a word.
    if (event->type() == QEvent::Show)
        Relayout();
    return QWidget::eventFilter(watched, event);
}

// Marks

TIndicatorEdge::TIndicatorEdge(QAbstractItemView *view) : TViewEdge(view, Left)
{
    connect(view->selectionModel(), &QItemSelectionModel::currentChanged, this, qOverload<>(&QWidget::update));
    connect(Model(), &TDataSetModel::Notified, this, qOverload<>(&QWidget::update));
    // Higher numbers need more room.
    connect(Model(), &QAbstractItemModel::layoutChanged, this, [this] { Relayout(); });
    connect(Model(), &QAbstractItemModel::modelReset, this, [this] { Relayout(); });
}

TDataSetModel *TIndicatorEdge::Model() const
{
    return static_cast<TDataSetModel *>(View()->model());
}

void TIndicatorEdge::SetIndicators(TIndicators indicators)
{
    FIndicators = indicators;
    Relayout();
}

int TIndicatorEdge::WidthOf(TIndicator indicator) const
{
    if (!FIndicators.testFlag(indicator))
        return 0;
    switch (indicator) {
    case inOrdinal: {
        constexpr int fewest = 3;
        const int rows = Model()->DataSet() ? Model()->DataSet()->RecordCount() : 0;
        const int digits = qMax(fewest, int(QString::number(rows).size()));
        return fontMetrics().horizontalAdvance(u'0') * digits + 2 * MarginOf(this);
    }
    case inRowMarker:
        return fontMetrics().height() / 2 + MarginOf(this);
    default:
        return CheckBoxSizeOf(this) + 2 * MarginOf(this);
    }
}

int TIndicatorEdge::Extent() const
{
    return WidthOf(inOrdinal) + WidthOf(inRowMarker) + WidthOf(inCheck);
}

void TIndicatorEdge::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), palette().color(QPalette::Window));
    const QRect rows = View()->viewport()->geometry().translated(-pos());
    painter.setClipRect(0, rows.top(), width(), rows.height());
    for (int y = 0; y < rows.height();) {
        const QModelIndex index = View()->indexAt({0, y}).siblingAtColumn(0);
        if (!index.isValid())
            break;
        const QRect row = View()->visualRect(index);
        PaintRow(painter, index, {0, rows.top() + row.top(), width(), row.height()});
        y = row.bottom() + 2; // a line may stand between
    }
    painter.setClipping(false);
    const QColor line = LineColour(palette());
    painter.fillRect(width() - 1, 0, 1, height(), line);
    painter.fillRect(0, rows.top() - 1, width(), 1, line);
    if (rows.bottom() + 1 >= height())
        return;
    const QRect sums(0, rows.bottom() + 1, width() - MarginOf(this), height() - rows.bottom() - 1);
    painter.fillRect(0, sums.top(), width(), 1, line);
    painter.setPen(palette().color(QPalette::WindowText));
    painter.drawText(sums, Qt::AlignRight | Qt::AlignVCenter, QStringLiteral("Σ"));
}

void TIndicatorEdge::PaintRow(QPainter &painter, const QModelIndex &index, const QRect &row) const
{
    const int place = Model()->PlaceOf(index);
    if (place < 0)
        return;
    const bool isCurrent = Model()->DataSet() && place == Model()->DataSet()->RecNo() - 1;
    QRect cell = row;
    cell.setWidth(WidthOf(inOrdinal));
    if (FIndicators.testFlag(inOrdinal)) {
        QFont type = font();
        type.setBold(isCurrent);
        painter.setFont(type);
        painter.setPen(isCurrent ? palette().color(QPalette::WindowText)
                                 : Mixed(palette(), QPalette::Window, QPalette::WindowText, 0.6));
        painter.drawText(cell.adjusted(0, 0, -MarginOf(this), 0), Qt::AlignRight | Qt::AlignVCenter,
                         QString::number(Model()->NumberOf(index)));
    }
    cell = {cell.right() + 1, row.top(), WidthOf(inRowMarker), row.height()};
    if (isCurrent && FIndicators.testFlag(inRowMarker))
        PaintMarker(painter, cell);
    if (!FIndicators.testFlag(inCheck))
        return;
    const int size = CheckBoxSizeOf(this);
    QStyleOptionViewItem box;
    box.initFrom(this);
    box.rect = {cell.right() + 1 + MarginOf(this), row.top() + (row.height() - size) / 2, size, size};
    box.state =
        QStyle::State_Enabled | (index.data(TDataSetModel::CheckRole).toBool() ? QStyle::State_On : QStyle::State_Off);
    style()->drawPrimitive(QStyle::PE_IndicatorItemViewItemCheck, &box, &painter, View());
}

/// A triangle; while the row is being edited, a pencil.
void TIndicatorEdge::PaintMarker(QPainter &painter, const QRect &cell) const
{
    const int size = fontMetrics().height() / 2;
    const QRectF place(cell.center().x() - size / 2.0, cell.center().y() + 0.5 - size / 2.0, size, size);
    if (Model()->DataSet()->IsEditing()) {
        const int wide = qMin(cell.width(), cell.height());
        const QRect icon(cell.center().x() - wide / 2, cell.center().y() - wide / 2, wide, wide);
        return QIcon::fromTheme(QStringLiteral("document-edit")).paint(&painter, icon);
    }
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(palette().color(QPalette::Highlight));
    const QPointF corners[] = {place.topLeft(), {place.right(), place.center().y()}, place.bottomLeft()};
    painter.drawPolygon(corners, 3);
    painter.restore();
}

void TIndicatorEdge::mousePressEvent(QMouseEvent *event)
{
    const int y = int(event->position().y()) - (View()->viewport()->y() - this->y());
    const QModelIndex index = View()->indexAt({0, y});
    if (!index.isValid())
        return;
    View()->setFocus();
    View()->setCurrentIndex(index.siblingAtColumn(qMax(0, View()->currentIndex().column())));
    int left = 0;
    for (const TIndicator indicator : {inOrdinal, inRowMarker, inCheck}) {
        const int width = WidthOf(indicator);
        if (event->position().x() >= left && event->position().x() < left + width)
            Q_EMIT Clicked(indicator);
        left += width;
    }
}

void TIndicatorEdge::wheelEvent(QWheelEvent *event)
{
    QCoreApplication::sendEvent(View()->verticalScrollBar(), event);
}

// Sums

TFooterEdge::TFooterEdge(QAbstractItemView *view) : TViewEdge(view, Bottom)
{
    connect(Titles(), &QHeaderView::sectionMoved, this, qOverload<>(&QWidget::update));
}

void TFooterEdge::SetRowCount(int count)
{
    if (count < 0 || count == FRowCount)
        return;
    FRowCount = count;
    Relayout();
}

int TFooterEdge::RowHeight() const
{
    return fontMetrics().height() + fontMetrics().height() / 3;
}

int TFooterEdge::Extent() const
{
    return FRowCount * RowHeight();
}

void TFooterEdge::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), palette().color(QPalette::Window));
    painter.fillRect(0, 0, width(), 1, LineColour(palette()));
    painter.setPen(palette().color(QPalette::WindowText));
    const QHeaderView &titles = *Titles();
    const int margin = MarginOf(this);
    for (int column = 0; column < titles.count(); ++column) {
        const QRect place(titles.sectionViewportPosition(column), 0, titles.sectionSize(column), RowHeight());
        if (titles.isSectionHidden(column) || !place.intersects(rect()))
            continue;
        const auto alignment = titles.model()->headerData(column, Qt::Horizontal, Qt::TextAlignmentRole).toInt();
        for (int row = 0; row < FRowCount; ++row) {
            QRect cell = place.translated(0, row * RowHeight()).adjusted(margin, 0, -margin, 0);
            const QString text = Text ? Text(column, row) : QString();
            if (text.isEmpty())
                continue;
            // A sum is longer than the numbers above it: it may begin below columns that have none.
            const int width = fontMetrics().horizontalAdvance(text);
            for (int visual = titles.visualIndex(column) - 1; visual >= 0 && cell.width() < width; --visual) {
                const int left = titles.logicalIndex(visual);
                if (!titles.isSectionHidden(left) && !Text(left, row).isEmpty())
                    break;
                cell.setLeft(titles.sectionViewportPosition(left) + margin);
            }
            painter.drawText(cell, alignment | Qt::TextSingleLine,
                             fontMetrics().elidedText(text, Qt::ElideRight, cell.width()));
        }
    }
}
