#include "C_Controlling.h"

static TDecimal PercentOfAmount(const TDecimal &amount, const TDecimal &percent)
{
    return (amount * percent * TDecimal::FromUnits(1, 2)).Rounded(4);
}

TLabourCharge LabourCharge(const TPlannedLabour &labour, const TDecimal &percent)
{
    if (labour.ByCost)
        return {.ByCost = PercentOfAmount(labour.Cost, percent)};
    return {.ByHours = PercentOfAmount(labour.Hours * labour.HourlyRate, percent)};
}

TDecimal PurchaseCosts(const TDecimal &materials, const TDecimal &percent)
{
    return PercentOfAmount(materials, percent);
}
