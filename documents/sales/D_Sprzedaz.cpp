#include "D_Sprzedaz.h"

#include "documents/values/C_PositionFields.h"
#include "documents/values/C_PositionRules.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"

TDSprzedaz::TDSprzedaz() : TDDokument(FDocument)
{
    WireHeader();
    WirePositions();
}

bool TDSprzedaz::NewDocument(const TNgTransact &start, IDocumentSource *source)
{
    FDocument.NewDoc = start;
    FDocument.SetSource(source);
    if (!FDocument.ActivateByState(omNew))
        return false;
    if (source)
        FDocument.RecalcHeaderTotals();
    return true;
}

// The header

void TDSprzedaz::WireHeader()
{
    FDocument.OnChange("KontrGUID", [this](TField *) {
        ContractorChanged();
        FDocument.RecalcHeaderTotals(); // he may have other prices
    });
    FDocument.OnChange("kurs", [this](TField *) { FDocument.RecalcHeaderTotals(); });
    FDocument.OnChange("rodzaj2", [this](TField *) {
        SetZeroVatForExport(*FDocument.GetDataSet(), *FDocument.GetPoDataSet());
        FDocument.RecalcHeaderTotals();
    });
    FDocument.OnChange("koszt_nabycia;wartclo;bezodliczen", [this](TField *) { FDocument.RecalcHeaderTotals(); });
}

// The positions

void TDSprzedaz::WirePositions()
{
    TShlEOpPo &position = Positions();
    position.OnChange("idntowr", [&](TField *) {
        GoodsChanged();
        position.TakeBooks();
    });
    position.OnChange("TypSymbolow", [&](TField *) { position.FillContractorSymbol(); });
    position.OnChange("ilosc;iloscjest;iloscbylo", [&](TField *field) { position.SyncStockTakingQuantities(*field); });
    position.OnChange("ilosc", [&](TField *) {
        if (!position.IsOwn()) // its value was typed on the delivery note
            PreferPriceOfStored(*position.GetDataSet());
    });
    position.OnChange("Rodzaj_Przeliczenia", [&](TField *) { KeepDiscount(*position.GetDataSet()); });
    position.OnChange("wartbrt", [this](TField *) { FDocument.Pozycje().GrossValueTyped(); });
    position.OnChange("ilosc;cenanet;cenabrt;rabat;idnvat;kurs;wspolplatnosc;wartnetWal;wartvat;wartbrt;koszt_nabycia;"
                      "wartclo;oplata_produktowa;Rodzaj_Przeliczenia;waga_jedn;ilewopakowaniu;przelicznik_jedn_pom",
                      [this](TField *) { FDocument.Pozycje().RecalcByRodzajPrzeliczenia(); });
    position.OnChange("stawkacla", [&](TField *) { CalcDutyValue(*position.GetDataSet()); });
    position.OnChange("idntowr;ilosc", [this](TField *) { WarnOfShortage(); });
}

void TDSprzedaz::WarnOfShortage()
{
    const TDocKindRec &kind = FDocument.Kind();
    const bool takes = kind.SubType == dtOrdinary && (kind.StockDir == sdIssue || kind.StockDir == sdTransfer);
    if (FDocument.Interactive && takes && !FDocument.IsInvoiceFromWZ())
        DBScreenApp->ShowWarning(
            CheckStockAvailability(*FDocument.GetPoDataSet(), FDocument["zmagazynu"]->AsInteger()));
}
