#include "SqlWork.h"

#include <QVariantList>

#include "platform/data/Formats.h"
#include "platform/data/TDataSetProvider.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/data/TSqlResult.h"

#include "JSql.h"
#include "SqlErrorLog.h"
#include "TJClientDataSet.h"
#include "framework/props/JClasses.h"

namespace {

TSqlWork TheSqlWork;

/// A number the server gave, also as a text: user variables often hold one. Nothing for an empty text.
std::optional<TDecimal> Number(const QVariant &value)
{
    if (value.typeId() != QMetaType::QString)
        return ToDecimal(value);
    const QString text = value.toString().trimmed();
    const auto number = TDecimal::Parse(text);
    if (!number && !text.isEmpty())
        throw EDatabaseError(QStringLiteral("Serwer podał wartość \"%1\" zamiast liczby.").arg(text));
    return number;
}

} // namespace

TSqlWork *const SqlWork = &TheSqlWork;

void TSqlWork::SetConnection(TSQLConnection *connection)
{
    if (FConnection) {
        FConnection->OnConnectionLost = nullptr;
        FConnection->MarkSave = nullptr;
    }
    FSaveMarks.Reset();
    Named = {};
    FConnection = connection;
    FListener = std::make_unique<QObject>();
    if (!connection)
        return;
    connection->OnConnectionLost = [this] { return Reconnect(); };
    connection->MarkSave = [this] { return FSaveMarks.Mark(*FConnection, Named.TakeChecks()); };
    connection->SetStatementWait(DBScreenApp ? DBScreenApp->StatementWait() : nullptr);
    QObject::connect(connection, &TSQLConnection::AfterConnect, FListener.get(), [this] {
        FSaveMarks.Reset();
        InitSession();
    });
    QObject::connect(connection, &TSQLConnection::StatementFailed, FListener.get(),
                     [connection](const ESqlError &error) { SqlErrorLog().Write(error, *connection); });
    if (connection->Connected())
        InitSession();
}

TSQLConnection &TSqlWork::Connection() const
{
    if (!FConnection)
        throw EDatabaseError(QStringLiteral("Brak połączenia z bazą danych."));
    return *FConnection;
}

qint64 TSqlWork::ExecSQL(const TSqlText &sql)
{
    return sql.IsEmpty() ? -1 : Connection().Execute(sql);
}

QVariant TSqlWork::GetValue(const TSqlText &sql)
{
    return GetRowValues(sql).value(0);
}

QString TSqlWork::GetStringValue(const TSqlText &sql, const QString &otherwise)
{
    const QVariant value = GetValue(sql);
    return value.isValid() ? PlainText(value) : otherwise;
}

int TSqlWork::GetIntegerValue(const TSqlText &sql, int otherwise)
{
    const qint64 value = GetInt64Value(sql, otherwise);
    if (value != int(value))
        throw EDatabaseError(QStringLiteral("Serwer podał za dużą liczbę: %1.").arg(value));
    return int(value);
}

qint64 TSqlWork::GetInt64Value(const TSqlText &sql, qint64 otherwise)
{
    return GetFloatValue(sql, otherwise).ToInt64();
}

TDecimal TSqlWork::GetFloatValue(const TSqlText &sql, const TDecimal &otherwise)
{
    return Number(GetValue(sql)).value_or(otherwise);
}

QDateTime TSqlWork::GetDateTimeValue(const TSqlText &sql, const QDateTime &otherwise)
{
    const QString text = PlainText(GetValue(sql));
    if (text.isEmpty())
        return otherwise;
    const auto moment = ParseDateTime(text);
    if (!moment)
        throw EDatabaseError(QStringLiteral("Serwer podał wartość \"%1\" zamiast daty.").arg(text));
    return *moment;
}

QVariantList TSqlWork::GetRowValues(const TSqlText &sql)
{
    const auto result = Connection().Select(sql);
    QVariantList values;
    for (int i = 0; result->RowCount() > 0 && i < result->Columns().size(); ++i)
        values += result->Value(result->Rows().front(), i);
    return values;
}

std::unique_ptr<TSQLDataSet> TSqlWork::OpenQuery(const TSqlText &sql)
{
    auto query = std::make_unique<TSQLDataSet>(nullptr, &Connection());
    query->SetCommandText(sql);
    query->Open();
    return query;
}

std::unique_ptr<TClientDataSet> TSqlWork::NewClientDataSet()
{
    auto dataSet = std::make_unique<TBroxSQLClientDataSet>();
    dataSet->Provider()->DataSet()->SetSQLConnection(&Connection());
    return dataSet;
}

std::unique_ptr<TClientDataSet> TSqlWork::OpenClientDataSet(const TSqlText &sql)
{
    auto dataSet = NewClientDataSet();
    dataSet->SetCommandText(sql);
    dataSet->Open();
    return dataSet;
}

bool TSqlWork::TryLockRecord(const QString &table, const QString &keyField, const QString &lockField,
                             const QVariant &key)
{
    const TSqlText lock = TSqlText::Name(lockField);
    return ExecSQL("UPDATE " + TSqlText::Name(table) + " SET " + lock + " = UNIX_TIMESTAMP() WHERE " +
                   BuildSQLKeyCondition(keyField, key) + " AND " + lock + " = 0") > 0;
}

void TSqlWork::UnlockRecord(const QString &table, const QString &keyField, const QString &lockField,
                            const QVariant &key)
{
    ExecSQL("UPDATE " + TSqlText::Name(table) + " SET " + TSqlText::Name(lockField) + " = 0 WHERE " +
            BuildSQLKeyCondition(keyField, key));
}

bool TSqlWork::RecordExists(const QString &table, const QString &keyField, const QString &field, const QVariant &key)
{
    return GetFloatValue(BuildSelectSQL(table, field, {}, BuildSQLKeyCondition(keyField, key))) > 0;
}

qint64 TSqlWork::ReleaseStaleLocks(const QString &table, int maxAge, const QString &lockField)
{
    const TSqlText lock = TSqlText::Name(lockField);
    return ExecSQL("UPDATE " + TSqlText::Name(table) + " SET " + lock + " = 0 WHERE " + lock + " <> 0 AND " + lock +
                   " < UNIX_TIMESTAMP() - " + TSqlText::Value(maxAge));
}

void TSqlWork::SetSessionVariable(const QString &name, const QVariant &value)
{
    FSessionVariables[name] = value;
    if (FConnection && FConnection->Connected())
        InitSession();
}

void TSqlWork::InitSession()
{
    // A save that has waited for a lock must see what was done meanwhile, and must not lock what it only reads.
    ExecSQL("SET SESSION TRANSACTION ISOLATION LEVEL READ COMMITTED");
    QList<TSqlText> variables;
    for (auto variable = FSessionVariables.cbegin(); variable != FSessionVariables.cend(); ++variable)
        variables += TSqlText(QStringLiteral("@`session.%1` = ").arg(variable.key())) + TSqlText::Value(*variable);
    if (!variables.isEmpty())
        ExecSQL("SET " + TSqlText::Joined(variables, ", "));
}

/// Tries until the connection is back or the user has had enough: what is typed in the windows is his. What a server
/// that answers has against us, such as a newer database, is an error of the statement that asked.
bool TSqlWork::Reconnect()
{
    if (FReconnecting) // a timer of the program, while the user is being asked
        throw EAbort();
    const QScopedValueRollback reconnecting(FReconnecting, true);
    for (bool first = true;; first = false) {
        try {
            FConnection->Open();
            return true;
        } catch (const EConnectionLost &) {
            if (!DBScreenApp)
                return false;
        }
        if (first)
            DBScreenApp->ShowWarning(QStringLiteral("Połączenie z serwerem uległo zerwaniu! Sprawdź swoje połączenia "
                                                    "sieciowe lub skontaktuj się z administratorem sieci."));
        const QString heading = first ? QStringLiteral("Połączenie z serwerem uległo zerwaniu!")
                                      : QStringLiteral("Nadal brak dostępu do serwera!");
        // A hasty Enter tries again and loses nobody's work.
        if (!DBScreenApp->AskYesNo(heading + QStringLiteral("\nSugeruje się aby zakończyć działanie programu lub\n"
                                                            "po usunięciu problemów upewnić się że jest już połączenie "
                                                            "z serwerem i kontynuować pracę.\n\n"
                                                            "Czy zakończyć aplikację?"),
                                   false))
            continue;
        FReconnecting = false; // what is saved on the way out may find the server again
        if (AppSupport)
            AppSupport->Terminate();
        else
            QCoreApplication::exit(1);
        throw EAbort();
    }
}
