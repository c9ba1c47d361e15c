#include "TServerLink.h"

#include <mysql.h>
#include <mysqld_error.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>

#include <chrono>

#include "LockWait.h"
#include "ServerErrors.h"
#include "platform/forms/TApplication.h"

namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr auto ShowWaitingAfter = 500ms;
constexpr auto WaitingStep = 50ms;
constexpr auto LookForLocksEvery = 1000ms;
constexpr auto Never = Clock::time_point::max();

/// As poll takes it: -1 for ever.
int MillisecondsTo(Clock::time_point moment)
{
    const auto left = std::max(Clock::duration(), moment - Clock::now());
    return moment == Never ? -1 : int(std::chrono::ceil<std::chrono::milliseconds>(left).count());
}

/// Where the server is and who asks, as the library takes it.
class TAddress
{
public:
    explicit TAddress(const TConnectionParams &params)
        : FHost(params.HostName.toUtf8()), FSocket(params.Socket.toUtf8()), FDatabase(params.Database.toUtf8()),
          FUser(params.UserName.toUtf8()), FPassword(params.Password.toUtf8()), FPort(unsigned(params.Port))
    {
    }

    bool Connect(MYSQL *server) const
    {
        return mysql_real_connect(server, OrNull(FHost), FUser, FPassword, nullptr, FPort, OrNull(FSocket), 0);
    }
    int ConnectStart(MYSQL **result, MYSQL *server) const
    {
        return mysql_real_connect_start(result, server, OrNull(FHost), FUser, FPassword, OrNull(FDatabase), FPort,
                                        OrNull(FSocket), CLIENT_FOUND_ROWS | CLIENT_MULTI_RESULTS);
    }

private:
    static const char *OrNull(const QByteArray &text) { return text.isEmpty() ? nullptr : text.constData(); }

    QByteArray FHost, FSocket, FDatabase, FUser, FPassword;
    unsigned FPort;
};

} // namespace

/// Waits for the socket; between looks at it the waiting window lives.
class TServerLink::TPatience
{
public:
    TPatience(TServerLink &link, IStatementWait *wait, bool isSave = false) : FLink(link), FWait(wait), FIsSave(isSave)
    {
    }
    ~TPatience()
    {
        if (FShown)
            FWait->End();
    }

    /// Runs one of the library's calls that stop whenever they would block.
    template <class Start, class Continue>
    void Await(Start start, Continue proceed)
    {
        for (int events = start(); events;)
            events = proceed(WaitFor(events));
    }
    void Await(const std::future<TAnswer> &answer)
    {
        while (FWait && answer.wait_until(FNextLook) != std::future_status::ready)
            ShowWaiting();
        answer.wait();
    }

private:
    int WaitFor(int events);
    void ShowWaiting();

    TServerLink &FLink;
    IStatementWait *const FWait;
    const bool FIsSave;
    Clock::time_point FNextLook = Clock::now() + ShowWaitingAfter;
    bool FShown = false;
};

int TServerLink::TPatience::WaitFor(int events)
{
    pollfd socket{int(mysql_get_socket(FLink.FServer.get())), 0, 0};
    socket.events = short((events & MYSQL_WAIT_READ ? POLLIN : 0) | (events & MYSQL_WAIT_WRITE ? POLLOUT : 0) |
                          (events & MYSQL_WAIT_EXCEPT ? POLLPRI : 0));
    const auto limit = events & MYSQL_WAIT_TIMEOUT
                           ? Clock::now() + std::chrono::milliseconds(mysql_get_timeout_value_ms(FLink.FServer.get()))
                           : Never;
    for (;;) {
        const auto show = FWait ? FNextLook : Never;
        if (poll(&socket, 1, MillisecondsTo(std::min(limit, show))) > 0)
            return events & ~MYSQL_WAIT_TIMEOUT;
        if (Clock::now() >= limit)
            return MYSQL_WAIT_TIMEOUT;
        if (Clock::now() >= show)
            ShowWaiting();
    }
}

void TServerLink::TPatience::ShowWaiting()
{
    // The answer has to be read to its end whatever happens in the waiting window.
    TApplication::Safely([this] {
        FNextLook = Clock::now() + (FShown ? WaitingStep : LookForLocksEvery);
        if (!FShown) {
            const QString holder = FLink.LockHolder();
            if (FIsSave && holder.isNull())
                return;
            FShown = true;
            FNextLook = Clock::now() + WaitingStep;
            FWait->Begin([this] { FLink.Cancel(); });
            if (!holder.isNull() && TLockWait::Tell)
                TLockWait::Tell(holder);
        }
        FWait->Step();
    });
}

void TServerLink::TClose::operator()(st_mysql *server) const
{
    mysql_close(server);
}

TServerLink::THandle TServerLink::NewHandle(const TConnectionParams &params)
{
    THandle server(mysql_init(nullptr));
    if (!server)
        throw std::bad_alloc();
    const unsigned seconds = 10, no = 0;
    mysql_options(server.get(), MYSQL_OPT_CONNECT_TIMEOUT, &seconds);
    mysql_options(server.get(), MYSQL_SET_CHARSET_NAME, "utf8mb4");
    mysql_options(server.get(), MYSQL_OPT_LOCAL_INFILE, &no);
    // The library takes "localhost" for its usual socket, whatever the port.
    if (const unsigned tcp = MYSQL_PROTOCOL_TCP; params.Port != 0 && params.Socket.isEmpty())
        mysql_options(server.get(), MYSQL_OPT_PROTOCOL, &tcp);
    if (const my_bool yes = 1; !params.SslCa.isEmpty()) {
        mysql_options(server.get(), MYSQL_OPT_SSL_CA, QFile::encodeName(params.SslCa).constData());
        mysql_options(server.get(), MYSQL_OPT_SSL_ENFORCE, &yes);
        mysql_options(server.get(), MYSQL_OPT_SSL_VERIFY_SERVER_CERT, &yes);
    }
    return server;
}

TServerLink::TServerLink(const TConnectionParams &params, IStatementWait *wait)
    : FParams(params), FServer(NewHandle(params))
{
    mysql_options(FServer.get(), MYSQL_OPT_NONBLOCK, nullptr);
    const TAddress address(params);
    TPatience patience(*this, wait);
    MYSQL *connected = nullptr;
    patience.Await([&] { return address.ConnectStart(&connected, FServer.get()); },
                   [&](int events) { return mysql_real_connect_cont(&connected, FServer.get(), events); });
    if (!connected && AdmittedOnlyByTls())
        throw ESqlError(TlsRequired, {}, ServerErrorText(TlsRequired, {}, {}), {});
    if (!connected)
        Fail();
    NoticeDeadNetwork();
    // Our literals are escaped by backslashes; a server that reads them otherwise would take texts for SQL.
    Converse("SET NAMES utf8mb4 COLLATE utf8mb4_polish_ci, "
             "sql_mode = REPLACE(REPLACE(@@sql_mode, 'NO_BACKSLASH_ESCAPES', ''), 'ANSI_QUOTES', '')",
             patience);
}

TServerLink::~TServerLink()
{
    GiveUp();
}

/// A server that demands TLS refuses others as it refuses a wrong password; only a second try tells the two apart. That
/// one reveals no more than the first did, and carries no statement.
bool TServerLink::AdmittedOnlyByTls() const
{
    if (mysql_errno(FServer.get()) != ER_ACCESS_DENIED_ERROR || !FParams.SslCa.isEmpty() ||
        !(FServer->server_capabilities & CLIENT_SSL))
        return false;
    const THandle probe = NewHandle(FParams);
    const my_bool yes = 1;
    mysql_options(probe.get(), MYSQL_OPT_SSL_ENFORCE, &yes);
    return TAddress(FParams).Connect(probe.get());
}

/// A cable pulled out is noticed within a minute, not after two hours.
void TServerLink::NoticeDeadNetwork()
{
    const std::pair<int, int> options[] = {
        {TCP_KEEPIDLE, 30}, {TCP_KEEPINTVL, 10}, {TCP_KEEPCNT, 3}, {TCP_USER_TIMEOUT, 60000}};
    for (const auto &[option, value] : options) // a local socket refuses them
        setsockopt(int(mysql_get_socket(FServer.get())), IPPROTO_TCP, option, &value, sizeof value);
}

bool TServerLink::IsGone() const
{
    pollfd socket{int(mysql_get_socket(FServer.get())), POLLRDHUP, 0};
    return poll(&socket, 1, 0) > 0;
}

TServerLink::TAnswer TServerLink::Send(const QByteArray &sql, IStatementWait *wait, bool isSave)
{
    TPatience patience(*this, wait, isSave);
    return Converse(sql, patience);
}

TServerLink::TAnswer TServerLink::Converse(const QByteArray &sql, TPatience &patience)
{
    MYSQL *const server = FServer.get();
    TAnswer answer;
    int failed = 0;
    patience.Await([&] { return mysql_real_query_start(&failed, server, sql.constData(), ulong(sql.size())); },
                   [&](int events) { return mysql_real_query_cont(&failed, server, events); });
    for (;;) {
        if (failed)
            Fail();
        MYSQL_RES *rows = nullptr;
        patience.Await([&] { return mysql_store_result_start(&rows, server); },
                       [&](int events) { return mysql_store_result_cont(&rows, server, events); });
        if (rows && !answer.Rows)
            answer.Rows = std::make_shared<TSqlResult>(rows);
        else if (rows)
            mysql_free_result(rows);
        else if (mysql_field_count(server) > 0)
            Fail();
        else
            answer.Affected = qint64(mysql_affected_rows(server));
        if (!mysql_more_results(server))
            return answer;
        patience.Await([&] { return mysql_next_result_start(&failed, server); },
                       [&](int events) { return mysql_next_result_cont(&failed, server, events); });
    }
}

void TServerLink::Ask(const QByteArray &sql, const std::function<void()> &atEnd)
{
    FAnswer = std::async(std::launch::async, [=, this] {
        const auto end = qScopeGuard(atEnd);
        TPatience patience(*this, nullptr);
        return Converse(sql, patience);
    });
}

std::shared_ptr<TSqlResult> TServerLink::Answer(IStatementWait *wait)
{
    TPatience(*this, wait).Await(FAnswer);
    return FAnswer.get().Rows;
}

void TServerLink::GiveUp()
{
    if (!FAnswer.valid())
        return;
    // The server may hear of the end before it hears of the statement, and a busy one may admit nobody for a moment.
    constexpr int tries = 20;
    int failed = 0;
    for (auto time = 0ms; FAnswer.wait_for(time) != std::future_status::ready; time = 50ms)
        if (!KillStatement() && ++failed == tries)
            HangUp();
    FAnswer = {};
}

/// Over a connection of its own.
bool TServerLink::KillStatement() const
{
    const THandle killer = NewHandle(FParams);
    if (!TAddress(FParams).Connect(killer.get()))
        return false;
    const auto run = [&](const QByteArray &sql) {
        return mysql_real_query(killer.get(), sql.constData(), ulong(sql.size())) == 0;
    };
    const bool knowsRoutines = TRoutineEnd::Command && mysql_select_db(killer.get(), FParams.Database.toUtf8()) == 0;
    // The statement may go in and out of routines all the time.
    constexpr int tries = 10;
    for (int time = 0; time < tries; ++time)
        if (run("KILL QUERY " + QByteArray::number(ConnectionId())) ||
            (knowsRoutines && run(TRoutineEnd::Command(ConnectionId()).ToServer())))
            return true;
        else if (mysql_errno(killer.get()) != ER_KILL_DENIED_ERROR)
            break;
    return false;
}

void TServerLink::HangUp()
{
    shutdown(int(mysql_get_socket(FServer.get())), SHUT_RDWR);
}

void TServerLink::Cancel()
{
    if (!KillStatement())
        HangUp(); // nobody answers there any more: neither will our statement be
}

static QString FirstValue(MYSQL *server)
{
    const std::unique_ptr<MYSQL_RES, void (*)(MYSQL_RES *)> answer(mysql_store_result(server), mysql_free_result);
    const MYSQL_ROW row = answer ? mysql_fetch_row(answer.get()) : nullptr;
    return row && row[0] ? QString::fromUtf8(row[0]) : QString();
}

/// Asked over a connection of its own; null for nobody.
QString TServerLink::LockHolder() const
{
    if (!TLockWait::Question || !ConnectionId())
        return {};
    const THandle other = NewHandle(FParams);
    const unsigned seconds = 2;
    mysql_options(other.get(), MYSQL_OPT_CONNECT_TIMEOUT, &seconds);
    mysql_options(other.get(), MYSQL_OPT_READ_TIMEOUT, &seconds);
    const QByteArray question = TLockWait::Question(ConnectionId()).ToServer();
    if (!TAddress(FParams).Connect(other.get()) || mysql_select_db(other.get(), FParams.Database.toUtf8()) != 0 ||
        mysql_real_query(other.get(), question.constData(), ulong(question.size())) != 0)
        return {};
    return FirstValue(other.get());
}

void TServerLink::Fail() const
{
    const int code = int(mysql_errno(FServer.get()));
    const QString state = QString::fromLatin1(mysql_sqlstate(FServer.get()));
    const QString server = QString::fromUtf8(mysql_error(FServer.get()));
    const QString text = ServerErrorText(code, state, server);
    if (MeansConnectionLost(code))
        throw EConnectionLost(code, state, text, {});
    ESqlError refusal(code, state, text, {}, server);
    if (state == QLatin1String("45000"))
        refusal.Field = RefusedField();
    throw refusal;
}

/// Our routines name it as the column of their signal.
QString TServerLink::RefusedField() const
{
    for (const char *const sql : {"GET DIAGNOSTICS CONDITION 1 @refused = COLUMN_NAME", "SELECT @refused"})
        if (mysql_query(FServer.get(), sql) != 0)
            return {};
    return FirstValue(FServer.get());
}

bool TServerLink::InTransaction() const
{
    return FServer->server_status & SERVER_STATUS_IN_TRANS;
}

QString TServerLink::ServerVersion() const
{
    return QString::fromLatin1(mysql_get_server_info(FServer.get()));
}

qint64 TServerLink::ConnectionId() const
{
    return qint64(mysql_thread_id(FServer.get()));
}
