#pragma once

#include "framework/data/TLookupSql.h"

/// Guards what labour and energy cost, and the resources that these are.
inline constexpr char RatesRight[] = "PR_SKLADNIKI";

namespace Lookups {
extern const TLookupSql LabourRates;
}
