#include "RecordUses.h"

#include "IDBPlacesPersistant.h"
#include "JSql.h"
#include "SqlWork.h"
#include "TClientDataSetBrowseShell.h"
#include "TJClientDataSet.h"
#include "platform/data/EError.h"
#include "platform/data/TSqlResult.h"

/// What people call the records that use such a row, or only those that hold this column of it.
static QString UsersOf(TClientDataSetBrowseShell &rows, const QVariant &key, const QString &column = {})
{
    const auto uses =
        SqlWork->GetConnection()->Select({"CALL _Record_Uses(?, ?, ?)", rows.GetMainTableName(),
                                          QVariant::fromValue(BuildSQLKeyCondition(rows.KeyFieldName, key)), column});
    QStringList places;
    for (int row = 0; row < uses->RowCount(); ++row)
        places += uses->Value(row, "caption").toString();
    return places.join(", ");
}

bool IsStored(const TClientDataSetBrowseShell &rows)
{
    return rows.GetDataSet()->State() != dsInsert && rows.GetDataSet()->UpdateStatus() != usInserted;
}

/// By which other records know the current row.
static QVariant StoredKey(const TClientDataSetBrowseShell &rows)
{
    QVariantList stored;
    for (const QString &field : rows.KeyFieldName.split(';'))
        stored += rows.FieldByName(field)->OldValue();
    return stored.size() == 1 ? stored.first() : stored;
}

void CheckUnused(TClientDataSetBrowseShell &rows, const QVariant &storedKey)
{
    const QString users = UsersOf(rows, storedKey);
    if (users.isEmpty())
        return;
    // It may be one of several that are to go.
    auto *const place = TPlaces::Find(rows.PlaceId);
    const QString name = place ? place->GetDisplayText(storedKey) : QString();
    throw EError((name.isEmpty() ? "Tej pozycji" : QString("Pozycji „%1”").arg(name)) +
                 " nie można usunąć, bo korzystają z niej inne dane:\n" + users);
}

void CheckUnused(TClientDataSetBrowseShell &rows)
{
    if (IsStored(rows))
        CheckUnused(rows, StoredKey(rows));
}

void CheckKeysKept(TClientDataSetBrowseShell &rows)
{
    if (!IsStored(rows))
        return;
    const QVariant stored = StoredKey(rows);
    for (const TField *const field : std::as_const(*rows.GetDataSet()).Fields())
        if (field->FieldKind() == fkData && field->Value() != field->OldValue())
            if (const QString users = UsersOf(rows, stored, field->FieldName()); !users.isEmpty())
                throw EError(
                    QString("Pola „%1” nie można już zmienić, bo według niego znajdują tę pozycję inne dane:\n%2")
                        .arg(field->DisplayLabel(), users));
}

std::function<void(TField *field)> KeptOnceUsed(const char *sql, const QString &refusal)
{
    return [=](TField *field) {
        const auto &row = static_cast<const TClientDataSet &>(*field->DataSet());
        if (field->Value() != field->OldValue() && row.UpdateStatus() != usInserted &&
            SqlWork->GetIntegerValue({sql, row["idn"]->OldValue()}))
            throw EError(refusal);
    };
}

std::function<void(TField *field)> OnlyOne(const QString &table, const QString &key, const TSqlText &among)
{
    return [=](TField *field) {
        const TSqlText others = "SELECT EXISTS (SELECT 1 FROM " + TSqlText::Name(table) + " WHERE " + among + " AND " +
                                TSqlText::Name(field->FieldName()) + TSqlText(" = ? AND NOT ", field->Value()) +
                                TSqlText::Name(key) + TSqlText(" <=> ?)", (*field->DataSet())[key]->OldValue());
        const TDataSet &rows = *field->DataSet();
        const QVariant twin = rows.Lookup(field->FieldName(), field->Value(), key); // it may not be saved yet
        if (field->Value() != field->OldValue() &&
            ((twin.isValid() && twin != rows[key]->Value()) || SqlWork->GetIntegerValue(others)))
            throw EError(QString("„%1” już jest w tym słowniku.").arg(field->AsString()));
    };
}
