#pragma once

#include "C_Turnover.h"
#include "masterdata/registers/C_Register.h"

// The columns of the goods turnover. Beside PO, NG and TW its SELECT knows the invoice that a position is settled in as
// NG1, the contractor as K and the cost order as ZL.

/// The columns that are always read, each with its expression, in the order shown.
std::vector<TRareColumn> MainTurnoverColumns(const TTurnoverSides &sides);
/// The columns that are hidden at first, and the same for every view and user.
std::vector<TRareColumn> RareTurnoverColumns();
/// A document's kind, shown by its name.
TColumnDef KindColumn(const QString &name, const QString &label);
