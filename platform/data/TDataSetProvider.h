#pragma once

#include <QObject>

#include "EError.h"
#include "TClientDataSet.h"

class ESqlError;
class TLateSelect;
class TSQLConnection;
class TSQLDataSet;
class TSqlResult;

/// Somebody else has changed the row since it was read. Read again, it can be saved.
class EUpdateConflict : public EDatabaseError
{
public:
    using EDatabaseError::EDatabaseError;
};

/// Somebody else has deleted the row.
class ERowGone : public EDatabaseError
{
public:
    using EDatabaseError::EDatabaseError;
};

/// What a colleague has made of a value: "Kredyt: było "100", jest "700"". Empty when it would tell people nothing.
QString ChangeInWords(const TField &field, const QVariant &before, const QVariant &now);

/// Reads the rows of a client dataset from its source and writes the changes back as INSERT, UPDATE and DELETE on the
/// source's main table, in one save scope. Which columns are written and which identify a row is said by the fields'
/// ProviderFlags; without a key flag the table's primary key serves. The old values of what is written are compared, so
/// nobody overwrites a colleague unseen.
class TDataSetProvider : public QObject
{
    Q_OBJECT
public:
    explicit TDataSetProvider(QObject *owner = nullptr, TSQLDataSet *source = nullptr);
    ~TDataSetProvider() override;

    TSQLDataSet *DataSet() const { return FSource; }
    void SetDataSet(TSQLDataSet *source) { FSource = source; }
    /// The table written to; empty: the first one of the SELECT.
    QString TableName() const { return FTableName; }
    void SetTableName(const QString &name) { FTableName = name; }

    /// Where a table has this column, a value other than 0 there says that the row lies in the bin. Nothing is saved
    /// into a row that has got there since it was read.
    void SetBinColumn(const QString &name) { FBinColumn = name; }

    // What its client dataset asks of it.
    TSQLConnection *SQLConnection() const;
    /// The rows of a SELECT or procedure call, of the source's own when it is empty.
    std::shared_ptr<TSqlResult> ReadRows(const TSqlText &command, const TParams &params);
    /// Reads rows that can wait.
    std::unique_ptr<TLateSelect> ReadLater(const TSqlText &command, const TParams &params);
    /// The current row of that dataset as the server has it now, found by its key; without rows when it is gone.
    std::shared_ptr<TSqlResult> ReadRecord(TClientDataSet *dataSet);
    /// Sends the current row's change: between the hooks below, one INSERT, UPDATE or DELETE. Raises when the server
    /// refuses it or a colleague has changed the row meanwhile. A key the server has given goes into its field, where
    /// it stays once the save is committed. False when a hook has done the writing.
    bool UpdateRecord(TClientDataSet *delta, TUpdateStatus kind);
    /// Gives rows just updated, in which each field has its place, what the server has made of them. It rounds and its
    /// triggers rewrite; unless a row knows, its next save would take that for a colleague's work.
    void ReadBack(TClientDataSet *delta, const QList<QVariantList *> &rows,
                  const std::function<int(const TField *)> &placeOf);
    /// For a save of what belongs to the current row: locks it, and raises when a colleague has deleted it or put it
    /// into the bin. Rows that come from no table pass.
    void LockRecord(TClientDataSet *dataSet);

Q_SIGNALS:
    /// The server has given a new row its number. Details linked by the temporary one follow with
    /// TClientDataSet::ReplaceValue.
    void KeyGiven(TClientDataSet *delta, TField *key, const QVariant &temporary);
    /// A change was refused: the error can be shown or replaced by the listener; it is raised afterwards.
    void UpdateError(TClientDataSet *delta, const EDatabaseError &error, TUpdateStatus kind);

protected:
    friend class TClientDataSet;

    /// Called with the changed row current, before its statement. Sets applied to say that nothing is left to send.
    virtual void DoBeforeUpdateRecord(TClientDataSet *delta, TUpdateStatus kind, bool &applied);
    virtual void DoAfterUpdateRecord(TClientDataSet *delta, TUpdateStatus kind);
    /// Whether a field of the changed row is written.
    virtual bool IsWritten(const TField *field) const;

private:
    struct TTarget;

    TSqlText CommandOf(const TSqlText &command, const TParams &params) const;
    const TTarget &TargetOf(TClientDataSet *delta);
    void Insert(const TTarget &target);
    void Update(const TTarget &target);
    void Delete(const TTarget &target);
    void CheckSingle(qint64 found, const TTarget &target) const;
    bool LockRow(const TTarget &target);
    /// The fields of a unique key that another row has already; none for other refusals.
    QList<const TField *> RepeatedFields(TClientDataSet *delta, const EDatabaseError &refusal);
    /// The current row, which is sent later, gives up its key for another one at once. False when it keeps it.
    bool PutAside(TClientDataSet *delta, const QList<const TField *> &key);
    [[noreturn]] void RaiseConflict(const TTarget &target, const QList<TField *> &compared);
    QList<const TField *> FieldsIn(const ESqlError &error, const TTarget &target);

    TSQLDataSet *FSource;
    QString FTableName, FBinColumn;
    std::unique_ptr<TTarget> FTarget;
    QHash<std::pair<QString, const TField *>, QVariant> FAside; // by the key of the row, in place of its old value
};
