#include "TViewEdge.h"

#include <QTableView>

#include "platform/data/TDataSet.h"

#include "PressedCell.h"
#include "TApplication.h"
#include "TDataSetModel.h"
#include "TTitleHeader.h"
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

TDataSetModel *TViewEdge::Model() const
{
    return static_cast<TDataSetModel *>(FView->model());
}

TTitleHeader *TViewEdge::Titles() const
{
    return static_cast<TTitleHeader *>(static_cast<QTableView *>(FView)->horizontalHeader());
}

int TViewEdge::LineHeight() const
{
    return fontMetrics().height() + fontMetrics().height() / 3;
}

QList<TViewEdge *> TViewEdge::Edges() const
{
    return FView->findChildren<TViewEdge *>(Qt::FindDirectChildrenOnly);
}

int TViewEdge::ExtentBefore(const TViewEdge *edge) const
{
    int extent = 0;
    for (const TViewEdge *const other : Edges()) {
        if (other == edge)
            break;
        if (other->FSide == FSide)
            extent += other->Extent();
    }
    return extent;
}

/// Whenever a view arranges itself it forgets the room that others take. It does so by a change of its viewport's size:
/// the answer is another one, before the view has measured anything.
bool TViewEdge::TakePlace()
{
    const QMargins now = TMargins::Of(FView);
    QMargins wanted = now;
    if (FSide == Left)
        wanted.setLeft(ExtentBefore(nullptr));
    else
        wanted.setBottom(ExtentBefore(nullptr));
    if (wanted == now)
        return false;
    TMargins::Set(FView, wanted);
    return true;
}

void TViewEdge::Relayout()
{
    TakePlace();
    for (TViewEdge *const edge : Edges()) {
        edge->Place();
        edge->update();
    }
}

void TViewEdge::Place()
{
    const QRect rows = FView->viewport()->geometry();
    const int extent = Extent(), titles = Titles()->isVisible() ? Titles()->height() : 0;
    if (FSide == Left)
        setGeometry(rows.left() - extent, rows.top() - titles, extent,
                    rows.height() + titles + TMargins::Of(FView).bottom());
    else
        setGeometry(rows.left(), rows.bottom() + 1 + ExtentBefore(this), rows.width(), extent);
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

void TIndicatorEdge::SetIndicators(TIndicators indicators)
{
    FIndicators = indicators;
    Relayout();
}

int TIndicatorEdge::WidthOf(TIndicator indicator) const
{
    if (indicator == inLineCaptions ? Model()->LineCaptions().isEmpty() : !FIndicators.testFlag(indicator))
        return 0;
    switch (indicator) {
    case inLineCaptions: {
        int widest = 0;
        for (const QString &caption : Model()->LineCaptions())
            widest = qMax(widest, fontMetrics().horizontalAdvance(caption));
        return widest + 2 * MarginOf(this);
    }
    case inPicture:
        return IconSizeOf(this) + MarginOf(this);
    case inOrdinal: {
        constexpr int fewest = 3;
        const int rows = Model()->DataSet() ? Model()->DataSet()->CountSoFar() : 0;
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
    return WidthOf(inOrdinal) + WidthOf(inRowMarker) + WidthOf(inPicture) + WidthOf(inCheck) + WidthOf(inLineCaptions);
}

void TIndicatorEdge::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), palette().color(QPalette::Window));
    const QRect rows = View()->viewport()->geometry().translated(-pos());
    painter.setClipRect(0, rows.top(), width(), rows.height());
    for (int y = 0; y < rows.height();) {
        // The cell that is there: the first column may be hidden, or one of several lines.
        const QModelIndex cell = View()->indexAt({0, y});
        if (!cell.isValid())
            break;
        const auto *const table = qobject_cast<QTableView *>(View());
        const QRect row = table ? QRect(0, table->rowViewportPosition(cell.row()), 1,
                                        table->rowHeight(cell.row()) - table->showGrid())
                                : View()->visualRect(cell);
        PaintRow(painter, cell.siblingAtColumn(0), {0, rows.top() + row.top(), width(), row.height()});
        y = qMax(y + 1, row.bottom() + 2); // a line may stand between
    }
    painter.setClipping(false);
    const QColor line = LineColour(palette());
    painter.fillRect(width() - 1, 0, 1, height(), line);
    painter.fillRect(0, rows.top() - 1, width(), 1, line);
    const auto *const footer = View()->findChild<TFooterEdge *>({}, Qt::FindDirectChildrenOnly);
    if (!footer || footer->isHidden())
        return;
    const QRect sums(0, footer->y() - y(), width() - MarginOf(this), footer->height());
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
    cell = {cell.right() + 1, row.top(), WidthOf(inPicture), row.height()};
    if (FIndicators.testFlag(inPicture))
        PaintPicture(painter, place, cell);
    if (!Model()->LineCaptions().isEmpty())
        PaintLineCaptions(painter, row.adjusted(cell.right() + 1 + WidthOf(inCheck), 0, 0, 0));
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

void TIndicatorEdge::PaintPicture(QPainter &painter, int place, const QRect &cell) const
{
    QIcon picture;
    if (Picture && Model()->DataSet())
        TApplication::Safely([&] { Model()->DataSet()->ReadRow(place, [&] { picture = Picture(); }); });
    const int size = IconSizeOf(this);
    picture.paint(&painter, {cell.left(), cell.top() + (cell.height() - size) / 2, size, size});
}

void TIndicatorEdge::PaintLineCaptions(QPainter &painter, QRect cell) const
{
    painter.setFont(font());
    painter.setPen(palette().color(QPalette::WindowText));
    painter.fillRect(0, cell.bottom(), width(), 1, LineColour(palette()));
    cell.setHeight(cell.height() / Model()->RecordLines());
    for (const QString &caption : Model()->LineCaptions()) {
        painter.drawText(cell.adjusted(MarginOf(this), 0, 0, 0), Qt::AlignVCenter, caption);
        cell.translate(0, cell.height());
    }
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
    View()->setFocus();
    const QPersistentModelIndex index = PressedCell(*View(), {0, y});
    if (!index.isValid())
        return;
    const bool isLeft = event->button() == Qt::LeftButton;
    if (isLeft || !View()->selectionModel()->isSelected(index)) // a menu is for all that are selected
        View()->setCurrentIndex(index.sibling(index.row(), qMax(0, View()->currentIndex().column())));
    const bool isThere = Model()->IsHeading(index) || Model()->PlaceOf(index) == Model()->DataSet()->RecNo() - 1;
    if (!isLeft || !isThere) // the row before may not have let go
        return;
    int left = 0;
    for (const TIndicator indicator : {inOrdinal, inRowMarker, inPicture, inCheck}) {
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

int TFooterEdge::Extent() const
{
    return FRowCount * LineHeight();
}

void TFooterEdge::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), palette().color(QPalette::Window));
    painter.fillRect(0, 0, width(), 1, LineColour(palette()));
    painter.setPen(palette().color(QPalette::WindowText));
    const QRect scrolled = rect().adjusted(Titles()->FrozenWidth(), 0, 0, 0);
    for (int column = 0; column < Titles()->count(); ++column) {
        painter.setClipRect(Titles()->IsFrozen(column) ? rect() : scrolled);
        PaintColumn(painter, column);
    }
}

void TFooterEdge::PaintColumn(QPainter &painter, int column) const
{
    const TTitleHeader &titles = *Titles();
    const int margin = MarginOf(this);
    const QRect place(titles.LeftOf(column), 0, titles.sectionSize(column), LineHeight());
    if (titles.isSectionHidden(column) || !place.intersects(rect()))
        return;
    const auto alignment = titles.model()->headerData(column, Qt::Horizontal, Qt::TextAlignmentRole).toInt();
    for (int row = 0; row < FRowCount; ++row) {
        QRect cell = place.translated(0, row * LineHeight()).adjusted(margin, 0, -margin, 0);
        const QString text = Text ? Text(column, row) : QString();
        if (text.isEmpty())
            continue;
        // A sum is longer than the numbers above it: it may begin below columns that have none.
        const int width = fontMetrics().horizontalAdvance(text);
        for (int visual = titles.visualIndex(column) - 1; visual >= 0 && cell.width() < width; --visual) {
            const int left = titles.logicalIndex(visual);
            if (titles.isSectionHidden(left))
                continue;
            if (!Text(left, row).isEmpty())
                break;
            cell.setLeft(qMin(cell.left(), titles.LeftOf(left) + margin));
        }
        painter.drawText(cell, alignment | Qt::TextSingleLine,
                         fontMetrics().elidedText(text, Qt::ElideRight, cell.width()));
    }
}

// A new row

TNewItemEdge::TNewItemEdge(QAbstractItemView *view) : TViewEdge(view, Bottom)
{
    setCursor(Qt::PointingHandCursor);
    setToolTip(QStringLiteral("Także klawisz Insert, albo strzałka w dół w ostatnim wierszu"));
}

void TNewItemEdge::SetOffered(bool offered)
{
    if (std::exchange(FOffered, offered) != offered)
        Relayout();
}

void TNewItemEdge::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), palette().color(QPalette::Base));
    painter.fillRect(0, 0, width(), 1, RowLineColour(palette()));
    const int margin = MarginOf(this), size = IconSizeOf(this);
    QIcon::fromTheme(QStringLiteral("list-add")).paint(&painter, {margin, (height() - size) / 2, size, size});
    painter.setPen(Mixed(palette(), QPalette::Base, QPalette::Text, 0.6));
    painter.drawText(rect().adjusted(size + 2 * margin, 0, 0, 0), Qt::AlignVCenter,
                     QStringLiteral("Kliknij tu aby dodać nową pozycję"));
}

void TNewItemEdge::mousePressEvent(QMouseEvent *event)
{
    if (event->button() == Qt::LeftButton)
        Q_EMIT Clicked();
}

// From row to row

TNavigatorEdge::TNavigatorEdge(QAbstractItemView *view) : TViewEdge(view, Bottom), FPlace(new QLabel)
{
    const std::tuple<const char *, const char *, void (TDataSet::*)()> moves[] = {
        {"go-first", "Pierwszy", &TDataSet::First},
        {"go-previous", "Poprzedni", &TDataSet::Prior},
        {"go-next", "Następny", &TDataSet::Next},
        {"go-last", "Ostatni", &TDataSet::Last}};
    auto *const row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(0);
    for (const auto &[icon, hint, move] : moves) {
        auto *const button = new QToolButton;
        button->setIcon(QIcon::fromTheme(QString::fromLatin1(icon)));
        button->setToolTip(QString::fromUtf8(hint));
        button->setAutoRaise(true);
        button->setFocusPolicy(Qt::NoFocus); // the table has keys of its own for it
        connect(button, &QAbstractButton::clicked, this,
                [this, move = move] { TApplication::Safely([&] { (Model()->DataSet()->*move)(); }); });
        row->addWidget(button);
        FButtons += button;
    }
    FPlace->setIndent(MarginOf(this));
    row->addWidget(FPlace, 1);
    setAutoFillBackground(true);
    setBackgroundRole(QPalette::Window);
    connect(Model(), &TDataSetModel::CursorMoved, this, [this] { Follow(); });
    Follow();
}

void TNavigatorEdge::SetShown(bool shown)
{
    if (std::exchange(FShown, shown) != shown)
        Relayout();
}

void TNavigatorEdge::Follow()
{
    const TDataSet *const dataSet = Model()->DataSet();
    const int count = dataSet ? dataSet->CountSoFar() : 0, number = count > 0 ? dataSet->RecNo() : 0;
    for (int button = 0; button < FButtons.size(); ++button)
        FButtons[button]->setEnabled(button < 2 ? number > 1 : number < count);
    const QString all = count > 0 && dataSet->IsComplete() ? QStringLiteral("%L1").arg(count) : QStringLiteral("…");
    FPlace->setText(count > 0 ? QStringLiteral("%L1 z %2").arg(number).arg(all) : QString());
}
