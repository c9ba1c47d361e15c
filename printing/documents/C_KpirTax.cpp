#include "C_KpirTax.h"

#include "framework/props/TSetting.h"

static const char *const TaxScale = "Wolmar2003\\Progi_podatkowe_stawki_ZUS";

static const TSetting<TDecimal> TaxFreeAmount(TaxScale, "Kwota_wolna_od_podatku_roczna", TDecimal::FromUnits(53008, 2));
static const TSetting<TDecimal> FirstTaxThreshold(TaxScale, "I_prog_podatkowy", 0);
static const TSetting<TDecimal> SecondTaxThreshold(TaxScale, "II_prog_podatkowy", 0);
static const TSetting<TDecimal> BasicTaxRate(TaxScale, "Podstawowa_zaliczka_na_podatek", 19);
static const TSetting<TDecimal> TaxRateAboveFirst(TaxScale, "Procent_podatku_po_I_progu", 30);
static const TSetting<TDecimal> TaxRateAboveSecond(TaxScale, "Procent_podatku po_II_progu", 40);
static const TSetting<TDecimal> ReducedRateAboveFirst(TaxScale, "Zmniejszony_procent_podatku_po_I_progu", 19);
static const TSetting<TDecimal> ReducedRateAboveSecond(TaxScale, "Zmniejszony_procent_podatku_po_II_progu", 30);

TIncomeTaxScale TIncomeTaxScale::OfYear(int year)
{
    return {TaxFreeAmount.OfYear(year),         FirstTaxThreshold.OfYear(year),     SecondTaxThreshold.OfYear(year),
            BasicTaxRate.OfYear(year),          TaxRateAboveFirst.OfYear(year),     TaxRateAboveSecond.OfYear(year),
            ReducedRateAboveFirst.OfYear(year), ReducedRateAboveSecond.OfYear(year)};
}

TDecimal IncomeTaxRate(const TIncomeTaxScale &scale, bool reduced, const TDecimal &taxBase)
{
    if (taxBase > scale.SecondThreshold && taxBase > scale.FirstThreshold)
        return reduced ? scale.ReducedAboveSecond : scale.RateAboveSecond;
    if (taxBase > scale.FirstThreshold)
        return reduced ? scale.ReducedAboveFirst : scale.RateAboveFirst;
    return scale.BasicRate;
}

QHash<QString, TDecimal> ComputeKpirTax(const TIncomeTaxScale &scale, const TKpirYear &year)
{
    const auto percent = [](const TDecimal &amount, const TDecimal &rate) {
        return amount * rate * TDecimal::FromUnits(1, 2);
    };
    const TDecimal costs =
        year.OpeningStock + year.Purchases + year.IncidentalCosts + year.Expenses - year.ClosingStock;
    const TDecimal income = year.Revenue - costs, taxable = income - year.ExemptIncome,
                   base = taxable - year.SocialInsurance - year.Deductions, rate = IncomeTaxRate(scale, false, base);
    TDecimal tax;
    if (income > 0)
        tax = (base >= scale.FirstThreshold
                   ? percent(base - scale.FirstThreshold, rate) + percent(scale.FirstThreshold, scale.BasicRate)
                   : percent(base, rate)) -
              scale.TaxFree;
    const TDecimal due = tax - year.Reliefs;
    return {{"RemanentNaBO", year.OpeningStock},
            {"Zakupy", year.Purchases},
            {"KosztyUboczne", year.IncidentalCosts},
            {"RazemWydatki", year.Expenses},
            {"RemanentNaBZ", year.ClosingStock},
            {"Koszty", costs},
            {"Przychod", year.Revenue},
            {"Dochod", income},
            {"OkresoweZwolnienia", year.ExemptIncome},
            {"DochodPodlegaOpodat", taxable},
            {"ZUS", year.SocialInsurance},
            {"OdliczoneOdDochodu", year.Deductions},
            {"PodstawaObliczPodat", base},
            {"PodatekDochodowy", tax > 0 ? tax : TDecimal()},
            {"UlgiIObnizki", year.Reliefs},
            {"PodatekDochodowyLast", due > 0 ? due : TDecimal()}};
}
