#include "TClientDataSet.h"

#include <QFile>
#include <QSaveFile>

#include "EError.h"
#include "FieldLabels.h"
#include "Formats.h"
#include "HiddenRows.h"
#include "TDataPacket.h"
#include "TDataSetPrivate.h"
#include "TDataSetProvider.h"
#include "TKeyIndex.h"
#include "TSQLConnection.h"
#include "TSqlClauses.h"

TClientDataSet::TClientDataSet(QObject *owner) : TDataSet(owner) {}

TClientDataSet::~TClientDataSet() = default;

// Where rows come from

void TClientDataSet::OpenCursor()
{
    if (FRowsToOpen)
        D->Attach(FRowsToOpen);
    else if (FProvider)
        D->Attach(ReadStore());
    else
        throw EDatabaseError(QStringLiteral("Nie wiadomo, skąd wziąć dane."));
    FRowsToOpen.reset();
    FNextTempKey = 0;
    try {
        Sort();
    } catch (const EDatabaseError &) {
        // An order over columns that are no longer there keeps nobody from seeing the rows.
        FIndexName.clear();
        FIndexFieldNames.clear();
        Sort();
    }
    D->Row = qMin(D->Row, 0); // the first in this order, whichever the server has sent first
}

/// The rows are only the first ones. That SELECT gives all, in which they are found again by their keys.
static void AwaitOthers(const std::shared_ptr<TRowStore> &rows, std::unique_ptr<TLateSelect> all, const QString &keys)
{
    all->OnAnswer = [shown = std::weak_ptr(rows)] {
        if (const auto rows = shown.lock()) {
            rows->ShowMore(INT_MAX);
            rows->Announce();
        }
    };
    QList<int> keyColumns;
    for (const QString &name : keys.split(u';'))
        keyColumns += rows->ColumnOf(name);
    rows->Await(std::move(all), keyColumns);
}

std::shared_ptr<TRowStore> TClientDataSet::ReadStore()
{
    if (!FFirstRows.IsEmpty() && !HidesRows()) {
        const auto first = FProvider->ReadRows(FFirstRows, FParams);
        if (first->RowCount() < TSqlClauses(FFirstRows).Body(scLimit).Text().toInt()) // there are no more
            return std::make_shared<TRowStore>(first->Columns(), first);
        if (first->RowCount() > 0) {
            const auto store = std::make_shared<TRowStore>(first->Columns(), first);
            AwaitOthers(store, FProvider->ReadLater(FCommandText, FParams), FKeysOfFirst);
            return store;
        }
    }
    const auto result = FProvider->ReadRows(FCommandText, FParams);
    return std::make_shared<TRowStore>(result->Columns(), result, FPacketRecords);
}

void TClientDataSet::SetFirstRows(const TSqlText &sql, const QString &keyFields)
{
    FFirstRows = sql;
    FKeysOfFirst = keyFields;
}

void TClientDataSet::CloseCursor()
{
    if (!FProvider && D->Store)
        FRowsToOpen = D->Store;
}

void TClientDataSet::OpenStore(const std::shared_ptr<TRowStore> &rows)
{
    const std::shared_ptr<TRowStore> former = D->Store;
    Close();
    FRowsToOpen = rows;
    try {
        Open();
    } catch (...) {
        FRowsToOpen = former;
        if (former)
            Open();
        throw;
    }
}

void TClientDataSet::CreateDataSet()
{
    QList<TRowStore::TColumn> columns;
    for (const TField *field : Fields())
        if (field->FieldKind() == fkData)
            columns += {.Name = field->FieldName(), .Type = field->DataType(), .Size = field->Size()};
    if (columns.isEmpty())
        throw EDatabaseError(QStringLiteral("Zbiór danych nie ma żadnych pól."));
    OpenStore(std::make_shared<TRowStore>(columns));
}

void TClientDataSet::EmptyDataSet()
{
    D->CheckActive();
    D->StopEditing();
    D->Store->Clear();
    D->Store->Announce();
}

bool TClientDataSet::ProviderEOF() const
{
    return !D->Store || D->Store->Hidden() == 0;
}

bool TClientDataSet::FetchMore()
{
    return !ProviderEOF() && GetNextPacket() > 0;
}

int TClientDataSet::GetNextPacket()
{
    D->CheckActive();
    if (ProviderEOF())
        return 0;
    const int count = D->Store->ShowMore(FPacketRecords > 0 ? FPacketRecords : D->Store->Hidden());
    D->Store->Announce();
    return count;
}

int TClientDataSet::AppendRows(const TSqlText &sql, const QString &keyFields)
{
    const TIncoming incoming = ReadRows(sql);
    D->AwaitRows();
    TakeRows(incoming, keyFields);
    return incoming.Count;
}

int TClientDataSet::AppendRows(const TDataSet &source, const QString &keyFields)
{
    D->CheckActive();
    D->AwaitRows();
    QList<const TField *> fields;
    for (const TRowStore::TColumn &column : D->Store->Columns())
        fields += source.FindField(column.Name);
    const auto read = [&](int row, int column) {
        return fields[column] ? std::optional(source.ValueAt(row, fields[column])) : std::nullopt;
    };
    TakeRows({source.RecordCount(), read}, keyFields);
    return source.RecordCount();
}

void TClientDataSet::RefreshRows(const TSqlText &sql, const QString &keyFields, const QVariantList &keys)
{
    const TIncoming incoming = ReadRows(sql);
    if (!IsComplete()) // those on their way were asked for before the change
        AwaitOthers(D->Store, FProvider->ReadLater(FCommandText, FParams), FKeysOfFirst);
    TakeRows(incoming, keyFields, keys);
}

TClientDataSet::TIncoming TClientDataSet::ReadRows(const TSqlText &sql)
{
    D->CheckActive();
    if (!FProvider)
        throw EDatabaseError(QStringLiteral("Nie wiadomo, skąd wziąć dane."));
    const auto result = FProvider->ReadRows(sql, FParams);
    QList<int> places;
    for (const TRowStore::TColumn &column : D->Store->Columns())
        places += result->ColumnOf(column.Name);
    return {result->RowCount(), [result, places](int row, int column) {
                return places[column] < 0 ? std::nullopt
                                          : std::optional(result->Value(result->Rows()[row], places[column]));
            }};
}

/// Incoming rows replace those with the same keys. Rows with changed keys that do not come in are gone, unless somebody
/// is still working on them here.
void TClientDataSet::TakeRows(const TIncoming &incoming, const QString &keyFields, const QVariantList &changedKeys)
{
    CheckBrowseMode();
    const QList<TField *> keyFieldList = FieldList(keyFields);
    while (!keyFieldList.isEmpty() && IsComplete() && FetchMore())
        continue; // the row looked for may be among those not shown yet
    std::vector<QVariantList> keys;
    const auto addKey = [&](const QVariantList &key) {
        keys.push_back(key);
        for (qsizetype i = 0; i < key.size(); ++i)
            ConvertValue(keys.back()[i], keyFieldList[i]->DataType());
    };
    for (int row = 0; row < incoming.Count && !keyFieldList.isEmpty(); ++row) {
        QVariantList key;
        for (const TField *field : keyFieldList)
            key += incoming.Read(row, field->FColumn).value_or(QVariant());
        addKey(key);
    }
    for (const QVariant &key : changedKeys)
        addKey(TPrivate::AsList(key, keyFieldList));
    QList<int> keyColumns;
    for (const TField *field : keyFieldList)
        keyColumns += field->FColumn;
    const std::vector<TRowId> known =
        keys.empty() ? std::vector<TRowId>(incoming.Count, NoRow) : D->Store->FindRows(keyColumns, keys);
    MergeRows(incoming, known);
}

void TClientDataSet::RefreshAllRows(const TSqlText &sql, const QString &keyFields)
{
    CheckBrowseMode();
    FOvertaken.clear();
    const QList<TField *> keys = FieldList(keyFields);
    const TIncoming incoming = ReadRows(sql);
    while (FetchMore())
        continue;
    const auto keyOf = [&](const auto &valueOf) {
        QStringList key;
        for (const TField *field : keys) {
            QVariant value = valueOf(field->FColumn);
            ConvertValue(value, field->DataType());
            key += PlainText(value);
        }
        return key;
    };
    // By the keys that the server knows: here they may have been changed.
    QMultiHash<QStringList, TRowId> stored;
    for (const TRowId row : D->Store->Order())
        if (const TUpdateStatus status = D->Store->Status(row);
            status == usDeleted || (status != usInserted && D->Store->Exists(row)))
            stored.insert(keyOf([&](int column) { return D->Store->OldValue(row, column); }), row);
    std::vector<TRowId> known;
    for (int row = 0; row < incoming.Count; ++row) {
        const QStringList key = keyOf([&](int column) { return incoming.Read(row, column).value_or(QVariant()); });
        known.push_back(stored.contains(key) ? stored.take(key) : NoRow);
    }
    for (const TRowId gone : std::as_const(stored)) {
        if (D->Store->Status(gone) == usModified)
            FOvertaken += QStringLiteral("Wiersz %1: usunięty").arg(D->View->PlaceOf(gone) + 1);
        D->Store->Delete(gone, false); // with what was typed into it, which could never be saved
    }
    MergeRows(incoming, known);
}

/// Known holds for each incoming row the one that it replaces, or NoRow; behind them those that may be gone.
void TClientDataSet::MergeRows(const TIncoming &incoming, const std::vector<TRowId> &known)
{
    const QList<TRowStore::TColumn> &columns = D->Store->Columns();
    std::vector<QVariantList> added;
    for (int row = 0; row < incoming.Count; ++row) {
        QVariantList values = known[row] == NoRow ? QVariantList(columns.size()) : D->Store->OriginalValues(known[row]);
        for (int i = 0; i < columns.size(); ++i)
            if (const std::optional<QVariant> value = incoming.Read(row, i)) {
                values[i] = *value;
                ConvertValue(values[i], columns[i].Type);
            }
        if (known[row] == NoRow)
            added.push_back(values);
        else {
            NoteOvertaken(known[row], values, true);
            D->Store->Reread(known[row], values);
        }
    }
    const QSet<TRowId> here(known.begin(), known.begin() + incoming.Count);
    for (size_t i = incoming.Count; i < known.size(); ++i)
        if (known[i] != NoRow && !here.contains(known[i]) && D->Store->Status(known[i]) == usUnmodified)
            D->Store->Delete(known[i], false);
    D->Store->Append(added);
    D->Store->Announce();
    Notify(RowsMerged);
}

/// A save would replace them unasked: the row is known as it is now.
void TClientDataSet::NoteOvertaken(TRowId row, const QVariantList &now, bool isOneOfMany)
{
    if (D->Store->Status(row) != usModified)
        return;
    const QString place = isOneOfMany ? QStringLiteral("Wiersz %1: ").arg(D->View->PlaceOf(row) + 1) : QString();
    for (const TField *const field : Fields()) {
        const int column = field->FieldKind() == fkData ? field->FColumn : -1;
        if (column < 0 || !field->ProviderFlags().testFlags(pfInUpdate | pfInWhere))
            continue;
        const QVariant before = D->Store->OldValue(row, column), typed = D->Store->Value(row, column);
        if (typed == before || now[column] == before || now[column] == typed)
            continue;
        if (const QString change = ChangeInWords(*field, before, now[column]); !change.isEmpty())
            FOvertaken += place + change;
    }
}

void TClientDataSet::MarkRow(const QString &fieldName, const QVariant &value)
{
    CheckBrowseMode();
    if (!IsEmpty())
        Mark({D->CurrentRow()}, fieldName, value);
}

void TClientDataSet::MarkAllRows(const QString &fieldName, const QVariant &value)
{
    CheckBrowseMode();
    D->AwaitRows();
    std::vector<TRowId> rows;
    for (int place = 0; place < D->View->Count(); ++place)
        rows.push_back((*D->View)[place]);
    Mark(rows, fieldName, value);
}

void TClientDataSet::Mark(const std::vector<TRowId> &rows, const QString &fieldName, const QVariant &value)
{
    const TField *const field = FieldByName(fieldName);
    if (field->FieldKind() != fkData)
        throw EDatabaseError(QStringLiteral("Pola \"%1\" nie można zmieniać.").arg(LabelInText(*field)));
    QVariant mark = value;
    ConvertValue(mark, field->DataType());
    D->Store->Overwrite(rows, field->FColumn, mark);
    D->Store->Announce();
}

// Order and search

void TClientDataSet::AddIndex(const TIndexDef &index)
{
    if (Active())
        CheckUnique(index);
    if (TIndexDef *const known = FindIndex(index.Name))
        *known = index;
    else
        FIndexDefs += index;
    if (Active() && index.Name.compare(FIndexName, Qt::CaseInsensitive) == 0) {
        CheckBrowseMode();
        Sort();
        D->TellNews();
    }
}

TIndexDef *TClientDataSet::FindIndex(const QString &name)
{
    const auto found = std::find_if(FIndexDefs.begin(), FIndexDefs.end(), [&](const TIndexDef &index) {
        return index.Name.compare(name, Qt::CaseInsensitive) == 0;
    });
    return found == FIndexDefs.end() ? nullptr : &*found;
}

void TClientDataSet::SetIndexName(const QString &name)
{
    SetOrder(name, {});
}

void TClientDataSet::SetIndexFieldNames(const QString &fields)
{
    SetOrder({}, fields);
}

/// An order that cannot be had leaves the rows in the order they have.
void TClientDataSet::SetOrder(const QString &indexName, const QString &fieldNames)
{
    if (indexName == FIndexName && fieldNames == FIndexFieldNames)
        return;
    bool isBegun = false; // a new row, in which nothing stands yet
    if (Active()) {
        UpdateRecord();
        isBegun = State() == dsInsert && !Modified();
        CheckBrowseMode();
    }
    const QString formerName = std::exchange(FIndexName, indexName);
    const QString formerFields = std::exchange(FIndexFieldNames, fieldNames);
    if (!Active())
        return;
    try {
        Sort();
    } catch (...) {
        FIndexName = formerName;
        FIndexFieldNames = formerFields;
        throw;
    }
    D->TellNews();
    // Whoever is about to type a new row must not find himself in another one.
    if (isBegun)
        Append();
}

void TClientDataSet::Sort()
{
    TIndexDef index{.Fields = FIndexFieldNames};
    if (!FIndexName.isEmpty()) {
        const TIndexDef *const named = FindIndex(FIndexName);
        if (!named)
            throw EDatabaseError(QStringLiteral("Nie ma porządku \"%1\".").arg(FIndexName));
        index = *named;
    }
    const QList<TField *> descending = FieldList(index.DescFields);
    QList<TRowView::TSortField> fields;
    for (const TField *field : FieldList(index.Fields))
        fields += {field, index.Options.testFlag(ixDescending) || descending.contains(field)};
    if (fields == D->View->SortFields())
        return;
    if (Active())
        D->AwaitRows();
    CheckUnique(index);
    const QList<TRowView::TSortField> former = D->View->SortFields();
    D->View->SetSortFields(fields);
    try {
        D->Rebuild();
    } catch (...) {
        D->View->SetSortFields(former);
        throw;
    }
}

namespace {

[[noreturn]] void RaiseRepeated(const QList<TField *> &fields, const QVariantList &values)
{
    QStringList labels, texts;
    for (qsizetype i = 0; i < fields.size(); ++i) {
        labels += LabelInText(*fields[i]);
        texts += PlainText(values[i]);
    }
    throw EDatabaseError(QStringLiteral("Wartość nie może się powtarzać: %1 = %2.")
                             .arg(labels.join(QStringLiteral(", ")), texts.join(QStringLiteral(", "))));
}

} // namespace

void TClientDataSet::CheckUnique(const TIndexDef &index) const
{
    if (!index.Options.testFlag(ixUnique))
        return;
    const QList<TField *> fields = FieldList(index.Fields);
    QSet<QString> seen;
    for (int row = 0; row < RecordCount(); ++row) {
        QVariantList values;
        QString key;
        for (const TField *field : fields) {
            values += ValueAt(row, field);
            key += PlainText(values.back()) + QChar(0);
        }
        const qsizetype known = seen.size();
        seen += index.Options.testFlag(ixCaseInsensitive) ? key.toCaseFolded() : key;
        if (seen.size() == known)
            RaiseRepeated(fields, values);
    }
}

void TCheckConstraint::Check(const TDataSet &dataSet) const
{
    const TExpression expression(Expression);
    const QVariant obeyed =
        expression.Evaluate([&](int name) { return dataSet.FieldByName(expression.Names()[name])->Value(); });
    if (!obeyed.isNull() && !obeyed.toBool())
        throw EDatabaseError(ErrorMessage, *dataSet.FieldByName(expression.Names().first()));
}

void TClientDataSet::CheckRecord()
{
    TDataSet::CheckRecord();
    for (const TIndexDef &index : std::as_const(FIndexDefs)) {
        if (!index.Options.testFlag(ixUnique))
            continue;
        const QList<TField *> fields = FieldList(index.Fields);
        QVariantList values;
        for (const TField *field : fields)
            values += field->Value();
        const int place = D->View->Find(
            fields, values, index.Options.testFlag(ixCaseInsensitive) ? loCaseInsensitive : TLocateOptions());
        if (place >= 0 && place != D->Row)
            RaiseRepeated(fields, values);
    }
    for (const TCheckConstraint &rule : std::as_const(FConstraints))
        rule.Check(*this);
}

bool TClientDataSet::FindKey(const QVariantList &values)
{
    D->CheckActive();
    QStringList names;
    for (const TRowView::TSortField &by : D->View->SortFields())
        if (names.size() < values.size())
            names += by.Field->FieldName();
    const TIndexDef *const index = FIndexName.isEmpty() ? nullptr : FindIndex(FIndexName);
    const bool caseInsensitive = index && index->Options.testFlag(ixCaseInsensitive);
    return Locate(names.join(u';'), values, caseInsensitive ? loCaseInsensitive : TLocateOptions());
}

// Changes

void TClientDataSet::SetLogChanges(bool log)
{
    D->LogChanges = log;
}

int TClientDataSet::ChangeCount() const
{
    return D->Store ? D->Store->ChangeCount() : 0;
}

bool TClientDataSet::UndoLastChange(bool follow)
{
    D->CheckActive();
    if (D->UndoStep())
        return true;
    const bool wasBegun = State() == dsInsert;
    Cancel();
    if (wasBegun)
        return true;
    if (D->Store->Log().empty())
        return false;
    const TRowId row = D->Store->Undo();
    const int place = D->View->PlaceOf(row);
    D->Store->Announce();
    if (follow && place >= 0 && place != D->Row)
        D->GoTo(place);
    return true;
}

TClientDataSet::TLastChange TClientDataSet::LastChange() const
{
    if (!D->Steps.empty())
        return {D->Steps.back().Number, D->Steps.back().Field};
    if (State() == dsInsert)
        return {TRowStore::LastChange(), {}, true};
    if (!D->Store || D->Store->Log().empty())
        return {};
    const TRowStore::TLogEntry &last = D->Store->Log().back();
    return {last.Number, {}, last.Before.Gone};
}

QStringList TClientDataSet::LastChangedFields() const
{
    const TLastChange change = LastChange();
    if (change.Number == 0 || change.IsNewRow)
        return {};
    QStringList fields;
    QVariantList before, now;
    if (!D->Steps.empty()) {
        fields += change.Field;
        before = D->Steps.back().Before;
        now = D->Edited;
    } else {
        const auto &[row, state, number] = D->Store->Log().back();
        before = state.Values.isEmpty() ? D->Store->OriginalValues(row) : state.Values;
        now = D->Store->Values(row);
    }
    for (const TField *const field : std::as_const(D->Fields))
        if (field->FieldKind() == fkData && before[field->FColumn] != now[field->FColumn])
            fields += field->FieldName();
    return fields;
}

qint64 TClientDataSet::SavePoint() const
{
    TRowStore::BeginChange(); // what the same press goes on to do is later
    return TRowStore::LastChange();
}

void TClientDataSet::SetSavePoint(qint64 point)
{
    D->CheckActive();
    Cancel();
    while (!D->Store->Log().empty() && D->Store->Log().back().Number > point)
        D->Store->Undo();
    D->Store->Announce();
}

void TClientDataSet::RevertRecord()
{
    D->CheckActive();
    Cancel();
    if (IsEmpty())
        return;
    D->Store->Revert(D->CurrentRow());
    D->Store->Announce();
}

void TClientDataSet::CancelUpdates()
{
    D->CheckActive();
    Cancel();
    D->Store->CancelChanges();
    D->Store->Announce();
}

void TClientDataSet::MergeChangeLog()
{
    CheckBrowseMode();
    std::vector<std::pair<TRowId, QVariantList>> rows;
    for (const TRowId row : D->Store->ChangedRows())
        rows.emplace_back(row, D->Store->Values(row));
    D->Send(rows);
    D->Store->Announce();
}

void TClientDataSet::ForEachChange(const std::function<void(TUpdateStatus status)> &visit)
{
    D->CheckActive();
    for (const TRowId row : D->Store->ChangedRows()) {
        QVariantList values = D->Store->Values(row);
        const TPrivate::TReadingScope scope(*D, {row, &values}, dsBrowse);
        visit(D->Store->Status(row));
    }
}

int TClientDataSet::ApplyUpdates(int maxErrors)
{
    CheckBrowseMode();
    DoBeforeApplyUpdates();
    const int refused = ChangeCount() > 0 ? SendChanges(maxErrors) : 0;
    DoAfterApplyUpdates();
    return refused;
}

/// A changed row as the server has it after a save that leaves some columns for later.
static QVariantList ValuesSaved(const TDataSet &dataSet, const TRowStore &store, TRowId row, QVariantList values)
{
    for (const TField *const field : dataSet.Fields())
        if (field->ProviderFlags().testFlag(pfLater) && field->FieldKind() == fkData) {
            const int column = store.ColumnOf(field->FieldName());
            values[column] = store.OldValue(row, column);
        }
    return values;
}

static QString InOneText(const QMap<QString, QStringList> &conflicts)
{
    QStringList texts;
    for (const auto &[text, rows] : conflicts.asKeyValueRange())
        texts += conflicts.size() == 1 ? text : QStringLiteral("Wiersz %1: %2").arg(rows.join(", "), text);
    return texts.join(QLatin1String("\n\n"));
}

bool TClientDataSet::FreeKey(const EDatabaseError &refusal, quint32 row, std::span<const quint32> later)
{
    const QList<const TField *> key = FProvider->RepeatedFields(this, refusal);
    const auto hadIt = [&](TRowId other) {
        return D->Store->Status(other) == usModified && std::ranges::all_of(key, [&](const TField *field) {
                   const int column = D->Store->ColumnOf(field->FieldName());
                   const QString old = PlainText(D->Store->OldValue(other, column));
                   return old.compare(PlainText(D->Store->Value(row, column)), Qt::CaseInsensitive) == 0;
               });
    };
    const auto holder = key.isEmpty() ? later.end() : std::ranges::find_if(later, hadIt);
    if (holder == later.end())
        return false;
    QVariantList values = D->Store->Values(*holder);
    const TPrivate::TReadingScope scope(*D, {*holder, &values}, dsBrowse);
    return FProvider->PutAside(this, key);
}

int TClientDataSet::SendChanges(int maxErrors)
{
    if (!FProvider)
        throw EDatabaseError(QStringLiteral("Tych danych nie ma gdzie zapisać."));
    TSQLConnection &connection = *FProvider->SQLConnection();
    TSaveScope save(connection);
    std::vector<std::pair<TRowId, QVariantList>> sent, later;
    auto changed = D->Store->ChangedRows();
    // What is deleted goes first: a new row may take its place.
    std::ranges::stable_partition(changed, [this](TRowId row) { return D->Store->Status(row) == usDeleted; });
    sent.reserve(changed.size());
    QList<QVariantList *> updated; // among those sent
    int refused = 0;
    QMap<QString, QStringList> conflicts; // the rows of each
    bool areGone = true;
    FProvider->FAside.clear();
    for (size_t place = 0; place < changed.size(); ++place) {
        const TRowId row = changed[place];
        QVariantList values = D->Store->Values(row);
        const TUpdateStatus status = D->Store->Status(row);
        try {
            const TPrivate::TReadingScope scope(*D, {row, &values}, dsBrowse);
            const bool byProvider = FProvider->UpdateRecord(this, status);
            sent.emplace_back(row, values);
            if (byProvider && status == usModified)
                updated += &sent.back().second;
        } catch (const EDatabaseError &error) {
            if (FreeKey(error, row, std::span(changed).subspan(place + 1))) {
                --place; // once more
                continue;
            }
            if (++refused <= maxErrors)
                continue;
            const int line = D->View->PlaceOf(row);
            if (conflicts.isEmpty() && line >= 0)
                D->GoToRow(row); // people see which one it is
            const bool isGone = dynamic_cast<const ERowGone *>(&error);
            if (!isGone && !dynamic_cast<const EUpdateConflict *>(&error))
                throw;
            // All are told: read anew, the rows have what was typed here.
            conflicts[error.Message()] += line < 0 ? QStringLiteral("usuwany") : QString::number(line + 1);
            areGone &= isGone;
        }
    }
    if (!conflicts.isEmpty() && areGone)
        throw ERowGone(InOneText(conflicts));
    if (!conflicts.isEmpty())
        throw EUpdateConflict(InOneText(conflicts));
    FProvider->ReadBack(this, updated, [this](const TField *field) { return D->Store->ColumnOf(field->FieldName()); });
    for (auto &[row, values] : sent) {
        if (D->Store->Status(row) != usModified)
            continue;
        const QVariantList typed = std::exchange(values, ValuesSaved(*this, *D->Store, row, values));
        if (typed != values)
            later.emplace_back(row, typed);
    }
    // A later part of the same save may look at the rows as saved already; should it fail, their changes come back.
    const auto log = std::make_shared<TRowStore::TSent>(D->Send(sent));
    for (const auto &[row, values] : later)
        D->Store->Modify(row, D->Store->Values(row), values, true);
    TSaveScope::AfterRollback(connection, [store = D->Store, log] {
        store->Unsend(*log);
        store->Announce();
    });
    save.Commit();
    D->Store->Announce();
    return refused;
}

void TClientDataSet::ReplaceValue(const QString &fieldName, const QVariant &from, const QVariant &to)
{
    CheckBrowseMode();
    FieldByName(fieldName);
    D->AwaitRows();
    const auto replace = [store = D->Store, column = D->Store->ColumnOf(fieldName)](const QVariant &old,
                                                                                    const QVariant &now) {
        for (const TRowId row : std::vector(store->Order())) {
            if (store->Value(row, column) != old)
                continue;
            const QVariantList before = store->Values(row);
            QVariantList after = before;
            after[column] = now;
            store->Modify(row, before, after, false);
        }
        store->Announce();
    };
    replace(from, to);
    if (FProvider)
        TSaveScope::AfterRollback(*FProvider->SQLConnection(), [=] { replace(to, from); });
}

void TClientDataSet::RefreshRecord()
{
    CheckBrowseMode();
    if (IsEmpty() || UpdateStatus() == usInserted)
        return;
    if (!FProvider)
        throw EDatabaseError(QStringLiteral("Nie wiadomo, skąd wziąć dane."));
    const auto result = FProvider->ReadRecord(this);
    if (result->RowCount() == 0)
        throw EDatabaseError(QStringLiteral("Tej pozycji nie ma już w bazie danych."));
    QVariantList values;
    for (const TRowStore::TColumn &column : D->Store->Columns()) {
        const int place = result->ColumnOf(column.Name);
        values += place < 0 ? D->Store->OldValue(D->CurrentRow(), int(values.size()))
                            : result->Value(result->Rows()[0], place);
        ConvertValue(values.back(), column.Type);
    }
    FOvertaken.clear();
    NoteOvertaken(D->CurrentRow(), values, false);
    D->Store->Reread(D->CurrentRow(), values);
    D->Store->Announce();
}

void TClientDataSet::Refresh()
{
    CheckBrowseMode();
    if (ChangeCount() > 0)
        throw EDatabaseError(QStringLiteral("Zapisz albo wycofaj zmiany, zanim dane zostaną odczytane od nowa."));
    if (FProvider)
        TDataSet::Refresh();
}

void TClientDataSet::SetTempKeys(bool on, const QString &keyFieldName)
{
    FTempKeys = on;
    if (!keyFieldName.isEmpty())
        FKeyFieldName = keyFieldName;
}

void TClientDataSet::InitRecord()
{
    TDataSet::InitRecord();
    if (FTempKeys)
        if (TField *const key = FindField(FKeyFieldName))
            key->SetValue(--FNextTempKey);
}

// Sums

const QList<TAggregateField *> &TClientDataSet::AggregateFields() const
{
    return D->AggregateFields;
}

void TClientDataSet::SetAggregatesActive(bool active)
{
    D->Aggregates.Active = active;
}

QVariant TClientDataSet::Aggregate(const QString &expression, const QString &condition) const
{
    return D->Aggregates.Value(expression, condition);
}

QVariant TClientDataSet::AggregateOf(const std::vector<int> &rows, const QString &expression) const
{
    return D->Aggregates.ValueOf(rows, expression);
}

// Clones and packets

void TClientDataSet::CloneCursor(TClientDataSet *source, bool reset, bool keepSettings)
{
    source->D->CheckActive();
    Close();
    if (reset || !keepSettings) {
        static const TClientDataSet plain;
        const TClientDataSet &like = reset ? plain : *source;
        D->Filter = like.D->Filter;
        FIndexDefs = like.FIndexDefs;
        FIndexName = like.FIndexName;
        FIndexFieldNames = like.FIndexFieldNames;
        FReadOnly = like.FReadOnly;
        FProvider = like.FProvider;
        FCommandText = like.FCommandText;
    }
    OpenStore(source->D->Store);
}

QByteArray TClientDataSet::Data() const
{
    D->CheckActive();
    D->AwaitRows();
    return WriteBinaryPacket(*D->Store);
}

void TClientDataSet::SetData(const QByteArray &packet)
{
    if (packet.isEmpty()) {
        Close();
        return;
    }
    OpenStore(ReadPacket(packet));
}

QString TClientDataSet::XMLData() const
{
    D->CheckActive();
    D->AwaitRows();
    return WriteXmlPacket(*D->Store);
}

void TClientDataSet::SetXMLData(const QString &xml)
{
    SetData(xml.toUtf8());
}

void TClientDataSet::SaveToFile(const QString &fileName, bool xml) const
{
    const QByteArray packet = xml ? XMLData().toUtf8() : Data();
    QSaveFile file(fileName);
    if (!file.open(QIODevice::WriteOnly) || file.write(packet) != packet.size() || !file.commit())
        throw EError(QStringLiteral("Nie można zapisać pliku \"%1\": %2").arg(fileName, file.errorString()));
}

void TClientDataSet::LoadFromFile(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        throw EError(QStringLiteral("Nie można odczytać pliku \"%1\": %2").arg(fileName, file.errorString()));
    SetData(file.readAll());
}
