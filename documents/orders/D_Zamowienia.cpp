#include "D_Zamowienia.h"

#include "documents/header/C_DocumentCurrency.h"
#include "documents/values/C_PositionFields.h"
#include "documents/values/C_PositionRules.h"
#include "platform/data/Formats.h"

static const TSetting<bool> PositionsTakeDueDate("Zamowienia", "Przepisywac_Terminrealizacji_Z_Naglowka", true);
static const TSetting<bool> ProductionTakesDueDate("Produkcja", "Przepisywac_Terminrealizacji_Z_Naglowka dla zlecen",
                                                   true);

TDZamowienia::TDZamowienia() : TDDokument(FOrder)
{
    connect(&FHeader, &TDataSource::DataChange, this, [this] {
        if (FOrder.HasRecords())
            for (const TField *const field :
                 FOrder.GetDataSet()->FieldList("idnmagazyn;magazynwys;terminrealizacji;rezerwacja;zamwpermn"))
                FFormer[field->FieldName()] = field->Value();
    });
    WireHeader();
    WirePositions();
}

bool TDZamowienia::NewDocument(const TNgTransact &start, IDocumentSource *source)
{
    FOrder.NewDoc = start;
    if (source)
        FOrder.SetSource(source);
    return FOrder.ActivateByState(omNew);
}

void TDZamowienia::WireHeader()
{
    FOrder.OnChange("KontrGUID", [this](TField *) {
        ContractorChanged();
        FOrder.RecalcHeaderTotals(); // he may have other prices
    });
    FOrder.OnChange("rodzaj2", [this](TField *) {
        SetZeroVatForExport(*FOrder.GetDataSet(), *FOrder.GetPoDataSet());
        FOrder.RecalcHeaderTotals();
    });
    FOrder.OnChange("waluta", [this](TField *) { HeaderCurrencyChanged(*FOrder.GetDataSet()); });
    FOrder.OnChange("kurs", [this](TField *) {
        NameTypedRate(*FOrder.GetDataSet());
        FOrder.RecalcHeaderTotals();
    });
    FOrder.OnChange("idnmagazyn", [this](TField *changed) {
        const int former = FFormer[changed->FieldName()].toInt();
        HandDownToPositions(*changed, "idnmagazyn");
        // Its goods leave from there, too, unless another one was chosen for that.
        if (FOrder.Kind().Kind != dkZamowienieWewnetrzne && FOrder["magazynwys"]->AsInteger() == former)
            FOrder.Set("magazynwys", changed->Value());
    });
    FOrder.OnChange("magazynwys", [this](TField *changed) {
        HandDownToPositions(*changed, "magazynwys");
        if (FOrder.Kind().Kind == dkZlecenieProdukcyjne && Positions().IsActive())
            Positions().ForEachPosition([this] {
                if (Positions()["MagTyp"]->AsInteger() == mtReceipt && Positions()["zrealizowano"]->AsDecimal() == 0)
                    ChooseWarehouse();
            });
    });
    FOrder.OnChange("terminrealizacji", [this](TField *changed) {
        if (FOrder.Kind().Kind == dkZlecenieProdukcyjne ? ProductionTakesDueDate() : PositionsTakeDueDate())
            HandDownToPositions(*changed, "terminrealizacji");
    });
    FOrder.OnChange("rezerwacja", [this](TField *changed) { HandDownToPositions(*changed, "reserve"); });
    FOrder.OnChange("zamwpermn", [this](TField *changed) { HandDownToPositions(*changed, "permanentne"); });
}

/// To those that said the same as the header. Goods that documents have moved already stay where they were ordered; a
/// new day is for what is still open.
void TDZamowienia::HandDownToPositions(const TField &changed, const char *field)
{
    if (!Positions().IsActive())
        return;
    const QVariant value = changed.Value(), former = FFormer[changed.FieldName()];
    Positions().ForEachPosition([&] {
        const TDecimal moved = Positions()["zrealizowano"]->AsDecimal();
        const bool follows = moved == 0 || (changed.IsDateOrTime() && moved < Positions()["ilosc"]->AsDecimal());
        if (follows && CompareValues(Positions()[field]->Value(), former) == 0)
            Positions().Set(field, value);
    });
}

/// What is made is received where the order is sent from, unless another warehouse was chosen for it.
void TDZamowienia::ChooseWarehouse()
{
    const bool isMade = Positions()["MagTyp"]->AsInteger() == mtReceipt;
    const QVariant source = FOrder["idnmagazyn"]->Value(), target = FOrder["magazynwys"]->Value();
    if (target.toInt() > 0 &&
        QVariantList{source, target, FFormer["magazynwys"]}.contains(Positions()["idnmagazyn"]->Value()))
        Positions().Set("idnmagazyn", isMade ? target : source);
}

void TDZamowienia::WirePositions()
{
    TShlZmPo &position = Positions();
    position.OnChange("idntowr", [this](TField *) { GoodsChanged(); });
    position.OnChange("MagTyp", [this](TField *) {
        if (FOrder.Kind().Kind == dkZlecenieProdukcyjne)
            ChooseWarehouse();
    });
    position.OnChange("TypSymbolow", [&](TField *) { position.FillContractorSymbol(); });
    position.OnChange("Rodzaj_Przeliczenia", [&](TField *) { KeepDiscount(*position.GetDataSet()); });
    position.OnChange("ilosc;cenanet;cenabrt;rabat;idnvat;kurs;wspolplatnosc;wartnetWal;wartvat;wartbrt;"
                      "oplata_produktowa;Rodzaj_Przeliczenia;waga_jedn;ilewopakowaniu",
                      [this](TField *) { FOrder.Pozycje().RecalcByRodzajPrzeliczenia(); });
}
