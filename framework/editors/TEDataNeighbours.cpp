// How a card goes from record to record, and finds the same line in each.

#include "TEData.h"

#include <ranges>

#include "framework/data/JDB.h"
#include "framework/data/RowKeys.h"
#include "framework/data/TDBSortAgent.h"
#include "framework/grids/TGridList.h"
#include "platform/data/Formats.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TFormView.h"
#include "platform/forms/TypedRow.h"

void TEData::TTrail::Note(const QString &record, bool adds)
{
    AddsRows = adds || (AddsRows && (Mended.isEmpty() || Mended == record));
    Mended = adds ? QString() : record;
}

void TEData::TTrail::Join(const QVariant &before, const QVariant &behind)
{
    if (!before.isNull())
        Behind[PlainText(before)] = behind;
    if (!behind.isNull())
        Before[PlainText(behind)] = before;
}

/// Through which people see these rows; null when nothing in sight shows them.
static const TDataSetModel *ViewOf(const TDataSet *rows)
{
    for (const QWidget *const widget : QApplication::allWidgets()) {
        const auto *const view = qobject_cast<const QAbstractItemView *>(widget);
        const auto *const model =
            view && view->isVisible() ? qobject_cast<const TDataSetModel *>(view->model()) : nullptr;
        if (model && model->DataSet() == rows)
            return model;
    }
    return nullptr;
}

void TEData::SetNavigateList(TPersistentDataSetShell *list)
{
    FNavigateList = list;
    FollowView(list && list->IsActive() ? list->GetDataSet() : nullptr);
}

void TEData::FollowView(const TDataSet *rows)
{
    FInSight = rows ? ViewOf(rows) : nullptr;
    if (FInSight) // its last rows may come while the card is open
        connect(FInSight, &QAbstractItemModel::layoutChanged, this, &TEData::ShowHead, Qt::UniqueConnection);
}

/// On paper they follow one another as they do there.
void TEData::ArrangeAsList()
{
    const TPersistentDataSetShell &list = *std::exchange(FNavigateList, nullptr);
    const std::vector<int> seen = FInSight ? FInSight->Order() : std::vector<int>();
    FollowView(DataSet());
    if (!FInSight || !list.IsActive() || DataSet()->IsEditing())
        return;
    const QVariantList keys = seen.empty() ? ShownKeysOf(list) : list.KeysAt(QList<int>(seen.begin(), seen.end()));
    for (const QVariant &key : keys)
        FListed += PlainText(key);
    FListOrder = TDBSortAgent(list.GetDataSet()).GetSortText();
    TDBSortAgent(DataSet()).ApplySortText(FListOrder);
    GetBrowseShell()->ArrangeAs(keys);
    FInSight->QObject::parent()->setProperty(Signs::KeepsOrder, true);
}

bool TEData::IsInList(int place) const
{
    return DataSet()->UpdateStatusAt(place) == usInserted || FListed.contains(PlainText(FShell->KeysAt({place})[0]));
}

/// Whose rows "next" and "previous" go through: somebody types them in fields, or the card has no other record than
/// this one. Else they lead to that, also from a table: there the arrows lead from row to row. Whoever clicks them
/// means the records in any case, which the window counts.
const TCardTable *TEData::DetailAsList() const
{
    const TCardTable *const detail = ActiveDetail();
    const TDataSet *const records = FNavigateList ? FNavigateList->GetDataSet() : DataSet();
    const bool hasOthers = records && records->Active() && records->CountSoFar() > 1;
    const bool isInFields = detail && detail->HasFieldsBelow() && !detail->GL()->isAncestorOf(focusWidget());
    return detail && (!hasOthers || (isInFields && !FGoesByRecords)) ? detail : nullptr;
}

/// The records that "next" and "previous" go through; null when there are none.
const TDataSet *TEData::Neighbours() const
{
    const TCardTable *const detail = DetailAsList();
    const TDataSet *const rows = detail          ? detail->GetDataSet()
                                 : FNavigateList ? FNavigateList->GetDataSet()
                                                 : DataSet();
    return rows && rows->Active() ? rows : nullptr;
}

/// On which people read a row, from 0.
static int LineOf(int place, const std::vector<int> &order)
{
    return order.empty() ? place : int(std::ranges::find(order, place) - order.begin());
}

/// "3 z 12". A record that has just been made is not the one that the list stands on.
QString TEData::PositionText() const
{
    const TDataSet *const list = FNavigateList ? FNavigateList->GetDataSet() : DataSet();
    const bool isInList = !FNavigateList || (FShell && FShell->KeyValue() == FNavigateList->KeyValue());
    if (!isInList || list->CountSoFar() <= 1 || DataSet()->State() == dsInsert)
        return {};
    const int line = LineOf(list->RecNo() - 1, FInSight ? FInSight->Order() : std::vector<int>());
    return GetDataSetStateTexts(list, false, 0, line + 1).Count.trimmed();
}

/// The row that this leads to, by its place; -1 when there is none.
int TEData::PlaceBeside(TNavigate where) const
{
    const TDataSet *const rows = Neighbours();
    if (!rows)
        return -1;
    const TCardTable *const detail = DetailAsList();
    const TDataSetModel *const view = detail ? detail->GL()->Model() : FInSight.get();
    // The card's own rows have the list's order, whatever a tree makes of it.
    const bool isAsInList = !detail && !FListed.isEmpty() && TDBSortAgent(DataSet()).GetSortText() == FListOrder;
    const std::vector<int> order = view && !isAsInList ? view->Order() : std::vector<int>();
    const int count = where == nvLast ? rows->RecordCount() : rows->CountSoFar();
    const int step = where <= nvPrior ? -1 : 1, lines = order.empty() ? count : int(order.size());
    // The list still stands on the one that was there before this new one.
    const bool isBehind = where == nvPrior && FNavigateList && !detail && FMode == emNew &&
                          FShell->KeyValue() != FNavigateList->KeyValue();
    const bool isListed = isAsInList && !rows->IsEmpty() && IsInList(rows->RecNo() - 1);
    int found = -1;
    for (int line = LineOf(rows->RecNo() - 1, order) + (isBehind ? 0 : step); line >= 0 && line < lines; line += step) {
        const int place = order.empty() ? line : order[line];
        const bool isFolded = view && view->Groups().isEmpty() && !view->IndexOf(place).isValid(); // a branch
        if ((!detail && ((FNavigateList && isFolded) || !CanShow(*rows, place))) || (isListed && !IsInList(place)))
            continue;
        found = place;
        if (where == nvPrior || where == nvNext)
            break;
    }
    return found;
}

QVariant TEData::KeyBeside(TNavigate where) const
{
    const QHash<QString, QVariant> &kept = where == nvPrior ? FTrail.Before : FTrail.Behind;
    if (const auto known = kept.constFind(FShell ? PlainText(FShell->KeyValue()) : QString());
        known != kept.cend() && (where == nvPrior || where == nvNext))
        return *known;
    QVariant key;
    if (const int place = PlaceBeside(where); place >= 0)
        FNavigateList->GetDataSet()->ReadRow(place, [&] { key = FNavigateList->KeyValue(); });
    return key;
}

bool TEData::CanNavigate(TNavigate where) const
{
    const TNavigate step = where <= nvPrior ? nvPrior : nvNext;
    return FNavigateList && !FTrail.Behind.isEmpty() && !DetailAsList() ? !KeyBeside(step).isNull()
                                                                        : PlaceBeside(step) >= 0;
}

/// In which somebody types, or has begun this record before he went on to its fields.
TCardTable *TEData::TypedDetail() const
{
    if (TCardTable *const active = ActiveDetail())
        return active;
    const auto begins = [this](const TCardTable *table) { return table->IsDetail() && FView->Begins(table->GL()); };
    const auto begun = std::ranges::find_if(FTables, begins);
    return begun == FTables.end() ? nullptr : *begun;
}

/// New ones of the card, such as telephone numbers, also when he has mended another one since. An empty one may only
/// have followed Enter behind the last value.
bool TEData::AddsRows() const
{
    const TCardTable *const table = TypedDetail();
    if (!table || !table->CanAdd())
        return false;
    const TDataSet &rows = *table->GetDataSet();
    const int empty = IsNewAndEmpty(&rows) ? rows.RecNo() - 1 : -1;
    const auto isNew = [&](int row) { return row != empty && rows.UpdateStatusAt(row) == usInserted; };
    return (rows.State() == dsInsert && empty < 0) ||
           std::ranges::any_of(std::views::iota(0, rows.CountSoFar()), isNew);
}

/// The column that says what a row of a card's table is about: its number only says where it stands.
static int SubjectOf(const TDBGridMT &table)
{
    const auto isPassed = [&](int column) {
        const TField *const field = table.Model()->FieldAt(column);
        return table.isColumnHidden(column) ||
               (field && field->FieldName().startsWith(QLatin1String("lp"), Qt::CaseInsensitive));
    };
    int place = 0;
    while (place < table.Model()->columnCount() - 1 && isPassed(table.horizontalHeader()->logicalIndex(place)))
        ++place;
    return table.horizontalHeader()->logicalIndex(place);
}

/// People go from record to record for the same feature, or kind of number.
static QString LineIn(const TDBGridMT &table, int place)
{
    const TField *const subject = table.Model()->FieldAt(SubjectOf(table));
    return subject && place >= 0 ? table.DataSet()->DisplayTextAt(place, subject) : QString();
}

static QString LineIn(const TDBGridMT &table)
{
    return LineIn(table, table.DataSet()->RecNo() - 1);
}

static int PlaceOf(const QSet<QString> &lines, const TDBGridMT &table)
{
    const int count = table.DataSet()->RecordCount();
    int place = 0;
    while (place < count && !lines.contains(LineIn(table, place)))
        ++place;
    return place < count ? place : -1;
}

/// A table may hold two lists, as what a recipe makes and what it takes. `Signs::ListsBy` names the field that tells
/// them apart.
static QVariant ListOf(const TDBGridMT &table, int row)
{
    const TField *const field = table.DataSet()->FindField(table.property(Signs::ListsBy).toString());
    const int place = field ? table.Model()->PlaceOf(table.Model()->index(row, 0)) : -1;
    return place < 0 ? QVariant() : table.DataSet()->ValueAt(place, field);
}

/// Property: the list in which he has begun the last record.
static const char BegunList[] = "begunList";

static int FirstRowOfBegunList(const TDBGridMT &table)
{
    const QVariant list = table.property(BegunList);
    const int count = table.Model()->rowCount();
    int row = 0;
    while (row < count && ListOf(table, row) != list)
        ++row;
    return row < count ? row : 0;
}

/// The line with which he begins a record of the series, and those that follow.
void TEData::NoteTyping(const TCardTable &table, const TField *field)
{
    if (!field || ByHand == hdNone || !FView)
        return;
    FHasAddedRow = false;
    if (!table.GL()->editTriggers() || field->FieldName() != table.GL()->GetCurrentFieldName())
        return; // it only shows what is typed in a field
    const QString line = LineIn(*table.GL());
    const bool isFirst = FView->NoteTyping(table.GL(), field->FieldName());
    const bool isPassedOver =
        FView->IsLed() && FTrail.Begun == FTrail.Line; // the line that he is led to in each record
    const int row = table.GL()->currentIndex().row();
    if (isFirst && !isPassedOver) {
        FTrail.MeansSome &= line == FTrail.Line;
        FTrail.Line = line;
        table.GL()->setProperty(BegunList, ListOf(*table.GL(), row));
        FTrail.IsFromTop = row == FirstRowOfBegunList(*table.GL());
    }
    if (!FTrail.Lines.isEmpty() && row == FTrail.Row + 1)
        FTrail.Steps[FTrail.Lines.last()] += line;
    else if (!FTrail.Lines.isEmpty() && row != FTrail.Row)
        FTrail.IsFromTop = false; // he picks some
    FTrail.Row = row;
    FTrail.Lines.removeOne(line);
    FTrail.Lines += line;
}

/// In a record where he was led to certain rows: what he has typed below this one stands elsewhere there.
bool TEData::IsNextElsewhere(const TCardTable &rows) const
{
    const TDBGridMT &table = *rows.GL();
    const QSet<QString> meant = FTrail.FindsLines ? FTrail.Steps.value(LineIn(table)) : QSet<QString>();
    const QModelIndex next = table.RowBeside(table.currentIndex(), 1);
    return !meant.isEmpty() && next.isValid() && !meant.contains(LineIn(table, table.Model()->PlaceOf(next))) &&
           PlaceOf(meant, table) >= 0;
}

/// He types each record from the top: several values one below the other, or the only one that there is.
static bool TypesLists(const auto &trail)
{
    const auto hasSeveral = [](const QStringList &lines) {
        return QSet<QString>(lines.begin(), lines.end()).size() > 1;
    };
    return trail.IsFromTop && (trail.IsAlone || std::ranges::any_of(trail.LinesOf, hasSeveral));
}

/// The same one in the next record. Whoever has typed all of them means all here, too: what is chosen from a register
/// follows on his paper as it stands here, and so does who types from the first one on.
bool TEData::GoToLine(const TCardTable &table, const QString &line) const
{
    TDataSet &rows = *table.GetDataSet();
    TGridList &grid = *table.GL();
    const TElementProps &subject = grid.Model()->Column(SubjectOf(grid));
    const bool isListed = !subject.SideButtons.empty() || subject.Edit == ekLookup,
               meansAll = !FTrail.MeansSome && (isListed || !FTrail.IsAlone);
    if (rows.IsEmpty())
        return true;
    if (isListed && (TypesLists(FTrail) || (meansAll && !FTrail.IsAlone))) {
        grid.setCurrentIndex(grid.Model()->index(FirstRowOfBegunList(grid), grid.currentIndex().column()));
        return true;
    }
    const int place = PlaceOf({line}, grid);
    if (place >= 0)
        rows.SetRecNo(place + 1);
    return place >= 0 && (!meansAll || grid.currentIndex().row() == 0);
}

/// He has typed it in the last record, but not yet in this one, to which he comes back.
bool TEData::GoToMissingLine(const TCardTable &table) const
{
    const QStringList here = FTrail.LinesOf.value(PlainText(FShell->KeyValue()));
    for (const QString &line : here.isEmpty() ? QStringList() : FTrail.Meant) // else he begins it like the others
        if (const int place = here.contains(line) ? -1 : PlaceOf({line}, *table.GL()); place >= 0) {
            table.GetDataSet()->SetRecNo(place + 1);
            return true;
        }
    return false;
}

void TEData::Navigate(TNavigate where)
{
    const TCardTable *const detail = DetailAsList();
    const bool isOther = FNavigateList && !detail;
    TCardTable *const table = TypedDetail();
    if (const TDataSet *const list = isOther ? Neighbours() : nullptr;
        list && !list->IsComplete() && list->RecNo() == list->CountSoFar())
        list->RecordCount(); // it may have been read by itself, and its neighbours are on their way
    const QVariant next = isOther ? KeyBeside(where) : QVariant(); // a save may give the list another order
    const int place = isOther ? -1 : PlaceBeside(where);
    if (next.isNull() && place < 0) { // the key has only ended what was being typed
        if (FinishCells())
            FView->StayBehindNext(!detail);
        return;
    }
    if (!isOther) {
        if (!FinishCells())
            return;
        TDataSet &rows = detail ? *detail->GetDataSet() : *DataSet();
        const QString beside = rows.BookmarkAt(place); // the row that was just typed may give them another order
        LeadIfRefused([&] { rows.CheckBrowseMode(); });
        rows.GotoBookmark(beside);
        return FView->BeginAlike();
    }
    const bool isInDetail =
        table && table->Shell() && (table->GL()->isAncestorOf(focusWidget()) || FView->Begins(table->GL()));
    if (!FView->IsTypedAgain() && (HasChanges() || !isInDetail))
        FTrail.Note(PlainText(FShell->KeyValue()), AddsRows());
    if (isInDetail && !IsNewAndEmpty(table->GetDataSet()))
        FTrail.Rows[PlainText(FShell->KeyValue())] = table->Shell()->KeyValue();
    const bool isChosen = isInDetail && FTrail.Line.isEmpty() && table->GL()->currentIndex().row() > 0;
    const QString line = isChosen ? LineIn(*table->GL()) : isInDetail ? FTrail.Line : QString();
    const auto count = [=] {
        const TDataSet *const rows = isInDetail ? table->GetDataSet() : nullptr;
        return rows ? rows->RecordCount() - (IsNewAndEmpty(rows) ? 1 : 0) : INT_MAX;
    };
    const bool hasAdded = isInDetail && count() > FTrail.Count;
    if (const QStringList typed = std::exchange(FTrail.Lines, {}); isInDetail && !typed.isEmpty()) {
        FTrail.MeansSome |= typed.size() < count();
        FTrail.IsAlone = count() == 1 && (FTrail.LinesOf.isEmpty() || FTrail.IsAlone);
        FTrail.LinesOf[PlainText(FShell->KeyValue())] += typed;
        FTrail.Meant = typed;
    }
    const auto arrived = qScopeGuard([&] { FTrail.Count = count(); });
    if (isInDetail && FView->LeftHere() == table->GL())
        FTrail.Left = table->Shell()->KeyValue();
    if (!ShowOther(next))
        return;
    if (const QWidget *const left = FView->LeftHere()) {
        for (const TCardTable *const rows : std::as_const(FTables))
            if (rows->GL() == left && rows->Shell())
                rows->Shell()->LocateKey(FTrail.Left);
        return FView->BeginAlike();
    }
    const QVariant typed = isInDetail ? FTrail.Rows.value(PlainText(FShell->KeyValue())) : QVariant();
    const bool isThere = !typed.isNull() ? GoToMissingLine(*table) || table->Shell()->LocateKey(typed)
                                         : line.isEmpty() || GoToLine(*table, line);
    FTrail.FindsLines = isInDetail && FTrail.MeansSome && !TypesLists(FTrail);
    FTrail.Begun = isInDetail && isThere ? LineIn(*table->GL()) : QString();
    FView->BeginAlike();
    if (const TCardTable *const last = isInDetail ? nullptr : ActiveDetail(); last && last->Shell())
        last->Shell()->LocateKey(FTrail.Rows.value(PlainText(FShell->KeyValue()))); // he comes back to its last value
    if (isInDetail && !table->GL()->isAncestorOf(focusWidget())) { // he begins with a field, and comes there later
        if (typed.isNull())
            table->GetDataSet()->First(), table->GL()->BeginInFirstColumn();
        return;
    }
    const bool addsOn = !FView->IsTypedAgain() && FTrail.AddsRows && typed.isNull();
    if ((addsOn || hasAdded) && isInDetail && table->CanAdd())
        return table->Add();
    if (!isThere) // what he types next is for none of the others
        table->GL()->HoldTyping("Wskaż wiersz, który trzeba poprawić.");
}
