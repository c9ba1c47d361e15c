#include "TDBGridMT.h"

#include <QMessageBox>

#include "platform/data/TClientDataSet.h"

#include "TApplication.h"
#include "TCellDelegate.h"
#include "TTitleHeader.h"
#include "ViewColours.h"

TDBGridMT::TDBGridMT(QWidget *owner)
    : QTableView(owner), FModel(new TDataSetModel(this)), FTitles(new TTitleHeader(this)),
      FOptions(dgTitles | dgColumnResize | dgRowLines | dgMultiSelect | dgConfirmDelete)
{
    setHorizontalHeader(FTitles);
    verticalHeader()->hide();
    verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
    setModel(FModel);
    FCells = new TCellDelegate(this);
    setItemDelegate(FCells);
    setSelectionBehavior(SelectRows);
    setHorizontalScrollMode(ScrollPerPixel);
    setShowGrid(false);
    setWordWrap(false);
    setCornerButtonEnabled(false);
    FCursor = new TViewCursor(this);
    FMarks = new TIndicatorEdge(this);
    FFooter = new TFooterEdge(this);
    FFooter->Text = [this](int column, int row) {
        TField *const field = FModel->FieldAt(column);
        QString text;
        if (field && OnFooterText)
            TApplication::Safely([&] { text = OnFooterText(field, row); });
        return text;
    };
    FollowFont();
    ApplyOptions();

    connect(FModel, &QAbstractItemModel::modelReset, this, [this] {
        HideGroupColumns();
        SizeColumns(true);
    });
    connect(FModel, &QAbstractItemModel::layoutChanged, this, &TDBGridMT::HideGroupColumns);
    connect(FModel, &QAbstractItemModel::headerDataChanged, this, [this] { SizeColumns(false); });
    connect(FModel, &TDataSetModel::UpdateData, this, [this] { FCells->TakeOver(); });
    connect(FModel, &TDataSetModel::Notified, viewport(), qOverload<>(&QWidget::update));
    connect(FMarks, &TIndicatorEdge::Clicked, this, [this](TIndicator indicator) {
        if (indicator == inCheck)
            ToggleCheck(false);
        Q_EMIT IndicatorClick(indicator);
    });
    connect(FTitles, &QHeaderView::sectionClicked, this, &TDBGridMT::TitleClick);
    connect(FTitles, &TTitleHeader::MouseUp, this, &TDBGridMT::TitleMouseUp);
    connect(FTitles, &QHeaderView::sectionMoved, this, [this](int column) { KeepOrder(column); });
    FWidthsChanged.setSingleShot(true);
    FWidthsChanged.callOnTimeout(this, [this] { KeepWidths(); });
    connect(FTitles, &QHeaderView::sectionResized, this, [this] {
        constexpr int pause = 300; // milliseconds: the mouse is still pulling
        if (!FSizing)
            FWidthsChanged.start(pause);
    });
    connect(selectionModel(), &QItemSelectionModel::currentColumnChanged, this, &TDBGridMT::ColEnter);
}

TDBGridMT::~TDBGridMT() = default;

void TDBGridMT::SetOptions(TDBGridOptions options)
{
    FOptions = options;
    ApplyOptions();
}

void TDBGridMT::SetReadOnly(bool readOnly)
{
    FReadOnly = readOnly;
    ApplyOptions();
}

void TDBGridMT::ApplyOptions()
{
    FTitles->setVisible(FOptions.testFlag(dgTitles));
    FTitles->setSectionsMovable(FOptions.testFlag(dgColumnResize));
    FTitles->setSectionResizeMode(FOptions.testFlag(dgColumnResize) ? QHeaderView::Interactive : QHeaderView::Fixed);
    FCells->RowLines = FOptions.testFlag(dgRowLines);
    FCells->ColLines = FOptions.testFlag(dgColLines);
    setSelectionMode(FOptions.testFlag(dgMultiSelect) ? ExtendedSelection : SingleSelection);
    setEditTriggers(IsRowSelect() ? EditTriggers(NoEditTriggers)
                                  : DoubleClicked | SelectedClicked | EditKeyPressed | AnyKeyPressed);
    setTabKeyNavigation(!IsRowSelect()); // where rows are chosen it leads to the next field of the window
    viewport()->update();
}

void TDBGridMT::SetRowLines(int lines)
{
    FCells->Lines = qMax(1, lines);
    FollowFont();
}

void TDBGridMT::FollowFont()
{
    verticalHeader()->setMinimumSectionSize(1);
    verticalHeader()->setDefaultSectionSize(FCells->RowHeight());
}

void TDBGridMT::changeEvent(QEvent *event)
{
    QTableView::changeEvent(event);
    if (event->type() == QEvent::FontChange || event->type() == QEvent::StyleChange) {
        FollowFont();
        SizeColumns(true);
        scrollTo(currentIndex());
    }
}

// Widths

/// What the first rows need: fields tell the most they could hold, which is far more than they do.
int TDBGridMT::ContentWidth(int column) const
{
    constexpr int mostCells = 2000, fewest = 4, most = 40;
    const int rows = qMin(DataSet() ? DataSet()->RecordCount() : 0, qBound(5, mostCells / FModel->columnCount(), 50));
    int width = fewest;
    for (int row = 0; row < rows && width < most; ++row)
        width = qMax(width, int(FModel->CellText(row, column).size()) + 1);
    return qMin(width, most);
}

int TDBGridMT::WidthFor(int column) const
{
    const TField *const field = FModel->FieldAt(column);
    const bool isSet = FModel->Column(column).Width > 0 || (field && field->HasDisplayWidth());
    const int characters = isSet ? FModel->Width(column) : ContentWidth(column);
    const int width = fontMetrics().horizontalAdvance(u'0') * characters + 2 * MarginOf(this);
    return isSet ? width : qMax(width, FTitles->WidthOfTitle(column));
}

void TDBGridMT::SizeColumns(bool all)
{
    const QScopedValueRollback sizing(FSizing, true);
    if (all)
        FWidths.clear();
    FWidths.resize(FModel->columnCount(), -1);
    std::vector<int> sizes(FWidths.size(), -1);
    for (int column = 0; column < FModel->columnCount(); ++column)
        if (const int width = FModel->Width(column); std::exchange(FWidths[column], width) != width)
            sizes[column] = WidthFor(column);
    FTitles->SetSizes(sizes);
    FitColumns();
}

void TDBGridMT::HideGroupColumns()
{
    const QStringList &groups = FModel->Groups();
    if (groups.isEmpty() && !FTitles->sectionsHidden())
        return;
    const bool leavesOthers = groups.size() < FModel->columnCount();
    for (int column = 0; column < FModel->columnCount(); ++column) {
        const bool isGroup = groups.contains(FModel->Column(column).Name, Qt::CaseInsensitive);
        setColumnHidden(column, isGroup && leavesOthers);
    }
}

void TDBGridMT::SetAutoFitColWidths(bool fit)
{
    FFit = fit;
    SizeColumns(true);
}

/// Each column gets its part of the width there is.
void TDBGridMT::FitColumns()
{
    const int length = FTitles->length(), room = viewport()->width();
    if (!FFit || length <= 0 || length == room)
        return;
    const QScopedValueRollback sizing(FSizing, true);
    std::vector<int> sizes;
    int done = 0, used = 0;
    for (int column = 0; column < FModel->columnCount(); ++column) {
        done += FTitles->sectionSize(column);
        const int end = int(qint64(done) * room / length);
        sizes.push_back(end - std::exchange(used, end));
    }
    FTitles->SetSizes(sizes);
}

void TDBGridMT::scrollTo(const QModelIndex &index, ScrollHint hint)
{
    const int left = horizontalScrollBar()->value();
    QTableView::scrollTo(index, hint);
    if (IsRowSelect())
        horizontalScrollBar()->setValue(left);
}

void TDBGridMT::resizeEvent(QResizeEvent *event)
{
    QTableView::resizeEvent(event);
    FitColumns();
}

/// The user's widths become the fields' own, which his layout is kept from.
void TDBGridMT::KeepWidths()
{
    if (FModel->HasOwnColumns() || FFit || !DataSet())
        return;
    const QScopedValueRollback sizing(FSizing, true);
    DataSet()->DisableControls();
    for (int column = 0; column < FModel->columnCount(); ++column)
        if (const int size = FTitles->sectionSize(column); size > 0 && size != WidthFor(column)) {
            const int characters = qRound((size - 2.0 * MarginOf(this)) / fontMetrics().horizontalAdvance(u'0'));
            FWidths[column] = qMax(1, characters);
            FModel->FieldAt(column)->SetDisplayWidth(FWidths[column]);
        }
    DataSet()->EnableControls();
}

/// A column that was moved among the others: so is its field.
void TDBGridMT::KeepOrder(int column)
{
    if (FModel->HasOwnColumns() || !DataSet())
        return;
    TField *const moved = FModel->FieldAt(column);
    TField *const next = FModel->FieldAt(FTitles->logicalIndex(FTitles->visualIndex(column) + 1));
    QList<TField *> others = DataSet()->Fields();
    others.removeOne(moved);
    const int place = next ? int(others.indexOf(next)) : int(others.size());
    // The titles are still busy moving it.
    QMetaObject::invokeMethod(
        moved, [moved, place] { moved->SetIndex(place); }, Qt::QueuedConnection);
}

// Columns and rows

QString TDBGridMT::GetCurrentFieldName() const
{
    const int column = CurrentColumnIndex();
    return column < 0 ? QString() : FModel->Column(column).Name;
}

void TDBGridMT::FocusFieldColumn(const QString &fieldName)
{
    if (const int column = FModel->ColumnOf(fieldName); column >= 0) {
        setCurrentIndex(currentIndex().siblingAtColumn(column));
        QTableView::scrollTo(currentIndex());
    }
}

QStringList TDBGridMT::SelectedRows() const
{
    QList<int> lines;
    for (const QItemSelectionRange &range : selectionModel()->selection())
        for (int line = range.top(); line <= range.bottom(); ++line)
            lines += line;
    std::sort(lines.begin(), lines.end());
    QStringList rows;
    for (const int line : lines)
        if (const QModelIndex index = FModel->index(line, 0); FModel->CountAt(index) > 0)
            for (const int place :
                 FModel->IsHeading(index) ? FModel->PlacesOf(index) : std::vector{FModel->PlaceOf(index)})
                rows += DataSet()->BookmarkAt(place);
    return rows;
}

bool TDBGridMT::ToggleGroup()
{
    const QModelIndex heading = currentIndex();
    if (!FModel->IsHeading(heading))
        return false;
    FModel->SetOpen(heading, !FModel->IsOpen(heading));
    return true;
}

bool TDBGridMT::ConfirmDelete(int count)
{
    const QString question =
        count > 1 ? QStringLiteral("Usunąć wszystkie zaznaczone pozycje?") : QStringLiteral("Usunąć pozycję?");
    return QMessageBox::question(this, window()->windowTitle(), question) == QMessageBox::Yes;
}

void TDBGridMT::DeleteSelected()
{
    TDataSet *const dataSet = DataSet();
    if (!dataSet || dataSet->IsEmpty() || !dataSet->CanModify())
        return;
    const QStringList rows = SelectedRows();
    if (FOptions.testFlag(dgConfirmDelete) && !ConfirmDelete(int(rows.size())))
        return;
    if (rows.size() < 2)
        return dataSet->Delete();
    dataSet->DisableControls();
    const auto enable = qScopeGuard([dataSet] { dataSet->EnableControls(); });
    for (const QString &row : rows) {
        dataSet->GotoBookmark(row);
        dataSet->Delete();
    }
}

void TDBGridMT::ToggleCheck(bool moveNext)
{
    const int place = FModel->PlaceOf(currentIndex());
    if (place < 0 || !FModel->SetChecked)
        return;
    moveNext &= !FModel->HasLevels() || !FModel->Groups().isEmpty(); // in a tree the next one is something else
    TApplication::Safely([&] {
        FModel->SetChecked(place, !FModel->IsChecked(place));
        if (const QModelIndex next = currentIndex().siblingAtRow(currentIndex().row() + 1); moveNext && next.isValid())
            setCurrentIndex(next);
    });
    viewport()->update();
    FMarks->update();
}

// Keys

QSize TDBGridMT::sizeHint() const
{
    constexpr int readable = 100; // characters
    const int around = viewportMargins().left() + verticalScrollBar()->sizeHint().width() + 2 * frameWidth();
    int columns = viewportSizeHint().width() + around;
    if (FFit) { // they have been given whatever width there was
        columns = around;
        for (int column = 0; column < FModel->columnCount(); ++column)
            columns += WidthFor(column);
    }
    return {qMin(columns, fontMetrics().averageCharWidth() * readable), QTableView::sizeHint().height()};
}

void TDBGridMT::keyPressEvent(QKeyEvent *event)
{
    const auto isOurs = [&] {
        if (event->key() == Qt::Key_Delete && event->modifiers().testFlag(Qt::ControlModifier) && AllowDelete) {
            DeleteSelected();
            return true;
        }
        return (FModel->HasLevels() && KeyInLevels(event)) || (IsRowSelect() ? KeyInRows(event) : KeyInCells(event));
    };
    if (state() != EditingState && DataSet() && isOurs())
        return event->accept();
    QTableView::keyPressEvent(event);
}

/// Right opens a line and Left closes it, or goes to the one above; on rows with Ctrl.
bool TDBGridMT::KeyInLevels(QKeyEvent *event)
{
    const QModelIndex line = currentIndex();
    const bool opens = event->key() == Qt::Key_Right;
    if ((!opens && event->key() != Qt::Key_Left) || !line.isValid() ||
        (!FModel->IsHeading(line) && !event->modifiers().testFlag(Qt::ControlModifier)))
        return false;
    if (opens || FModel->IsOpen(line)) {
        FModel->SetOpen(line, opens);
        return true;
    }
    if (const QModelIndex above = FModel->Above(line); above.isValid()) {
        setCurrentIndex(above);
        FModel->SetOpen(above, false);
    }
    return true;
}

void TDBGridMT::mousePressEvent(QMouseEvent *event)
{
    const QPoint point = event->position().toPoint();
    const QModelIndex line = indexAt(point);
    if (event->button() != Qt::LeftButton || !FCells->MarkRect(line).contains(point))
        return QTableView::mousePressEvent(event);
    setFocus();
    // The current row may be about to go out of sight.
    if (FModel->IsOpen(line))
        setCurrentIndex(line.siblingAtColumn(qMax(0, currentIndex().column())));
    FModel->SetOpen(line, !FModel->IsOpen(line));
}

void TDBGridMT::mouseDoubleClickEvent(QMouseEvent *event)
{
    const QModelIndex line = indexAt(event->position().toPoint());
    if (FCells->MarkRect(line).contains(event->position().toPoint()))
        mousePressEvent(event);
    else if (!FModel->IsHeading(line) || !ToggleGroup())
        QTableView::mouseDoubleClickEvent(event);
}

bool TDBGridMT::KeyInRows(QKeyEvent *event)
{
    QScrollBar *const bar = horizontalScrollBar();
    const int step = fontMetrics().averageCharWidth() * 10;
    switch (event->key()) {
    case Qt::Key_Home:
    case Qt::Key_End: {
        // As with the arrows, Shift selects what lies between.
        const Qt::Key arrow = Qt::Key(event->key());
        QKeyEvent there(event->type(), arrow, event->modifiers() | Qt::ControlModifier);
        QTableView::keyPressEvent(&there);
        return true;
    }
    case Qt::Key_Left:
        bar->setValue(bar->value() - step);
        return true;
    case Qt::Key_Right:
        bar->setValue(bar->value() + step);
        return true;
    case Qt::Key_Space:
        if (!FMarks->Indicators().testFlag(inCheck))
            return false;
        ToggleCheck(true);
        return true;
    default:
        return false;
    }
}

/// Behind the last row another one begins, unless nothing has been typed into that one yet.
bool TDBGridMT::CanAppend() const
{
    const TDataSet *const dataSet = DataSet();
    return dataSet->CanModify() && !DisableDownKeyAppend && dataSet->RecNo() == dataSet->RecordCount() &&
           (dataSet->State() != dsInsert || dataSet->Modified());
}

/// The next cell of that row that can be edited, as the columns stand there; none behind the last one.
QModelIndex TDBGridMT::CellIn(const QModelIndex &row, int from, int step) const
{
    for (int place = from; place >= 0 && place < FTitles->count(); place += step) {
        const QModelIndex cell = row.siblingAtColumn(FTitles->logicalIndex(place));
        if (!isColumnHidden(cell.column()) && cell.flags().testFlag(Qt::ItemIsEditable))
            return cell;
    }
    return {};
}

QModelIndex TDBGridMT::CellBeside(int step) const
{
    const QModelIndex now = currentIndex(), cell = CellIn(now, FTitles->visualIndex(now.column()) + step, step);
    return cell.isValid() ? cell
                          : CellIn(now.siblingAtRow(now.row() + step), step > 0 ? 0 : FTitles->count() - 1, step);
}

bool TDBGridMT::GoesByCells() const
{
    return !IsRowSelect() && !FModel->HasLevels() && CellIn(currentIndex(), 0, 1).isValid();
}

/// Tab goes from cell to cell: behind the last one of a row to the next row, which may be a new one.
QModelIndex TDBGridMT::moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers)
{
    if ((action != MoveNext && action != MovePrevious) || !GoesByCells())
        return QTableView::moveCursor(action, modifiers);
    const int step = action == MoveNext ? 1 : -1;
    const QModelIndex cell = CellBeside(step);
    if (cell.isValid() || step < 0 || !CanAppend())
        return cell;
    TApplication::Safely([this] { DataSet()->Append(); });
    return DataSet()->State() == dsInsert ? CellIn(currentIndex(), 0, 1) : QModelIndex();
}

/// Where there is no other cell the next field of the window follows.
bool TDBGridMT::focusNextPrevChild(bool next)
{
    if (!GoesByCells() || CellBeside(next ? 1 : -1).isValid() || (next && CanAppend()))
        return QTableView::focusNextPrevChild(next);
    QWidget::focusNextPrevChild(next);
    return true;
}

bool TDBGridMT::KeyInCells(QKeyEvent *event)
{
    TDataSet *const dataSet = DataSet();
    const bool canAppend = dataSet->CanModify() && !DisableDownKeyAppend;
    const bool isLast = dataSet->RecNo() == dataSet->RecordCount();
    switch (event->key()) {
    case Qt::Key_Down:
        if (event->modifiers() || !CanAppend())
            return false;
        dataSet->Append();
        return true;
    case Qt::Key_Up:
        if (dataSet->State() != dsInsert || dataSet->Modified() || !isLast)
            return false;
        dataSet->Cancel();
        return true;
    case Qt::Key_Insert:
        if (event->modifiers() || !canAppend)
            return false;
        dataSet->Insert();
        return true;
    case Qt::Key_Escape:
        if (!dataSet->IsEditing())
            return false;
        dataSet->Cancel();
        return true;
    default:
        return false;
    }
}

// The selection is paler while somebody else has the focus.

void TDBGridMT::focusInEvent(QFocusEvent *event)
{
    QTableView::focusInEvent(event);
    viewport()->update();
}

void TDBGridMT::focusOutEvent(QFocusEvent *event)
{
    QTableView::focusOutEvent(event);
    viewport()->update();
}
