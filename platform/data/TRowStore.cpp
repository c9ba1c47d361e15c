#include "TRowStore.h"

#include "Formats.h"
#include "SortKeys.h"
#include "TellAll.h"

namespace {

int StoreCount = 0;

constexpr int ManyRows = 64; // from here on views read everything anew instead of taking rows one by one

/// Where a value is still the one of before, the one of now takes its place.
void Replace(QVariantList &values, const QVariantList &before, const QVariantList &now)
{
    for (qsizetype i = 0; i < values.size(); ++i)
        if (before[i] != now[i] && values[i] == before[i])
            values[i] = now[i];
}

/// The digits of "2026-12-26 14:30:05.250": a number that ascends with time, at a fraction of what the moment costs.
QVariant TimeNumber(QByteArrayView text)
{
    constexpr int digits = 17;
    qint64 number = 0;
    auto at = text.begin();
    for (int i = 0; i < digits; ++at)
        if (at >= text.end() || (*at >= '0' && *at <= '9')) {
            number = number * 10 + (at < text.end() ? *at - '0' : 0);
            ++i;
        }
    return number ? QVariant(number) : QVariant();
}

bool IsChange(const TRowState *state)
{
    return state && state->Status != usUnmodified && !state->Gone;
}

} // namespace

TRowStore::TRowStore(const QList<TColumn> &columns, std::shared_ptr<TSqlResult> result, int shown)
    : FNumber(++StoreCount), FColumns(columns), FResult(std::move(result)),
      FResultRows(FResult ? FResult->RowCount() : 0), FEnd(TRowId(FResultRows))
{
    for (int column = 0; column < FColumns.size(); ++column)
        FColumnNames.Add(FColumns[column].Name, column);
    ShowMore(shown < 0 ? FResultRows : shown);
}

void TRowStore::SetColumnType(int column, TFieldType type)
{
    if (FColumns[column].Type == type)
        return;
    FColumns[column].Type = type;
    FSortKeys.remove(column);
}

const TRowState *TRowStore::State(TRowId row) const
{
    if (FStates.empty())
        return nullptr;
    const auto found = FStates.find(row);
    return found == FStates.end() ? nullptr : &found->second;
}

TRowState TRowStore::StateOf(TRowId row) const
{
    const TRowState *const state = State(row);
    return state ? *state : TRowState();
}

QString TRowStore::BookmarkOf(TRowId row) const
{
    return QStringLiteral("%1.%2").arg(FNumber).arg(row);
}

TRowId TRowStore::RowOf(const QString &bookmark) const
{
    const qsizetype point = bookmark.indexOf(u'.');
    bool isRow = false;
    const TRowId row = QStringView(bookmark).mid(point + 1).toUInt(&isRow);
    return isRow && QStringView(bookmark).left(point).toInt() == FNumber ? row : NoRow;
}

bool TRowStore::Exists(TRowId row) const
{
    const TRowState *const state = State(row);
    return state ? state->Status != usDeleted && !state->Gone : row < TRowId(FShown);
}

QVariant TRowStore::ValueIn(const QVariantList &values, TRowId row, int column) const
{
    if (!values.isEmpty())
        return values[column];
    if (row >= TRowId(FResultRows))
        return {};
    if (const auto marks = FMarks.constFind(column); marks != FMarks.constEnd() && (*marks)[row].isValid())
        return (*marks)[row];
    return TSqlResult::Decode(FColumns[column].Type, FResult->Raw(FResult->Rows()[row], column));
}

QVariant TRowStore::Value(TRowId row, int column) const
{
    static const QVariantList asReceived;
    const TRowState *const state = State(row);
    return ValueIn(state ? state->Values : asReceived, row, column);
}

bool TRowStore::IsAsReceived(TRowId row, int column) const
{
    const TRowState *const state = State(row);
    return !(state && !state->Values.isEmpty()) && row < TRowId(FResultRows) && !FMarks.contains(column);
}

int TRowStore::FirstByte(TRowId row, int column) const
{
    if (!IsAsReceived(row, column))
        return -1;
    const char *const text = FResult->Rows()[row][column];
    return text ? quint8(*text) : 0;
}

QVariantList TRowStore::Complete(const QVariantList &values, TRowId row) const
{
    if (!values.isEmpty())
        return values;
    QVariantList result(FColumns.size());
    for (int i = 0; i < FColumns.size(); ++i)
        result[i] = ValueIn(values, row, i);
    return result;
}

QVariantList TRowStore::Values(TRowId row) const
{
    return Complete(StateOf(row).Values, row);
}

QVariant TRowStore::OldValue(TRowId row, int column) const
{
    const TRowState *const state = State(row);
    if (!state || state->Status == usUnmodified)
        return Value(row, column);
    return state->Status == usInserted ? QVariant() : ValueIn(state->Original, row, column);
}

QVariantList TRowStore::OriginalValues(TRowId row) const
{
    const TRowState state = StateOf(row);
    return Complete(state.Status == usModified || state.Status == usDeleted ? state.Original : state.Values, row);
}

TUpdateStatus TRowStore::Status(TRowId row) const
{
    const TRowState *const state = State(row);
    return state ? state->Status : usUnmodified;
}

/// The rows of a long list lie all over the memory: whoever walks through them asks for the next ones in time.
void TRowStore::Prefetch(size_t place) const
{
    if (place >= FOrder.size() || FOrder[place] >= TRowId(FResultRows))
        return;
    constexpr int line = 64, lines = 5;
    const char *const row = reinterpret_cast<const char *>(FResult->Rows()[FOrder[place]]);
    for (int i = 0; i < lines; ++i)
        __builtin_prefetch(row + i * line);
}

std::vector<TRowId> TRowStore::FindRows(const QList<int> &columns, const std::vector<QVariantList> &values) const
{
    // Compared as the server writes them, so that a long list is read through without decoding it.
    QHash<QByteArray, TRowId> wanted;
    const auto textOf = [](const QVariantList &key) {
        QByteArrayList texts;
        for (const QVariant &value : key)
            texts += PlainText(value).toUtf8();
        return texts.join('\0');
    };
    for (const QVariantList &key : values)
        wanted.insert(textOf(key), NoRow);
    QByteArray text;
    qsizetype missing = wanted.size();
    for (size_t i = 0; i < FOrder.size() && missing > 0; ++i) {
        Prefetch(i + 16);
        const TRowId row = FOrder[i];
        const TRowState *const state = State(row);
        if (state && state->Gone)
            continue;
        if (columns.size() == 1 && (!state || state->Values.isEmpty())) {
            const TSqlResult::TRaw raw = FResult->Raw(FResult->Rows()[row], columns[0]);
            text.setRawData(raw.Data, raw.Length);
        } else {
            QVariantList key;
            for (const int column : columns)
                key += Value(row, column);
            text = textOf(key);
        }
        if (const auto found = wanted.find(text); found != wanted.end() && *found == NoRow) {
            *found = row;
            --missing;
        }
    }
    std::vector<TRowId> rows;
    for (const QVariantList &key : values)
        rows.push_back(wanted[textOf(key)]);
    return rows;
}

/// The value, or a number that stands in the same order.
QVariant TRowStore::SortValue(TRowId row, int column) const
{
    const TFieldType type = FColumns[column].Type;
    if (type != ftDateTime && type != ftTimeStamp)
        return Value(row, column);
    if (!IsAsReceived(row, column)) {
        const QVariant value = Value(row, column);
        return value.isNull() ? QVariant() : TimeNumber(PlainText(value).toLatin1());
    }
    const TSqlResult::TRaw raw = FResult->Raw(FResult->Rows()[row], column);
    return TimeNumber({raw.Data, qsizetype(raw.Length)});
}

const std::vector<quint64> &TRowStore::SortKeys(int column)
{
    auto keys = FSortKeys.find(column);
    if (keys == FSortKeys.end() || keys->size() < FEnd)
        keys = FSortKeys.insert(column, ::SortKeys(int(FEnd), [&](int row) { return SortValue(TRowId(row), column); }));
    return *keys;
}

void TRowStore::DropSortKeys(TRowId row, const QVariantList &values)
{
    FSortKeys.removeIf([&](const auto &keys) { return Value(row, keys.key()) != ValueIn(values, row, keys.key()); });
}

void TRowStore::Assign(TRowId row, const TRowState &state)
{
    FChanged += int(IsChange(&state)) - int(IsChange(State(row)));
    if (state.Values.isEmpty() && state.Status == usUnmodified && !state.Gone)
        FStates.erase(row);
    else
        FStates[row] = state;
}

void TRowStore::SetState(TRowId row, const TRowState &state)
{
    for (IRowWatcher *watcher : FWatchers)
        watcher->RowChanging(row);
    DropSortKeys(row, state.Values);
    Assign(row, state);
    for (IRowWatcher *watcher : FWatchers)
        watcher->RowChanged(row);
}

void TRowStore::TellReset()
{
    for (IRowWatcher *watcher : FWatchers)
        watcher->RowsReset();
}

void TRowStore::Announce()
{
    TellAll(FWatchers, [](IRowWatcher *watcher) { watcher->Announce(); });
}

void TRowStore::Insert(TRowId row, const QVariantList &values, TRowId before, bool log)
{
    FOrder.insert(before == NoRow ? FOrder.end() : std::find(FOrder.begin(), FOrder.end(), before), row);
    if (log)
        FLog.push_back({row, {.Gone = true}});
    SetState(row, {.Values = values, .Status = log ? usInserted : usUnmodified});
}

void TRowStore::Modify(TRowId row, const QVariantList &before, const QVariantList &now, bool log, qint64 change)
{
    if (!log)
        return Rebase(row, before, now);
    TRowState state = StateOf(row);
    FLog.push_back({row, state, change > 0 ? change : ChangeOfPress()});
    if (state.Status == usUnmodified) {
        state.Original = before;
        state.Status = usModified;
    }
    state.Values = now;
    SetState(row, state);
}

void TRowStore::Delete(TRowId row, bool log)
{
    TRowState state = StateOf(row);
    if (!log) {
        std::erase_if(FLog, [&](const TLogEntry &entry) { return entry.Row == row; });
        return SetState(row, {.Gone = true});
    }
    FLog.push_back({row, state});
    if (state.Status == usInserted)
        return SetState(row, {.Gone = true});
    if (state.Status == usUnmodified)
        state.Original = state.Values;
    state.Status = usDeleted;
    SetState(row, state);
}

void TRowStore::Append(const std::vector<QVariantList> &rows)
{
    if (rows.size() < ManyRows) {
        for (const QVariantList &values : rows)
            Insert(NewRow(), values, NoRow, false);
        return;
    }
    FOrder.reserve(FOrder.size() + rows.size());
    for (const QVariantList &values : rows) {
        FOrder.push_back(NewRow());
        Assign(FOrder.back(), {.Values = values});
    }
    TellReset();
}

void TRowStore::Restore(const QVariantList &values, const QVariantList &original, TUpdateStatus status)
{
    const TRowId row = NewRow();
    FOrder.push_back(row);
    const QVariantList before = status == usDeleted || status == usModified ? original : values;
    if (status != usUnmodified)
        FLog.push_back({row, status == usInserted ? TRowState{.Gone = true} : TRowState{.Values = before}});
    Assign(row, {.Values = values, .Original = before, .Status = status});
}

void TRowStore::Reread(TRowId row, const QVariantList &values)
{
    const TRowState state = StateOf(row);
    Rebase(row, Complete(state.Status == usUnmodified ? state.Values : state.Original, row), values);
}

void TRowStore::Overwrite(const std::vector<TRowId> &rows, int column, const QVariant &value)
{
    const bool many = rows.size() >= ManyRows;
    std::vector<QVariant> *const marks = many && value.isValid() ? &FMarks[column] : nullptr;
    if (marks)
        marks->resize(FResultRows);
    for (const TRowId row : rows) {
        if (Value(row, column) == value)
            continue;
        if (marks && row < TRowId(FResultRows) && !State(row)) {
            (*marks)[row] = value; // a list of all its values would cost far more
            continue;
        }
        const QVariantList before = Values(row);
        QVariantList now = before;
        now[column] = value;
        const TRowState state = Rebased(row, before, now);
        if (many)
            Assign(row, state);
        else
            SetState(row, state);
    }
    if (!many)
        return;
    FSortKeys.remove(column);
    TellReset();
}

void TRowStore::Rebase(TRowId row, const QVariantList &before, const QVariantList &now)
{
    SetState(row, Rebased(row, before, now));
}

/// The row once other values than before lie under its changes; those that led to it are corrected at once.
TRowState TRowStore::Rebased(TRowId row, const QVariantList &before, const QVariantList &now)
{
    const auto rebased = [&](TRowState state) {
        state.Values = Complete(state.Values, row);
        Replace(state.Values, before, now);
        if (state.Status == usModified || state.Status == usDeleted) {
            state.Original = Complete(state.Original, row);
            Replace(state.Original, before, now);
        }
        return state;
    };
    const TRowState state = StateOf(row);
    if (state.Status != usUnmodified)
        for (TLogEntry &entry : FLog)
            if (entry.Row == row && !entry.Before.Gone)
                entry.Before = rebased(entry.Before);
    return rebased(state);
}

void TRowStore::Clear()
{
    FAll.reset();
    FResultRows = FShown = 0; // the result still tells what the columns are
    FOrder.clear();
    FStates.clear();
    FMarks.clear();
    FLog.clear();
    FSortKeys.clear();
    FChanged = 0;
    TellReset();
}

void TRowStore::Await(std::unique_ptr<TLateSelect> all, const QList<int> &keyColumns)
{
    FAll = std::move(all);
    FKeyColumns = keyColumns;
}

/// Rows that are there keep their numbers, also those that have been added. One that has been deleted meanwhile is
/// gone.
void TRowStore::TakeAll()
{
    const std::shared_ptr<TSqlResult> all = FAll->Rows();
    if (!all) // the connection has gone for good
        return FAll.reset();
    const auto keyOf = [this](const auto &textOf) {
        QByteArray key;
        for (const int column : std::as_const(FKeyColumns))
            key.append(textOf(column)).append('\0');
        return key;
    };
    const auto keyIn = [&](TSqlResult::TRow row) {
        return keyOf([&](int column) {
            const TSqlResult::TRaw raw = FResult->Raw(row, column);
            return QByteArrayView(raw.Data, qsizetype(raw.Length));
        });
    };
    std::vector<TSqlResult::TRow> rows = FResult->Rows();
    QHash<QByteArray, TRowId> missing;
    for (const TRowId row : FOrder)
        if (Exists(row))
            missing.insert(keyOf([&](int column) { return PlainText(Value(row, column)).toUtf8(); }), row);
    rows.resize(FEnd, rows.front()); // under the values of rows that have been added
    rows.reserve(rows.size() + all->RowCount());
    FOrder.clear();
    FOrder.reserve(rows.size() + all->RowCount());
    for (const TSqlResult::TRow row : all->Rows())
        if (const auto known = missing.isEmpty() ? missing.end() : missing.find(keyIn(row)); known != missing.end()) {
            rows[*known] = row;
            FOrder.push_back(*known);
            missing.erase(known);
        } else {
            FOrder.push_back(TRowId(rows.size()));
            rows.push_back(row);
        }
    all->SetRows(std::move(rows));
    FFirst = std::exchange(FResult, all);
    FAll.reset();
    FShown = FResultRows = FResult->RowCount();
    FEnd = TRowId(FResultRows);
    for (std::vector<QVariant> &marks : FMarks)
        marks.resize(FResultRows);
    for (const TRowId gone : std::as_const(missing))
        Assign(gone, {.Gone = true});
    FSortKeys.clear();
}

int TRowStore::ShowMore(int count)
{
    const bool isNews = IsAwaited();
    if (isNews)
        TakeAll();
    count = std::min(count, Hidden());
    FOrder.reserve(FOrder.size() + count);
    for (int i = 0; i < count; ++i)
        FOrder.push_back(TRowId(FShown++));
    if (count > 0 || isNews)
        TellReset();
    return count;
}

std::vector<TRowId> TRowStore::ChangedRows() const
{
    std::vector<TRowId> rows;
    QSet<TRowId> seen;
    for (const TLogEntry &entry : FLog)
        if (!seen.contains(entry.Row) && IsChange(State(entry.Row))) {
            seen.insert(entry.Row);
            rows.push_back(entry.Row);
        }
    return rows;
}

qint64 TRowStore::ChangeOfPress()
{
    static int press = 0;
    if (std::exchange(press, HandPresses) != HandPresses || FLastOfPress != FLastChange)
        FLastOfPress = ++FLastChange;
    return FLastOfPress;
}

TRowId TRowStore::Undo()
{
    const TLogEntry last = FLog.back();
    FLog.pop_back();
    SetState(last.Row, last.Before);
    return last.Row;
}

void TRowStore::Revert(TRowId row)
{
    const auto first = std::find_if(FLog.begin(), FLog.end(), [&](const TLogEntry &entry) { return entry.Row == row; });
    if (first == FLog.end())
        return;
    const TRowState before = first->Before;
    std::erase_if(FLog, [&](const TLogEntry &entry) { return entry.Row == row; });
    SetState(row, before);
}

void TRowStore::CancelChanges()
{
    if (FLog.empty())
        return;
    for (auto entry = FLog.rbegin(); entry != FLog.rend(); ++entry)
        Assign(entry->Row, entry->Before);
    FLog.clear();
    FSortKeys.clear();
    TellReset();
}

TRowStore::TSent TRowStore::Send(const std::vector<std::pair<TRowId, QVariantList>> &rows)
{
    TSent sent;
    for (const auto &[row, values] : rows) {
        const TRowState before = StateOf(row);
        sent.Rows[row] = {before, values};
        if (before.Status == usDeleted)
            Assign(row, {.Gone = true}); // nobody has shown it since it was deleted
        else if (values == before.Values)
            Assign(row, {.Values = values});
        else
            SetState(row, {.Values = values});
    }
    const auto isSent = [&](const TLogEntry &entry) { return sent.Rows.contains(entry.Row); };
    const auto kept = std::stable_partition(FLog.begin(), FLog.end(), isSent);
    sent.Log.assign(FLog.begin(), kept);
    FLog.erase(FLog.begin(), kept);
    return sent;
}

void TRowStore::Unsend(const TSent &sent)
{
    // What was changed since then lies over the changes that come back.
    const auto restored = [&](TRowId row, TRowState state) {
        const auto &[before, values] = sent.Rows.at(row);
        if (before.Status == usDeleted)
            return before;
        const bool deleted = state.Gone || state.Status == usDeleted;
        if (deleted && before.Status == usInserted)
            return TRowState{.Gone = true};
        state.Values = Complete(state.Values, row);
        Replace(state.Values, values, before.Values);
        return TRowState{state.Values, before.Original, deleted ? usDeleted : before.Status};
    };
    for (TLogEntry &entry : FLog)
        if (sent.Rows.contains(entry.Row))
            entry.Before = restored(entry.Row, entry.Before);
    FLog.insert(FLog.begin(), sent.Log.begin(), sent.Log.end());
    for (const auto &[row, was] : sent.Rows)
        SetState(row, restored(row, StateOf(row)));
}
