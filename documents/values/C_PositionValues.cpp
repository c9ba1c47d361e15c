#include "C_PositionValues.h"

#include "masterdata/prices/C_Rounding.h"

const QStringList RecalcModeNames{"[NB CN-WN]", "[NB WN-CN]", "[NB WN-R]",    "[BN CN-WN]",
                                  "[BN WB-WN]", "[BN CB-WN]", "[NB WN-CNve]", "[BN CB-WN-POS]"};

TRecalcMode RecalcModeOf(int number)
{
    return number >= 0 && number < RecalcModeNames.size() ? TRecalcMode(number) : rmUnknown;
}

bool CountsFromGross(TRecalcMode mode)
{
    return mode == rmNetPriceViaGross || mode == rmGrossValue || mode == rmGrossPrice || mode == rmGrossPriceRounded;
}

const char *GivenFigure(TRecalcMode mode)
{
    switch (mode) {
    case rmNetValue:
    case rmNetValueDiscount:
    case rmNetValueAndVat:
        return "wartnetwal";
    case rmGrossValue:
        return "wartbrt";
    case rmGrossPrice:
    case rmGrossPriceRounded:
        return "cenabrt";
    default:
        return "cenanet";
    }
}

TRecalcMode ModeOfTyped(const QString &figure, TRecalcMode mode)
{
    static const struct
    {
        const char *Figure;
        std::initializer_list<TRecalcMode> Modes;
    } modes[]{{"cenanet", {rmNetPrice, rmNetValueDiscount, rmNetPriceViaGross}},
              {"wartnetWal", {rmNetValue, rmNetValueDiscount, rmNetValueAndVat}},
              {"wartvat", {rmNetValueAndVat}},
              {"rabat",
               {rmNetPrice, rmNetValue, rmNetPriceViaGross, rmGrossValue, rmGrossPrice, rmNetValueAndVat,
                rmGrossPriceRounded}},
              {"wartbrt", {rmGrossValue}},
              {"cenabrt", {rmGrossPrice, rmGrossPriceRounded}}};
    for (const auto &row : modes)
        if (figure.compare(QLatin1String(row.Figure), Qt::CaseInsensitive) == 0)
            return std::ranges::count(row.Modes, mode) ? mode : *row.Modes.begin();
    return mode;
}

namespace {

/// One calculation: its steps, and the order in which each mode takes them.
class TPositionCalculation : public TPositionValues
{
public:
    TPositionCalculation(TRecalcMode mode, const TPositionValues &given, const TCalcTerms &terms)
        : TPositionValues(given), FMode(mode), FTerms(terms)
    {
        if (ExchangeRate.IsZero())
            ExchangeRate = 1;
        Discount = RoundTo2(Discount);
        if (mode != rmUnknown) {
            DiscountedPriceFromPrice();
            RunMode();
        }
        HomeNetPrice = ExchangeRate == 1 ? NetPrice : AsMoney(NetPrice * ExchangeRate);
        DiscountAmount = RoundTo2(DiscountIn(NetValue));
        GrossDiscountAmount = RoundTo2(DiscountIn(GrossValue));
    }

private:
    void RunMode()
    {
        switch (FMode) {
        case rmNetPriceViaGross:
            GrossPrice = Quantity.IsZero() ? 0 : GrossPriceFromNet();
            GrossValueInCurrency = RoundTo2(GrossPrice * Quantity);
            ValuesFromGross(RoundTo2(GrossValueInCurrency * ExchangeRate));
            break;
        case rmGrossValue: {
            const TDecimal own = EnteredGrossValue - AcquisitionCost - DutyValue;
            GrossPrice = RoundTo2(Quotient(own, Quantity.IsZero() ? ExchangeRate : ExchangeRate * Quantity));
            GrossValueInCurrency = RoundTo2(Quotient(own, ExchangeRate));
            ValuesFromGross(own);
            PricesFromValues();
            break;
        }
        case rmGrossPrice:
        case rmGrossPriceRounded:
            FromGrossPrice();
            break;
        default:
            FromNet();
        }
    }

    void FromNet()
    {
        if (FMode == rmNetPrice || Quantity.IsZero()) {
            NetValueInCurrency = RoundTo2(DiscountedPrice * Quantity);
        } else {
            DiscountedPrice = Price(Quotient(EnteredNetValueInCurrency, Quantity));
            if (FMode == rmNetValueDiscount)
                Discount = NetPrice > 0 ? AsMoney(100 - Quotient(DiscountedPrice * 100, NetPrice)) : 0;
            else
                NetPrice = Discount > 0 && Discount < 100 ? PriceBeforeDiscount() : DiscountedPrice;
        }
        NetValue = RoundTo2(RoundTo2(NetValueInCurrency * ExchangeRate) + DutyValue + AcquisitionCost);
        if (FTerms.ChargesProductFee)
            NetValue += RoundTo2(ProductFee * Quantity);
        if (FMode != rmNetValueAndVat) {
            VatValue = RoundTo2((NetValue - AcquisitionCost) * VatRate); // the cost is not on the supplier's paper
            GrossValueInCurrency = RoundTo2(NetValueInCurrency * (1 + VatRate));
        }
        GrossValue = RoundTo2(NetValue + VatValue);
        GrossPrice = GrossPriceFromNet();
    }

    void FromGrossPrice()
    {
        const TDecimal exact = LessPercent(GrossPrice, Discount);
        GrossValueInCurrency = RoundTo2((FMode == rmGrossPriceRounded ? RoundTo2(exact) : exact) * Quantity);
        ValuesFromGross(RoundTo2(GrossValueInCurrency * ExchangeRate));
        PricesFromValues();
    }

    /// Only a price that is worked out is rounded; one that was typed counts as it is.
    void DiscountedPriceFromPrice()
    {
        const TDecimal own = CoPayment.IsZero() ? NetPrice : Price(LessPercent(NetPrice, CoPayment));
        DiscountedPrice = Discount.IsZero() ? own : Price(LessPercent(own, Discount));
    }

    /// Costs are no part of what is counted from gross: they raise it afterwards.
    void ValuesFromGross(const TDecimal &gross)
    {
        const TDecimal net = RoundTo2(Quotient(gross, 1 + VatRate)), costs = AcquisitionCost + DutyValue;
        NetValueInCurrency = RoundTo2(Quotient(net, ExchangeRate));
        VatValue = RoundTo2(gross - net);
        NetValue = net + costs;
        GrossValue = gross + costs;
    }

    void PricesFromValues()
    {
        if (!Quantity.IsZero())
            DiscountedPrice = RoundTo2(Quotient(NetValueInCurrency, Quantity));
        else if (!FTerms.IsCorrection)
            DiscountedPrice = 0;
        NetPrice = Discount == 100 ? DiscountedPrice : PriceBeforeDiscount();
    }

    TDecimal PriceBeforeDiscount() const { return Price(Quotient(DiscountedPrice * 100, 100 - Discount)); }
    TDecimal GrossPriceFromNet() const { return RoundTo2(DiscountedPrice * (1 + VatRate)); }
    TDecimal DiscountIn(const TDecimal &value) const
    {
        return Discount == 100 ? value : Quotient(value * Discount, 100 - Discount);
    }

    TDecimal Price(const TDecimal &value) const
    {
        const bool foreign = FTerms.ForeignCurrency || ExchangeRate != 1;
        return RoundToDecimals(foreign ? FTerms.ForeignPricePlaces : FTerms.HomePricePlaces, value);
    }

    const TRecalcMode FMode;
    const TCalcTerms FTerms;
};

} // namespace

TPositionValues CalcPositionValues(TRecalcMode mode, const TPositionValues &given, const TCalcTerms &terms)
{
    return TPositionCalculation(mode, given, terms);
}

TRecalcMode ModeByPrice(TRecalcMode mode, const TPositionValues &typed, const TCalcTerms &terms)
{
    const auto by = [&](TRecalcMode price) { return CalcPositionValues(price, typed, terms); };
    if ((mode == rmNetValue || mode == rmNetValueDiscount) &&
        by(rmNetPrice).NetValueInCurrency == typed.NetValueInCurrency)
        return rmNetPrice;
    if (mode == rmGrossValue && typed.ExchangeRate == 1)
        for (const TRecalcMode price : {rmGrossPrice, rmNetPrice}) // the gross one is that after the discount
            if (by(price).GrossValue == typed.GrossValue)
                return price;
    return mode;
}
