#pragma once

#include <QString>

#include "platform/data/TDecimal.h"
#include "platform/data/TField.h"

class TDataSet;

// Fields that business code adds, and formats that it gives them at run time.

/// A number field with exact decimals, last in order. One of that name that is there already is returned as it is; null
/// when it is no such field. Without an edit format it is the display format's number without its texts.
TField *AddFloatField(TDataSet *dataSet, TFieldKind kind, const QString &name, const QString &label,
                      const QString &displayFormat, const QString &editFormat = {});

/// A number by its format; without one grouped, with hundredths.
QString FormatFloatDef(const QString &format, const TDecimal &value);
QString FormatFieldFloat(const TField *field, const QString &format);
/// A sum as the column it stands below shows numbers, unless it has a text of its own.
QString FormatByDisplayField(const TField *valueField, const TField *displayField);
/// "12,50 PLN"
QString GetCurrencyFieldText(const TField *field, const QString &currencyCode);
/// "12,50 PLN/kg"; currency and unit may be null.
QString GetPriceText(const TField *field, const TField *currency, const TField *unit);

/// The current value less that before the changes not yet applied; none counts as 0.
TDecimal FieldDelta(const TField *field);
/// Writes an amount only when it is another one, so that an equal one leaves the row unchanged.
void SetCurrencyIfChanged(TDataSet *dataSet, const QString &fieldName, const TDecimal &value);
