#include "LogTexts.h"

#include "framework/data/Confidential.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"

QString LogText(const TField &field, const QVariant &value)
{
    if (IsConfidential(field))
        return value.toString().isEmpty() ? QString() : QString("(poufne)");
    if (value.isNull() || field.DataType() == ftBlob)
        return value.toByteArray().isEmpty() ? QString() : QString("(%1 B)").arg(value.toByteArray().size());
    if (const auto name = field.DataSet()->NameOf(field, value))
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
