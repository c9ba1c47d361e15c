#include "C_RowChanges.h"

#include "framework/data/JDB.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"

void PutValue(TDataSet &rows, const QString &field, const QVariant &value)
{
    TField *const target = rows[field];
    const bool same =
        target->IsText() ? target->AsString() == value.toString() : CompareValues(target->Value(), value) == 0;
    if (same)
        return;
    DataSetEditIfNeeded(&rows);
    target->SetValue(value);
}

void ChangeRow(TDataSet &rows, const std::function<void()> &change)
{
    const bool wasEditing = rows.IsEditing();
    change();
    if (!wasEditing)
        DataSetPostIfEditing(&rows);
}

void ChangeEveryRow(TDataSet &rows, const std::function<void()> &change)
{
    ForEachRow(rows, change);
}

int IntegerOrZero(const TDataSet &rows, const QString &field)
{
    const TField *const found = rows.FindField(field);
    return found ? found->AsInteger() : 0;
}

TDecimal AmountOrZero(const TDataSet &rows, const QString &field)
{
    const TField *const found = rows.FindField(field);
    return found ? found->AsDecimal() : 0;
}
