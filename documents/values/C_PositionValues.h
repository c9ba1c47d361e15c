#pragma once

#include <QStringList>

#include "platform/data/TDecimal.h"

/// Which value of a position the user gives; the others follow. The column "Rodzaj_Przeliczenia".
enum TRecalcMode {
    rmUnknown = -1,
    rmNetPrice,
    rmNetValue,         // the price follows
    rmNetValueDiscount, // the discount follows
    rmNetPriceViaGross, // as a till counts: the gross price first, the net value back from the gross one
    rmGrossValue,
    rmGrossPrice,
    rmNetValueAndVat,    // as on a supplier's invoice
    rmGrossPriceRounded, // the discounted gross price is rounded before it is multiplied
};

/// By TRecalcMode.
extern const QStringList RecalcModeNames;
TRecalcMode RecalcModeOf(int number);
/// The position is counted from its gross price or value, so that its gross value is what the customer was told.
bool CountsFromGross(TRecalcMode mode);
/// The name of the field from which the others follow.
const char *GivenFigure(TRecalcMode mode);
/// What becomes of a position's mode when somebody types that figure: the others follow from it.
TRecalcMode ModeOfTyped(const QString &figure, TRecalcMode mode);

/// The numbers of one position. Prices are in the document's currency, values in the home one, unless named otherwise.
struct TPositionValues
{
    // Given
    TDecimal Quantity;
    TDecimal CoPayment; // percent
    TDecimal VatRate;   // 0.23
    TDecimal ExchangeRate = 1;
    TDecimal AcquisitionCost, DutyValue;
    TDecimal ProductFee; // for one unit
    TDecimal EnteredNetValueInCurrency, EnteredGrossValue;
    // Given or worked out, as the mode says
    TDecimal NetPrice, GrossPrice;
    TDecimal Discount; // percent
    TDecimal NetValueInCurrency, VatValue;
    // Worked out
    TDecimal HomeNetPrice, DiscountedPrice;
    TDecimal NetValue, GrossValue, GrossValueInCurrency;
    TDecimal DiscountAmount, GrossDiscountAmount;
};

/// What the document and the company's settings add.
struct TCalcTerms
{
    bool IsCorrection = false;
    bool ForeignCurrency = false;
    int HomePricePlaces = 2, ForeignPricePlaces = 4;
    bool ChargesProductFee = false;
};

/// Brings all numbers into line with the one that the mode names. A rate of exchange of 0 counts as 1.
TPositionValues CalcPositionValues(TRecalcMode mode, const TPositionValues &given, const TCalcTerms &terms = {});

/// For another document, where a value was typed for as many goods as there were: a price that says the same holds for
/// more of them or fewer, too.
TRecalcMode ModeByPrice(TRecalcMode mode, const TPositionValues &typed, const TCalcTerms &terms);
