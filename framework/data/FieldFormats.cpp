#include "FieldFormats.h"

#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"

static const QString DisplayWhole = QStringLiteral("###,###,##0");

/// "#,##0.00 zł" is typed as "0.00".
static QString EditFormatOf(const QString &displayFormat)
{
    static const QRegularExpression places(QStringLiteral("\\.([0#]*)"));
    const QString decimals = places.match(FormatSections(displayFormat).first()).captured(1);
    return decimals.isEmpty() ? QStringLiteral("0") : "0." + decimals;
}

static bool HasDecimals(const TField *field)
{
    return field->DataType() == ftFMTBcd || field->DataType() == ftCurrency || field->DataType() == ftFloat;
}

TField *AddFloatField(TDataSet *dataSet, TFieldKind kind, const QString &name, const QString &label,
                      const QString &displayFormat, const QString &editFormat)
{
    if (TField *const known = dataSet->FindField(name))
        return HasDecimals(known) ? known : nullptr;
    auto *const field = new TFMTBCDField(dataSet);
    field->SetFieldName(name);
    field->SetFieldKind(kind);
    field->SetDisplayLabel(label);
    field->SetDisplayFormat(displayFormat);
    field->SetEditFormat(editFormat.isEmpty() ? EditFormatOf(displayFormat) : editFormat);
    field->SetDataSet(dataSet);
    return field;
}

QString FormatFloatDef(const QString &format, const TDecimal &value)
{
    return FormatNumber(format.isEmpty() ? DisplayWhole + ".00" : format, value);
}

QString FormatFieldFloat(const TField *field, const QString &format)
{
    return FormatFloatDef(format, field->AsDecimal());
}

QString FormatByDisplayField(const TField *valueField, const TField *displayField)
{
    if (!valueField || !displayField || !displayField->DataSet() || !displayField->DataSet()->Active())
        return {};
    if (valueField->DisplayFormat().isEmpty() && !valueField->OnGetText && displayField->IsNumeric())
        return FormatVariant(displayField->DisplayFormat(), valueField->Value());
    return valueField->DisplayText();
}

QString GetCurrencyFieldText(const TField *field, const QString &currencyCode)
{
    return FormatFieldFloat(field, field->DisplayFormat()) + ' ' + currencyCode;
}

QString GetPriceText(const TField *field, const TField *currency, const TField *unit)
{
    const QString text = currency ? GetCurrencyFieldText(field, currency->DisplayText()) : field->DisplayText();
    const QString unitName = unit ? unit->DisplayText() : QString();
    return unitName.isEmpty() ? text : text + '/' + unitName;
}

TDecimal FieldDelta(const TField *field)
{
    return field->AsDecimal() - ToDecimal(field->OldValue()).value_or(TDecimal());
}

void SetCurrencyIfChanged(TDataSet *dataSet, const QString &fieldName, const TDecimal &value)
{
    TField *const field = dataSet->FieldByName(fieldName);
    if (!field->IsNull() && field->AsDecimal() == value)
        return;
    if (!dataSet->IsEditing())
        dataSet->Edit();
    field->SetValue(QVariant::fromValue(value));
}
