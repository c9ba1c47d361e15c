#include "D_Sprzedaz.h"

#include "documents/values/C_PositionValues.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "masterdata/prices/C_PositionPrice.h"
#include "platform/data/EError.h"

TDSprzedaz::TDSprzedaz()
{
    WireHeader();
    WirePositions();
}

bool TDSprzedaz::NewDocument(const TNgTransact &start)
{
    FDocument.NewDoc = start;
    return FDocument.ActivateByState(omNew);
}

void TDSprzedaz::AddPosition(const QString &goodsGUID, const TDecimal &quantity,
                             const std::optional<TDecimal> &netPrice)
{
    TShlEOpPo &position = Positions();
    position.Append();
    QScopeGuard drop([&] { position.CancelIfEditing(); });
    position.Set("idntowr", goodsGUID);
    position.Set("ilosc", quantity);
    if (netPrice) {
        if (position["Rodzaj_Przeliczenia"]->AsInteger() != rmNetPriceViaGross)
            position.Set("Rodzaj_Przeliczenia", int(rmNetPrice));
        position.Set("rabat", 0);
        position.Set("cenanet", *netPrice);
    }
    position.Post();
}

// The header

void TDSprzedaz::WireHeader()
{
    FDocument.OnChange("KontrGUID", [this](TField *) { ContractorChanged(); });
    FDocument.OnChange("sposobplatn;datawystaw", [this](TField *) { UpdateDueDate(); });
    FDocument.OnChange("dataplatnosci", [this](TField *) { FDocument.SetExpectedPaymentDate("dataplatnosci"); });
    FDocument.OnChange("datawplywu;datasprzed;korekta_data_potw", [this](TField *) { FDocument.InitVatDate(); });
    FDocument.OnChange("koszt_nabycia;wartclo", [this](TField *) { FDocument.RecalcHeaderTotals(); });
}

void TDSprzedaz::ContractorChanged()
{
    // contractor: his sub-operation takes the place of this copy
    CopyFieldsFromTableRow(
        FDocument.GetDataSet(), "kontrah", "GUID", FDocument["KontrGUID"]->Value(),
        "idn;Symbol;Nazwa;nip;PlatnikGUID;klasacenowa;rabat;sposplat",
        "kontridn;kontrsymbol;kontrnazwa;kontrnip;platnikGUID;kontrklasacenowa;kontrrabat;sposobplatn");
    if (FDocument.Interactive)
        ReapplyPricesForContractor(*FDocument.GetPoDataSet(), *FDocument.GetDataSet(), PricingTerms());
}

void TDSprzedaz::UpdateDueDate()
{
    const int days =
        SqlWork->GetIntegerValue({"SELECT dni FROM platnosc WHERE idn = ?", FDocument["sposobplatn"]->AsInteger()});
    FDocument.Set("dataplatnosci", FDocument["datawystaw"]->AsDate().addDays(days));
}

// The positions

void TDSprzedaz::WirePositions()
{
    TShlEOpPo &position = Positions();
    position.OnChange("idntowr", [this](TField *) { GoodsChanged(); });
    position.OnChange("TypSymbolow", [&](TField *) { position.FillContractorSymbol(); });
    position.OnChange("ilosc;iloscjest;iloscbylo", [&](TField *field) { position.SyncStockTakingQuantities(*field); });
    position.OnChange("ilosc;cenanet;cenabrt;rabat;idnvat;kurs;wspolplatnosc;wartnetWal;wartvat;wartbrt;koszt_nabycia;"
                      "wartclo;oplata_produktowa;Rodzaj_Przeliczenia;waga_jedn;ilewopakowaniu;przelicznik_jedn_pom",
                      [this](TField *) { FDocument.Pozycje().RecalcByRodzajPrzeliczenia(); });
}

TPricingTerms TDSprzedaz::PricingTerms() const
{
    const int priceClass = FDocument["kontrklasacenowa"]->AsInteger();
    return {.SalePrices = UsesSalePrices(FDocument.Kind(), priceClass),
            .AkwizytorGUID = FDocument["AkwizytorGUID"]->AsString(),
            .KontrPriceClass = priceClass,
            .KontrDiscount = FDocument["kontrrabat"]->AsDecimal(),
            .InPositionsEditor = FDocument.Interactive};
}

void TDSprzedaz::GoodsChanged()
{
    TShlEOpPo &position = Positions();
    if (position["idntowr"]->AsString().isEmpty())
        return;
    if (!position.LoadGoods())
        throw EError("Nie ma takiego towaru.");
    if (position["TypSymbolow"]->AsInteger() != 0)
        position.FillContractorSymbol();
    // The price of other goods must not stay where these have none.
    position.Set("cenabrt", 0);
    position.Set("cenanet", 0);
    ApplyPriceListPrice(*position.GetDataSet(), *FDocument.GetDataSet(), PricingTerms());
}
