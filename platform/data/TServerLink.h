#pragma once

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
    /// During a save only waiting for somebody's lock is shown.
    TAnswer Send(const QByteArray &sql, IStatementWait *wait, bool isSave);
    /// The server has hung up, and nothing was on its way.
    bool IsGone() const;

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
    void Cancel();
    QString LockHolder() const;
    [[noreturn]] void Fail() const;

    const TConnectionParams FParams;
    const THandle FServer;
};
