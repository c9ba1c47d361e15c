#pragma once

#include <functional>

#include "platform/data/TDataSet.h"
#include "platform/data/TDecimal.h"

// How rules write their answers into rows.

/// Edits the row only when the value is another, so that a rule run twice leaves nothing to be saved.
void PutValue(TDataSet &rows, const QString &field, const QVariant &value);
inline void PutAmount(TDataSet &rows, const QString &field, const TDecimal &value)
{
    PutValue(rows, field, QVariant::fromValue(value));
}

/// Posts what was changed, unless somebody was editing the row already.
void ChangeRow(TDataSet &rows, const std::function<void()> &change);
/// Posts each. The cursor comes back to where it was.
void ChangeEveryRow(TDataSet &rows, const std::function<void()> &change);

/// For columns that only some tables have: 0 without them.
int IntegerOrZero(const TDataSet &rows, const QString &field);
TDecimal AmountOrZero(const TDataSet &rows, const QString &field);
