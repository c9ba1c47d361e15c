#include "TLookupSql.h"

#include "JSql.h"
#include "SqlWork.h"
#include "TJClientDataSet.h"
#include "platform/data/TSQLConnection.h"

namespace {

/// The rows of one SELECT. They last as long as the connection, which is their parent.
struct TLookupRows : TBroxSQLClientDataSet
{
    using TBroxSQLClientDataSet::TBroxSQLClientDataSet;
    QDeadlineTimer Fresh;
};

QHash<QString, QPointer<TLookupRows>> KnownLookups;

TLookupRows &LookupRowsOf(const TSqlText &select)
{
    using namespace std::chrono_literals;
    QPointer<TLookupRows> &rows = KnownLookups[select.ToString()];
    if (!rows)
        rows = new TLookupRows(SqlWork->GetConnection());
    // What colleagues have saved meanwhile is there for the next card.
    if (rows->Fresh.hasExpired()) {
        rows->Close();
        rows->SetCommandText(select);
        rows->Fresh = QDeadlineTimer(3min);
    }
    return *rows;
}

} // namespace

TLookupSql::TLookupSql(const TSqlText &select, const QString &key, const QString &shown, const TSqlText &offered)
    : FSelect(select), FOffered(offered), FKey(key), FShown(shown)
{
}

TLookupSql::operator TLookupList() const
{
    if (FOffered.IsEmpty())
        return {&LookupRowsOf(FSelect), FKey, FShown};
    const auto textOf = [select = FSelect, key = FKey, shown = FShown.section(u';', 0, 0)](const QVariant &value) {
        if (value.toString().isEmpty()) // nothing was chosen
            return QString();
        TDataSet &all = LookupRowsOf(select);
        if (!all.Active())
            all.Open();
        return all.Lookup(key, value, shown).toString();
    };
    return {&LookupRowsOf(AddSQLWhere(FSelect, FOffered)), FKey, FShown, {}, textOf};
}

TLookupList TLookupSql::Searched(const TSqlText &offered) const
{
    const QStringList columns = FShown.split(u';');
    const TSqlText first = TSqlText::Name(columns.first());
    TSqlText shown = "CONCAT_WS(' '";
    for (const QString &column : columns)
        shown += ", " + TSqlText::Name(column);
    const auto rowsFor = [=, select = AddSQLWhere(FSelect, offered)](const QString &typed) {
        TSqlText sql = "SELECT * FROM (" + select + ") L WHERE TRUE";
        for (const QString &word : typed.split(u' ', Qt::SkipEmptyParts))
            sql += " AND " + shown + TSqlText(") LIKE ?", ContainsText(word));
        sql += " ORDER BY ";
        if (!typed.isEmpty())
            sql += first + TSqlText(" LIKE ? DESC, ", StartsWith(typed));
        return sql + first + " LIMIT 200";
    };
    TLookupRows *const rows = &LookupRowsOf(rowsFor({}));
    const auto search = [rows, rowsFor](const QString &typed) {
        rows->Close();
        rows->SetCommandText(rowsFor(typed));
        rows->Open();
        rows->Fresh = {}; // the next card begins with all again
    };
    const auto textOf = [first, select = FSelect, key = TSqlText::Name(FKey)](const QVariant &value) {
        return SqlWork->GetStringValue("SELECT " + first + " FROM (" + select + ") L WHERE " + key +
                                       TSqlText(" = ?", value));
    };
    return {rows, FKey, FShown, search, textOf};
}

void RefreshLookups()
{
    for (TLookupRows *const rows : std::as_const(KnownLookups))
        if (rows)
            rows->Close();
}
