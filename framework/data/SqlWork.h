#pragma once

#include <QDateTime>
#include <QMap>
#include <QPointer>
#include <QVariant>
#include <QVariantList>

#include <memory>

#include "TNamedRecords.h"
#include "TSaveMarks.h"
#include "platform/data/TDecimal.h"
#include "platform/data/TSQLConnection.h"

class TClientDataSet;
class TSQLDataSet;

/// Runs all statements and short queries on the program's main connection. A statement that fails raises; "no value"
/// means that the server answered with none.
class TSqlWork
{
public:
    /// The main connection; it belongs to somebody else. Its errors are logged from now on, long statements show the
    /// progress window, and when the server goes away the user is asked what to do.
    void SetConnection(TSQLConnection *connection);
    TSQLConnection *GetConnection() const { return FConnection; }

    /// Rows found by an UPDATE, changed by others; -1 for an empty text.
    qint64 ExecSQL(const TSqlText &sql);

    // The first value of the first row, or the one given when there is none.
    QVariant GetValue(const TSqlText &sql);
    QString GetStringValue(const TSqlText &sql, const QString &otherwise = {});
    int GetIntegerValue(const TSqlText &sql, int otherwise = 0);
    qint64 GetInt64Value(const TSqlText &sql, qint64 otherwise = 0);
    /// Any number, exactly.
    TDecimal GetFloatValue(const TSqlText &sql, const TDecimal &otherwise = {});
    QDateTime GetDateTimeValue(const TSqlText &sql, const QDateTime &otherwise = {});
    /// All values of the first row; none when there is no row.
    QVariantList GetRowValues(const TSqlText &sql);

    /// The rows of a statement, read only.
    std::unique_ptr<TSQLDataSet> OpenQuery(const TSqlText &sql);
    std::unique_ptr<TClientDataSet> OpenClientDataSet(const TSqlText &sql);
    /// A closed dataset on the main connection.
    std::unique_ptr<TClientDataSet> NewClientDataSet();

    // Locks kept in a column of the table: 0 is free, else the second it was taken (UNIX_TIMESTAMP).
    /// Takes the lock of a free row; false when somebody has it or the row is missing.
    bool TryLockRecord(const QString &table, const QString &keyField, const QString &lockField, const QVariant &key);
    void UnlockRecord(const QString &table, const QString &keyField, const QString &lockField, const QVariant &key);
    /// Whether the row is there with a value above 0 in a lock or flag column.
    bool RecordExists(const QString &table, const QString &keyField, const QString &field, const QVariant &key);
    /// Frees the locks older than that many seconds; returns how many.
    qint64 ReleaseStaleLocks(const QString &table, int maxAge, const QString &lockField);

    /// Sets @session.NAME on the server now and after every reconnect, for who doesn't log on as the program does: the
    /// server's routines read who is working.
    void SetSessionVariable(const QString &name, const QVariant &value);

    /// What the save that is going on refers to.
    TNamedRecords Named;

private:
    TSQLConnection &Connection() const;
    void InitSession();
    bool Reconnect();

    QPointer<TSQLConnection> FConnection;
    std::unique_ptr<QObject> FListener;
    QMap<QString, QVariant> FSessionVariables;
    TSaveMarks FSaveMarks;
    bool FReconnecting = false;
};

/// Never null; without a connection until the program has logged in.
extern TSqlWork *const SqlWork;
