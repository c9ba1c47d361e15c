#include "TNamedRecords.h"

#include <QJsonArray>
#include <QJsonDocument>

#include "SqlWork.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSqlResult.h"

void TNamedRecords::ReadColumns()
{
    FColumns.emplace();
    const auto rows = SqlWork->GetConnection()->Select(
        "SELECT LOWER(table_name), LOWER(column_name) FROM _db_references WHERE parent_caption <> ''");
    for (const TSqlResult::TRow row : rows->Rows())
        FColumns->insert({rows->Value(row, 0).toString(), rows->Value(row, 1).toString()});
}

void TNamedRecords::Add(TClientDataSet &rows, const QString &table, const QString &link)
{
    if (rows.ChangeCount() == 0)
        return;
    if (!FColumns)
        ReadColumns();
    const QStringList ofLink = link.toLower().split(u';');
    QList<std::pair<const TField *, TColumn>> naming;
    for (const TField *const field : std::as_const(rows).Fields())
        if (field->OriginTable().compare(table, Qt::CaseInsensitive) == 0)
            if (const TColumn column(table.toLower(), field->OriginColumn().toLower());
                FColumns->contains(column) && !ofLink.contains(column.second))
                naming.append({field, column});
    if (naming.isEmpty())
        return;
    if (FNamed.isEmpty() && FAsked.isEmpty())
        for (auto *const after : {&TSaveScope::AfterCommit, &TSaveScope::AfterRollback})
            after(*SqlWork->GetConnection(), [this] { FNamed.clear(), FAsked.clear(); });
    rows.ForEachChange([&](TUpdateStatus status) {
        for (const auto &[field, column] : std::as_const(naming))
            if (status == usInserted || (status == usModified && field->Value() != field->OldValue()))
                if (const QString key = field->AsString();
                    !key.isEmpty() && !FNamed[column].contains(key) && !FAsked[column].contains(key))
                    FNamed[column] += key;
    });
}

void TNamedRecords::Ask()
{
    SqlWork->ExecSQL(TakeChecks());
}

TSqlText TNamedRecords::TakeChecks()
{
    QJsonArray named;
    for (const auto &[column, keys] : std::exchange(FNamed, {}).asKeyValueRange()) {
        for (const QString &key : keys)
            named += QJsonArray{column.first, column.second, key};
        FAsked[column] += keys;
    }
    return named.isEmpty() ? TSqlText()
                           : TSqlText("CALL _Check_Named(?); ",
                                      QString::fromUtf8(QJsonDocument(named).toJson(QJsonDocument::Compact)));
}
