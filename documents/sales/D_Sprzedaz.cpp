#include "D_Sprzedaz.h"

#include "documents/header/C_DocumentCurrency.h"
#include "documents/values/C_PositionRules.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"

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
    FDocument.OnChange("KontrGUID", [this](TField *) { ContractorChanged(); });
    FDocument.OnChange("sposobplatn;datawystaw", [this](TField *) { UpdateDueDate(); });
    FDocument.OnChange("datawystaw", [this](TField *) { FollowDayWithRate(); });
    FDocument.OnChange("dataplatnosci", [this](TField *) { FDocument.SetExpectedPaymentDate("dataplatnosci"); });
    FDocument.OnChange("datawplywu;datasprzed;korekta_data_potw",
                       [this](TField *date) { FDocument.FollowWithVatDate(*date); });
    FDocument.OnChange("Waluta", [this](TField *) { HeaderCurrencyChanged(*FDocument.GetDataSet()); });
    FDocument.OnChange("kurs", [this](TField *) { RateChanged(); });
    FDocument.OnChange("rodzaj2",
                       [this](TField *) { SetZeroVatForExport(*FDocument.GetDataSet(), *FDocument.GetPoDataSet()); });
    FDocument.OnChange("koszt_nabycia;wartclo;bezodliczen", [this](TField *) { FDocument.RecalcHeaderTotals(); });
}

void TDSprzedaz::RateChanged()
{
    if (FDocument["Waluta_rozliczen"]->AsInteger() == FDocument["Waluta"]->AsInteger())
        FDocument.Set("kurs_rozliczen", FDocument["kurs"]->Value());
    FDocument.RecalcHeaderTotals();
}

/// Only a published rate: one that was typed, taken over from another document or paid at already stays.
void TDSprzedaz::FollowDayWithRate()
{
    if (FDocument.Interactive && !FDocument["tabela_kursow"]->AsString().isEmpty() &&
        !FDocument["datawystaw"]->IsNull() && !FDocument.IsCorrection() && !FDocument.IsInvoiceFromWZ() &&
        FDocument["CRozliczone"]->AsDecimal() == 0)
        TakePublishedRate(*FDocument.GetDataSet());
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
    position.OnChange("stawkacla", [&](TField *) { CalcDutyValue(*position.GetDataSet()); });
    position.OnChange("idntowr;ilosc", [this](TField *) { WarnOfShortage(); });
}

void TDSprzedaz::WarnOfShortage()
{
    const TDocKindRec &kind = FDocument.Kind();
    const bool takes = kind.SubType == dtOrdinary && (kind.StockDir == sdIssue || kind.StockDir == sdTransfer);
    if (FDocument.Interactive && takes && !FDocument.IsInvoiceFromWZ())
        CheckStockAvailability(*FDocument.GetPoDataSet(), FDocument["zmagazynu"]->AsInteger());
}
