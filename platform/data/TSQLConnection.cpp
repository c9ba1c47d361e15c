#include "TSQLConnection.h"

#include <QTimer>

#include <mysqld_error.h>

#include "FieldLabels.h"
#include "ServerErrors.h"
#include "TConnectionRest.h"
#include "TField.h"
#include "TServerLink.h"
#include "TSqlScanner.h"
#include "platform/forms/Later.h"
#include "platform/forms/TApplication.h"

namespace {

const char *const Unfinished = "Połączenie z serwerem bazy danych zostało przerwane w trakcie polecenia i nawiązane "
                               "ponownie. Sprawdź, czy zmiany zostały zapisane, i w razie potrzeby powtórz operację.";
const char *const NothingDone = "Połączenie z serwerem bazy danych zostało przerwane i nawiązane ponownie. Powtórz "
                                "operację.";
const char *const RolledBack = "Połączenie z serwerem bazy danych zostało przerwane i nawiązane ponownie. Rozpoczęte "
                               "zmiany cofnięto, powtórz operację.";
const char *const NotSaved =
    "Połączenie z serwerem bazy danych zostało przerwane, zanim zapisano zmiany. Wszystko jest "
    "jeszcze na ekranie: zapisz ponownie.";
const char *const MaybeSaved = "Połączenie z serwerem bazy danych zostało przerwane podczas zatwierdzania zmian. "
                               "Sprawdź, czy zostały zapisane.";

int OpenSaves = 0; // connections with a scope
std::vector<std::function<void()>> AfterAllSaves;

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

bool BeginsWith(const TSqlText &sql, const char *word)
{
    return TSqlScanner(sql.Text()).NextThatMatters().IsWord(word);
}

/// What was put into tables of the session is gone with it.
bool MissesSessionTable(const ESqlError &error)
{
    return error.Code == ER_NO_SUCH_TABLE || error.Code == ER_TABLEACCESS_DENIED_ERROR;
}

} // namespace

ESqlError::ESqlError(int code, const QString &state, const QString &message, const QString &statement,
                     const QString &serverText)
    : EDatabaseError(message), Code(code), SqlState(state), Statement(statement), ServerText(serverText)
{
}

ESqlError ESqlError::About(const QList<const TField *> &fields) const
{
    QStringList captions;
    for (const TField *const field : fields)
        captions += LabelInText(*field);
    ESqlError named(Code, SqlState, ServerErrorText(Code, SqlState, ServerText, captions), Statement, ServerText);
    named.Field = fields.isEmpty() ? QString() : fields.first()->FieldName();
    return named;
}

struct TSQLConnection::TPrivate
{
    TSQLConnection *Q;
    TConnectionParams Params;
    std::unique_ptr<TServerLink> Link;
    bool Lost = false; // it was open and went away by itself
    bool Busy = false;
    TConnectionRest *Rest = new TConnectionRest(*Q);
    IStatementWait *Wait = nullptr;

    // Those that wait for their answers, each on a connection of its own: nobody waits for them, nor they for anybody.
    QHash<TLateSelect *, std::shared_ptr<TServerLink>> Late;
    QTimer LatePause{nullptr};

    // The save scope
    int Depth = 0;
    QString Broken; // why the save cannot succeed any more
    std::vector<std::function<void()>> AfterCommit, AfterRollback;
    std::vector<ESqlError> Failures;

    using TAnswer = TServerLink::TAnswer;

    void Connect();
    void Reconnect();
    void NoticeEnd();
    TAnswer Run(const TSqlText &sql);
    TAnswer Send(const QByteArray &sql);
    std::optional<TAnswer> Repeat(const TSqlText &sql);
    void Report(const ESqlError &error);
    void CheckIdle() const;

    void AskLate();
    void Ask(TLateSelect &late, const QByteArray &variables);
    void HearLate(TLateSelect &late);
    std::shared_ptr<TSqlResult> Finish(TLateSelect &late);

    void CheckScope();
    void Commit();
    bool WentThrough(const std::function<bool()> &findMark);
    void LeaveScope();
    void EndScope(bool committed);
};

/// While a statement is waited for, the program's timers go on and may come here.
void TSQLConnection::TPrivate::CheckIdle() const
{
    if (Busy)
        throw EDatabaseError(QStringLiteral("Program czeka jeszcze na odpowiedź serwera na poprzednie polecenie."));
}

void TSQLConnection::TPrivate::Connect()
{
    CheckIdle();
    const QScopedValueRollback busy(Busy, true);
    Link = std::make_unique<TServerLink>(Params, Depth == 0 ? Wait : nullptr);
}

void TSQLConnection::TPrivate::Reconnect()
{
    const bool back = Lost && Q->OnConnectionLost && Q->OnConnectionLost();
    if (!back || !Link)
        throw EConnectionLost(0, {}, QStringLiteral("Brak połączenia z serwerem bazy danych."), {});
}

/// A server that hung up while nothing was going on, such as one that was started anew in the night, has lost nothing.
void TSQLConnection::TPrivate::NoticeEnd()
{
    if (Link && Rest->IsResting() && !Link->InTransaction() && Link->IsGone()) {
        Link.reset();
        Lost = true;
    }
}

TSQLConnection::TPrivate::TAnswer TSQLConnection::TPrivate::Send(const QByteArray &sql)
{
    CheckIdle();
    const QScopedValueRollback busy(Busy, true);
    Rest->Work(true);
    try {
        return Link->Send(sql, Wait, Depth > 0);
    } catch (const ESqlError &error) {
        const bool lost = dynamic_cast<const EConnectionLost *>(&error);
        if (lost) {
            Link.reset();
            Lost = true;
        }
        // After a deadlock, too, the server has undone all that came before.
        if (Depth > 0 && (lost || error.Code == ER_LOCK_DEADLOCK))
            Broken = error.Message();
        throw;
    }
}

TSQLConnection::TPrivate::TAnswer TSQLConnection::TPrivate::Run(const TSqlText &sql)
{
    CheckScope();
    const bool isFirst = Rest->IsResting();
    NoticeEnd();
    if (!Link)
        Reconnect();
    const bool alone = !Link->InTransaction();
    Rest->Work(BeginsWith(sql, "SELECT"));
    try {
        TAnswer answer = Send(sql.ToServer());
        CheckScope();
        return answer;
    } catch (EConnectionLost &error) {
        error.Statement = sql.ToString();
        if (Depth > 0)
            throw EConnectionLost(error.Code, error.SqlState, QString::fromUtf8(NotSaved), error.Statement);
    } catch (ESqlError &error) {
        error.Statement = sql.ToString();
        if (Rest->LostAtWork() && Depth == 0 && MissesSessionTable(error))
            throw EConnectionLost(error.Code, error.SqlState, QString::fromUtf8(NothingDone), error.Statement);
        Report(error);
        throw;
    }
    if (!isFirst)
        Rest->Lose();
    Reconnect();
    const bool begins = BeginsWith(sql, "START");
    if (isFirst && begins)
        return Send(sql.ToServer());
    if (const auto answer = alone ? Repeat(sql) : std::nullopt)
        return *answer;
    throw EConnectionLost(0, {},
                          QString::fromUtf8(!alone   ? RolledBack
                                            : begins ? NothingDone
                                                     : Unfinished),
                          sql.ToString());
}

/// Only what reads and used nothing of the session that has gone. Functions of the database that change something say
/// so by MODIFIES SQL DATA.
std::optional<TSQLConnection::TPrivate::TAnswer> TSQLConnection::TPrivate::Repeat(const TSqlText &sql)
{
    const auto functions = FunctionsOfPlainRead(sql);
    if (!functions)
        return std::nullopt;
    const TSqlText writing("SELECT 1 FROM information_schema.ROUTINES WHERE ROUTINE_SCHEMA = DATABASE() "
                           "AND SQL_DATA_ACCESS = 'MODIFIES SQL DATA' AND ROUTINE_NAME IN (?) LIMIT 1",
                           *functions);
    try {
        if (Send(writing.ToServer()).Rows->RowCount() == 0)
            return Send(sql.ToServer());
    } catch (const ESqlError &) {
        // It read a table of that session.
    }
    return std::nullopt;
}

void TSQLConnection::TPrivate::AskLate()
{
    const QList<TLateSelect *> left = Late.keys(nullptr);
    if (left.isEmpty() || !Link)
        return;
    if (Busy || Depth > 0 || Link->InTransaction())
        return LatePause.start();
    QByteArray variables; // by which the server's routines know who asks
    try {
        const auto set = Send("SELECT CONCAT('SET ', GROUP_CONCAT('@`', VARIABLE_NAME, '` = ', QUOTE(VARIABLE_VALUE))) "
                              "FROM information_schema.USER_VARIABLES");
        variables = set.Rows->Value(set.Rows->Rows()[0], 0).toString().toUtf8();
    } catch (const ESqlError &) {
        return; // once the connection is back they are asked
    }
    for (TLateSelect *const late : left)
        if (Late.contains(late))
            Ask(*late, variables);
}

void TSQLConnection::TPrivate::Ask(TLateSelect &late, const QByteArray &variables)
{
    std::shared_ptr<TServerLink> &link = Late[&late];
    try {
        link = std::make_shared<TServerLink>(Params, nullptr);
        if (!variables.isEmpty())
            link->Send(variables, nullptr, false);
    } catch (const ESqlError &) {
        link.reset();
        return HearLate(late);
    }
    link->Ask(late.FSQL.ToServer(), [=, this, &late, asked = std::weak_ptr(link)] {
        const auto hear = [=, this, &late] {
            if (!asked.expired())
                HearLate(late);
        };
        QMetaObject::invokeMethod(
            Q, [=, this] { Later(Q, hear); }, Qt::QueuedConnection);
    });
}

/// Whatever has gone wrong, as with a table that only the usual connection has: whoever takes the rows asks there.
void TSQLConnection::TPrivate::HearLate(TLateSelect &late)
{
    const std::shared_ptr<TServerLink> link = Late.take(&late);
    try {
        late.FRows = link ? link->Answer(nullptr) : nullptr;
    } catch (const ESqlError &) {
    }
    if (late.OnAnswer)
        late.OnAnswer();
}

std::shared_ptr<TSqlResult> TSQLConnection::TPrivate::Finish(TLateSelect &late)
{
    CheckIdle();
    const std::shared_ptr<TServerLink> link = Late.take(&late);
    std::shared_ptr<TSqlResult> rows;
    try {
        if (link)
            try {
                const QScopedValueRollback busy(Busy, true);
                rows = link->Answer(Wait);
            } catch (ESqlError &error) {
                error.Statement = late.FSQL.ToString();
                if (error.Code == ER_QUERY_INTERRUPTED) {
                    Report(error);
                    throw;
                }
            }
        return rows ? rows : Q->Select(late.FSQL);
    } catch (const ESqlError &error) {
        if (error.Code == ER_QUERY_INTERRUPTED) { // who waits no longer still wants to see them
            Late[&late] = nullptr;
            LatePause.start();
        }
        throw;
    }
}

/// Listeners write reports into the database: in a save these would be undone with it.
void TSQLConnection::TPrivate::Report(const ESqlError &error)
{
    if (Depth > 0)
        Failures.push_back(error);
    else
        Q_EMIT Q->StatementFailed(error);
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

void TSQLConnection::TPrivate::Commit()
{
    const std::function<bool()> findMark = Q->MarkSave ? Q->MarkSave() : nullptr;
    try {
        Send("COMMIT");
        return;
    } catch (const EConnectionLost &error) {
        if (!findMark)
            throw EConnectionLost(error.Code, error.SqlState, QString::fromUtf8(MaybeSaved), {});
    }
    if (!WentThrough(findMark))
        throw EConnectionLost(0, {}, QString::fromUtf8(RolledBack), {});
}

/// The transaction is over one way or the other. The scope stands aside while the connection is brought back: that
/// may take questions, and saves of their own.
bool TSQLConnection::TPrivate::WentThrough(const std::function<bool()> &findMark)
{
    const QScopedValueRollback depth(Depth, 0), saves(OpenSaves, 0);
    const QScopedValueRollback broken(Broken, QString());
    const QScopedValueRollback afterCommit(AfterCommit, {}), afterRollback(AfterRollback, {}),
        afterAll(AfterAllSaves, {});
    for (int tries = 3;;) {
        try {
            return findMark();
        } catch (const EDatabaseError &error) {
            const bool lostAgain = Link && dynamic_cast<const EConnectionLost *>(&error);
            if (!lostAgain || --tries == 0)
                throw EConnectionLost(0, {}, QString::fromUtf8(MaybeSaved) + u'\n' + error.Message(), {});
        }
    }
}

/// Without a commit: the whole save has failed, the outermost scope undoes it.
void TSQLConnection::TPrivate::LeaveScope()
{
    if (Broken.isEmpty())
        Broken = QStringLiteral("Część zmian została odrzucona, dlatego niczego nie zapisano.") +
                 (Failures.empty() ? QString() : u'\n' + Failures.back().Message());
    if (--Depth > 0)
        return;
    try {
        if (Link)
            Send("ROLLBACK");
    } catch (const ESqlError &) {
        Link.reset(); // the server undoes what its client left behind
        Lost = true;
    }
    EndScope(false);
}

void TSQLConnection::TPrivate::EndScope(bool committed)
{
    Broken.clear();
    const auto messages = --OpenSaves == 0 ? std::exchange(AfterAllSaves, {}) : decltype(AfterAllSaves)();
    auto actions = std::exchange(committed ? AfterCommit : AfterRollback, {});
    (committed ? AfterRollback : AfterCommit).clear();
    if (!committed)
        std::reverse(actions.begin(), actions.end());
    for (const auto &action : actions)
        TApplication::Safely(action);
    for (const ESqlError &error : std::exchange(Failures, {}))
        TApplication::Safely([&] { Q_EMIT Q->StatementFailed(error); });
    for (const auto &show : messages)
        TApplication::Safely(show);
}

TSQLConnection::TSQLConnection(QObject *owner) : QObject(owner), D(new TPrivate{this})
{
    constexpr int pause = 100; // milliseconds: what stands below a list is read before the rest of it
    D->LatePause.setSingleShot(true);
    D->LatePause.setInterval(pause);
    D->LatePause.callOnTimeout(this, [this] { D->AskLate(); });
}

TSQLConnection::~TSQLConnection() = default;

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
        D->LatePause.start();
        Q_EMIT AfterConnect();
    } catch (...) {
        D->Link.reset();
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
    for (std::shared_ptr<TServerLink> &link : D->Late)
        link.reset();
    D->Link.reset();
    D->Lost = false;
    Q_EMIT AfterDisconnect();
}

bool TSQLConnection::Connected() const
{
    return bool(D->Link);
}

std::shared_ptr<TSqlResult> TSQLConnection::Select(const TSqlText &sql)
{
    const auto answer = D->Run(sql);
    return answer.Rows ? answer.Rows : std::make_shared<TSqlResult>();
}

qint64 TSQLConnection::Execute(const TSqlText &sql)
{
    return D->Run(sql).Affected;
}

bool TSQLConnection::InTransaction() const
{
    return D->Link && D->Link->InTransaction();
}

QString TSQLConnection::ServerVersion() const
{
    return D->Link ? D->Link->ServerVersion() : QString();
}

qint64 TSQLConnection::ConnectionId() const
{
    return D->Link ? D->Link->ConnectionId() : 0;
}

bool TSQLConnection::Busy() const
{
    return D->Busy;
}

void TSQLConnection::SetStatementWait(IStatementWait *wait)
{
    D->Wait = wait;
}

TLateSelect::TLateSelect(TSQLConnection &connection, const TSqlText &sql) : FConnection(&connection), FSQL(sql)
{
    connection.D->Late[this] = nullptr;
    connection.D->LatePause.start();
}

TLateSelect::~TLateSelect()
{
    if (FConnection)
        FConnection->D->Late.remove(this);
}

std::shared_ptr<TSqlResult> TLateSelect::Rows()
{
    if (!FRows && FConnection)
        FRows = FConnection->D->Finish(*this);
    return FRows;
}

TSaveScope::TSaveScope(TSQLConnection &connection) : FConnection(connection)
{
    auto &d = *connection.D;
    if (d.Depth == 0) {
        if (connection.InTransaction())
            throw EDatabaseError(QStringLiteral("Nie można rozpocząć zapisu: poprzednia transakcja jeszcze trwa."));
        connection.Execute("START TRANSACTION");
        ++OpenSaves;
    }
    ++d.Depth;
}

TSaveScope::~TSaveScope()
{
    if (!FCommitted)
        FConnection.D->LeaveScope();
}

void TSaveScope::Commit()
{
    auto &d = *FConnection.D;
    d.CheckScope();
    if (d.Depth == 1)
        d.Commit();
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

void TSaveScope::AfterEnd(std::function<void()> action)
{
    if (OpenSaves == 0)
        return action();
    AfterAllSaves.push_back(std::move(action));
}

void TSaveScope::CheckMayAsk(const QString &question)
{
    if (OpenSaves > 0)
        throw EError("Błąd programu: pytanie w trakcie zapisu. Niczego nie zapisano.\n" + question);
}
