#include "C_RecordUses.h"

#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TDBAppShellModify.h"
#include "framework/data/TJClientDataSet.h"
#include "platform/data/EError.h"
#include "platform/data/TSqlResult.h"

/// What people call the records that use such a row, or only those that hold this column of it.
static QString UsersOf(TDBAppShellModify &rows, const QVariant &key, const QString &column = {})
{
    const auto uses = SqlWork->GetConnection()->Select(
        {"CALL _Record_Uses(?, ?, ?)", rows.GetMainTableName(),
         QVariant::fromValue(BuildSQLKeyCondition(rows.KeyFieldName, key)), column});
    QStringList places;
    for (int row = 0; row < uses->RowCount(); ++row)
        places += uses->Value(row, "caption").toString();
    return places.join(", ");
}

void CheckUnused(TDBAppShellModify &rows, const QVariant &key)
{
    if (const QString users = UsersOf(rows, key); !users.isEmpty())
        throw EError("Tej pozycji nie można usunąć, bo korzystają z niej inne dane:\n" + users);
}

void CheckKeysKept(TDBAppShellModify &rows)
{
    const TClientDataSet &data = *rows.GetDataSet();
    if (data.State() == dsInsert || data.UpdateStatus() == usInserted)
        return;
    QVariantList stored;
    for (const QString &field : rows.KeyFieldName.split(';'))
        stored += data[field]->OldValue();
    for (const TField *const field : data.Fields())
        if (field->FieldKind() == fkData && field->Value() != field->OldValue())
            if (const QString users = UsersOf(rows, stored.size() == 1 ? stored.first() : stored, field->FieldName());
                !users.isEmpty())
                throw EError(QString("Pola „%1” nie można już zmienić, bo według niego znajdują tę pozycję inne dane:\n%2")
                                 .arg(field->DisplayLabel(), users));
}
