#include "C_OutsideDatabase.h"

#include <QSqlDatabase>
#include <QSqlError>
#include <QSqlQuery>
#include <QSqlResult>
#include <QUuid>

#include <atomic>
#include <future>
#include <thread>

#include <sqlext.h>

#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"
#include "platform/data/TDecimal.h"

template <class T = EDatabaseError>
static T OutsideError(const QString &what, const QSqlError &error)
{
    QStringList words{error.databaseText().trimmed(), error.driverText().trimmed()};
    words.removeAll(QString());
    if (words.join(u' ').contains("Data source name not found")) // the driver manager's own words
        words = {
            "Administrator opisze to źródło danych ODBC na tym stanowisku w pliku /etc/odbc.ini albo ~/.odbc.ini."};
    return T(what + '\n' + (words.isEmpty() ? QString("Sterownik nie podał przyczyny.") : words.join(u'\n')));
}

/// The last holder closes the connection, and takes back what was not committed.
struct TOutsideConnection
{
    explicit TOutsideConnection(const QString &source)
    {
        Database.setDatabaseName(source);
        Database.setNumericalPrecisionPolicy(QSql::HighPrecision); // decimals as texts
        Database.setConnectOptions("SQL_ATTR_LOGIN_TIMEOUT=15");
    }

    ~TOutsideConnection()
    {
        if (Database.isOpen())
            Database.rollback();
        Database.close(); // which may take long, and Qt lets nobody connect while it removes an open one
        Database = QSqlDatabase();
        QSqlDatabase::removeDatabase(Name);
    }

    Q_DISABLE_COPY(TOutsideConnection)

    const QString Name = "outside " + QUuid::createUuid().toString();
    QSqlDatabase Database = QSqlDatabase::addDatabase("QODBC", Name);
};

/// Drivers may wait for ever for a server that is there and says nothing. So whatever may ask the server has a thread
/// of its own, and owns what it works with: one that is given up is left to end by itself.
class TOutsideCall
{
public:
    explicit TOutsideCall(std::function<void()> work)
    {
        std::packaged_task<void()> task(std::move(work));
        FDone = task.get_future();
        FThread = std::thread(std::move(task));
    }

    ~TOutsideCall()
    {
        if (FThread.joinable())
            FThread.detach();
    }

    Q_DISABLE_COPY(TOutsideCall)

    bool EndsWithin(std::chrono::milliseconds time) const { return FDone.wait_for(time) == std::future_status::ready; }

    /// Raises what the work raised.
    void Finish()
    {
        FThread.join();
        FDone.get();
    }

private:
    std::future<void> FDone;
    std::thread FThread;
};

TOutsideDatabase::TOutsideDatabase(QString source, QString user, QString password)
    : FSource(std::move(source)), FUser(std::move(user)), FPassword(std::move(password))
{
}

TOutsideDatabase::~TOutsideDatabase()
{
    Close();
}

/// A value of a connection string, whatever signs it has.
static QString ConnectionValue(const QString &value)
{
    return value.isEmpty() ? value : u'{' + QString(value).replace(u'}', "}}") + u'}';
}

/// Whoever has the workstations' account can change the settings, and a connection string may name a library to load.
/// So they choose among the sources of this workstation's own files, and say whose database is meant. Qt puts "DSN="
/// before that, unless it finds one of three words in it.
static QString OwnDataSource(const QString &setting)
{
    static const QRegularExpression allowed("^(?:DSN=)?([^;={}]+(?:;(?:UID|PWD|DATABASE|DBQ)=[^;{}]*)*);?$",
                                            QRegularExpression::CaseInsensitiveOption),
        meansMore("\\.dsn|driver=|server=", QRegularExpression::CaseInsensitiveOption);
    const QString source = allowed.match(setting.trimmed()).captured(1);
    if (source.isEmpty() || source.contains(meansMore))
        throw EOutsideNotBegun("Ustawienia firmy mogą podać tylko nazwę źródła danych ODBC, które to stanowisko ma w "
                               "pliku /etc/odbc.ini albo ~/.odbc.ini, a za nią UID, PWD, DATABASE i DBQ.");
    return source;
}

void TOutsideDatabase::Open()
{
    if (IsOpen())
        return;
    if (FSource.trimmed().isEmpty())
        throw EOutsideNotBegun("Nie podano źródła danych ODBC zewnętrznej bazy danych. Wpisz je w ustawieniach firmy.");
    if (!QSqlDatabase::isDriverAvailable("QODBC"))
        throw EOutsideNotBegun("Na tym stanowisku brakuje sterownika ODBC biblioteki Qt (pakiet libqt6sql6-odbc).");
    const QString refusal = FSource.contains(u'=') // and so may have a password
                                ? QString("Nie udało się połączyć z zewnętrzną bazą danych.")
                                : QString("Nie udało się połączyć z zewnętrzną bazą danych \"%1\".").arg(FSource);
    const auto connection = std::make_shared<TOutsideConnection>(OwnDataSource(FSource));
    Run([=, user = ConnectionValue(FUser), password = ConnectionValue(FPassword)] {
        if (!connection->Database.open(user, password))
            throw OutsideError<EOutsideNotBegun>(refusal, connection->Database.lastError());
    });
    FConnection = connection;
}

/// The server has a moment to say goodbye.
void TOutsideDatabase::Close()
{
    if (!FConnection)
        return;
    TOutsideCall call([connection = std::exchange(FConnection, nullptr)]() mutable { connection.reset(); });
    if (call.EndsWithin(std::chrono::seconds(3)))
        call.Finish();
}

/// The windows live on meanwhile, except during a save on our own server, which lets no events through. `stop` asks the
/// server to end the work, and gives it some time for that; without it the user waits no longer than he wants to.
void TOutsideDatabase::Run(const std::function<void()> &work, const std::function<void()> &stop)
{
    constexpr std::chrono::milliseconds moment(20), patience(3000);
    TOutsideCall call(work);
    std::optional<TOutsideCall> stopping;
    QDeadlineTimer end(QDeadlineTimer::Forever);
    auto leave = qScopeGuard([this] { FConnection.reset(); });
    while (!call.EndsWithin(moment) || (stopping && !stopping->EndsWithin(moment))) {
        const TSQLConnection *const own = SqlWork->GetConnection();
        if (DBScreenApp && !(own && own->InTransaction()))
            DBScreenApp->ProcessMessages();
        if (end.isForever() && Cancelled && Cancelled()) {
            end.setRemainingTime(stop ? patience : std::chrono::milliseconds(0));
            if (stop)
                stopping.emplace(stop);
        }
        if (end.hasExpired())
            throw EAbort();
    }
    leave.dismiss();
    if (stopping)
        stopping->Finish();
    try {
        call.Finish();
    } catch (const EError &) {
        if (stopping)
            throw EAbort();
        throw;
    }
}

/// Qt 6.4 binds a text with the zero that ends it, and a database that takes the driver at its word keeps it. So the
/// values of a statement are bound here, and live until it has run.
class TOutsideValues
{
public:
    explicit TOutsideValues(SQLHSTMT statement, int count) : FStatement(statement), FValues(count) {}

    bool Bind(int index, const QVariant &value)
    {
        TBound &bound = FValues[index];
        if (value.isNull())
            return BindAs(index, SQL_C_WCHAR, SQL_WVARCHAR, 1, SQL_NULL_DATA);
        switch (value.typeId()) {
        case QMetaType::Bool:
        case QMetaType::Int:
            bound.Bytes = BytesOf(SQLINTEGER(value.toInt()));
            return BindAs(index, SQL_C_SLONG, SQL_INTEGER, 10, bound.Bytes.size());
        case QMetaType::LongLong:
            bound.Bytes = BytesOf(SQLBIGINT(value.toLongLong()));
            return BindAs(index, SQL_C_SBIGINT, SQL_BIGINT, 19, bound.Bytes.size());
        case QMetaType::Double:
            bound.Bytes = BytesOf(SQLDOUBLE(value.toDouble()));
            return BindAs(index, SQL_C_DOUBLE, SQL_DOUBLE, 15, bound.Bytes.size());
        case QMetaType::QByteArray:
            bound.Bytes = value.toByteArray();
            return BindAs(index, SQL_C_BINARY, SQL_LONGVARBINARY, bound.Bytes.size(), bound.Bytes.size());
        default:
            return BindText(index, TextOf(value));
        }
    }

private:
    struct TBound
    {
        QByteArray Bytes;
        SQLLEN Length = 0;
    };

    template <class T>
    static QByteArray BytesOf(T value)
    {
        return QByteArray(reinterpret_cast<const char *>(&value), sizeof value);
    }

    static QString TextOf(const QVariant &value)
    {
        if (value.typeId() == qMetaTypeId<TDecimal>())
            return value.value<TDecimal>().ToString();
        if (value.typeId() == QMetaType::QDateTime)
            return value.toDateTime().toString("yyyy-MM-dd HH:mm:ss");
        return value.toString(); // a date or a time is ISO's here
    }

    bool BindText(int index, const QString &text)
    {
        static_assert(sizeof(SQLWCHAR) == sizeof(QChar));
        QByteArray &bytes = FValues[index].Bytes;
        bytes = QByteArray(reinterpret_cast<const char *>(text.utf16()), text.size() * sizeof(QChar));
        return BindAs(index, SQL_C_WCHAR, text.size() > 4000 ? SQL_WLONGVARCHAR : SQL_WVARCHAR, text.size(),
                      bytes.size());
    }

    bool BindAs(int index, SQLSMALLINT type, SQLSMALLINT sqlType, qsizetype size, SQLLEN length)
    {
        TBound &bound = FValues[index];
        bound.Length = length;
        return SQL_SUCCEEDED(SQLBindParameter(FStatement, index + 1, SQL_PARAM_INPUT, type, sqlType,
                                              std::max<qsizetype>(size, 1), 0, bound.Bytes.data(), bound.Bytes.size(),
                                              &bound.Length));
    }

    SQLHSTMT FStatement;
    std::vector<TBound> FValues;
};

/// What the driver has to say of the last call.
static QSqlError ErrorOf(SQLHSTMT statement)
{
    QStringList words;
    SQLWCHAR state[6], text[SQL_MAX_MESSAGE_LENGTH];
    SQLINTEGER code;
    SQLSMALLINT length;
    while (SQL_SUCCEEDED(SQLGetDiagRecW(SQL_HANDLE_STMT, statement, SQLSMALLINT(words.size() + 1), state, &code, text,
                                        SQLSMALLINT(std::size(text)), &length)))
        words += QString::fromUtf16(reinterpret_cast<const char16_t *>(text));
    return QSqlError(words.join(u'\n'), {}, QSqlError::StatementError);
}

static SQLHSTMT HandleOf(const QSqlQuery &query)
{
    const QVariant handle = query.result()->handle();
    return *static_cast<const SQLHSTMT *>(handle.constData());
}

template <class T = EDatabaseError>
static T Refusal(const QString &sql, const QSqlError &error)
{
    return OutsideError<T>("Zewnętrzna baza danych odrzuciła polecenie:\n" + sql.simplified(), error);
}

void TOutsideDatabase::Run(const QString &sql, const QVariantList &values,
                           const std::function<void(QSqlQuery &query)> &work)
{
    struct TStatement
    {
        std::shared_ptr<TOutsideConnection> Connection;
        QSqlQuery Query{Connection->Database};
        std::atomic<SQLHSTMT> Handle = nullptr;
        std::atomic<bool> Stopped = false;
    };
    Open();
    const std::shared_ptr<TStatement> statement(new TStatement{FConnection});
    const auto run = [=] {
        QSqlQuery &query = statement->Query;
        query.setForwardOnly(true);
        if (!query.prepare(sql))
            throw Refusal<EOutsideNotBegun>(sql, query.lastError());
        const SQLHSTMT handle = HandleOf(query);
        TOutsideValues bound(handle, int(values.size()));
        for (int i = 0; i < values.size(); ++i)
            if (!bound.Bind(i, values[i]))
                throw Refusal<EOutsideNotBegun>(sql, ErrorOf(handle));
        statement->Handle = handle;
        if (statement->Stopped)
            throw EAbort();
        work(query);
    };
    Run(run, [statement] {
        statement->Stopped = true;
        if (const SQLHSTMT handle = statement->Handle)
            SQLCancel(handle);
    });
}

TOutsideRows TOutsideDatabase::Query(const QString &sql, const QVariantList &values)
{
    const auto rows = std::make_shared<TOutsideRows>();
    Run(sql, values, [=](QSqlQuery &query) {
        if (!query.exec())
            throw Refusal(sql, query.lastError());
        rows->FRecord = query.record();
        while (query.next()) {
            QVariantList &row = rows->FRows.emplace_back();
            for (int column = 0; column < rows->FRecord.count(); ++column)
                row += query.value(column);
        }
        if (query.lastError().isValid())
            throw OutsideError("Zewnętrzna baza danych przerwała odczyt.", query.lastError());
    });
    return std::move(*rows);
}

/// Some drivers call a refused row a mere warning, which Qt would pass over.
int TOutsideDatabase::Execute(const QString &sql, const QVariantList &values)
{
    const auto touched = std::make_shared<SQLLEN>(0);
    Run(sql, values, [=](QSqlQuery &query) {
        const SQLHSTMT statement = HandleOf(query);
        const SQLRETURN result = SQLExecute(statement);
        const QSqlError words = result == SQL_SUCCESS ? QSqlError() : ErrorOf(statement);
        const bool ran = SQL_SUCCEEDED(result) || result == SQL_NO_DATA;
        if (ran)
            SQLRowCount(statement, touched.get());
        if (!ran || (result == SQL_SUCCESS_WITH_INFO && *touched == 0))
            throw Refusal(sql, words);
    });
    return int(*touched);
}

void TOutsideDatabase::Turn(bool (QSqlDatabase::*what)(), const std::function<void()> &stop)
{
    Run(
        [what, connection = FConnection] {
            if (!(connection->Database.*what)())
                throw OutsideError("Zewnętrzna baza danych nie zapisała danych jako całości.",
                                   connection->Database.lastError());
        },
        stop);
}

void TOutsideDatabase::Together(const std::function<void()> &work)
{
    Open();
    try {
        Turn(&QSqlDatabase::transaction);
        work();
        try {
            Turn(&QSqlDatabase::commit, [] {}); // it can only be waited for
        } catch (const EAbort &) {
            throw EDatabaseError("Zewnętrzna baza danych nie potwierdziła zapisu. Nie wiadomo, czy ma te dane.");
        }
    } catch (...) {
        Close();
        throw;
    }
}
