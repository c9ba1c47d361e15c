#include "C_KpirTax.h"

#include "framework/data/SqlWork.h"
#include "framework/props/TSetting.h"
#include "framework/props/Values.h"
#include "platform/data/Formats.h"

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

QString TIncomeTaxScale::Text() const
{
    const auto percent = [](const TDecimal &rate) { return FormatNumber("0.##", rate) + " %"; };
    const auto amount = [](const TDecimal &money) { return FormatNumber("#,##0.00", money) + " zł"; };
    QString text = percent(BasicRate);
    for (const auto &[threshold, rate] :
         {std::pair(FirstThreshold, RateAboveFirst), {SecondThreshold, RateAboveSecond}})
        if (threshold > 0)
            text += ", powyżej " + amount(threshold) + " " + percent(rate);
    return text + ", kwota zmniejszająca podatek " + amount(TaxFree);
}

TDecimal IncomeTaxRate(const TIncomeTaxScale &scale, bool reduced, const TDecimal &taxBase)
{
    const auto isAbove = [&](const TDecimal &threshold) { return threshold > 0 && taxBase > threshold; };
    if (isAbove(scale.SecondThreshold) && taxBase > scale.FirstThreshold)
        return reduced ? scale.ReducedAboveSecond : scale.RateAboveSecond;
    if (isAbove(scale.FirstThreshold))
        return reduced ? scale.ReducedAboveFirst : scale.RateAboveFirst;
    return scale.BasicRate;
}

TKpirYear TKpirYear::Read(int year)
{
    const auto valuesOf = [](int one) {
        return SqlWork->GetRowValues(
            {"SELECT wart_Remanent_na_BO, wart_Remanent_na_BZ, wart_Zwolnienia_okres, wart_ZUS, wart_Odliczenia, "
             "wart_Ulgi FROM fk_lata WHERE rok = ?",
             one});
    };
    const QVariantList own = valuesOf(year);
    const auto amount = [](const QVariantList &row, int column) { return ToDecimal(row.value(column)).value_or(0); };
    const TDecimal opening = amount(own, 0);
    return {.OpeningStock = opening.IsZero() ? amount(valuesOf(year - 1), 1) : opening,
            .ClosingStock = amount(own, 1),
            .ExemptIncome = amount(own, 2),
            .SocialInsurance = amount(own, 3),
            .Deductions = amount(own, 4),
            .Reliefs = amount(own, 5)};
}

void TKpirYear::Save(int year) const
{
    SqlWork->ExecSQL(
        {"INSERT INTO fk_lata (rok, data_od, data_do, wart_Remanent_na_BO, wart_Remanent_na_BZ, wart_Zwolnienia_okres, "
         "wart_ZUS, wart_Odliczenia, wart_Ulgi) VALUES (?, MAKEDATE(?, 1), MAKEDATE(? + 1, 1) - INTERVAL 1 DAY, ?, ?, "
         "?, ?, ?, ?) ON DUPLICATE KEY UPDATE wart_Remanent_na_BO = VALUES(wart_Remanent_na_BO), "
         "wart_Remanent_na_BZ = VALUES(wart_Remanent_na_BZ), wart_Zwolnienia_okres = VALUES(wart_Zwolnienia_okres), "
         "wart_ZUS = VALUES(wart_ZUS), wart_Odliczenia = VALUES(wart_Odliczenia), wart_Ulgi = VALUES(wart_Ulgi)",
         year, year, year, OpeningStock, ClosingStock, ExemptIncome, SocialInsurance, Deductions, Reliefs});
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
