#pragma once

#include <QList>

#include "platform/data/TDecimal.h"

// VAT on fuel and vehicles that a company may not deduct, or only in part. Nothing here reads the database.

/// The share of a position's VAT that can be deducted, in percent, by its column "odliczenieVAT".
inline constexpr int DeductibleVat[]{100, 50, 0, 75, 20};

/// The VAT of a position, and its "odliczenieVAT".
struct TVatOfPosition
{
    TDecimal Vat;
    int Deduction = 0;
};
/// What the positions leave undeducted, with two places.
TDecimal NonDeductibleVat(const QList<TVatOfPosition> &positions);
/// Part of the document's VAT.
TDecimal PercentOfVat(const TDecimal &vat, const TDecimal &percent);
