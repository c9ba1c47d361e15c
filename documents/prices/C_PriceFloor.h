#pragma once

#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/TDecimal.h"

class TDataSet;

// A sale must not go below the goods' minimum or purchase price, as the company has it. These say what the clerk is to
// be warned of; nothing when the price keeps to it.

/// The price is that after the discount, in the home currency.
QString CheckSalePriceFloor(const QString &goods, const QString &symbol, int kind, const TDecimal &price);
/// Checks the current row or all; the first that fails stays current. The kind is the document's: a position that was
/// counted gets its own one only when it is saved.
QString CheckPositionsPriceFloor(TDataSet &positions, int kind, bool allRows);
