#pragma once

#include "platform/data/TDecimal.h"

/// Halves go away from zero, and the first digit dropped decides alone: 1.2349 is 1.23. What lies more than six places
/// further is the noise of a division and is settled first. The server's _Round_To does the same.
inline TDecimal RoundToDecimals(int places, const TDecimal &value)
{
    return value.Rounded(places + 6).Rounded(places);
}

inline TDecimal RoundTo2(const TDecimal &value)
{
    return RoundToDecimals(2, value);
}

/// A result on its way to another: four places, halves to the even one, so that they lean to neither side.
inline TDecimal AsMoney(const TDecimal &value)
{
    const TDecimal cut = value.Truncated(4);
    const bool half = (value - cut).Abs() == TDecimal::FromUnits(5, 5);
    return half ? value.DividedBy(2, 4) * 2 : value.Rounded(4);
}

/// With more places than any of these roundings looks at.
inline TDecimal Quotient(const TDecimal &dividend, const TDecimal &divisor)
{
    return dividend.DividedBy(divisor, 14);
}

/// What a discount leaves, exactly.
inline TDecimal LessPercent(const TDecimal &amount, const TDecimal &percent)
{
    return amount * (100 - percent) * TDecimal::FromUnits(1, 2);
}
