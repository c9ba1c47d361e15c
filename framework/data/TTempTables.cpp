#include "TTempTables.h"

#include "SqlScript.h"
#include "platform/data/TParams.h"
#include "platform/data/TSQLConnection.h"

static void Drop(TSQLConnection &connection, const TTempTableItem &table)
{
    connection.Execute("DROP TEMPORARY TABLE IF EXISTS " + TSqlText::Name(table.TableName));
}

void TTempTables::CreateTempTables(TSQLConnection &connection, const TBxParams &placeholders,
                                   const TParams &params) const
{
    for (const auto &table : *this) {
        Drop(connection, *table);
        ExecuteSQLScript(connection, table->TableCreateSQL.join(u'\n'), placeholders, params);
    }
}

void TTempTables::DropTempTables(TSQLConnection &connection) const
{
    for (const auto &table : *this)
        Drop(connection, *table);
}
