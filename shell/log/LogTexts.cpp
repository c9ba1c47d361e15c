#include "LogTexts.h"

#include "framework/data/Confidential.h"
#include "framework/data/TJClientDataSet.h"
#include "platform/data/Formats.h"
#include "platform/forms/TFormValue.h"

/// As a table shows it: by the column's own choices, or by a column that looks it up.
static std::optional<QString> NameInTables(const TField &field, const QVariant &value)
{
    const auto *const rows = qobject_cast<const TJClientDataSet *>(field.DataSet());
    if (const TFieldDefsItem *const known = rows ? rows->FieldDefs.FindFieldDef(field.FieldName()) : nullptr)
        for (const TChoice &choice : known->EditorOptions.Choices(field))
            if (PlainText(choice.Value) == PlainText(value))
                return choice.Text;
    for (const TField *const other : field.DataSet()->Fields()) {
        const TField::TLookup &lookup = other->Lookup();
        if (!lookup.DataSet || !lookup.DataSet->Active() ||
            lookup.KeyFields.compare(field.FieldName(), Qt::CaseInsensitive))
            continue;
        if (const QVariant name = lookup.DataSet->Lookup(lookup.LookupKeyFields, value, lookup.ResultField);
            name.isValid())
            return name.toString();
    }
    return {};
}

QString LogText(const TField &field, const QVariant &value)
{
    if (IsConfidential(field))
        return value.toString().isEmpty() ? QString() : QString("(poufne)");
    if (value.isNull() || field.DataType() == ftBlob)
        return value.toByteArray().isEmpty() ? QString() : QString("(%1 B)").arg(value.toByteArray().size());
    if (const auto name = NameInForms(field, value))
        return *name;
    if (const auto name = NameInTables(field, value))
        return *name;
    switch (field.DataType()) {
    case ftBoolean:
        return value.toBool() ? "Tak" : "Nie";
    case ftFloat:
    case ftCurrency:
    case ftFMTBcd:
        return FormatVariant("#,##0.00######", value); // a column's own format may round the change away
    default:
        return field.IsText() ? value.toString() : FormatVariant(field.DisplayFormat(), value);
    }
}
