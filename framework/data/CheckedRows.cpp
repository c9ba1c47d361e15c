#include "CheckedRows.h"

#include <QVariantList>

#include "SqlWork.h"
#include "TPersistentDataSetShell.h"
#include "framework/props/JClasses.h"
#include "platform/data/HiddenRows.h"

static bool IsHidden(int row)
{
    return row < 0;
}

QList<int> ShowCheckedRows(TPersistentDataSetShell &shell)
{
    QList<int> rows = shell.CheckedRows();
    if (std::any_of(rows.cbegin(), rows.cend(), IsHidden)) {
        shell.GetDataSet()->Notify(ShowHiddenRows);
        rows = shell.CheckedRows();
        rows.removeIf(IsHidden);
    }
    return rows;
}

QStringList ShowMarkedRows(TPersistentDataSetShell &shell)
{
    QStringList marked;
    if (const QList<int> rows = shell.MarkedRows(); std::any_of(rows.cbegin(), rows.cend(), IsHidden))
        ShowCheckedRows(shell);
    for (const int row : shell.MarkedRows())
        if (row >= 0) // else its window hides it
            marked += shell.GetDataSet()->BookmarkAt(row);
    return marked;
}

static QString KeyTableName(TPersistentDataSetShell &shell, const QString &tableName)
{
    constexpr int longest = 32;
    return tableName.isEmpty() ? (QStringLiteral("tb_") + shell.GetMainTableName()).left(longest) : tableName;
}

static void DropTempTable(const QString &name)
{
    SqlWork->ExecSQL("DROP TEMPORARY TABLE IF EXISTS " + TSqlText::Name(name));
}

static void InsertKeys(const TSqlText &table, const QList<TSqlText> &columns, const QList<int> &rows,
                       const std::function<QVariantList(int row)> &keyOf)
{
    constexpr int atOnce = 1000;
    for (int from = 0; from < rows.size(); from += atOnce) {
        QList<TSqlText> values;
        for (const int row : rows.mid(from, atOnce))
            values += "(" + TSqlText::List(keyOf(row)) + ")";
        SqlWork->ExecSQL("INSERT IGNORE INTO " + table + " (" + TSqlText::Joined(columns, ", ") + ") VALUES " +
                         TSqlText::Joined(values, ", "));
    }
}

bool CopyCheckedRowsToTempTable(TPersistentDataSetShell &shell, const QString &tableName, TIfNoneChecked ifNone)
{
    const TSqlText table = TSqlText::Name(KeyTableName(shell, tableName));
    DropTempKeyTable(shell, tableName);
    QList<const TField *> keys;
    QList<TSqlText> names, columns = {"lp INT NOT NULL AUTO_INCREMENT PRIMARY KEY"};
    for (const auto &[name, column] : {std::pair("idn", "idn INT NOT NULL DEFAULT -1 UNIQUE"),
                                       std::pair("GUID", "GUID VARCHAR(38) NOT NULL DEFAULT '' UNIQUE")})
        if (const TField *const field = shell.FindField(name)) {
            keys += field;
            names += name;
            columns += column;
        }
    const QList<int> rows = ifNone == icCurrentRow ? shell.ChosenRows()
                            : ifNone == icAllRows  ? shell.MarkedOrAllRows()
                                                   : shell.MarkedRows();
    if (keys.isEmpty() || rows.isEmpty())
        return false;
    SqlWork->ExecSQL("CREATE TEMPORARY TABLE " + table + " (" + TSqlText::Joined(columns, ", ") + ")");
    InsertKeys(table, names, rows, [&](int row) {
        QVariantList key;
        for (const TField *field : std::as_const(keys))
            key += shell.GetDataSet()->ValueAt(row, field);
        return key;
    });
    return true;
}

void DropTempKeyTable(TPersistentDataSetShell &shell, const QString &tableName)
{
    DropTempTable(KeyTableName(shell, tableName));
}

QString GetCheckedTempTableName(TPersistentDataSetShell &shell)
{
    return QStringLiteral("temp_checked_") + shell.GetMainTableName();
}

bool StoreCheckedInTempTable(TPersistentDataSetShell &shell)
{
    const TSqlText table = TSqlText::Name(GetCheckedTempTableName(shell));
    const QList<int> rows = shell.MarkedRows();
    DropCheckedTempTable(shell);
    SqlWork->ExecSQL("CREATE TEMPORARY TABLE " + table + " (GUID VARCHAR(38) NOT NULL DEFAULT '' UNIQUE)");
    if (rows.isEmpty())
        DBScreenApp->ShowMessage(QStringLiteral("Nie zaznaczono pozycji"));
    else
        InsertKeys(table, {"GUID"}, rows, [&, key = shell.FieldByName(shell.KeyFieldName)](int row) {
            return QVariantList{shell.GetDataSet()->ValueAt(row, key)};
        });
    return !rows.isEmpty();
}

void DropCheckedTempTable(TPersistentDataSetShell &shell)
{
    DropTempTable(GetCheckedTempTableName(shell));
}
