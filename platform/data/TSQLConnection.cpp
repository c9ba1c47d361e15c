#include "TSQLConnection.h"

#include <errmsg.h>
#include <mysql.h>
#include <mysqld_error.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>

#include <chrono>

#include "ServerErrors.h"
#include "TSqlResult.h"
#include "TSqlScanner.h"

namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr auto ShowWaitingAfter = 500ms;
constexpr auto WaitingStep = 50ms;
constexpr auto Never = Clock::time_point::max();
constexpr unsigned ConnectSeconds = 10;

/// As poll takes it: -1 for ever.
int MillisecondsTo(Clock::time_point moment)
{
    const auto left = std::max(Clock::duration(), moment - Clock::now());
    return moment == Never ? -1 : int(std::chrono::ceil<std::chrono::milliseconds>(left).count());
}

const char *const Unfinished = "Połączenie z serwerem bazy danych zostało przerwane w trakcie polecenia i nawiązane "
                               "ponownie. Sprawdź, czy zmiany zostały zapisane, i w razie potrzeby powtórz operację.";
const char *const RolledBack = "Połączenie z serwerem bazy danych zostało przerwane i nawiązane ponownie. Rozpoczęte "
                               "zmiany cofnięto, powtórz operację.";
const char *const MaybeSaved = "Połączenie z serwerem bazy danych zostało przerwane podczas zatwierdzania zmian. "
                               "Sprawdź, czy zostały zapisane.";

/// Names of the functions a statement calls when it is a plain read that uses nothing of its session; nothing when it
/// is not and must never be repeated.
std::optional<QVariantList> FunctionsOfPlainRead(const TSqlText &sql)
{
    TSqlScanner scanner(sql.Text());
    TSqlToken token = scanner.NextThatMatters();
    while (token.IsSymbol('('))
        token = scanner.NextThatMatters();
    if (!token.IsWord("SELECT") && !token.IsWord("SHOW") && !token.IsWord("WITH"))
        return std::nullopt;
    static const QSet<QString> ofTheSession = {"INTO",       "UPDATE",      "LOCK",          "LAST_INSERT_ID",
                                               "FOUND_ROWS", "ROW_COUNT",   "CONNECTION_ID", "GET_LOCK",
                                               "NEXTVAL",    "RELEASE_LOCK"};
    QVariantList functions;
    QString word;
    for (; token.Kind != TSqlToken::End; token = scanner.NextThatMatters()) {
        if (token.Kind == TSqlToken::Variable)
            return std::nullopt;
        if (token.IsSymbol('(') && !word.isEmpty())
            functions += word;
        word = token.Kind == TSqlToken::Word ? token.Text.toString() : QString();
        if (ofTheSession.contains(word.toUpper()))
            return std::nullopt;
    }
    return functions;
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

/// Errors of what runs after a save must not look like errors of the save: they are raised from the event loop.
void RunApart(const std::function<void()> &action)
{
    try {
        action();
    } catch (...) {
        QMetaObject::invokeMethod(
            qApp, [error = std::current_exception()] { std::rethrow_exception(error); }, Qt::QueuedConnection);
    }
}

} // namespace

ESqlError::ESqlError(int code, const QString &state, const QString &message, const QString &statement)
    : EDatabaseError(message), Code(code), SqlState(state), Statement(statement)
{
}

struct TSQLConnection::TPrivate
{
    TSQLConnection *Q;
    TConnectionParams Params;
    MYSQL *Server = nullptr;
    bool Lost = false; // it was open and went away by itself
    bool Busy = false;
    IStatementWait *Wait = nullptr;
    qint64 InsertId = 0;

    // The save scope
    int Depth = 0;
    QString Broken; // why the save cannot succeed any more
    std::vector<std::function<void()>> AfterCommit, AfterRollback;
    std::vector<ESqlError> Failures;

    struct TAnswer
    {
        std::shared_ptr<TSqlResult> Result;
        qint64 Affected = 0;
    };
    enum TWanted { FirstResult, NoResult };

    MYSQL *NewHandle() const;
    void Connect();
    void NoticeDeadNetwork();
    void Disconnect();
    void Reconnect();
    void Cancel();

    TAnswer Run(const TSqlText &sql, TWanted wanted);
    TAnswer Send(const QByteArray &sql, TWanted wanted);
    TAnswer Converse(const QByteArray &sql, TWanted wanted);
    bool MayRepeat(const TSqlText &sql);
    [[noreturn]] void Fail();
    void Report(const ESqlError &error);
    void CheckIdle() const;
    void CheckScope();
    void EndScope(bool committed);

    template <class Start, class Continue>
    void Await(Start start, Continue proceed);

    /// Shown to the user once a statement has taken half a second.
    class TPatience
    {
    public:
        explicit TPatience(TPrivate &d) : D(d) {}
        ~TPatience()
        {
            if (FShown)
                D.Wait->End();
        }
        int WaitFor(int events);

    private:
        void ShowWaiting();

        TPrivate &D;
        Clock::time_point FStart = Clock::now();
        bool FShown = false;
    };
    TPatience *Patience = nullptr;
};

/// Waits for the socket; between looks at it the waiting window lives.
int TSQLConnection::TPrivate::TPatience::WaitFor(int events)
{
    pollfd socket{int(mysql_get_socket(D.Server)), 0, 0};
    socket.events = short((events & MYSQL_WAIT_READ ? POLLIN : 0) | (events & MYSQL_WAIT_WRITE ? POLLOUT : 0) |
                          (events & MYSQL_WAIT_EXCEPT ? POLLPRI : 0));
    const bool limited = events & MYSQL_WAIT_TIMEOUT;
    const auto limit = limited ? Clock::now() + std::chrono::milliseconds(mysql_get_timeout_value_ms(D.Server)) : Never;
    // A save asks and shows nothing until it has ended.
    const bool mayShow = D.Wait && D.Depth == 0;
    for (;;) {
        const auto show = !mayShow ? Never : FShown ? Clock::now() + WaitingStep : FStart + ShowWaitingAfter;
        if (poll(&socket, 1, MillisecondsTo(std::min(limit, show))) > 0)
            return events & ~MYSQL_WAIT_TIMEOUT;
        if (limited && Clock::now() >= limit)
            return MYSQL_WAIT_TIMEOUT;
        if (mayShow && Clock::now() >= show)
            ShowWaiting();
    }
}

void TSQLConnection::TPrivate::TPatience::ShowWaiting()
{
    // The answer has to be read to its end whatever happens in the waiting window.
    RunApart([this] {
        if (!std::exchange(FShown, true))
            D.Wait->Begin([this] { D.Cancel(); });
        D.Wait->Step();
    });
}

template <class Start, class Continue>
void TSQLConnection::TPrivate::Await(Start start, Continue proceed)
{
    for (int events = start(); events;)
        events = proceed(Patience->WaitFor(events));
}

MYSQL *TSQLConnection::TPrivate::NewHandle() const
{
    MYSQL *const server = mysql_init(nullptr);
    if (!server)
        throw std::bad_alloc();
    const unsigned no = 0;
    mysql_options(server, MYSQL_OPT_CONNECT_TIMEOUT, &ConnectSeconds);
    mysql_options(server, MYSQL_SET_CHARSET_NAME, "utf8mb4");
    mysql_options(server, MYSQL_OPT_LOCAL_INFILE, &no);
    return server;
}

void TSQLConnection::TPrivate::Connect()
{
    Server = NewHandle();
    mysql_options(Server, MYSQL_OPT_NONBLOCK, nullptr);
    TPatience patience(*this);
    Patience = &patience;
    const TAddress address(Params);
    MYSQL *connected = nullptr;
    Await([&] { return address.ConnectStart(&connected, Server); },
          [&](int events) { return mysql_real_connect_cont(&connected, Server, events); });
    if (!connected)
        Fail();
    NoticeDeadNetwork();
    // Our literals are escaped by backslashes; a server that reads them otherwise would take texts for SQL.
    Converse("SET NAMES utf8mb4 COLLATE utf8mb4_polish_ci, "
             "sql_mode = REPLACE(REPLACE(@@sql_mode, 'NO_BACKSLASH_ESCAPES', ''), 'ANSI_QUOTES', '')",
             NoResult);
}

/// A cable pulled out is noticed within a minute, not after two hours.
void TSQLConnection::TPrivate::NoticeDeadNetwork()
{
    const std::pair<int, int> options[] = {
        {TCP_KEEPIDLE, 30}, {TCP_KEEPINTVL, 10}, {TCP_KEEPCNT, 3}, {TCP_USER_TIMEOUT, 60000}};
    for (const auto &[option, value] : options) // a local socket refuses them
        setsockopt(int(mysql_get_socket(Server)), IPPROTO_TCP, option, &value, sizeof value);
}

void TSQLConnection::TPrivate::Disconnect()
{
    if (Server)
        mysql_close(std::exchange(Server, nullptr));
}

void TSQLConnection::TPrivate::Reconnect()
{
    const bool back = Lost && Q->OnConnectionLost && Q->OnConnectionLost();
    if (!back || !Server)
        throw EConnectionLost(CR_SERVER_GONE_ERROR, {}, QStringLiteral("Brak połączenia z serwerem bazy danych."), {});
}

/// Kills what the server is doing for us, over a connection of its own.
void TSQLConnection::TPrivate::Cancel()
{
    MYSQL *const killer = NewHandle();
    const QByteArray kill = "KILL QUERY " + QByteArray::number(qulonglong(mysql_thread_id(Server)));
    const bool killed =
        TAddress(Params).Connect(killer) && mysql_real_query(killer, kill.constData(), ulong(kill.size())) == 0;
    mysql_close(killer);
    if (!killed) // nobody answers there any more: neither will our statement be
        shutdown(int(mysql_get_socket(Server)), SHUT_RDWR);
}

/// Raises the server's last error; a connection that is gone is closed.
void TSQLConnection::TPrivate::Fail()
{
    const int code = int(mysql_errno(Server));
    const QString state = QString::fromLatin1(mysql_sqlstate(Server));
    const QString text = ServerErrorText(code, state, QString::fromUtf8(mysql_error(Server)));
    const bool lost = MeansConnectionLost(code);
    if (Depth > 0 && (lost || code == ER_LOCK_DEADLOCK))
        Broken = text;
    if (!lost)
        throw ESqlError(code, state, text, {});
    Disconnect();
    Lost = true;
    throw EConnectionLost(code, state, text, {});
}

/// Listeners write reports into the database: in a save these would be undone with it.
void TSQLConnection::TPrivate::Report(const ESqlError &error)
{
    if (Depth > 0)
        Failures.push_back(error);
    else
        Q_EMIT Q->StatementFailed(error);
}

TSQLConnection::TPrivate::TAnswer TSQLConnection::TPrivate::Converse(const QByteArray &sql, TWanted wanted)
{
    TAnswer answer;
    int failed = 0;
    Await([&] { return mysql_real_query_start(&failed, Server, sql.constData(), ulong(sql.size())); },
          [&](int events) { return mysql_real_query_cont(&failed, Server, events); });
    for (;;) {
        if (failed)
            Fail();
        MYSQL_RES *rows = nullptr;
        Await([&] { return mysql_store_result_start(&rows, Server); },
              [&](int events) { return mysql_store_result_cont(&rows, Server, events); });
        if (rows && wanted == FirstResult && !answer.Result)
            answer.Result = std::make_shared<TSqlResult>(rows);
        else if (rows)
            mysql_free_result(rows);
        else if (mysql_field_count(Server) > 0)
            Fail();
        else
            answer.Affected = qint64(mysql_affected_rows(Server));
        if (!mysql_more_results(Server))
            return answer;
        Await([&] { return mysql_next_result_start(&failed, Server); },
              [&](int events) { return mysql_next_result_cont(&failed, Server, events); });
    }
}

/// While a statement is waited for, the program's timers go on and may come here.
void TSQLConnection::TPrivate::CheckIdle() const
{
    if (Busy)
        throw EDatabaseError(QStringLiteral("Program czeka jeszcze na odpowiedź serwera na poprzednie polecenie."));
}

TSQLConnection::TPrivate::TAnswer TSQLConnection::TPrivate::Send(const QByteArray &sql, TWanted wanted)
{
    CheckIdle();
    TPatience patience(*this);
    Patience = &patience;
    const QScopedValueRollback busy(Busy, true);
    TAnswer answer = Converse(sql, wanted);
    if (const auto id = mysql_insert_id(Server))
        InsertId = qint64(id);
    return answer;
}

TSQLConnection::TPrivate::TAnswer TSQLConnection::TPrivate::Run(const TSqlText &sql, TWanted wanted)
{
    CheckScope();
    if (!Server)
        Reconnect();
    const QByteArray text = sql.ToServer();
    const bool alone = !Q->InTransaction();
    try {
        TAnswer answer = Send(text, wanted);
        CheckScope();
        return answer;
    } catch (EConnectionLost &error) {
        error.Statement = sql.ToString();
        if (Depth > 0)
            throw;
        Reconnect();
        if (!alone || !MayRepeat(sql))
            throw EConnectionLost(error.Code, error.SqlState, QString::fromUtf8(alone ? Unfinished : RolledBack),
                                  error.Statement);
    } catch (ESqlError &error) {
        error.Statement = sql.ToString();
        Report(error);
        throw;
    }
    return Send(text, wanted);
}

/// Functions of the database that change something say so by MODIFIES SQL DATA.
bool TSQLConnection::TPrivate::MayRepeat(const TSqlText &sql)
{
    const auto functions = FunctionsOfPlainRead(sql);
    if (!functions)
        return false;
    const TSqlText writing("SELECT 1 FROM information_schema.ROUTINES WHERE ROUTINE_SCHEMA = DATABASE() "
                           "AND SQL_DATA_ACCESS = 'MODIFIES SQL DATA' AND ROUTINE_NAME IN (?) LIMIT 1",
                           *functions);
    return Send(writing.ToServer(), FirstResult).Result->RowCount() == 0;
}

/// A save that lost its transaction must not go on as single statements.
void TSQLConnection::TPrivate::CheckScope()
{
    if (Depth == 0)
        return;
    if (Broken.isEmpty() && !Q->InTransaction())
        Broken = QStringLiteral("Polecenie zakończyło zapis przed czasem.");
    if (!Broken.isEmpty())
        throw EDatabaseError(Broken);
}

void TSQLConnection::TPrivate::EndScope(bool committed)
{
    Broken.clear();
    auto actions = std::exchange(committed ? AfterCommit : AfterRollback, {});
    (committed ? AfterRollback : AfterCommit).clear();
    if (!committed)
        std::reverse(actions.begin(), actions.end());
    for (const auto &action : actions)
        RunApart(action);
    for (const ESqlError &error : std::exchange(Failures, {}))
        RunApart([&] { Q_EMIT Q->StatementFailed(error); });
}

TSQLConnection::TSQLConnection(QObject *owner) : QObject(owner), D(new TPrivate{this}) {}

TSQLConnection::~TSQLConnection()
{
    D->Disconnect();
}

const TConnectionParams &TSQLConnection::Params() const
{
    return D->Params;
}

void TSQLConnection::SetParams(const TConnectionParams &params)
{
    D->Params = params;
}

void TSQLConnection::Open()
{
    if (Connected())
        return;
    const bool lost = D->Lost;
    Q_EMIT BeforeConnect();
    try {
        D->Connect();
        D->Lost = false;
        Q_EMIT AfterConnect();
    } catch (...) {
        D->Disconnect();
        D->Lost = lost;
        throw;
    }
}

void TSQLConnection::Close()
{
    if (!Connected())
        return;
    D->CheckIdle();
    Q_EMIT BeforeDisconnect();
    D->Disconnect();
    D->Lost = false;
    Q_EMIT AfterDisconnect();
}

bool TSQLConnection::Connected() const
{
    return D->Server;
}

std::shared_ptr<TSqlResult> TSQLConnection::Select(const TSqlText &sql)
{
    auto answer = D->Run(sql, TPrivate::FirstResult);
    return answer.Result ? answer.Result : std::make_shared<TSqlResult>();
}

qint64 TSQLConnection::Execute(const TSqlText &sql)
{
    return D->Run(sql, TPrivate::NoResult).Affected;
}

qint64 TSQLConnection::LastInsertId() const
{
    return D->InsertId;
}

bool TSQLConnection::InTransaction() const
{
    return D->Server && D->Server->server_status & SERVER_STATUS_IN_TRANS;
}

QString TSQLConnection::ServerVersion() const
{
    return Connected() ? QString::fromLatin1(mysql_get_server_info(D->Server)) : QString();
}

qint64 TSQLConnection::ConnectionId() const
{
    return Connected() ? qint64(mysql_thread_id(D->Server)) : 0;
}

bool TSQLConnection::Busy() const
{
    return D->Busy;
}

void TSQLConnection::SetStatementWait(IStatementWait *wait)
{
    D->Wait = wait;
}

TSaveScope::TSaveScope(TSQLConnection &connection) : FConnection(connection)
{
    auto &d = *connection.D;
    if (d.Depth == 0) {
        if (connection.InTransaction())
            throw EDatabaseError(QStringLiteral("Nie można rozpocząć zapisu: poprzednia transakcja jeszcze trwa."));
        connection.Execute("START TRANSACTION");
    }
    ++d.Depth;
}

TSaveScope::~TSaveScope()
{
    auto &d = *FConnection.D;
    if (FCommitted)
        return;
    if (--d.Depth > 0) {
        if (d.Broken.isEmpty())
            d.Broken = QStringLiteral("Część zmian została odrzucona, dlatego niczego nie zapisano.");
        return;
    }
    try {
        if (d.Server)
            d.Send("ROLLBACK", TSQLConnection::TPrivate::NoResult);
    } catch (const EError &) {
        d.Disconnect(); // the server undoes what its client left behind
        d.Lost = true;
    }
    d.EndScope(false);
}

void TSaveScope::Commit()
{
    auto &d = *FConnection.D;
    d.CheckScope();
    try {
        if (d.Depth == 1)
            d.Send("COMMIT", TSQLConnection::TPrivate::NoResult);
    } catch (const EConnectionLost &error) {
        throw EConnectionLost(error.Code, error.SqlState, QString::fromUtf8(MaybeSaved), {});
    }
    FCommitted = true;
    if (--d.Depth == 0)
        d.EndScope(true);
}

void TSaveScope::AfterCommit(TSQLConnection &connection, std::function<void()> action)
{
    if (connection.D->Depth == 0)
        return action();
    connection.D->AfterCommit.push_back(std::move(action));
}

void TSaveScope::AfterRollback(TSQLConnection &connection, std::function<void()> action)
{
    if (connection.D->Depth > 0)
        connection.D->AfterRollback.push_back(std::move(action));
}
