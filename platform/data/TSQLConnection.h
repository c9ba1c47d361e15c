#pragma once

#include <QObject>
#include <QPointer>

#include <functional>
#include <memory>

#include "EError.h"
#include "TSqlText.h"

class TField;
class TSqlResult;

struct TConnectionParams
{
    QString HostName;
    int Port = 0;
    QString Socket; // instead of host and port
    QString Database;
    QString UserName;
    QString Password;
    QString SslCa; // file of the authority that signed the server's certificate; with it, nothing but verified TLS
};

/// A statement failed; the message is the server's, in Polish where the server's routines raised it.
class ESqlError : public EDatabaseError
{
public:
    ESqlError(int code, const QString &state, const QString &message, const QString &statement,
              const QString &serverText = {});
    /// The same error, with the columns that it is about called as people know them.
    ESqlError About(const QList<const TField *> &fields) const;

    int Code;
    QString SqlState;
    QString Statement;
    QString ServerText; // in its own words
};

/// The server could not be reached or went away. What was running has not been repeated.
class EConnectionLost : public ESqlError
{
public:
    using ESqlError::ESqlError;
};

/// What people see while a statement takes longer than half a second.
class IStatementWait
{
public:
    virtual ~IStatementWait() = default;
    virtual void Begin(const std::function<void()> &cancel) = 0;
    /// Called some twenty times a second: paints and takes input for the waiting window alone. Not during a save.
    virtual void Step() = 0;
    virtual void End() = 0;
};

/// The workstation's connection to the database. Statements wait without blocking the window; every result set of a
/// call is read to its end. Temporary tables and session variables live as long as the connection.
class TSQLConnection : public QObject
{
    Q_OBJECT
public:
    explicit TSQLConnection(QObject *owner = nullptr);
    ~TSQLConnection() override;

    const TConnectionParams &Params() const;
    void SetParams(const TConnectionParams &params);
    void Open();
    void Close();
    bool Connected() const;

    /// The first result set; an empty one without columns when the statement gives none.
    std::shared_ptr<TSqlResult> Select(const TSqlText &sql);
    /// Rows found by an UPDATE, changed by other statements. Result sets are read and dropped.
    qint64 Execute(const TSqlText &sql);

    bool InTransaction() const;
    QString ServerVersion() const;
    qint64 ConnectionId() const;
    /// A statement is being waited for: timers of the program stay away meanwhile, others are refused.
    bool Busy() const;

    void SetStatementWait(IStatementWait *wait);
    /// Asked when the server is gone: brings the connection back (true) or gives up. Afterwards a read that stood
    /// outside a transaction and used no session table or variable is repeated; everything else raises EConnectionLost.
    std::function<bool()> OnConnectionLost;
    /// Called last in every save: writes a mark that is committed with it, and returns how to look for that mark.
    /// Should the answer to COMMIT be lost, the save ends on the next connection as the mark tells.
    std::function<std::function<bool()>()> MarkSave;

Q_SIGNALS:
    void BeforeConnect();
    /// The connection is there, also after every reconnect: set up the session here.
    void AfterConnect();
    void BeforeDisconnect();
    void AfterDisconnect();
    /// Not during a save scope: told after it has ended.
    void StatementFailed(const ESqlError &error);

private:
    friend class TSaveScope;
    friend class TLateSelect;
    struct TPrivate;
    std::unique_ptr<TPrivate> D;
};

/// A SELECT whose answer can wait. It has a connection of its own, with the session's variables and none of its
/// temporary tables, so nobody waits for it.
class TLateSelect
{
public:
    TLateSelect(TSQLConnection &connection, const TSqlText &sql);
    ~TLateSelect();
    TLateSelect(const TLateSelect &) = delete;
    TLateSelect &operator=(const TLateSelect &) = delete;

    /// The rows, for whoever needs them now.
    std::shared_ptr<TSqlResult> Rows();
    /// The answer has come, and nobody had to wait for it.
    std::function<void()> OnAnswer;

private:
    friend class TSQLConnection;

    QPointer<TSQLConnection> FConnection;
    const TSqlText FSQL;
    std::shared_ptr<TSqlResult> FRows;
};

/// One save, one transaction. The outermost scope opens it, inner ones join it; a scope left without Commit undoes
/// everything. Rows are locked meanwhile, so nothing waits for the user: messages come when it has ended, and a
/// question raises.
///
///     TSaveScope save(connection);
///     ... master, details, links, log ...
///     save.Commit();
class TSaveScope
{
public:
    explicit TSaveScope(TSQLConnection &connection);
    ~TSaveScope();
    TSaveScope(const TSaveScope &) = delete;
    TSaveScope &operator=(const TSaveScope &) = delete;

    /// The outermost scope commits; an inner one only says that its part is complete.
    void Commit();

    /// Runs when the outermost scope has committed, in the order given; at once without a scope.
    static void AfterCommit(TSQLConnection &connection, std::function<void()> action);
    /// Runs when everything has been undone, the last one first; never without a scope.
    static void AfterRollback(TSQLConnection &connection, std::function<void()> action);
    /// Runs when the save that is going on, on whichever connection, has ended either way; at once without one.
    static void AfterEnd(std::function<void()> action);
    /// Raises during a save. Whatever is about to wait for the user calls it, with what it would show.
    static void CheckMayAsk(const QString &question);

private:
    TSQLConnection &FConnection;
    bool FCommitted = false;
};
