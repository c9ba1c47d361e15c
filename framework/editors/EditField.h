#pragma once

#include "framework/filters/TEditVariants.h"
#include "platform/forms/Form.h"

class TDataSet;

/// A field of those rows, edited in the way that stored definitions name. A kind without a control of its own gives an
/// empty text.
TFormElement EditField(TDataSet &values, const QString &name, const QString &caption, TEditVarItem::TEditDataType kind,
                       const TChoices &choices, int lines = 0);
