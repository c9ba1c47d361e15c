// Which cell follows the current one: by Enter, by Tab and by the arrows.

#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"
#include "platform/data/TField.h"

#include "RequiredCells.h"
#include "Signs.h"
#include "TApplication.h"
#include "TCellDelegate.h"
#include "TTitleHeader.h"
#include "TTypedPath.h"
#include "TypedRow.h"

bool TDBGridMT::HoldsNothing(const QModelIndex &cell) const
{
    const TField *const field = FModel->FieldAt(cell.column());
    return field && (field->IsNumeric() ? field->AsDecimal() == 0 : field->DisplayText().isEmpty());
}

QList<int> TDBGridMT::ReadingOrder() const
{
    QList<int> columns;
    for (int line = 0; line < FModel->RecordLines(); ++line)
        for (int place = 0; place < FTitles->count(); ++place)
            if (const int top = FTitles->logicalIndex(place);
                !isColumnHidden(top) && line < FModel->StackOf(top).size())
                columns += FModel->StackOf(top)[line];
    return columns;
}

/// The next cell of that row that can be edited, from that place in the order of reading; none behind the last one.
QModelIndex TDBGridMT::CellIn(const QModelIndex &row, int from, int step) const
{
    const QList<int> columns = ReadingOrder();
    for (int place = from; place >= 0 && place < columns.size(); place += step)
        if (const QModelIndex cell = row.siblingAtColumn(columns[place]); cell.flags().testFlag(Qt::ItemIsEditable))
            return cell;
    return {};
}

QModelIndex TDBGridMT::RowBeside(const QModelIndex &row, int step, bool byArrow) const
{
    // By an arrow he may come to mend the figure that has struck one out, by Enter to type another one beside it.
    const auto isMended = [&](const QModelIndex &next) {
        return FPath->TypedRows.contains(DataSet()->BookmarkAt(FModel->PlaceOf(next))) &&
               (byArrow || !HasTypedIn(next));
    };
    const auto isPassed = [&](const QModelIndex &next) {
        return FModel->IsHeading(next) ||
               (PassesStruckOut && next.isValid() && FModel->CellParams(next).StrikeOut && !isMended(next));
    };
    QModelIndex next = row.siblingAtRow(row.row() + step);
    while (isPassed(next))
        next = next.siblingAtRow(next.row() + step);
    return next;
}

/// Where whoever comes to a row begins to type: ticks can wait, and what a row is about, chosen from a register, is
/// replaced only by who goes there himself.
QModelIndex TDBGridMT::CellToFill(const QModelIndex &row) const
{
    if (const QModelIndex named = row.siblingAtColumn(ColumnIndexOfField(Paper.BeginsWith));
        named.flags().testFlag(Qt::ItemIsEditable))
        return named;
    const bool isNew = DataSet()->State() == dsInsert;
    const auto waits = [&](int column) {
        return FModel->IsCheck(column) || (!isNew && !FModel->Column(column).SideButtons.empty());
    };
    const QModelIndex first = CellIn(row, 0, 1);
    QModelIndex cell = first;
    while (cell.isValid() && waits(cell.column()))
        cell = CellIn(row, int(ReadingOrder().indexOf(cell.column())) + 1, 1);
    return cell.isValid() ? cell : first;
}

/// No number is typed on a tick with which a row begins: that one means the cell that is filled in.
QModelIndex TDBGridMT::CellMeant(const QModelIndex &cell) const
{
    const bool isFirst = FModel->IsCheck(cell.column()) && cell == CellIn(cell, 0, 1);
    const QModelIndex meant = isFirst ? CellToFill(cell) : QModelIndex();
    const TField *const field = meant.isValid() ? FModel->FieldAt(meant.column()) : nullptr;
    return field && field->IsNumeric() ? meant : cell;
}

/// Something is left to be filled in there; in most tables always.
static bool Waits(const TDBGridMT &table, const QModelIndex &row)
{
    const QStringList &fields = table.Paper.WaitsFor;
    const TDataSet &rows = *table.DataSet();
    return fields.isEmpty() || std::ranges::any_of(fields, [&](const QString &name) {
               return ToDecimal(rows.ValueAt(table.Model()->PlaceOf(row), rows[name])).value_or(0) > 0;
           });
}

/// Behind the last row another one begins, and behind the one just typed, unless nothing stands in it yet.
bool TDBGridMT::CanAppend() const
{
    const TDataSet *const dataSet = DataSet();
    QModelIndex next = currentIndex().siblingAtRow(currentIndex().row() + 1); // may be the heading of a closed group
    while (FModel->IsFooter(next))
        next = next.siblingAtRow(next.row() + 1);
    const bool isLast =
        IsJustTyped(*FModel) || (FModel->HasLevels() ? !next.isValid() : dataSet->RecNo() == dataSet->RecordCount());
    return dataSet->CanModify() && !DisableDownKeyAppend && isLast &&
           (dataSet->State() != dsInsert || dataSet->Modified());
}

/// Along such a row there is nowhere to go; ticks are typed by nobody.
bool TDBGridMT::IsOnlyCell() const
{
    const QModelIndex now = currentIndex();
    return std::ranges::none_of(ReadingOrder(), [&](int column) {
        return column != now.column() && !FModel->IsCheck(column) &&
               now.siblingAtColumn(column).flags().testFlag(Qt::ItemIsEditable);
    });
}

bool TDBGridMT::IsRowsSubject() const
{
    const int column = currentIndex().column();
    const TElementProps &props = FModel->Column(column);
    const QModelIndex next = CellIn(currentIndex(), int(ReadingOrder().indexOf(column)) + 1, 1);
    const bool isChoice = !props.Choices.isEmpty() || props.Edit == ekLookup;
    return (IsJustTyped(*FModel) || IsNewAndEmpty(DataSet())) && // he may have typed its default
           (!props.SideButtons.empty() || (isChoice && currentIndex() == CellToFill(currentIndex()) && next.isValid() &&
                                           next.data().toString().isEmpty()));
}

/// Numbers, dates and times stand one below the other on paper; what a row begins with leads on to what belongs to it,
/// and behind the last text nothing does. Ordinals may be texts, and in some tables texts are listed as figures are.
bool TDBGridMT::TypesDown() const
{
    const TField *const field = FModel->FieldAt(currentIndex().column());
    const bool isListed = field && (!field->IsText() || DataSet()->property(Signs::TextsDown).toBool() ||
                                    field->FieldName().compare(u"lp", Qt::CaseInsensitive) == 0);
    const auto isLast = [this] {
        return !CellIn(currentIndex(), int(ReadingOrder().indexOf(currentIndex().column())) + 1, 1).isValid();
    };
    // Chosen from a register, it is what the row is about.
    const bool isSubject = field && !FModel->Column(currentIndex().column()).SideButtons.empty();
    // One of these follows the other on paper, unless he has clicked the column.
    const bool isFollowed = Paper.Followed.contains(GetCurrentFieldName(), Qt::CaseInsensitive) &&
                            FPath->Pressed.column() != currentIndex().column();
    const bool isDown =
        (FPath->TypesDown && !isFollowed && (isListed || isLast())) || (Paper.LeadsDown && !isSubject) || IsOnlyCell();
    // What stands behind this one is seldom typed.
    const bool isEnd = Paper.EndsWith.contains(GetCurrentFieldName(), Qt::CaseInsensitive);
    return (BegunColumn() >= 0 && !FPath->ToFill.isValid()) || isEnd || (isDown && !IsJustTyped(*FModel));
}

/// Enter passes over what can wait, as in cards.
QModelIndex TDBGridMT::CellBeside(int step) const
{
    const QList<int> columns = ReadingOrder();
    const auto cellIn = [&](const QModelIndex &row, int from) {
        QModelIndex cell = CellIn(row, from, step);
        const auto canWait = [this](int column) { return FModel->IsCheck(column) || FModel->Column(column).CanWait; };
        // Tab leads to those that can wait, but for ticks of which this is said: they are seldom put there.
        const auto isPassed = [&](int column) {
            return canWait(column) && (FPath->ByEnter || (FModel->IsCheck(column) && FModel->Column(column).CanWait));
        };
        while (cell.isValid() && isPassed(cell.column()))
            cell = CellIn(row, int(columns.indexOf(cell.column())) + step, step);
        return cell;
    };
    const bool accepts = FPath->ByEnter && step > 0 && DataSet()->State() != dsInsert;
    const QModelIndex now = accepts ? CellMeant(currentIndex()) : currentIndex();
    QModelIndex cell = cellIn(now, int(columns.indexOf(now.column())) + step);
    // Also where a row is closed for the next one, and then comes the next row.
    const QStringList &followed = Paper.Followed;
    const qsizetype place = step > 0 ? followed.indexOf(GetCurrentFieldName()) : -1;
    if (place >= 0)
        cell =
            place + 1 < followed.size() ? now.siblingAtColumn(ColumnIndexOfField(followed[place + 1])) : QModelIndex();
    const bool isDown = FPath->ByEnter && TypesDown();
    const bool isSeen = cell.isValid() && viewport()->rect().intersects(visualRect(cell));
    if (IsJustTyped(*FModel) && (isDown || (FPath->ByEnter && step > 0 && !isSeen))) // another new one follows
        return {};
    if (!isDown && (cell.isValid() || (step > 0 && IsJustTyped(*FModel)))) // the same, or nothing
        return cell;
    QModelIndex row = RowBeside(now, step);
    for (QModelIndex next = row; next.isValid(); next = RowBeside(next, step))
        if (Waits(*this, next)) {
            row = next;
            break;
        }
    const int end = step > 0 ? 0 : int(columns.size()) - 1;
    int begun = BegunColumn();
    if (begun < 0 && !FPath->ByEnter && FPath->Passed.isValid()) // over all of it
        begun = FPath->Passed.column();
    else if (begun < 0)
        begun = (isDown || place >= 0) && !FPath->Entered.isValid() ? now.column() : FPath->Entered.column();
    const bool isBegun = isDown || (step > 0 && begun >= 0); // the next row begins where this one did
    const QModelIndex first = isBegun ? row.siblingAtColumn(begun) : cellIn(row, end); // as in a spreadsheet
    return first.isValid() ? first : CellIn(row, end, step);                           // nothing but ticks
}

bool TDBGridMT::TakesFocus(int column) const
{
    return FModel->Column(column).InTable.Focusing && !isColumnHidden(FModel->TopOf(column));
}

/// On the same line of the record, where there is one. Who is typing a row goes back to what he can mend.
QModelIndex TDBGridMT::CellAside(int step) const
{
    const QModelIndex now = currentIndex();
    const bool types = HasBegunRow();
    if (step < 0 && types && IsWhereLed() && FPath->TypedCell.isValid() && FPath->TypedCell.row() == now.row())
        return FPath->TypedCell; // from which Enter has led him on
    const qsizetype line = FModel->StackOf(now.column()).indexOf(now.column());
    for (int place = FTitles->visualIndex(FModel->TopOf(now.column())) + step; place >= 0 && place < FTitles->count();
         place += step) {
        const int top = FTitles->logicalIndex(place);
        const QList<int> &stack = FModel->StackOf(top);
        const QModelIndex cell = now.siblingAtColumn(stack.value(line, stack.last()));
        if (!isColumnHidden(top) && TakesFocus(cell.column()) && (!types || cell.flags().testFlag(Qt::ItemIsEditable)))
            return cell;
    }
    return now;
}

/// The next line of the record, or the nearest one of the next record.
QModelIndex TDBGridMT::CellBelow(int step) const
{
    const QModelIndex now = currentIndex();
    const QList<int> &stack = FModel->StackOf(now.column());
    // Who types goes on to what can be typed.
    const bool types = now.flags().testFlag(Qt::ItemIsEditable) || now == FPath->CameTyping;
    const auto isStop = [&](const QModelIndex &row, int column) {
        return TakesFocus(column) && (!types || row.siblingAtColumn(column).flags().testFlag(Qt::ItemIsEditable));
    };
    const auto from = [&](const QModelIndex &row, qsizetype line) {
        while (line >= 0 && line < stack.size() && !isStop(row, stack[line]))
            line += step;
        return row.siblingAtColumn(stack.value(line, -1));
    };
    if (const QModelIndex cell = from(now, stack.indexOf(now.column()) + step);
        cell.isValid() && !FModel->IsHeading(now))
        return cell;
    const QModelIndex next = now.siblingAtRow(now.row() + step), cell = from(next, step > 0 ? 0 : stack.size() - 1);
    return cell.isValid() ? cell : next;
}

bool TDBGridMT::GoesByCells() const
{
    return !IsRowSelect() && CellIn(currentIndex(), 0, 1).isValid();
}

/// Tab goes from cell to cell: behind the last one of a row to the next row, which may be a new one.
QModelIndex TDBGridMT::moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers)
{
    const QModelIndex now = currentIndex();
    if (!IsRowSelect() && now.isValid() && (action == MoveLeft || action == MoveRight))
        return CellAside(action == MoveRight ? 1 : -1);
    const bool isUpOrDown = action == MoveUp || action == MoveDown;
    // As from record to record of a card: in the column where he has begun this row.
    const bool isFar = modifiers.testFlag(Qt::ControlModifier);
    const int begun = isFar ? FirstColumn() : FPath->FromCell ? -1 : action == MoveDown ? ColumnBelow() : ColumnAbove();
    if (!IsRowSelect() && isUpOrDown && begun >= 0 && (isFar || begun != now.column())) {
        QModelIndex row = RowBeside(now, action == MoveDown ? 1 : -1);
        if (!row.isValid() && action == MoveUp && !isFar)
            row = now; // back to the figure just typed, as behind the last row
        if (row.isValid()) {
            FPath->LedUp = action == MoveUp && !isFar ? row.siblingAtColumn(begun) : QModelIndex();
            return row.siblingAtColumn(begun);
        }
    }
    if (!IsRowSelect() && now.isValid() && FModel->RecordLines() > 1 && isUpOrDown)
        return CellBelow(action == MoveDown ? 1 : -1);
    if ((FPath->FromCell || PassesStruckOut) && isUpOrDown) {
        const int step = action == MoveDown ? 1 : -1;
        const QModelIndex row = RowBeside(now, step, true);
        return row.isValid() ? row : now.siblingAtRow(now.row() + step); // the heading of a closed group takes nothing
    }
    if ((action != MoveNext && action != MovePrevious) || !GoesByCells()) {
        // The table itself knows only of the columns on top.
        if (now.isValid() && FModel->TopOf(now.column()) != now.column())
            selectionModel()->setCurrentIndex(now.siblingAtColumn(FModel->TopOf(now.column())),
                                              QItemSelectionModel::NoUpdate);
        // Where rows are chosen, the first and the last one are not those of the columns.
        const bool isEnd = IsRowSelect() && (action == MoveHome || action == MoveEnd);
        return QTableView::moveCursor(action, isEnd ? modifiers | Qt::ControlModifier : modifiers);
    }
    const int step = action == MoveNext ? 1 : -1;
    const QModelIndex cell = CellBeside(step);
    // Whoever has typed in this row and goes back means another value of it.
    const bool staysInRow =
        step > 0 ? Paper.TabStays : cell.isValid() && (DataSet()->Modified() || IsJustTyped(*FModel));
    if (!FPath->ByEnter && cell.row() != now.row() && staysInRow) {
        FRefusal.Begin(*this, QStringLiteral("W tym wierszu nic więcej się nie wypełnia."), step > 0);
        return {};
    }
    if (const bool isTabbed = !FPath->ByEnter && cell.row() == now.row();
        step > 0) // who goes back only mends something
        isTabbed ? GoAlong(now.column()) : EnterAlong(now.column());
    else if (isTabbed && HoldsNothing(now))
        FPath->ToFill = now;
    if (!FPath->ByEnter && step > 0 && cell.row() != now.row()) // from one row to the next
        FPath->TypesDown = RowBeside(cell, 1).isValid();
    else if (FPath->ByEnter || BegunColumn() >= 0 || HasBegunRow())
        FPath->TypesDown = FPath->ByEnter && TypesDown();
    FPath->MeansDown &= FPath->TypesDown || BegunColumn() >= 0; // Enter ends such a row, too
    if (cell.isValid() || step < 0 || !CanAppend())
        return cell;
    bool isAdded = false;
    TApplication::Safely([&] { DataSet()->Append(), isAdded = true; });
    if (!isAdded) {
        const QModelIndex empty = EmptyRequiredCell(*FModel, currentIndex());
        return empty.isValid() ? empty : currentIndex();
    }
    return DataSet()->State() == dsInsert ? CellIn(currentIndex(), 0, 1) : QModelIndex();
}

void TDBGridMT::currentChanged(const QModelIndex &current, const QModelIndex &previous)
{
    if (current.row() != previous.row())
        FPath->Tabbed = FPath->Passed = FPath->Entered = FPath->Ended = FPath->ToFill = QModelIndex();
    else if (current == FPath->ToFill)
        FPath->ToFill = QModelIndex();
    QTableView::currentChanged(current, previous);
}

bool TDBGridMT::BeginRow()
{
    FRefusal.End();
    const QModelIndex first = CellToFill(currentIndex());
    FPath->TypesDown = false;
    if (first.isValid())
        setCurrentIndex(first);
    return first.isValid();
}

void TDBGridMT::PassCell(const QPersistentModelIndex &cell)
{
    const QModelIndex next = CellIn(cell, int(ReadingOrder().indexOf(cell.column())) + 1, 1);
    if (!next.isValid() || cell != currentIndex() || TypesDown() || !FCells->Finish())
        return;
    setCurrentIndex(next);
    FPath->TypesDown = false; // he goes along the row
}

void TDBGridMT::PassSubject(bool waitsForName)
{
    if (!currentIndex().isValid() || DataSet()->State() == dsInsert)
        return;
    if (!FModel->Column(currentIndex().column()).SideButtons.empty())
        BeginRow();
    else
        FPath->IsUnasked = !waitsForName;
}
