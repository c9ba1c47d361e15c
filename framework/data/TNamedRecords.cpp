#include "TNamedRecords.h"

#include <QJsonArray>
#include <QJsonDocument>

#include "SqlWork.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TSqlResult.h"

void TNamedRecords::ReadParents()
{
    FParents.emplace();
    const auto rows = SqlWork->GetConnection()->Select("SELECT LOWER(table_name), LOWER(column_name), parent_table, "
                                                       "parent_column FROM _db_references WHERE parent_name <> ''");
    for (const TSqlResult::TRow row : rows->Rows()) {
        const auto text = [&](int column) { return rows->Value(row, column).toString(); };
        FParents->insert({text(0), text(1)}, {text(2), text(3)});
    }
}

void TNamedRecords::Add(TClientDataSet &rows, const QString &table)
{
    if (rows.ChangeCount() == 0)
        return;
    if (!FParents)
        ReadParents();
    QList<std::pair<const TField *, TKey>> naming;
    for (const TField *const field : std::as_const(rows).Fields())
        if (field->OriginTable().compare(table, Qt::CaseInsensitive) == 0)
            for (const TKey &parent : FParents->values({table.toLower(), field->OriginColumn().toLower()}))
                naming.append({field, parent});
    if (naming.isEmpty())
        return;
    if (FNamed.isEmpty())
        TSaveScope::AfterRollback(*SqlWork->GetConnection(), [this] { FNamed.clear(); });
    rows.ForEachChange([&](TUpdateStatus status) {
        for (const auto &[field, parent] : std::as_const(naming))
            if (status == usInserted || (status == usModified && field->Value() != field->OldValue()))
                if (const QString key = field->AsString(); !key.isEmpty() && !FNamed[parent].contains(key))
                    FNamed[parent] += key;
    });
}

TSqlText TNamedRecords::TakeChecks()
{
    TSqlText checks;
    for (const auto &[parent, keys] : std::exchange(FNamed, {}).asKeyValueRange())
        if (!keys.isEmpty())
            checks += TSqlText("CALL _Check_Named(?, ?, ?); ", parent.first, parent.second,
                               QString::fromUtf8(QJsonDocument(QJsonArray::fromStringList(keys)).toJson()));
    return checks;
}
