#include "TSQLConnection.h"

#include <errmsg.h>
#include <mysql.h>
#include <mysqld_error.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>

#include <chrono>

#include "TSqlResult.h"
#include "TSqlScanner.h"

namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr auto ShowWaitingAfter = 500ms;
constexpr auto WaitingStep = 50ms;
constexpr unsigned ConnectSeconds = 10;

/// What a clerk reads when the server refuses something. "%1" is the server's own text.
struct TServerText
{
    int First, Last;
    const char *Text;
};
const TServerText ServerTexts[] = {
    {CR_SOCKET_CREATE_ERROR, CR_UNKNOWN_HOST, "Serwer bazy danych nie odpowiada. Sprawdź sieć i adres serwera.\n%1"},
    {CR_SERVER_GONE_ERROR, CR_SERVER_GONE_ERROR, "Połączenie z serwerem bazy danych zostało przerwane."},
    {CR_SERVER_LOST, CR_SERVER_LOST, "Połączenie z serwerem bazy danych zostało przerwane."},
    {CR_SERVER_LOST_EXTENDED, CR_SERVER_LOST_EXTENDED, "Połączenie z serwerem bazy danych zostało przerwane."},
    {ER_CONNECTION_KILLED, ER_CONNECTION_KILLED, "Serwer bazy danych zakończył to połączenie."},
    {ER_SERVER_SHUTDOWN, ER_SERVER_SHUTDOWN, "Serwer bazy danych jest właśnie wyłączany."},
    {ER_CON_COUNT_ERROR, ER_CON_COUNT_ERROR, "Serwer bazy danych nie przyjmuje więcej połączeń. Spróbuj za chwilę."},
    {ER_TOO_MANY_USER_CONNECTIONS, ER_TOO_MANY_USER_CONNECTIONS,
     "Ten użytkownik ma już za dużo połączeń z serwerem bazy danych."},
    {ER_HOST_IS_BLOCKED, ER_HOST_NOT_PRIVILEGED, "Serwer bazy danych nie przyjmuje połączeń z tego komputera.\n%1"},
    {ER_ACCESS_DENIED_ERROR, ER_ACCESS_DENIED_ERROR,
     "Serwer bazy danych odrzucił logowanie: nieprawidłowa nazwa użytkownika lub hasło."},
    {ER_DBACCESS_DENIED_ERROR, ER_DBACCESS_DENIED_ERROR, "Ten użytkownik nie ma dostępu do bazy danych.\n%1"},
    {ER_BAD_DB_ERROR, ER_BAD_DB_ERROR, "Na serwerze nie ma takiej bazy danych.\n%1"},
    {ER_TABLEACCESS_DENIED_ERROR, ER_COLUMNACCESS_DENIED_ERROR, "Serwer bazy danych nie pozwala na to polecenie.\n%1"},
    {ER_PROCACCESS_DENIED_ERROR, ER_PROCACCESS_DENIED_ERROR, "Serwer bazy danych nie pozwala na to polecenie.\n%1"},
    {ER_QUERY_INTERRUPTED, ER_QUERY_INTERRUPTED, "Przerwano wykonywanie polecenia."},
    {ER_STATEMENT_TIMEOUT, ER_STATEMENT_TIMEOUT, "Serwer przerwał polecenie, bo trwało za długo."},
    {ER_LOCK_DEADLOCK, ER_LOCK_DEADLOCK,
     "Ktoś inny zapisuje w tej chwili te same dane. Niczego nie zmieniono, spróbuj ponownie."},
    {ER_LOCK_WAIT_TIMEOUT, ER_LOCK_WAIT_TIMEOUT,
     "Dane są zajęte: ktoś inny właśnie je zapisuje. Niczego nie zmieniono, spróbuj ponownie za chwilę."},
    {ER_TOO_BIG_ROWSIZE, ER_TOO_BIG_ROWSIZE, "Zapisywany wiersz jest za duży.\n%1"},
    {ER_NET_PACKET_TOO_LARGE, ER_NET_PACKET_TOO_LARGE, "Zapisywane dane są za duże dla serwera."},
    {CR_NET_PACKET_TOO_LARGE, CR_NET_PACKET_TOO_LARGE, "Zapisywane dane są za duże dla serwera."},
    {ER_DISK_FULL, ER_DISK_FULL, "Na serwerze bazy danych brakuje miejsca na dysku. Zawiadom administratora."},
    {ER_RECORD_FILE_FULL, ER_RECORD_FILE_FULL,
     "Na serwerze bazy danych brakuje miejsca na dysku. Zawiadom administratora."},
    {ER_DUP_ENTRY, ER_DUP_ENTRY, "Taki wpis już istnieje.\n%1"},
    {ER_DATA_TOO_LONG, ER_DATA_TOO_LONG, "Wpisany tekst jest za długi.\n%1"},
    {ER_WARN_DATA_OUT_OF_RANGE, ER_WARN_DATA_OUT_OF_RANGE, "Wpisana liczba jest za duża.\n%1"},
    {ER_BAD_NULL_ERROR, ER_BAD_NULL_ERROR, "Brakuje wymaganej wartości.\n%1"},
};

QString TextFor(int code, const QString &state, const QString &server)
{
    if (state == QLatin1String("45000")) // raised by our routines, in Polish
        return server;
    // A full disk also comes as error 28 of the storage engine or of a file.
    if ((code == ER_GET_ERRNO || code == ER_ERROR_ON_WRITE) && server.contains(QLatin1String("28")))
        code = ER_DISK_FULL;
    for (const TServerText &text : ServerTexts)
        if (code >= text.First && code <= text.Last)
            return QString::fromUtf8(text.Text).replace(QLatin1String("%1"), server);
    return QStringLiteral("Serwer bazy danych odrzucił polecenie.\n%1").arg(server);
}

bool MeansLost(int code)
{
    return code == CR_SERVER_GONE_ERROR || code == CR_SERVER_LOST || code == CR_SERVER_LOST_EXTENDED ||
           code == ER_CONNECTION_KILLED || code == ER_SERVER_SHUTDOWN || code == ER_NORMAL_SHUTDOWN;
}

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

    struct TAnswer
    {
        std::shared_ptr<TSqlResult> Result;
        qint64 Affected = 0;
    };
    enum TWanted { FirstResult, NoResult };

    MYSQL *NewHandle() const;
    void Connect();
    void Disconnect();
    void Reconnect();
    void Cancel();

    TAnswer Run(const TSqlText &sql, TWanted wanted);
    TAnswer Send(const QByteArray &sql, TWanted wanted);
    TAnswer Converse(const QByteArray &sql, TWanted wanted);
    bool MayRepeat(const TSqlText &sql);
    [[noreturn]] void Fail(const QByteArray &sql);
    void Report(const ESqlError &error);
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
    if (events & MYSQL_WAIT_READ)
        socket.events |= POLLIN;
    if (events & MYSQL_WAIT_WRITE)
        socket.events |= POLLOUT;
    if (events & MYSQL_WAIT_EXCEPT)
        socket.events |= POLLPRI;
    const auto limit = Clock::now() + std::chrono::milliseconds(
                                          events & MYSQL_WAIT_TIMEOUT ? mysql_get_timeout_value_ms(D.Server) : 0);
    for (;;) {
        // A save asks and shows nothing until it has ended.
        const bool mayShow = D.Wait && D.Depth == 0;
        const auto now = Clock::now();
        auto pause = std::chrono::milliseconds(mayShow ? WaitingStep : 1000ms);
        if (mayShow && !FShown)
            pause = std::chrono::ceil<std::chrono::milliseconds>(
                std::max(Clock::duration(), FStart + ShowWaitingAfter - now));
        if (events & MYSQL_WAIT_TIMEOUT)
            pause =
                std::min(pause, std::chrono::ceil<std::chrono::milliseconds>(std::max(Clock::duration(), limit - now)));
        if (poll(&socket, 1, int(pause.count())) > 0)
            break;
        if (events & MYSQL_WAIT_TIMEOUT && Clock::now() >= limit)
            return MYSQL_WAIT_TIMEOUT;
        if (!mayShow || Clock::now() < FStart + ShowWaitingAfter)
            continue;
        if (!std::exchange(FShown, true))
            D.Wait->Begin([this] { D.Cancel(); });
        D.Wait->Step();
    }
    int happened = 0;
    if (socket.revents & (POLLIN | POLLHUP | POLLERR))
        happened |= events & MYSQL_WAIT_READ;
    if (socket.revents & (POLLOUT | POLLHUP | POLLERR))
        happened |= events & MYSQL_WAIT_WRITE;
    if (socket.revents & POLLPRI)
        happened |= MYSQL_WAIT_EXCEPT;
    return happened ? happened : events & ~MYSQL_WAIT_TIMEOUT;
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
    const QByteArray host = Params.HostName.toUtf8(), user = Params.UserName.toUtf8(),
                     password = Params.Password.toUtf8(), database = Params.Database.toUtf8(),
                     socket = Params.Socket.toUtf8();
    Server = NewHandle();
    mysql_options(Server, MYSQL_OPT_NONBLOCK, nullptr);
    TPatience patience(*this);
    Patience = &patience;
    MYSQL *connected = nullptr;
    Await(
        [&] {
            return mysql_real_connect_start(&connected, Server, host.isEmpty() ? nullptr : host.constData(), user,
                                            password, database.isEmpty() ? nullptr : database.constData(),
                                            unsigned(Params.Port), socket.isEmpty() ? nullptr : socket.constData(),
                                            CLIENT_FOUND_ROWS | CLIENT_MULTI_RESULTS);
        },
        [&](int events) { return mysql_real_connect_cont(&connected, Server, events); });
    if (!connected)
        Fail({});
    // A cable pulled out is noticed within a minute, not after two hours.
    const int fd = int(mysql_get_socket(Server)), idle = 30, interval = 10, count = 3;
    if (socket.isEmpty()) {
        setsockopt(fd, IPPROTO_TCP, TCP_KEEPIDLE, &idle, sizeof idle);
        setsockopt(fd, IPPROTO_TCP, TCP_KEEPINTVL, &interval, sizeof interval);
        setsockopt(fd, IPPROTO_TCP, TCP_KEEPCNT, &count, sizeof count);
    }
    // Our literals are escaped by backslashes; a server that reads them otherwise would take texts for SQL.
    Converse("SET NAMES utf8mb4 COLLATE utf8mb4_polish_ci, "
             "sql_mode = REPLACE(REPLACE(@@sql_mode, 'NO_BACKSLASH_ESCAPES', ''), 'ANSI_QUOTES', '')",
             NoResult);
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
    const auto text = [](const QString &value) { return value.isEmpty() ? QByteArray() : value.toUtf8(); };
    const QByteArray host = text(Params.HostName), socket = text(Params.Socket);
    if (mysql_real_connect(killer, host.isEmpty() ? nullptr : host.constData(), text(Params.UserName),
                           text(Params.Password), nullptr, unsigned(Params.Port),
                           socket.isEmpty() ? nullptr : socket.constData(), 0)) {
        const QByteArray kill = "KILL QUERY " + QByteArray::number(qulonglong(mysql_thread_id(Server)));
        mysql_real_query(killer, kill.constData(), ulong(kill.size()));
    }
    mysql_close(killer);
}

/// Raises the server's last error; a connection that is gone is closed.
void TSQLConnection::TPrivate::Fail(const QByteArray &sql)
{
    const int code = int(mysql_errno(Server));
    const QString state = QString::fromLatin1(mysql_sqlstate(Server));
    const QString text = TextFor(code, state, QString::fromUtf8(mysql_error(Server)));
    const QString statement = QString::fromUtf8(sql);
    if (Depth > 0 && (code == ER_LOCK_DEADLOCK || MeansLost(code)))
        Broken = text;
    if (sql.isEmpty() || MeansLost(code)) {
        Disconnect();
        throw EConnectionLost(code, state, text, statement);
    }
    throw ESqlError(code, state, text, statement);
}

/// Listeners write reports into the database: in a save these would be undone with it.
void TSQLConnection::TPrivate::Report(const ESqlError &error)
{
    const auto tell = [q = Q, error] { Q_EMIT q->StatementFailed(error); };
    if (Depth == 0)
        return tell();
    AfterCommit.push_back(tell);
    AfterRollback.push_back(tell);
}

TSQLConnection::TPrivate::TAnswer TSQLConnection::TPrivate::Converse(const QByteArray &sql, TWanted wanted)
{
    TAnswer answer;
    int failed = 0;
    Await([&] { return mysql_real_query_start(&failed, Server, sql.constData(), ulong(sql.size())); },
          [&](int events) { return mysql_real_query_cont(&failed, Server, events); });
    for (;;) {
        if (failed)
            Fail(sql);
        MYSQL_RES *rows = nullptr;
        Await([&] { return mysql_store_result_start(&rows, Server); },
              [&](int events) { return mysql_store_result_cont(&rows, Server, events); });
        if (rows && wanted == FirstResult && !answer.Result)
            answer.Result = std::make_shared<TSqlResult>(rows);
        else if (rows)
            mysql_free_result(rows);
        else if (mysql_field_count(Server) > 0)
            Fail(sql);
        else
            answer.Affected = qint64(mysql_affected_rows(Server));
        if (!mysql_more_results(Server))
            return answer;
        Await([&] { return mysql_next_result_start(&failed, Server); },
              [&](int events) { return mysql_next_result_cont(&failed, Server, events); });
    }
}

TSQLConnection::TPrivate::TAnswer TSQLConnection::TPrivate::Send(const QByteArray &sql, TWanted wanted)
{
    // While a statement is waited for, the program's timers go on and may come here.
    if (Busy)
        throw EDatabaseError(QStringLiteral("Program czeka jeszcze na odpowiedź serwera na poprzednie polecenie."));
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
    } catch (const EConnectionLost &) {
        Lost = true;
        if (Depth > 0)
            throw;
        Reconnect();
        if (!alone || !MayRepeat(sql))
            throw;
    } catch (const ESqlError &error) {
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
    const auto actions = std::exchange(committed ? AfterCommit : AfterRollback, {});
    (committed ? AfterRollback : AfterCommit).clear();
    for (const auto &action : actions)
        RunApart(action);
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
    Q_EMIT BeforeConnect();
    D->Connect();
    D->Lost = false;
    Q_EMIT AfterConnect();
}

void TSQLConnection::Close()
{
    if (!Connected())
        return;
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
    if (d.Depth == 1)
        d.Send("COMMIT", TSQLConnection::TPrivate::NoResult);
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
    if (connection.D->Depth == 0)
        return action();
    connection.D->AfterRollback.push_back(std::move(action));
}
