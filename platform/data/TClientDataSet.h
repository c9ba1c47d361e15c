#pragma once

#include <QVariantList>

#include <span>

#include "TDataSet.h"
#include "TParams.h"
#include "TSqlText.h"

class EDatabaseError;
class TDataSetProvider;
class TRowStore;

enum TIndexOption { ixDescending = 1, ixCaseInsensitive = 2, ixUnique = 4 };
Q_DECLARE_FLAGS(TIndexOptions, TIndexOption)
Q_DECLARE_OPERATORS_FOR_FLAGS(TIndexOptions)

/// A named order of rows. Lists of field names have ";" between them.
struct TIndexDef
{
    QString Name;
    QString Fields;
    QString DescFields; // those of Fields that run downwards
    TIndexOptions Options;
};

/// A rule every posted row must obey, written as a filter is; its text is shown when it is broken, and the first field
/// that it names is to be mended.
struct TCheckConstraint
{
    QString Expression;
    QString ErrorMessage;

    /// Raises the message when the dataset's current row breaks the rule. What cannot be told of a row without a value
    /// breaks none.
    void Check(const TDataSet &dataSet) const;
};

/// The dataset business works with: rows read through a provider (or made by the program, without any database),
/// sorted, filtered, summed and changed in memory, and saved as a whole.
///
/// Every change is kept in a log with old and new values until ApplyUpdates has saved it or CancelUpdates took it back.
class TClientDataSet : public TDataSet
{
    Q_OBJECT
public:
    explicit TClientDataSet(QObject *owner = nullptr);
    ~TClientDataSet() override;

    // Where rows come from and go to
    TDataSetProvider *Provider() const { return FProvider; }
    void SetProvider(TDataSetProvider *provider) { FProvider = provider; }
    /// A SELECT or a procedure call; empty leaves the provider's own.
    const TSqlText &CommandText() const { return FCommandText; }
    virtual void SetCommandText(const TSqlText &sql) { FCommandText = sql; }
    TParams &Params() { return FParams; }
    /// Opens with the rows of this SELECT, if there are any: the first of all in the dataset's order, found much
    /// sooner. The others follow by themselves, or as soon as somebody needs them, and values that were still missing
    /// with them. One with a LIMIT that gives fewer has given all. Empty for all at once.
    void SetFirstRows(const TSqlText &sql, const QString &keyFields);
    /// Opens an empty dataset over the fields made so far. Without a provider, rows stay from closing to opening.
    void CreateDataSet();
    /// Removes every row; nothing is logged.
    void EmptyDataSet();
    /// Rows handed to the list at a time; -1 all. They are all read at once, GetNextPacket only shows its next ones.
    void SetPacketRecords(int count) { FPacketRecords = count; }
    int GetNextPacket();
    bool ProviderEOF() const;
    /// Adds the rows of a further query behind those shown; columns are matched by name. Given key fields, a row that
    /// is there already takes the new values in its place. Nothing is logged. Returns the number of rows read.
    int AppendRows(const TSqlText &sql, const QString &keyFields = {});
    int AppendRows(const TDataSet &source, const QString &keyFields = {});
    /// The rows with these keys (a list for each when there are several key fields) have changed elsewhere: they become
    /// what the query gives for them now, and those it no longer gives leave the list. Changes not yet applied stay.
    void RefreshRows(const TSqlText &sql, const QString &keyFields, const QVariantList &keys);
    /// All rows become what the query gives now: others come, and those it no longer gives leave. Changes not yet
    /// applied stay over them and can be saved then.
    void RefreshAllRows(const TSqlText &sql, const QString &keyFields);
    /// The current row, or every one shown, takes a value as if it had been read so: for check marks. Nothing is logged
    /// and no hook hears of it.
    void MarkRow(const QString &fieldName, const QVariant &value);
    void MarkAllRows(const QString &fieldName, const QVariant &value);

    // Order and search
    void AddIndex(const TIndexDef &index);
    TIndexDef *FindIndex(const QString &name);
    /// One of the orders added, or empty for that in which the rows came.
    QString IndexName() const { return FIndexName; }
    void SetIndexName(const QString &name);
    /// The fields of an ascending order that needs no definition.
    QString IndexFieldNames() const { return FIndexFieldNames; }
    void SetIndexFieldNames(const QString &fields);
    /// Goes to the row with these values in the current order's fields, from the first.
    bool FindKey(const QVariantList &values);

    // Changes
    bool CanModify() const override { return !FReadOnly; }
    bool ReadOnly() const { return FReadOnly; }
    void SetReadOnly(bool readOnly) { FReadOnly = readOnly; }
    /// Switched off, changes become the rows at once and cannot be applied or taken back.
    void SetLogChanges(bool log);
    int ChangeCount() const;
    /// Takes back the last change; with follow goes to its row. What one press of a key or of the mouse has done to the
    /// row being edited is one change.
    bool UndoLastChange(bool follow);
    struct TLastChange
    {
        qint64 Number = 0; // higher than those of earlier changes, also of other datasets; 0 when there is none
        QString Field;     // where it began, while the row is still being edited
        bool IsNewRow = false;
    };
    TLastChange LastChange() const;
    /// What it would take back: first the field where it began, while the row is still being edited.
    QStringList LastChangedFields() const;
    /// The changes posted so far, as a number. Setting it takes back all later ones that are not saved yet.
    qint64 SavePoint() const;
    void SetSavePoint(qint64 point);
    /// The current row as it was read.
    void RevertRecord();
    void CancelUpdates();
    /// Makes all changes the rows' own without saving them.
    void MergeChangeLog();
    /// Saves all changes in one save scope; returns the number of rows refused. One error more than allowed undoes
    /// everything and is raised. Should the outermost scope fail later, the changes are back in the log.
    int ApplyUpdates(int maxErrors = 0);
    /// Rows that hold a value in the field have had another one all along: the number their master got. Undone with the
    /// save scope it happens in.
    void ReplaceValue(const QString &fieldName, const QVariant &from, const QVariant &to);
    /// Reads the current row again; changes not yet applied stay over it. It stays as it is when the reading fails.
    void RefreshRecord();
    /// What colleagues have made of the values that were typed over here, as the last reading has found it.
    QStringList TakeOvertaken() { return std::exchange(FOvertaken, {}); }
    void Refresh() override;
    /// Calls back for every changed row, in the order of the changes, with the row current: UpdateStatus, Value and
    /// OldValue of its fields tell what to do.
    void ForEachChange(const std::function<void(TUpdateStatus status)> &visit);

    /// New rows get -1, -2, ... in this field until the server has given them a number.
    QString KeyFieldName() const { return FKeyFieldName; }
    bool TempKeys() const { return FTempKeys; }
    virtual void SetTempKeys(bool on, const QString &keyFieldName = {});

    // Sums
    const QList<TAggregateField *> &AggregateFields() const;
    void SetAggregatesActive(bool active);
    /// What an aggregate field with this expression would show, over the rows for which a condition is true:
    /// "Sum(netto)", "checked = 1". Kept up to date from the first question on.
    QVariant Aggregate(const QString &expression, const QString &condition = {}) const;
    /// An aggregate over some of the rows, numbered from 0 in the order shown.
    QVariant AggregateOf(const std::vector<int> &rows, const QString &expression) const;

    QList<TCheckConstraint> &Constraints() { return FConstraints; }

    /// Opens with the rows of another dataset, shared from now on, under a cursor, filter and order of its own: those
    /// of the source to begin with, none when reset, its own when they are to be kept.
    void CloneCursor(TClientDataSet *source, bool reset = false, bool keepSettings = false);

    // Contents as a packet, with the changes not yet applied.
    QByteArray Data() const;
    void SetData(const QByteArray &packet);
    /// "<DATAPACKET Version="2.0">..." as stored preferences hold it.
    QString XMLData() const;
    void SetXMLData(const QString &xml);
    void SaveToFile(const QString &fileName, bool xml = false) const;
    void LoadFromFile(const QString &fileName);

Q_SIGNALS:
    void BeforeApplyUpdates(TDataSet *dataSet);
    void AfterApplyUpdates(TDataSet *dataSet);

protected:
    virtual void DoBeforeApplyUpdates() { Q_EMIT BeforeApplyUpdates(this); }
    virtual void DoAfterApplyUpdates() { Q_EMIT AfterApplyUpdates(this); }
    void OpenCursor() override;
    void CloseCursor() override;
    bool FetchMore() override;
    void InitRecord() override;
    void CheckRecord() override;

private:
    /// Rows to be taken over; a value is nothing where they have no such column.
    struct TIncoming
    {
        int Count;
        std::function<std::optional<QVariant>(int row, int column)> Read;
    };

    std::shared_ptr<TRowStore> ReadStore();
    void OpenStore(const std::shared_ptr<TRowStore> &rows);
    TIncoming ReadRows(const TSqlText &sql);
    void TakeRows(const TIncoming &incoming, const QString &keyFields, const QVariantList &changedKeys = {});
    void MergeRows(const TIncoming &incoming, const std::vector<quint32> &known);
    void NoteOvertaken(quint32 row, const QVariantList &now, bool isOneOfMany);
    void Mark(const std::vector<quint32> &rows, const QString &fieldName, const QVariant &value);
    void SetOrder(const QString &indexName, const QString &fieldNames);
    void Sort();
    void CheckUnique(const TIndexDef &index) const;
    int SendChanges(int maxErrors);
    /// Whether the row was refused for a key that one of those sent later gives up: it does so now.
    bool FreeKey(const EDatabaseError &refusal, quint32 row, std::span<const quint32> later);

    TDataSetProvider *FProvider = nullptr;
    TSqlText FCommandText, FFirstRows;
    QString FKeysOfFirst;
    TParams FParams;
    std::shared_ptr<TRowStore> FRowsToOpen; // instead of the provider's
    int FPacketRecords = -1;
    QList<TIndexDef> FIndexDefs;
    QString FIndexName, FIndexFieldNames;
    bool FReadOnly = false;
    bool FTempKeys = false;
    QString FKeyFieldName = QStringLiteral("IDN");
    int FNextTempKey = 0;
    QStringList FOvertaken;
    QList<TCheckConstraint> FConstraints;
};
