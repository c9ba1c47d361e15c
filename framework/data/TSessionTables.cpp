#include "TSessionTables.h"

#include <QVariantList>

#include "JSql.h"
#include "SqlWork.h"
#include "platform/data/Formats.h"
#include "platform/data/TConnectionRest.h"
#include "platform/data/TSqlResult.h"
#include "platform/forms/TApplication.h"

TSessionTables::TSessionTables(std::initializer_list<const char *> names) : FConnection(SqlWork->GetConnection())
{
    for (const QString name : names)
        if (name.startsWith(u'@'))
            FPrefixes += name.mid(1);
        else
            FTables += {name, {}, {}};
    if (!FConnection)
        return;
    connect(FConnection, &TSQLConnection::AfterConnect, this, [this] {
        FAreGone = true;
        // What was half done on the old connection must not go on with what stood there before.
        if (!TConnectionRest::Of(*FConnection).LostAtWork())
            PutBack();
    });
    connect(&TConnectionRest::Of(*FConnection), &TConnectionRest::Begins, this, [this](bool onlyRead) {
        TApplication::Safely([&] {
            if (FAreGone)
                PutBack();
            else if (!onlyRead)
                Keep();
        });
    });
}

QString TSessionTables::DefinitionOf(const QString &name)
{
    return PlainText(SqlWork->GetRowValues({"CALL Session_Table(?)", name}).value(1));
}

void TSessionTables::Keep()
{
    for (TTable &table : FTables) {
        const QString definition = DefinitionOf(table.Name);
        table.Rows =
            definition.isEmpty() ? nullptr : FConnection->Select("SELECT * FROM " + TSqlText::Name(table.Name));
        table.Definition = definition;
    }
    for (const QString &prefix : std::as_const(FPrefixes)) {
        const auto variables = FConnection->Select({"SELECT VARIABLE_NAME, VARIABLE_VALUE "
                                                    "FROM information_schema.USER_VARIABLES "
                                                    "WHERE VARIABLE_NAME LIKE ?",
                                                    StartsWith(prefix)});
        for (const auto row : variables->Rows())
            FVariables[variables->Value(row, 0).toString()] = variables->Value(row, 1);
    }
}

void TSessionTables::PutBack()
{
    constexpr qsizetype atOnce = 500;
    FAreGone = false;
    for (const auto &[name, value] : FVariables.asKeyValueRange())
        SqlWork->ExecSQL(TSqlText(QString("SET @`%1` = ").arg(name)) + TSqlText::Value(value));
    for (const TTable &table : std::as_const(FTables)) {
        if (table.Definition.isEmpty() || !DefinitionOf(table.Name).isEmpty()) // or it was made anew meanwhile
            continue;
        SqlWork->ExecSQL(TSqlText(table.Definition));
        QStringList columns;
        for (const auto &column : table.Rows->Columns())
            columns += column.Name;
        QList<QVariantList> rows;
        for (const auto row : table.Rows->Rows()) {
            QVariantList values;
            for (int column = 0; column < columns.size(); ++column)
                values += table.Rows->Value(row, column);
            rows += values;
        }
        for (qsizetype from = 0; from < rows.size(); from += atOnce)
            SqlWork->ExecSQL(BuildInsertSQL(table.Name, columns, rows.mid(from, atOnce)));
    }
}
