#include "C_NonDeductibleVat.h"

#include "masterdata/prices/C_Rounding.h"

TDecimal PercentOfVat(const TDecimal &vat, const TDecimal &percent)
{
    return RoundTo2(vat * percent * TDecimal::FromUnits(1, 2));
}

TDecimal NonDeductibleVat(const QList<TVatOfPosition> &positions)
{
    TDecimal sum;
    for (const auto &[vat, deduction] : positions)
        if (deduction >= 0 && deduction < int(std::size(DeductibleVat)))
            sum += vat * (100 - DeductibleVat[deduction]);
    return RoundTo2(sum * TDecimal::FromUnits(1, 2));
}
