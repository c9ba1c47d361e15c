#include "C_PositionPrice.h"

#include "documents/settings/C_OPNGInfo.h"
#include "documents/values/C_PositionValues.h"
#include "documents/values/C_Rounding.h"
#include "documents/vat/D_VatRates.h"
#include "framework/data/JDB.h"
#include "framework/props/JClasses.h"
#include "platform/data/TDataSet.h"

static int IntegerIfThere(const TDataSet &rows, const char *name)
{
    const TField *const field = rows.FindField(name);
    return field ? field->AsInteger() : 0;
}

TPricingTerms PricingTermsOf(const TDataSet &header, bool inPositionsEditor)
{
    const int priceClass = header["kontrklasacenowa"]->AsInteger();
    return {.SalePrices = UsesSalePrices(DocKinds(header["rodzaj"]->AsInteger()), priceClass),
            .AkwizytorGUID = header["AkwizytorGUID"]->AsString(),
            .KontrPriceClass = priceClass,
            .KontrDiscount = header["kontrrabat"]->AsDecimal(),
            .InPositionsEditor = inPositionsEditor};
}

TPriceQuestion PriceQuestionOf(const TDataSet &positions, const TDataSet &header)
{
    return PriceQuestionOf(positions, header, PricingTermsOf(header));
}

TPriceQuestion PriceQuestionOf(const TDataSet &positions, const TDataSet &header, const TPricingTerms &terms)
{
    const int kind = header["rodzaj"]->AsInteger();
    // An order is priced for the day of its delivery.
    const bool ordered = kind == dkZamowienieOdbiorcy || kind == dkZamowienieEksportowe;
    const QDate delivery = ordered ? positions["terminrealizacji"]->AsDate() : QDate();
    return {.SalePrices = terms.SalePrices,
            .Kind = positions["rodzaj"]->AsInteger(),
            .Date = delivery.isValid() ? delivery : header["datawystaw"]->AsDate(),
            .Goods = positions["idntowr"]->AsString(),
            .KontrGUID = header["KontrGUID"]->AsString(),
            .AkwizytorGUID = terms.AkwizytorGUID,
            .PriceClass = terms.KontrPriceClass,
            .Discount = terms.KontrDiscount,
            .Currency = IntegerIfThere(header, "Waluta"),
            .RateTable = header["Idn_tab_kurs"]->AsInteger(),
            .PositionRate = positions["kurs"]->AsDecimal()};
}

/// The calculator starts from one of the two prices and would overwrite the other, so that one is always written.
static void WritePositionPrice(TDataSet &positions, const TDecimal &price, bool gross, bool foreign)
{
    const int mode = IntegerIfThere(positions, "Rodzaj_Przeliczenia");
    const bool startsFromGross = mode == rmGrossPrice || mode == rmGrossPriceRounded;
    positions[gross ? "CenaBrt" : "CenaNet"]->SetValue(QVariant::fromValue(price));
    if (gross == startsFromGross)
        return;
    const TDecimal withVat = 1 + VatRateOfIdnVat(positions["idnvat"]->AsInteger());
    const int places = foreign ? OPNGInfo.CenyPrecisionWalutowe() : OPNGInfo.CenyPrecision();
    const TDecimal other = gross ? RoundToDecimals(places, Quotient(price, withVat)) : RoundTo2(price * withVat);
    positions[gross ? "CenaNet" : "CenaBrt"]->SetValue(QVariant::fromValue(other));
}

void ApplyPriceListPrice(TDataSet &positions, const TDataSet &header, const TPricingTerms &terms)
{
    if (!positions.Active() || positions["idntowr"]->AsString().isEmpty())
        return;
    const TPriceQuestion question = PriceQuestionOf(positions, header, terms);
    const TPriceAnswer answer = GetPositionPrice(question, terms.InPositionsEditor);
    if (!positions.IsEditing())
        positions.Edit();
    if (answer.Price)
        WritePositionPrice(positions, *answer.Price, answer.Gross, question.Currency > 0);
    positions["Rabat"]->SetValue(QVariant::fromValue(answer.Discount));
    if (TField *const priceClass = positions.FindField("idncennik"); priceClass && !answer.FromOffer)
        priceClass->SetValue(answer.PriceClass);
}

bool AgreesToNewPrices(const TDataSet &positions, const TDataSet &header, const QString &question)
{
    const TDocKindRec &kind = DocKinds(header["rodzaj"]->AsInteger());
    if (DataSetIsEmpty(&positions) || kind.StockDir == sdReceipt || kind.Kind == dkZlecenieProdukcyjne)
        return false;
    // An invoice made from delivery notes keeps their prices.
    if (IntegerIfThere(header, "fvrudowz") == 0)
        return DBScreenApp->AskYesNo(question + "\nCzy przeliczyć dla niego ceny?");
    DBScreenApp->ShowWarning("Zmienił się kontrahent\nCeny nie zostaną przeliczone");
    return false;
}

void ReapplyPricesForContractor(TDataSet &positions, const TDataSet &header, const TPricingTerms &terms)
{
    if (!AgreesToNewPrices(positions, header, "Przypisano kontrahenta lub się on zmienił"))
        return;
    const TDataSetPosition position(&positions);
    for (positions.First(); !positions.Eof(); positions.Next())
        ApplyPriceListPrice(positions, header, terms);
}
