#include "C_ShlOperacje.h"

#include <QScopedValueRollback>

#include "documents/values/C_RowChanges.h"
#include "framework/data/JDB.h"

void TShlOperacje::Set(const QString &field, const QVariant &value)
{
    PutValue(*GetDataSet(), field, value);
}

void TShlOperacje::SetIfThere(const QString &field, const QVariant &value)
{
    if (FindField(field))
        Set(field, value);
}

void TShlOperacje::AppendCopy(const QString &leftOut)
{
    const TDataSet &row = *GetDataSet();
    QList<std::pair<QString, QVariant>> values;
    const QStringList without = leftOut.split(u';') + QStringList{"idn", "GUID", "lp"};
    for (const TField *const field : row.Fields())
        if (field->FieldKind() == fkData && !without.contains(field->FieldName(), Qt::CaseInsensitive))
            values.emplace_back(field->FieldName(), field->Value());
    Append();
    WriteUnheard([&] {
        for (const auto &[field, value] : std::as_const(values))
            Set(field, value);
    });
}

void TShlOperacje::OnChange(const QString &fields, const TFieldHandler &handler)
{
    FHandlers.append({fields, handler});
}

void TShlOperacje::WriteUnheard(const std::function<void()> &write)
{
    const QScopedValueRollback unheard(FUnheard, true);
    write();
}

void TShlOperacje::NewRecordHook()
{
    WriteUnheard([this] {
        TDBAppShellModify::NewRecordHook();
        NewRecord();
    });
}

void TShlOperacje::CreateExtraFields()
{
    for (const auto &[names, handler] : std::as_const(FHandlers))
        for (TField *const field : GetDataSet()->FieldList(names))
            field->OnChange = [this, before = field->OnChange, handler = handler](TField *changed) {
                if (before)
                    before(changed);
                if (!FUnheard)
                    handler(changed);
            };
}

void TShlOperacje::LeaveToServer(const QString &fields)
{
    for (TField *const field : GetDataSet()->FieldList(fields))
        field->SetProviderFlags({});
}

TField *TShlOperacje::AddCalcField(const QString &name, TFieldType type, const QString &label)
{
    if (TField *const declared = FindField(name))
        return declared;
    auto *const field = new TField(type);
    AddDataSetField(field, GetDataSet(), name, fkCalculated, {}, label);
    field->SetVisible(false);
    return field;
}
