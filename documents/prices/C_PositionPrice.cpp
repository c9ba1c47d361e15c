#include "C_PositionPrice.h"

#include "documents/values/C_PositionValues.h"
#include "documents/values/C_RowChanges.h"
#include "framework/props/JClasses.h"
#include "masterdata/settings/C_OPNGInfo.h"
#include "platform/data/EachRow.h"
#include "platform/data/TDataSet.h"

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
            .Currency = IntegerOrZero(header, "Waluta"),
            .RateTable = header["Idn_tab_kurs"]->AsInteger(),
            .PositionRate = positions["kurs"]->AsDecimal()};
}

void WritePrice(TDataSet &positions, const TPriceAnswer &answer, int kind)
{
    if (answer.Price) {
        const bool asTill = positions["Rodzaj_Przeliczenia"]->AsInteger() == rmNetPriceViaGross ||
                            ((kind == dkParagon || kind == dkRachunek) && OPNGInfo.DrukarkaFiskalna());
        PutValue(positions, "Rodzaj_Przeliczenia",
                 int(answer.Gross ? rmGrossPrice
                     : asTill     ? rmNetPriceViaGross
                                  : rmNetPrice));
        PutAmount(positions, answer.Gross ? "cenabrt" : "cenanet", *answer.Price);
    }
    if (positions.FindField("idncennik") && !answer.FromOffer)
        PutValue(positions, "idncennik", answer.PriceClass);
}

std::optional<TPriceAnswer> GetPositionPrice(const TPriceQuestion &question, bool inPositionsEditor, bool asksLater)
{
    for (const TPriceAnswer &price : PositionPrices(question))
        if (price.Condition.isEmpty() || !(inPositionsEditor || price.FromOffer) ||
            (!asksLater && DBScreenApp->AskYesNo(price.Condition)))
            return price;
    return {};
}

static void TakePrice(TDataSet &positions, const TDataSet &header, const TPriceAnswer &answer)
{
    WritePrice(positions, answer, header["rodzaj"]->AsInteger());
    PutAmount(positions, "Rabat", answer.Discount);
}

void ApplyPriceListPrice(TDataSet &positions, const TDataSet &header, const TPricingTerms &terms)
{
    if (!positions.Active() || positions["idntowr"]->AsString().isEmpty())
        return;
    const auto answer =
        GetPositionPrice(PriceQuestionOf(positions, header, terms), terms.InPositionsEditor, terms.AsksLater);
    TakePrice(positions, header, answer.value_or(TPriceAnswer()));
}

void AskForSpecialPrice(TDataSet &positions, const TDataSet &header)
{
    const auto answer = GetPositionPrice(PriceQuestionOf(positions, header), true);
    if (answer && !answer->Condition.isEmpty())
        TakePrice(positions, header, *answer);
}

void ReapplyPricesForContractor(TDataSet &positions, const TDataSet &header, const TPricingTerms &terms)
{
    ForEachRow(positions, [&] { ApplyPriceListPrice(positions, header, terms); });
}
