#pragma once

#include "framework/data/TLookupSql.h"

class TField;

/// Guards what labour and energy cost, and the resources that these are.
inline constexpr char RatesRight[] = "PR_SKLADNIKI";

namespace Lookups {
extern const TLookupSql LabourRates;
}

/// What it costs goes into the first of these fields of its row, what is added to that into the second. Whoever has
/// typed an amount of his own keeps it, whichever of them he has begun with.
void TakeAmountsOfRate(const TField &rate, const QStringList &fields);
