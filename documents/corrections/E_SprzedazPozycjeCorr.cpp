#include "E_SprzedazPozycjeCorr.h"

#include "C_KorektaPo.h"
#include "documents/sales/C_NgPoSprzed.h"
#include "documents/values/C_PositionValues.h"
#include "documents/vat/C_ShellVatTable.h"
#include "framework/data/Columns.h"
#include "framework/props/JClasses.h"
#include "masterdata/prices/D_VatRates.h"

static TCorrectionNames NamesWithSuffix()
{
    const auto named = [](const char *suffix) { return [suffix](const QString &field) { return field + suffix; }; };
    return {named("_Bylo"), named(""), named("Diff")};
}

TESprzedazPozycjeCorr::TESprzedazPozycjeCorr(TINgPoCOMSprzed &document)
    : TECorrectedPositions("ESprzedazPozycjeCorr", "Pozycje korekty", *document.Changes(), *document.GetNgDataSet(),
                           NamesWithSuffix()),
      FDocument(document), FChanges(*document.Changes()), FOpenedAt(document.GetPoDataSet()->SavePoint())
{
    AddPositionCommands();
}

void TESprzedazPozycjeCorr::Describe(TEditorPages &pages)
{
    pages.Head = {Text([this] { return FDocument["dotyczy"]->AsString(); }).Heading()};
    pages.Page("&2 Pozycje korekty", Column{Grid(DS(), Columns(FDocument.IsForeignCurrency())).Lines(6)}, Sums(),
               Row{WayOfCalculating()});
}

TECorrectedPositions::TTotal TESprzedazPozycjeCorr::Total() const
{
    const TVatRow total = VatTotals(VatTableOfChanges(FChanges.Corrected(), SumPositionChanges(*FChanges.GetDataSet()),
                                                      VatFromGross(*FDocument.GetNgDataSet()), VatRateOfIdnVat));
    return {total.Home.Net, total.Home.Vat, total.Home.Gross};
}

QStringList TESprzedazPozycjeCorr::EditableFigures() const
{
    static const QHash<int, QStringList> given{{rmNetPrice, {"cenanet"}},
                                               {rmNetValue, {"wartnetWal"}},
                                               {rmNetValueDiscount, {"cenanet", "wartnetWal"}},
                                               {rmNetPriceViaGross, {"cenanet"}},
                                               {rmGrossValue, {"wartbrt"}},
                                               {rmGrossPrice, {"cenabrt"}},
                                               {rmNetValueAndVat, {"wartnetWal", "wartvat"}},
                                               {rmGrossPriceRounded, {"cenabrt"}}};
    return given[FChanges["Rodzaj_Przeliczenia"]->AsInteger()];
}

bool TESprzedazPozycjeCorr::IsChanged() const
{
    return FChanges.IsChanged();
}

// Rows

bool TESprzedazPozycjeCorr::HasChanges() const
{
    return FDocument.GetPoDataSet()->SavePoint() != FOpenedAt || FChanges.GetDataSet()->Modified();
}

void TESprzedazPozycjeCorr::CancelUpdates()
{
    FChanges.CancelIfEditing();
    FDocument.GetPoDataSet()->SetSavePoint(FOpenedAt);
    FChanges.MergeDifferences();
}

bool TESprzedazPozycjeCorr::GetPresentEnabled(TGUIPresentType type) const
{
    return type == vptDelete ? HasPosition() : TECorrectedPositions::GetPresentEnabled(type);
}

void TESprzedazPozycjeCorr::DoDelete()
{
    FChanges.CancelIfEditing();
    Tables().first()->DeleteMarked([this] {
        if (!FChanges.IsChanged() ||
            DBScreenApp->AskYesNo("Pozycja nie jest wyzerowana. Czy napewno chcesz ją usunąć?", false))
            FChanges.DropCorrection();
    });
}

// Deliveries

bool TESprzedazPozycjeCorr::IssuesMore() const
{
    return FChanges.IssuesMore();
}

QString TESprzedazPozycjeCorr::Delivery()
{
    return FChanges.Delivery();
}

void TESprzedazPozycjeCorr::SetDelivery(const QString &delivery)
{
    FChanges.SetDelivery(delivery);
}
