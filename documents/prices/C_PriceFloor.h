#pragma once

#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/TDecimal.h"

class TDataSet;

// A sale must not go below the goods' minimum or purchase price, as the company has it. These warn the user and say
// false; what follows is the caller's business.

/// The price is that after the discount, in the home currency.
bool CheckSalePriceFloor(const QString &goods, const QString &symbol, int kind, const TDecimal &price);
/// Of all rows, the first that fails stays current.
bool CheckPositionsPriceFloor(TDataSet &positions, bool allRows);
