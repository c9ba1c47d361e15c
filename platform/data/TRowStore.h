#pragma once

#include <QHash>

#include <memory>
#include <unordered_map>
#include <vector>

#include "TDataSet.h"
#include "TNameIndex.h"
#include "TSQLConnection.h"
#include "TSqlResult.h"

/// Names a row for as long as its dataset is open, wherever sorting and filtering put it.
using TRowId = quint32;
constexpr TRowId NoRow = ~TRowId(0);

/// What lies over a row as the server sent it.
struct TRowState
{
    QVariantList Values;   // as the row stands; none while the result tells them
    QVariantList Original; // the same before the changes not yet applied; only for changed and deleted rows
    TUpdateStatus Status = usUnmodified;
    bool Gone = false; // taken out without leaving a change to apply
};

/// A cursor over the rows that wants to know of every change.
class IRowWatcher
{
public:
    virtual ~IRowWatcher() = default;
    /// The row still has its old values.
    virtual void RowChanging(TRowId row) = 0;
    virtual void RowChanged(TRowId row) = 0;
    virtual void RowsReset() = 0;
    /// Everything is in its new state: time to tell others.
    virtual void Announce() = 0;
};

/// The rows of a dataset and its clones: those of the result in the memory they came in, changed and new ones lying
/// over them, and the log of all changes not yet applied.
class TRowStore
{
public:
    using TColumn = TSqlResult::TColumn;
    /// A change as it can be taken back: the row's state before it.
    struct TLogEntry
    {
        TRowId Row;
        TRowState Before;
        qint64 Number = ChangeOfPress();
    };
    /// Changes that were sent to the server, until it is certain that they stay there.
    struct TSent
    {
        struct TRow
        {
            TRowState Before;
            QVariantList Values; // as they were sent, with what the server added
        };
        std::vector<TLogEntry> Log;
        std::unordered_map<TRowId, TRow> Rows;
    };

    /// Shows the first rows of the result, all when shown is negative.
    TRowStore(const QList<TColumn> &columns, std::shared_ptr<TSqlResult> result = nullptr, int shown = -1);

    const QList<TColumn> &Columns() const { return FColumns; }
    int ColumnOf(const QString &name) const { return FColumnNames.Find(name, -1); }
    /// The column holds values of this type whatever the server says.
    void SetColumnType(int column, TFieldType type);
    const std::shared_ptr<TSqlResult> &Result() const { return FResult; }

    bool IsWatched() const { return !FWatchers.empty(); }
    void Watch(IRowWatcher *watcher) { FWatchers.push_back(watcher); }
    void Unwatch(IRowWatcher *watcher) { std::erase(FWatchers, watcher); }
    /// Called by whoever has changed rows, once that work is complete.
    void Announce();

    // Reading
    /// Every row shown so far in the order they came, deleted ones among them.
    const std::vector<TRowId> &Order() const { return FOrder; }
    /// All rows have numbers below this one.
    TRowId End() const { return FEnd; }
    /// A text that names a row of these rows, and none of any others.
    QString BookmarkOf(TRowId row) const;
    TRowId RowOf(const QString &bookmark) const;
    /// The row's identity as a number.
    quint64 IdOf(TRowId row) const { return quint64(FNumber) << 32 | row; }
    TRowId RowOf(quint64 id) const { return id >> 32 == quint64(FNumber) ? TRowId(id) : NoRow; }
    /// Neither deleted nor gone.
    bool Exists(TRowId row) const;
    QVariant Value(TRowId row, int column) const;
    QVariantList Values(TRowId row) const;
    /// The first byte of a text, without decoding it; -1 when that cannot be told.
    int FirstByte(TRowId row, int column) const;
    /// The value before the changes not yet applied.
    QVariant OldValue(TRowId row, int column) const;
    QVariantList OriginalValues(TRowId row) const;
    TUpdateStatus Status(TRowId row) const;
    /// For each list of values the first row that has them in these columns, or NoRow. Rows deleted but not yet applied
    /// are found too.
    std::vector<TRowId> FindRows(const QList<int> &columns, const std::vector<QVariantList> &values) const;
    /// One number per row that stands in the order of the column's values; none first. Kept while the column stays.
    const std::vector<quint64> &SortKeys(int column);

    // Writing. Unlogged changes become the row's own at once.
    TRowId NewRow() { return FEnd++; }
    /// Puts a new row in front of another, or last for NoRow.
    void Insert(TRowId row, const QVariantList &values, TRowId before, bool log);
    /// Logged as the change with that number, if it was begun as one.
    void Modify(TRowId row, const QVariantList &before, const QVariantList &now, bool log, qint64 change = 0);
    void Delete(TRowId row, bool log);
    /// Many rows behind the others, unlogged.
    void Append(const std::vector<QVariantList> &rows);
    /// A row as a packet holds it, with the change not yet applied.
    void Restore(const QVariantList &values, const QVariantList &original, TUpdateStatus status);
    /// New values from the server; changes not yet applied stay over them.
    void Reread(TRowId row, const QVariantList &values);
    /// One value in many rows, as if they had been read so.
    void Overwrite(const std::vector<TRowId> &rows, int column, const QVariant &value);
    void Clear();
    /// Shows that many further rows of the result; returns how many there were.
    int ShowMore(int count);
    int Hidden() const { return FAll ? INT_MAX : FResultRows - FShown; }
    /// This SELECT gives all rows, in which those that are here are found again by their keys.
    void Await(std::unique_ptr<TLateSelect> all, const QList<int> &keyColumns);
    /// The rows behind the first ones are still on their way.
    bool IsAwaited() const { return bool(FAll); }

    // The log
    int ChangeCount() const { return FChanged; }
    const std::vector<TLogEntry> &Log() const { return FLog; }
    /// Changes made from now on have higher numbers.
    static qint64 LastChange() { return FLastChange; }
    static void BeginChange() { FLastOfPress = -1; }
    /// What one press of a key or of the mouse changes in several records is one thing.
    static qint64 ChangeOfPress();
    /// The changed rows, each once, in the order of their first changes.
    std::vector<TRowId> ChangedRows() const;
    /// Takes back the last change and tells whose it was.
    TRowId Undo();
    void Revert(TRowId row);
    void CancelChanges();
    /// The changes of these rows have become their own, with the values given; Unsend brings them back into the log.
    TSent Send(const std::vector<std::pair<TRowId, QVariantList>> &rows);
    void Unsend(const TSent &sent);

private:
    void Prefetch(size_t place) const;
    const TRowState *State(TRowId row) const;
    TRowState StateOf(TRowId row) const;
    void SetState(TRowId row, const TRowState &state);
    void Assign(TRowId row, const TRowState &state);
    /// Whether the value can be read from the result's own memory.
    bool IsAsReceived(TRowId row, int column) const;
    /// A value of a list that is empty while the result tells it.
    QVariant ValueIn(const QVariantList &values, TRowId row, int column) const;
    QVariant SortValue(TRowId row, int column) const;
    QVariantList Complete(const QVariantList &values, TRowId row) const;
    void Rebase(TRowId row, const QVariantList &before, const QVariantList &now);
    TRowState Rebased(TRowId row, const QVariantList &before, const QVariantList &now);
    void DropSortKeys(TRowId row, const QVariantList &values);
    void TellReset();
    void TakeAll();

    static inline qint64 FLastChange = 0, FLastOfPress = -1;
    const int FNumber; // of the store, for its bookmarks
    QList<TColumn> FColumns;
    TNameIndex<int> FColumnNames;
    std::shared_ptr<TSqlResult> FResult, FFirst;
    std::unique_ptr<TLateSelect> FAll;
    QList<int> FKeyColumns; // for these two
    int FResultRows = 0;
    int FShown = 0;
    TRowId FEnd = 0;
    std::vector<TRowId> FOrder;
    std::unordered_map<TRowId, TRowState> FStates;
    QHash<int, std::vector<QVariant>> FMarks; // by column and row: over the result's values, below all states
    std::vector<TLogEntry> FLog;
    int FChanged = 0;
    QHash<int, std::vector<quint64>> FSortKeys;
    std::vector<IRowWatcher *> FWatchers;
};
