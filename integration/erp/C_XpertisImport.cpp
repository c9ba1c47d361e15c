#include "C_XpertisImport.h"

#include <QSqlRecord>

#include "D_Xpertis.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "integration/outside/C_OutsideDatabase.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"

static const TSetting<QString> RegistrationsSource("Xpertis", "ODBC_Import", "XPERTIS_32bit");
static const TSetting<int> CountOfDaysBack("Xpertis", "CountOfDaysBack", 40);

bool TDXpertis::HasRegistrations()
{
    return !RegistrationsSource().isEmpty();
}

using TLog = std::function<void(const QString &line)>;

/// What was read for one of our tables.
struct TRegister
{
    QString Table;
    QStringList Columns;
    QList<QVariantList> Rows;
};

// Our tables, and where they come from in Xpertis's own SQL; %d is the number of days back.
#define SINCE "cast((cast(CURRENT_DATE as INTEGER_TYPE)-%d) as DATE_TYPE)"
#define REGISTERED "from QREJH where QREJH.DATA >= " SINCE
static constexpr std::pair<const char *, const char *> Registers[] = {
    {"QREJH", "SELECT * " REGISTERED " "},
    {"QWYDZ", "select * from QWYDZ "},
    {"QUD_SKL", "select * from UD_SKL where REFERENCE IN (SELECT QWYDZIAL " REGISTERED ") "},
    {"QP", "select * from P "},
    {"QOSOBA", "select * from OSOBA "},
    {"QZL", "select * from ZL where REFERENCE IN (SELECT ZL " REGISTERED ")"},
    {"QUSERS", "select * from USERS where REFERENCE IN (SELECT KIOSK " REGISTERED ") "},
    {"QH", " select H.* from H where H.P IN (SELECT QREJH.P " REGISTERED ") "},
    {"QRCP", " select A.* from a_rcp A WHERE A.DT >= " SINCE
             "  AND A.DT <= cast((cast(CURRENT_DATE as INTEGER_TYPE)) as DATE_TYPE) "},
};
#undef REGISTERED
#undef SINCE

/// As our column takes it: it knows no missing texts and numbers, and no empty dates.
static QVariant ValueFor(const TField &column, const QVariant &value)
{
    if (!value.isNull() && !value.toString().isEmpty())
        return value;
    return column.IsNumeric() ? QVariant(0) : column.IsText() ? QVariant(QString("")) : QVariant();
}

static TRegister ReadRegister(TOutsideDatabase &xpertis, const QString &table, QString sql)
{
    TRegister read{table};
    const auto columns = SqlWork->OpenQuery("SELECT * FROM " + TSqlText::Name(table) + " LIMIT 0");
    TOutsideRows rows = xpertis.Query(sql.replace("%d", QString::number(CountOfDaysBack())));
    QStringList missing;
    for (const TField *const column : columns->Fields())
        (rows.record().contains(column->FieldName()) ? read.Columns : missing) += column->FieldName();
    if (!missing.isEmpty())
        throw EError(QString("W danych Xpertis dla tabeli %1 brakuje kolumn: %2.").arg(table, missing.join(", ")));
    while (rows.next()) {
        QVariantList values;
        for (const TField *const column : columns->Fields())
            values += ValueFor(*column, rows.value(column->FieldName()));
        read.Rows += values;
    }
    return read;
}

static QList<TRegister> ReadRegisters(TOutsideDatabase &xpertis, const TLog &log)
{
    QList<TRegister> registers;
    DBScreenApp->ProgressStart(akCopyFiles, "Import godzin pracy Xpertis");
    const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
    DBScreenApp->ProgressSetRange(0, int(std::size(Registers)));
    DBScreenApp->ProgressSetCancelVisible(true);
    for (const auto &[table, sql] : Registers) {
        log(table);
        log("Get data expertis");
        DBScreenApp->ProgressStepBy(1, table);
        if (DBScreenApp->ProgressCancelled())
            throw EAbort();
        registers += ReadRegister(xpertis, table, sql);
        log(QString("Record count: %1").arg(registers.last().Rows.size()));
    }
    return registers;
}

static void WriteRows(const TRegister &from, const QList<QVariantList> &rows)
{
    SqlWork->ExecSQL(BuildInsertSQL(from.Table, from.Columns, rows));
}

/// A row that cannot be written is named.
static void WriteRegister(const TRegister &from)
{
    constexpr int rowsAtOnce = 500;
    for (qsizetype first = 0; first < from.Rows.size(); first += rowsAtOnce) {
        const QList<QVariantList> rows = from.Rows.mid(first, rowsAtOnce);
        try {
            WriteRows(from, rows);
        } catch (const EConnectionLost &) {
            throw;
        } catch (const ESqlError &) {
            for (const QVariantList &row : rows)
                try {
                    WriteRows(from, {row});
                } catch (const ESqlError &error) {
                    throw EError(
                        QString("Nie można przenieść wiersza %1 tabeli %2: %3")
                            .arg(row[from.Columns.indexOf("REFERENCE")].toString(), from.Table, error.Message()));
                }
        }
    }
}

static TSqlText Step(const char *action, const QString &options = "")
{
    return TSqlText("CALL xpertis2erp(?, '', '', '', '', ?)", action, options);
}

static void Save(const TSqlText &statement)
{
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(statement);
    save.Commit();
}

static void ReplaceRegisters(const QList<TRegister> &registers, const TLog &log)
{
    TSaveScope save(*SqlWork->GetConnection());
    log("Prepare.Import");
    SqlWork->ExecSQL(Step("Prepare.Import"));
    log("Set data MySQL");
    for (const TRegister &from : registers)
        WriteRegister(from);
    log("Update.xpr");
    SqlWork->ExecSQL(Step("Update.xpr", QString::number(CountOfDaysBack())));
    log("ApplyUpdates");
    save.Commit();
}

void ImportXpertisRegistrations(const TLog &log)
{
    TOutsideDatabase xpertis(RegistrationsSource());
    xpertis.Cancelled = [] { return DBScreenApp->ProgressCancelled(); };
    try {
        DBScreenApp->ProgressWait("Łączenie z Xpertis");
        const auto end = qScopeGuard([] { DBScreenApp->ProgressEnd(); });
        DBScreenApp->ProgressSetCancelVisible(true);
        xpertis.Open();
    } catch (const EAbort &) {
        throw;
    } catch (const EError &error) {
        throw EError("Brak połączenia z bazami\n" + error.Message());
    }
    log("Start.Import");
    const QVariantList start = SqlWork->GetRowValues(Step("Start.Import", "<select>"));
    if (start.isEmpty())
        throw EError("Brak inicjalizacji importu");
    if (start[0].toInt() > 0)
        throw EError(start[1].toString());
    const auto end = qScopeGuard([&] {
        log("End.Import");
        TApplication::Safely([] { SqlWork->ExecSQL(Step("End.Import")); });
    });
    ReplaceRegisters(ReadRegisters(xpertis, log), log);

    // What was taken over stays when one of these fails: the next import does it.
    const auto follow = [&](const char *name, const TSqlText &statement) {
        log(name);
        try {
            Save(statement);
        } catch (const EError &error) {
            log(QString("Err - %1: %2").arg(name, error.Message()));
        }
    };
    follow("Update.TESMAR", Step("Update.TESMAR"));
    if (User->GetLevel("Agregator_3") == rlNone) // the office sums up
        return;
    const QDate today = QDate::currentDate();
    follow("AGREGATOR EXECUTE",
           {"CALL pr_agregator_tools('AGREGATOR_EXECUTE', 0, ?, ?, '', '', '', '', '')", today.year(), today.month()});
}

QStringList UnplacedRegistrations()
{
    QStringList lines;
    const auto rows =
        SqlWork->OpenQuery("SELECT DATE_FORMAT(r.DATA, '%d.%m.%Y') AS dzien, r.REFERENCE, IFNULL(CONCAT_WS(' ', "
                           "o.Nazwisko, o.Imiona), '') AS osoba, "
                           "r.powod FROM v_xpertis_do_przeniesienia r LEFT JOIN osoby o ON o.GUID = r.PracGUID "
                           "ORDER BY r.DATA, r.REFERENCE");
    for (; !rows->Eof(); rows->Next())
        lines += QString("%1, rejestracja %2%3: %4")
                     .arg((*rows)["dzien"]->AsString(), (*rows)["REFERENCE"]->AsString(),
                          (*rows)["osoba"]->AsString().isEmpty() ? QString() : ", " + (*rows)["osoba"]->AsString(),
                          (*rows)["powod"]->AsString());
    return lines;
}
