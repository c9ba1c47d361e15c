#include "E_prSpedycja.h"

#include "crm/contracts/FR_ZlecInfo.h"
#include "crm/dictionaries/D_SlownikiWB.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "platform/data/TFieldRef.h"
#include "platform/forms/FormOver.h"
#include "platform/forms/TFormView.h"
#include "production/construction/C_TOBColumns.h"
#include "production/technology/FR_WizardRows.h"
#include "shell/places/SysIds.h"

TEprSpedycja::TEprSpedycja(TShellESpedycja &shipment)
    : TEData("EprSpedycja"), FShipment(shipment),
      FAttached(NewParcelList("EprSpedycja_Podpiete", "GUID_WZ <> ''", "<Brak kolii>")),
      FFree(NewParcelList("EprSpedycja_Wolne", "GUID_WZ = ''", "Zlecenie nie ma wolnych kolii"))
{
    CanAppend = false;
    EnablePresent(vprNew, false);
    FFree->GL()->setSelectionMode(QAbstractItemView::ExtendedSelection);
    FFree->OnTake([this] { AttachChosen(); });
    const auto modifies = [this] { return CanModify(); };
    AddAction({.Caption = "Dodaj",
               .Key = "F6",
               .Execute = [this] { AttachChosen(); },
               .Icon = "list-add",
               .Visible = modifies});
    AddAction(
        {.Caption = "Usuń", .Key = "F7", .Execute = [this] { Detach(); }, .Icon = "list-remove", .Visible = modifies});
}

TFRWizardRows *TEprSpedycja::NewParcelList(const QString &storedId, const QString &filter, const QString &emptyText)
{
    auto *const list =
        new TFRWizardRows(storedId, "GUID",
                          {Col("Nr_kolii", "Nr kolii", 8), Col("opis", "Nazwa kolii", 24), Col("uwagi", "Uwagi", 18),
                           Quantity("Ilosc", "Ilość całk.", 9).Sum(),
                           Col("masa_realna", "Masa całk.", 12).Format(MassFormat).Sum(), Unseen("GUID_WZ")});
    list->Rows.SetCloneSource(&FShipment.Parcels);
    list->Rows.GetDataSet()->SetFilter(filter);
    list->Rows.GetDataSet()->SetFiltered(true);
    list->GL()->SetEmptyText(emptyText);
    return list;
}

void TEprSpedycja::Describe(TEditorPages &pages)
{
    const auto extension = [this](const TFormElement &fields) { return Over(FShipment.Extension.DS(), fields); };
    ReadBuyer();
    // A colleague may take one onto another lorry meanwhile.
    FAttached->Rows.GetDataSet()->SetFilter("GUID_WZ = '" + FShipment.KeyValueAsString() + "'");
    pages.Head = {Control(new TFRZlecInfo(FShipment.OrderGUID()))};
    const Group shipment{
        " Specycja   ",
        Row{Field("nrwewn", "Nr spedycji (wysyłki):").Width(14),
            Field("typ", "Status dowodu:").Choices({{0, "Wysyłka"}, {1, "Depozyt"}})},
        Field("Temat", "Temat:").Width(44),
        Row{Field("StartTime", "Data wystawienia:").As(ekDate), Field("DeadLine", "Termin wysyłki:").As(ekDate)},
        Lookup("Status", "Status:", Lookups::CommisionStatuses).Width(16).Required(),
        extension(
            Row{Field("nr_wz", "Nr WZ:").Width(14), Field("nr_kontraktu_kontrah", "Nr kontrakt kontrah:").Width(14)}),
        Field("Opis", "Opis:").Lines(2)};
    const Group receiver{
        "Dotyczące przewozu", Lookup("adresat_GUID", "Odbierający:", Lookups::Contractors()).Width(34).Choose([this] {
            TPlaces::Place(siKontrahent)->ChoiceForField(FShipment.Extension["adresat_GUID"]);
        }),
        Field("adresat_nazwa", "Nazwa:").Width(44), Field("adresat_adres", "Adres:").Width(44),
        Row{Field("nr_tr", "Nr samoch./wagonu:").Width(16), Field("osoba_odbiorca", "Osoba:").Width(20)}};
    const Group buyer{" Nabywca    ", Text([this] { return FBuyer; }), Button("Nabywca", [this] { EditOrder(); })};
    const Group others{" Pozostałe   ",
                       Field("uwagi", "Uwagi:").Lines(2),
                       Field("komisja_A", "Komisja A:").Width(30),
                       Field("komisja_B", "Komisja B:").Width(30),
                       Field("komisja_C", "Komisja C:").Width(30),
                       Field("przekladki", "Przekładki (m3):").Width(10),
                       Field("opakow", "Opakowania zwrotne:").Width(30),
                       Field("osoba_wystawil", "Osoba wystawiająca:").Width(30)};
    pages.Page("  &1 Spedycja", Row{Column{shipment, extension(receiver)}, Column{buyer, extension(others)}});
    pages.Page("&2 Kolie do podłączenia", Control(FAttached),
               Row{Button("« Dodaj F6", [this] { AttachChosen(); }), Button("F7 Usuń »", [this] { Detach(); })}.Enabled(
                   [this] { return CanModify(); }),
               Control(FFree));
}

void TEprSpedycja::AfterFormShow()
{
    TEData::AfterFormShow();
    SetCaptionSuffix(FShipment["nrwewn"]->AsString());
}

// Parcels

void TEprSpedycja::AttachChosen()
{
    if (!CanModify())
        return;
    if (!FFree->isVisible())
        return View()->GoTo(FFree);
    Move(*FFree, *FAttached);
}

void TEprSpedycja::Detach()
{
    if (!FAttached->isVisible())
        return View()->GoTo(FAttached);
    Move(*FAttached, *FFree);
}

/// The other key takes back what was moved last.
void TEprSpedycja::Move(TFRWizardRows &from, TFRWizardRows &to)
{
    if (!from.IsRowMeant(to))
        return;
    const QVariantList parcels = from.Rows.ChosenKeys();
    for (const QVariant &parcel : parcels)
        FShipment.Parcels.AttachParcel(parcel, &to == FAttached);
    if (!parcels.isEmpty())
        to.Rows.LocateKey(parcels.last());
    from.GL()->Search().End();
    (from.HasData() ? from : to).GL()->setFocus();
}

// Buyer

void TEprSpedycja::ReadBuyer()
{
    FBuyer = SqlWork->GetStringValue(
        {"SELECT CONCAT_WS(', ', k.nazwa, k.ulica, k.zipcode, k.NazwaMiasta) AS Nabywca FROM zlec z "
         "JOIN kontrah k ON k.GUID = z.kontrguid WHERE z.GUID = ?",
         FShipment.OrderGUID()},
        " ");
}

void TEprSpedycja::EditOrder()
{
    if (User->GetLevel("slow_zlecenie|poziom") < rlEdit)
        return;
    TPlaces::Place(siKontraktyZlecenia)->ModifyItem(FShipment.OrderGUID(), omEdit);
    ReadBuyer();
}
