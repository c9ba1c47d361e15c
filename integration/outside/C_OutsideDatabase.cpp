#include "C_OutsideDatabase.h"

#include <QSqlError>
#include <QSqlResult>
#include <QUuid>

#include <atomic>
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
    return T(what + '\n' + (words.isEmpty() ? QString("Sterownik nie podał przyczyny.") : words.join(u'\n')));
}

bool TOutsideRows::next()
{
    if (QSqlQuery::next())
        return true;
    if (lastError().isValid())
        throw OutsideError("Zewnętrzna baza danych przerwała odczyt.", lastError());
    return false;
}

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

void TOutsideDatabase::Open()
{
    if (IsOpen())
        return;
    if (FSource.trimmed().isEmpty())
        throw EOutsideNotBegun("Nie podano źródła danych ODBC zewnętrznej bazy danych. Wpisz je w ustawieniach firmy.");
    if (!QSqlDatabase::isDriverAvailable("QODBC"))
        throw EOutsideNotBegun("Na tym stanowisku brakuje sterownika ODBC biblioteki Qt (pakiet libqt6sql6-odbc).");
    Close();
    Connect();
    if (!IsOpen())
        throw OutsideError<EOutsideNotBegun>(
            FSource.contains(u'=') // and so may have a password
                ? QString("Nie udało się połączyć z zewnętrzną bazą danych.")
                : QString("Nie udało się połączyć z zewnętrzną bazą danych \"%1\".").arg(FSource),
            FDatabase.lastError());
}

static QSqlDatabase NewConnection(const QString &name, const QString &source)
{
    QSqlDatabase database = QSqlDatabase::addDatabase("QODBC", name);
    database.setDatabaseName(source);
    database.setNumericalPrecisionPolicy(QSql::HighPrecision); // decimals as texts
    database.setConnectOptions("SQL_ATTR_LOGIN_TIMEOUT=15");
    return database;
}

/// Drivers may wait for ever for a server that is there and says nothing, and none lets itself be stopped. So an
/// attempt that the user gives up is left to end by itself.
void TOutsideDatabase::Connect()
{
    FName = "outside " + QUuid::createUuid().toString();
    const auto isLeft = std::make_shared<std::atomic<bool>>(false); // by the attempt or the user: the second clears up
    std::promise<bool> result;
    const std::future<bool> done = result.get_future();
    std::thread attempt([isLeft, name = FName, user = ConnectionValue(FUser), password = ConnectionValue(FPassword),
                         database = NewConnection(FName, FSource), result = std::move(result)]() mutable {
        const bool isOpen = database.open(user, password);
        database = QSqlDatabase();
        if (isLeft->exchange(true))
            QSqlDatabase::removeDatabase(name);
        else
            result.set_value(isOpen);
    });
    try {
        Wait(done, [] { throw EAbort(); });
    } catch (...) {
        if (isLeft->exchange(true)) {
            attempt.join();
            QSqlDatabase::removeDatabase(FName);
        } else {
            attempt.detach();
        }
        throw;
    }
    attempt.join();
    FDatabase = QSqlDatabase::database(FName, false);
}

void TOutsideDatabase::Close()
{
    if (!FDatabase.isValid())
        return;
    FDatabase.rollback();
    FDatabase.close();
    FDatabase = QSqlDatabase();
    QSqlDatabase::removeDatabase(FName);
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

/// A save on our own server lets no events through meanwhile.
void TOutsideDatabase::Wait(const std::future<bool> &done, const std::function<void()> &cancel) const
{
    constexpr std::chrono::milliseconds moment(20);
    bool cancelled = false;
    while (done.wait_for(moment) != std::future_status::ready) {
        const TSQLConnection *const own = SqlWork->GetConnection();
        if (DBScreenApp && !(own && own->InTransaction()))
            DBScreenApp->ProcessMessages();
        if (!cancelled && Cancelled && Cancelled()) {
            cancelled = true;
            cancel();
        }
    }
}

/// In a thread of its own.
bool TOutsideDatabase::Run(SQLHSTMT statement, const std::function<bool()> &work) const
{
    std::future<bool> done = std::async(std::launch::async, work);
    bool cancelled = false;
    Wait(done, [&] {
        cancelled = true;
        SQLCancel(statement);
    });
    const bool ran = done.get();
    if (cancelled && !ran)
        throw EAbort();
    return ran;
}

template <class T = EDatabaseError>
static T Refusal(const QString &sql, const QSqlError &error)
{
    return OutsideError<T>("Zewnętrzna baza danych odrzuciła polecenie:\n" + sql.simplified(), error);
}

/// The values live as long as what is returned.
TOutsideValues TOutsideDatabase::Prepare(QSqlQuery &query, const QString &sql, const QVariantList &values)
{
    Open();
    query = QSqlQuery(FDatabase);
    query.setForwardOnly(true);
    if (!query.prepare(sql))
        throw Refusal<EOutsideNotBegun>(sql, query.lastError());
    TOutsideValues bound(HandleOf(query), int(values.size()));
    for (int i = 0; i < values.size(); ++i)
        if (!bound.Bind(i, values[i]))
            throw Refusal<EOutsideNotBegun>(sql, ErrorOf(HandleOf(query)));
    return bound;
}

TOutsideRows TOutsideDatabase::Query(const QString &sql, const QVariantList &values)
{
    QSqlQuery query;
    const TOutsideValues bound = Prepare(query, sql, values);
    if (!Run(HandleOf(query), [&query] { return query.exec(); }))
        throw Refusal(sql, query.lastError());
    return TOutsideRows(std::move(query));
}

/// Some drivers call a refused row a mere warning, which Qt would pass over.
int TOutsideDatabase::Execute(const QString &sql, const QVariantList &values)
{
    QSqlQuery query;
    const TOutsideValues bound = Prepare(query, sql, values);
    const SQLHSTMT statement = HandleOf(query);
    SQLRETURN result = SQL_ERROR;
    QSqlError words;
    const bool ran = Run(statement, [&] {
        result = SQLExecute(statement);
        if (result != SQL_SUCCESS)
            words = ErrorOf(statement);
        return SQL_SUCCEEDED(result) || result == SQL_NO_DATA;
    });
    SQLLEN rows = 0;
    if (ran)
        SQLRowCount(statement, &rows);
    if (!ran || (result == SQL_SUCCESS_WITH_INFO && rows == 0))
        throw Refusal(sql, words);
    return int(rows);
}

static void CheckTurn(bool done, const QSqlDatabase &database)
{
    if (!done)
        throw OutsideError("Zewnętrzna baza danych nie zapisała danych jako całości.", database.lastError());
}

void TOutsideDatabase::Begin()
{
    Open();
    CheckTurn(FDatabase.transaction(), FDatabase);
}

void TOutsideDatabase::Commit()
{
    CheckTurn(FDatabase.commit(), FDatabase);
}

void TOutsideDatabase::Rollback()
{
    CheckTurn(FDatabase.rollback(), FDatabase);
}

void TOutsideDatabase::Together(const std::function<void()> &work)
{
    Begin();
    try {
        work();
        Commit();
    } catch (...) {
        FDatabase.rollback(); // what went wrong first is what the user reads
        throw;
    }
}
