#include "D_Dokument.h"

#include "C_NgPo.h"
#include "documents/prices/C_PositionPrice.h"
#include "documents/values/C_PositionFields.h"
#include "documents/values/C_PositionRules.h"
#include "documents/values/C_PositionValues.h"
#include "framework/data/SqlWork.h"
#include "masterdata/contractors/C_PlacesKontrahent.h"
#include "platform/data/EError.h"
#include "platform/data/EachRow.h"

void TDDokument::AddPosition(const QString &goodsGUID, const TDecimal &quantity,
                             const std::optional<TDecimal> &netPrice)
{
    TShlPo &position = *FDocument.GetPoShell();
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

void TDDokument::ContractorChanged()
{
    if (FDocument["KontrGUID"]->AsString().isEmpty())
        return;
    const QString former = FDocument["kontrsymbol"]->AsString();
    // The limits of a document that the program issues are its caller's business.
    if (!FDocument.Kontrah.KontrGUIDChange(*FDocument.GetDataSet(), FDocument.Interactive))
        return;
    TShlPo &position = *FDocument.GetPoShell();
    // The former contractor's people go; a production order is for those of several customers.
    if (FDocument.Kind().Kind != dkZlecenieProdukcyjne)
        ForEachRow(*FDocument.GetPoDataSet(), [&] {
            if (const TField *const person = position.FindField("osobaGUID"); person && !person->AsString().isEmpty())
                position.Set("osobaGUID", "");
        });
    FDocument.SymbolType = FDocument.Kontrah.GetSymbolType();
    if (!FDocument.Interactive)
        return;
    TDataSet &header = *FDocument.GetDataSet(), &positions = *FDocument.GetPoDataSet();
    TDBPlacesKontrahent::ShowRemarks(header["KontrGUID"]->Value());
    if (!AgreesToNewPrices(header, positions,
                           header["kontrsymbol"]->AsString() == former ? ""
                           : NewPriceRetrieval                         ? "Przypisano lub zmieniono kontrahenta."
                                                                       : "Przypisano kontrahenta lub się on zmienił"))
        return;
    NewPriceRetrieval ? FServerPrices.RecalcForContractor(positions, header)
                      : ReapplyPricesForContractor(positions, header, PricingTerms());
}

TPricingTerms TDDokument::PricingTerms() const
{
    TPricingTerms terms = PricingTermsOf(*FDocument.GetDataSet(), FDocument.Interactive);
    terms.AsksLater = FDocument.GetPoShell()->AsksLater;
    return terms;
}

/// An order, a delivery, a recipe and serial numbers of the former goods say nothing of others.
static void ForgetFormerGoods(TShlPo &position)
{
    static const std::pair<const char *, const char *> ofGoods[]{
        {"GUIDzm", "SELECT _Is_Ordered_Goods(?, ?)"},
        {"GUID_ZmPo_MM", "SELECT _Is_Ordered_Goods(?, ?)"},
        {"GUID_dostawy", "SELECT COUNT(*) FROM oppo WHERE GUID = ? AND idntowr = ?"},
        {"RecepturaGUID", "SELECT COUNT(*) FROM rcpo WHERE idnNG = ? AND IdnTowr = ? AND przychod <> 0"}};
    for (const auto &[name, count] : ofGoods)
        if (const TField *const named = position.FindField(name);
            named && !named->AsString().isEmpty() &&
            SqlWork->GetIntegerValue({count, named->Value(), position["idntowr"]->Value()}) == 0) {
            position.Set(name, "");
            position.SetIfThere("iloscdo", 0); // so many were due of them
        }
    if (position.GetDataSet()->State() == dsEdit) // a new one may have got its own already
        position.SetIfThere("nrseryjny", "");
}

void TDDokument::GoodsChanged()
{
    TShlPo &position = *FDocument.GetPoShell();
    if (position["idntowr"]->AsString().isEmpty())
        return;
    if (!position.LoadGoods())
        throw EError("Nie ma takiego towaru.");
    ForgetFormerGoods(position);
    if (position["TypSymbolow"]->AsInteger() != 0)
        position.FillContractorSymbol();
    AdjustPositionVat(*FDocument.GetDataSet(), *position.GetDataSet());
    // What other goods cost must not stay where these have no price.
    CountFromPrice(*position.GetDataSet());
    position.Set("cenabrt", 0);
    position.Set("cenanet", 0);
    if (position.BringsPrice)
        return;
    if (NewPriceRetrieval)
        FServerPrices.CalculateGuarded(*position.GetDataSet(), *FDocument.GetDataSet());
    else
        ApplyPriceListPrice(*position.GetDataSet(), *FDocument.GetDataSet(), PricingTerms());
}
