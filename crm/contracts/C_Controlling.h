#pragma once

#include "platform/data/TDecimal.h"

/// The planned labour of a cost order: by hours at the company's rate, or by its cost.
struct TPlannedLabour
{
    bool ByCost = false;
    TDecimal Hours, HourlyRate, Cost;
};

/// What is paid on top of that labour, such as social insurance. It stands in the column of the way of valuation.
struct TLabourCharge
{
    TDecimal ByHours, ByCost;
    bool operator==(const TLabourCharge &) const = default;
};
TLabourCharge LabourCharge(const TPlannedLabour &labour, const TDecimal &percent);

TDecimal PurchaseCosts(const TDecimal &materials, const TDecimal &percent);
