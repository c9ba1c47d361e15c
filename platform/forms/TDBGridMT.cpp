#include "TDBGridMT.h"

#include <QMessageBox>

#include "platform/data/EachRow.h"
#include "platform/data/HiddenRows.h"
#include "platform/data/TDataSet.h"
#include "platform/data/TRowView.h"

#include "TApplication.h"
#include "TCellDelegate.h"
#include "TTitleHeader.h"
#include "TTypedPath.h"
#include "TypedRow.h"
#include "ViewColours.h"

TDBGridMT::TDBGridMT(QWidget *owner)
    : QTableView(owner), FModel(new TDataSetModel(this)), FTitles(new TTitleHeader(this)),
      FOptions(dgTitles | dgColumnResize | dgRowLines | dgMultiSelect | dgConfirmDelete | dgFooter | dgNewItemRow),
      FPath(std::make_unique<TTypedPath>())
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
    FNewItem = new TNewItemEdge(this);
    FFooter = new TFooterEdge(this);
    FFooter->Text = [this](int column, int row) {
        const int lines = FModel->RecordLines();
        TField *const field = FModel->FieldAt(FModel->StackOf(column).value(row % lines, -1));
        QString text;
        if (field && OnFooterText)
            TApplication::Safely([&] { text = OnFooterText(field, row / lines); });
        return text;
    };
    FTitles->IsMovable = [this](int column) { return FModel->Column(column).InTable.Moving; };
    FollowFont();
    ApplyOptions();

    connect(FModel, &QAbstractItemModel::modelReset, this, [this] {
        FollowColumns();
        SizeColumns(true);
    });
    connect(FModel, &QAbstractItemModel::layoutChanged, this, [this] {
        HideColumns();
        if (state() == EditingState && !indexWidget(currentIndex()))
            setState(NoState); // the row that was typed in is gone: the next key begins anew
    });
    connect(FModel, &QAbstractItemModel::headerDataChanged, this, [this] { SizeColumns(false); });
    connect(FModel, &TDataSetModel::UpdateData, this, [this] { FCells->TakeOver(); });
    connect(FModel, &TDataSetModel::Notified, viewport(), qOverload<>(&QWidget::update));
    connect(FNewItem, &TNewItemEdge::Clicked, this, [this] {
        TApplication::Safely([this] {
            AddItem();
            Q_EMIT pressed(currentIndex()); // he has pointed at the new row
        });
    });
    connect(FMarks, &TIndicatorEdge::Clicked, this, [this](TIndicator indicator) {
        if (indicator == inCheck)
            Tick(false);
        if (!IsRowSelect() && !currentIndex().flags().testFlag(Qt::ItemIsEditable))
            BeginRow(); // he has pointed at the row, and not at a cell that can't be filled in
        Q_EMIT IndicatorClick(indicator);
    });
    connect(FTitles, &QHeaderView::sectionClicked, this, [this](int column) {
        const int left = horizontalScrollBar()->value(); // a second click on that title sorts the other way
        Q_EMIT TitleClick(column);
        horizontalScrollBar()->setValue(left);
    });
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
    setEditTriggers(IsRowSelect() ? EditTriggers(NoEditTriggers) : DoubleClicked | EditKeyPressed | AnyKeyPressed);
    setTabKeyNavigation(!IsRowSelect()); // where rows are chosen it leads to the next field of the window
    FModel->SetGroupFooters(FOptions.testFlag(dgGroupFooters));
    FModel->SetExpandGroups(FOptions.testFlag(dgExpandGroups));
    ShowEdges();
    viewport()->update();
    Q_EMIT OptionsChanged();
}

void TDBGridMT::ShowEdges()
{
    FNewItem->SetOffered(FOptions.testFlag(dgNewItemRow) && !IsRowSelect() && !DisableDownKeyAppend && DataSet() &&
                         DataSet()->CanModify());
    FFooter->SetRowCount(FOptions.testFlag(dgFooter) ? FFooterRows * FModel->RecordLines() : 0);
    if (!FNavigator && FOptions.testFlag(dgNavigator))
        FNavigator = new TNavigatorEdge(this);
    if (FNavigator)
        FNavigator->SetShown(FOptions.testFlag(dgNavigator));
}

void TDBGridMT::showEvent(QShowEvent *event)
{
    QTableView::showEvent(event);
    ShowEdges();
}

/// Out of sight it measures without its edges, and would scroll back from its last rows. In sight they stay under the
/// mouse when the empty one behind them goes.
void TDBGridMT::updateGeometries()
{
    QScrollBar *const bar = verticalScrollBar();
    const int top = bar->value(), offset = verticalHeader()->offset();
    QTableView::updateGeometries();
    const bool isOneLess = verticalScrollMode() == ScrollPerItem && bar->value() == top - 1;
    if ((!isVisible() && bar->value() < top) || isOneLess) {
        bar->setMaximum(top);
        bar->setValue(top);
    }
    if (isOneLess) {
        verticalHeader()->setOffset(offset);
        viewport()->update();
    }
}

void TDBGridMT::hideEvent(QHideEvent *event)
{
    QTableView::hideEvent(event);
    if (DataSet())
        TApplication::Safely([this] { TRowView::KeepOrder(*DataSet(), false); });
}

void TDBGridMT::SetFooterRowCount(int count)
{
    if (count >= 0)
        FFooterRows = count;
    ShowEdges();
}

void TDBGridMT::SetIndicatorPicture(std::function<QIcon()> picture)
{
    FMarks->Picture = std::move(picture);
    SetIndicators(GetIndicators().setFlag(inPicture, bool(FMarks->Picture)));
}

void TDBGridMT::FollowColumns()
{
    if (verticalHeader()->defaultSectionSize() != FCells->RowHeight())
        FollowFont();
    // A title that was moved would move again what stands there now.
    for (int column = 0; !FModel->HasOwnColumns() && column < FTitles->count(); ++column)
        FTitles->moveSection(FTitles->visualIndex(column), column);
    HideColumns();
    ShowEdges();
    FTitles->SetFrozenCount(FrozenCols());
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
    const int rows = qMin(DataSet() ? DataSet()->CountSoFar() : 0, qBound(5, mostCells / FModel->columnCount(), 50));
    int width = fewest;
    for (int row = 0; row < rows && width < most; ++row)
        for (const int below : FModel->StackOf(column))
            width = qMax(width, int(FModel->CellText(row, below).size()) + 1);
    return qMin(width, most);
}

int TDBGridMT::WidthFor(int column) const
{
    const TField *const field = FModel->FieldAt(column);
    const bool isSet = FModel->Column(column).Width > 0 || (field && field->HasDisplayWidth());
    const int characters = isSet ? FModel->Width(column) : ContentWidth(column);
    const int width = fontMetrics().horizontalAdvance(u'0') * characters + 2 * MarginOf(this);
    const int picture = FModel->HasPictures(column) ? IconSizeOf(this) + MarginOf(this) : 0;
    return isSet ? width : qMax(width + picture, FTitles->WidthOfTitle(column));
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

void TDBGridMT::HideColumns()
{
    const QStringList &groups = FModel->Groups();
    if (groups.isEmpty() && FModel->RecordLines() == 1 && !FTitles->sectionsHidden())
        return;
    const bool leavesOthers = groups.size() < FModel->columnCount();
    for (int column = 0; column < FModel->columnCount(); ++column) {
        const bool isGroup = groups.contains(FModel->Column(column).Name, Qt::CaseInsensitive);
        setColumnHidden(column,
                        FModel->StackOf(column).size() > 1 ? FModel->TopOf(column) != column : isGroup && leavesOthers);
    }
}

void TDBGridMT::SetAutoFitColWidths(bool fit)
{
    FFit = fit;
    SizeColumns(true);
}

/// Each column gets its part of the width there is. A grid that has no place yet would make them all as narrow as can
/// be, and so of one width for good.
void TDBGridMT::FitColumns()
{
    const int length = FTitles->length(), room = viewport()->width(),
              shown = FTitles->count() - FTitles->hiddenSectionCount();
    if (!FFit || length <= 0 || length == room || room < FTitles->minimumSectionSize() * shown)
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
    if (!index.isValid())
        return;
    QScrollBar *const bar = horizontalScrollBar();
    const int left = bar->value(), top = FModel->TopOf(index.column());
    QTableView::scrollTo(index.siblingAtColumn(top), hint);
    if (IsRowSelect() || FTitles->IsFrozen(top))
        bar->setValue(left);
    else if (const int covered = FTitles->FrozenWidth() - FTitles->LeftOf(top); covered > 0)
        bar->setValue(bar->value() - covered);
}

/// When something comes above or below the rows, the current one stays in sight.
void TDBGridMT::resizeEvent(QResizeEvent *event)
{
    const QRect row = visualRect(currentIndex());
    QTableView::resizeEvent(event);
    FitColumns();
    if (row.isValid() && row.bottom() <= event->oldSize().height() && row.bottom() > event->size().height())
        scrollTo(currentIndex());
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
    if (FModel->HasOwnColumns() || !DataSet() || FTitles->visualIndex(column) == column)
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

QSize TDBGridMT::sizeHint() const
{
    constexpr int readable = 100;                               // characters
    const int marks = FMarks->isHidden() ? 0 : FMarks->width(); // the margins forget them now and then
    const int around = marks + verticalScrollBar()->sizeHint().width() + 2 * frameWidth();
    int columns = viewportSizeHint().width() + around;
    if (FFit) { // they have been given whatever width there was
        columns = around;
        for (int column = 0; column < FModel->columnCount(); ++column)
            columns += isColumnHidden(column) ? 0 : WidthFor(column);
    }
    return {qMin(columns, fontMetrics().averageCharWidth() * readable), QTableView::sizeHint().height()};
}

// Where cells stand: frozen ones do not scroll, and some stand under others.

void TDBGridMT::SetFrozenCols(int count)
{
    FFrozenCols = count;
    FTitles->SetFrozenCount(FrozenCols());
    ApplyOptions();
    FFooter->update();
}

int TDBGridMT::FrozenCols() const
{
    if (FFrozenCols >= 0)
        return FFrozenCols;
    int count = FModel->columnCount();
    while (count > 0 && !FModel->Column(count - 1).InTable.Frozen)
        --count;
    return count;
}

QRect TDBGridMT::visualRect(const QModelIndex &index) const
{
    if (!index.isValid() || index.column() >= FModel->columnCount())
        return {};
    const int top = FModel->TopOf(index.column());
    QRect place = QTableView::visualRect(index.siblingAtColumn(top));
    if (!place.isValid())
        return place;
    if (FTitles->IsFrozen(top))
        place.moveLeft(FTitles->LeftOf(top));
    return FCells->LineRect(place, index.column());
}

QModelIndex TDBGridMT::indexAt(const QPoint &point) const
{
    const int scrolled = point.x() < FTitles->FrozenWidth() ? FTitles->offset() : 0;
    const QModelIndex top = QTableView::indexAt(point - QPoint(scrolled, 0));
    if (!top.isValid() || FModel->RecordLines() == 1)
        return top;
    const QList<int> &stack = FModel->StackOf(top.column());
    const int line = (point.y() - rowViewportPosition(top.row())) * FModel->RecordLines() / rowHeight(top.row());
    return top.siblingAtColumn(stack.value(line, stack.last()));
}

bool TDBGridMT::isIndexHidden(const QModelIndex &index) const
{
    return index.isValid() && index.column() < FModel->columnCount() && isColumnHidden(FModel->TopOf(index.column()));
}

void TDBGridMT::scrollContentsBy(int dx, int dy)
{
    QTableView::scrollContentsBy(dx, dy);
    if (dx == 0 || FTitles->FrozenWidth() == 0)
        return;
    viewport()->update();
    FTitles->viewport()->update();
    updateEditorGeometries();
}

void TDBGridMT::paintEvent(QPaintEvent *event)
{
    QTableView::paintEvent(event);
    const int width = FTitles->FrozenWidth();
    if (event->rect().left() >= width || width == 0 || horizontalScrollBar()->maximum() == 0)
        return;
    QPainter painter(viewport());
    if (FTitles->offset() > 0)
        PaintFrozen(painter, width);
    painter.fillRect(width - 1, 0, 1, viewport()->height(), LineColour(palette()));
}

/// Over what has scrolled below them.
void TDBGridMT::PaintFrozen(QPainter &painter, int width)
{
    painter.fillRect(0, 0, width, viewport()->height(), palette().color(QPalette::Base));
    QStyleOptionViewItem option;
    initViewItemOption(&option);
    const int rows = FModel->rowCount(), frozen = FrozenCols();
    for (int row = rowAt(0); row >= 0 && row < rows && rowViewportPosition(row) < viewport()->height(); ++row)
        for (int place = 0; place < frozen; ++place) {
            const int column = FTitles->logicalIndex(place);
            if (isColumnHidden(column))
                continue;
            const QModelIndex cell = FModel->index(row, column);
            option.rect = {FTitles->LeftOf(column), rowViewportPosition(row), columnWidth(column), rowHeight(row)};
            option.state.setFlag(QStyle::State_Selected, selectionModel()->isSelected(cell));
            option.state.setFlag(QStyle::State_HasFocus, hasFocus() && cell == currentIndex());
            FCells->paint(&painter, option, cell);
        }
}

// Columns and rows

QString TDBGridMT::GetCurrentFieldName() const
{
    const int column = CurrentColumnIndex();
    return column < 0 ? QString() : FModel->Column(column).Name;
}

void TDBGridMT::FocusFieldColumn(const QString &fieldName)
{
    if (const int column = FModel->ColumnOf(fieldName); column >= 0 && FCells->Finish()) {
        FRefusal.End();
        FPath->Tabbed = QModelIndex();
        FPath->TypesDown &= column == currentIndex().column(); // he is led back, and goes on as before
        setCurrentIndex(currentIndex().siblingAtColumn(column));
        FPath->Chosen = currentIndex();
        if (IsRowSelect() && !FTitles->IsFrozen(column))
            QTableView::scrollTo(currentIndex());
    }
}

void TDBGridMT::FocusFirstOf(const QStringList &fieldNames)
{
    const auto first = std::ranges::find_if(fieldNames, [this](const QString &name) {
        return FModel->flags(currentIndex().siblingAtColumn(FModel->ColumnOf(name))) & Qt::ItemIsEditable;
    });
    if (first != fieldNames.end())
        FocusFieldColumn(*first);
}

QStringList TDBGridMT::SelectedRows() const
{
    QStringList rows;
    for (const int place : SelectedPlaces())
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
    const QString question = count > 1 ? QStringLiteral("Usunąć wszystkie zaznaczone pozycje (%1)?").arg(count)
                                       : QStringLiteral("Usunąć pozycję?");
    return QMessageBox::question(this, window()->windowTitle(), question) == QMessageBox::Yes;
}

void TDBGridMT::DeleteSelected()
{
    TDataSet *const dataSet = DataSet();
    if (!dataSet || dataSet->IsEmpty() || !dataSet->CanModify())
        return;
    QStringList rows;
    for (int place = 0; FModel->IsChecked && place < dataSet->RecordCount(); ++place)
        if (FModel->IsChecked(place))
            rows += dataSet->BookmarkAt(place);
    if (rows.isEmpty())
        rows = SelectedRows();
    if (FOptions.testFlag(dgConfirmDelete) && !ConfirmDelete(int(rows.size())))
        return;
    FPath->TypedRows.clear(); // what is struck out now is no slip
    if (rows.isEmpty())
        return dataSet->Delete();
    dataSet->DisableControls();
    const auto enable = qScopeGuard([dataSet] { dataSet->EnableControls(); });
    DeleteRows(*dataSet, rows);
}

/// Nobody counts the rows that he ticks one after the other: a blank too many leaves the last one as it is.
static bool IsTickedOn()
{
    constexpr int pause = 1000, fewest = 3;
    static QElapsedTimer since;
    static int ticks = 0;
    ticks = since.isValid() && !since.hasExpired(pause) ? ticks + 1 : 1;
    since.start();
    return ticks >= fewest;
}

void TDBGridMT::Tick(bool moveNext, std::optional<bool> wanted)
{
    const int place = FModel->PlaceOf(currentIndex());
    if (place < 0 || !FModel->SetChecked)
        return;
    moveNext &= !FModel->HasLevels() || !FModel->Groups().isEmpty(); // in a tree the next one is something else
    if (moveNext && !wanted && IsTickedOn() && FModel->IsChecked(place) && !RowBeside(currentIndex(), 1).isValid())
        return;
    TApplication::Safely([&] {
        const bool checked = wanted.value_or(!FModel->IsChecked(place));
        if (const QStringList rows = SelectedRows(); rows.size() > 1) {
            const QString current = DataSet()->Bookmark();
            DataSet()->DisableControls();
            const auto enable = qScopeGuard([this] { DataSet()->EnableControls(); });
            for (const QString &row : rows + QStringList{current}) {
                DataSet()->GotoBookmark(row);
                FModel->SetChecked(DataSet()->RecNo() - 1, checked);
            }
            return;
        }
        FModel->SetChecked(place, checked);
        if (const QModelIndex next = RowBeside(currentIndex(), 1); moveNext && next.isValid()) {
            const quint64 ticked = DataSet()->RowIdAt(DataSet()->RecNo() - 1);
            setCurrentIndex(next);
            if (checked)
                FTicked = {ticked, DataSet()->RowIdAt(DataSet()->RecNo() - 1)};
        }
    });
    viewport()->update();
    FMarks->update();
}

int TDBGridMT::TickedPlace() const
{
    const TDataSet *const rows = DataSet();
    const quint64 now = rows ? rows->RowIdAt(rows->RecNo() - 1) : 0;
    return now != 0 && FTicked.second == now ? rows->RowOfId(FTicked.first) : -1;
}

void LeadToRefusedCell(const EError &refusal)
{
    for (QWidget *const widget : refusal.Rows ? QApplication::allWidgets() : QWidgetList())
        if (auto *const table = qobject_cast<TDBGridMT *>(widget);
            table && table->isVisible() && table->DataSet() == refusal.Rows) {
            table->FocusFieldColumn(refusal.Field);
            if (table->DataSet()->State() != dsInsert && !IsJustTyped(*table->Model()))
                table->TypeDown(); // the rest of that row stands there already
        }
}

void ShowAllRowsIn(const QWidget &window)
{
    for (const TDBGridMT *const table : window.findChildren<TDBGridMT *>()) {
        TDataSet *const rows = table->DataSet();
        if (IsNewAndEmpty(rows) && rows->RecordCount() > 1 && table->editTriggers() &&
            qobject_cast<const QDialog *>(&window))
            rows->Cancel();
        // Who has a row to choose has chosen none while none is in sight.
        if (rows && rows->HidesRows() && (!rows->IsEmpty() || table->Options().testFlag(dgEditing)))
            rows->Notify(ShowHiddenRows);
    }
}
