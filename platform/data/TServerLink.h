#pragma once

#include <future>
#include <memory>

#include "TSQLConnection.h"
#include "TSqlResult.h"

struct st_mysql;

/// The conversation with the server through its client library: one statement at a time, each answer read to its end.
/// While the server thinks the program waits without blocking, and after half a second the user sees it.
class TServerLink
{
public:
    struct TAnswer
    {
        std::shared_ptr<TSqlResult> Rows; // the first result set
        qint64 Affected = 0;
    };

    /// Connects. Everything here raises ESqlError, or EConnectionLost when there is no server to talk to.
    TServerLink(const TConnectionParams &params, IStatementWait *wait);
    ~TServerLink();
    /// During a save only waiting for somebody's lock is shown.
    TAnswer Send(const QByteArray &sql, IStatementWait *wait, bool isSave);
    /// The server has hung up, and nothing was on its way.
    bool IsGone() const;

    // A SELECT that can wait for its answer. Nothing else is sent until that has come, or until it is given up.
    /// The answer is taken in by a thread of its own, which says so at its end.
    void Ask(const QByteArray &sql, const std::function<void()> &atEnd);
    std::shared_ptr<TSqlResult> Answer(IStatementWait *wait);
    void GiveUp();

    bool InTransaction() const;
    QString ServerVersion() const;
    qint64 ConnectionId() const;

private:
    struct TClose
    {
        void operator()(st_mysql *server) const;
    };
    using THandle = std::unique_ptr<st_mysql, TClose>;
    class TPatience;

    static THandle NewHandle(const TConnectionParams &params);
    bool AdmittedOnlyByTls() const;
    void NoticeDeadNetwork();
    TAnswer Converse(const QByteArray &sql, TPatience &patience);
    bool KillStatement() const;
    void HangUp();
    void Cancel();
    QString LockHolder() const;
    [[noreturn]] void Fail() const;
    QString RefusedField() const;

    const TConnectionParams FParams;
    const THandle FServer;
    std::future<TAnswer> FAnswer;
};
