#include "E_KolieToPrzekazy_Wizard.h"
#include "E_prKolie.h"
#include "E_prSpedycja.h"
#include "R_Kolie.h"
#include "crm/contracts/C_ZlecTIP.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "production/transfers/C_PrzekazyMW.h"
#include "shell/places/TDBPlaces.h"

namespace {

class TFDBCprKolie : public TFDBChild
{
public:
    explicit TFDBCprKolie(TShellkolie &list) : TFDBChild("FDBCprKolie", siKolie, &list), FList(list)
    {
        EnablePresent(vptDelete);
        FGL()->OnGetCellParams = [&list](TCellParams &cell) {
            cell.Bold = !list["GUID_WZ"]->AsString().isEmpty();
            if (list["TypKolii"]->AsInteger() == ptAdditional)
                cell.Color = QColor(0, 0, 128);
        };
        AddAction({"Wybierz podzlecenie", "F9", {}, [this] { FList.ChooseOrder(); }, "document-open"});
        AddAction({.Caption = "Tworzenie przekazów dla kolii",
                   .Needs = Right{TransfersRight, rlCreate},
                   .Execute = [] { ExecuteKolieToPrzekazyWizard(); },
                   .Icon = "document-send"});
        connect(&list, &TShellkolie::Reopened, this, [this] { ShowOrder(); });
    }

protected:
    void InitView() override
    {
        const bool isFirst = !std::exchange(FAsked, true);
        TFDBChild::InitView();
        if (isFirst && FList.Context.toString().isEmpty())
            FList.ChooseOrder();
        ShowOrder();
    }

    void LoadReportMenu() override
    {
        PresenterItems().AddReport({"Zestawienie elementów w zleceniu ", ParcelsReport});
        TFDBChild::LoadReportMenu();
    }

    void PresentReport(int number, TPrintKind kind) override
    {
        if (number == ParcelsReport)
            PresentParcels(FList.Context.toString(), kind);
        else
            TFDBChild::PresentReport(number, kind);
    }

    bool GetPresentEnabled(TGUIPresentType type) const override
    {
        return TFDBChild::GetPresentEnabled(type) && (type != vprNew || !FList.Context.toString().isEmpty());
    }

    void DoDelete() override
    {
        for (const int row : FList.ChosenRows())
            if (FList.GetDataSet()->ValueAt(row, FList["IloscPoz"]).toInt() > 0)
                return DBScreenApp->ShowWarning("Uwaga kolia zawiera pozycje! Proszę najpierw usunąć pozycje w kolii.");
        const QVariantList parcels =
            FList.HasRecords() ? FGL()->AskAboutChosen("Czy usunąć kolię nr " + FList["Nr_kolii"]->AsString() + "?",
                                                       "Liczba kolii do usunięcia: %1.\nCzy usunąć te kolie?")
                               : QVariantList();
        if (parcels.isEmpty())
            return;
        TSaveScope save(*SqlWork->GetConnection());
        for (const QVariant &parcel : parcels)
            SqlWork->ExecSQL({"CALL pr_Kolie_Delete(?)", parcel});
        save.Commit();
        FList.CloseReopenKeepPosition();
    }

private:
    static constexpr int ParcelsReport = 100;

    void ShowOrder()
    {
        FOrder.SetZlecGUID(FList.Context.toString());
        SetCaptionSuffix(FOrder.GetCaption());
        FGL()->GL()->SetEmptyText(
            FList.Context.toString().isEmpty()
                ? "Wybierz podzlecenie (F9)"
                : "Zlecenie nie ma jeszcze kolii. Nową dodaje Ctrl+N, inne podzlecenie wybiera F9.");
    }

    TShellkolie &FList;
    TZlecTIP FOrder;
    bool FAsked = false;
};

class TDBPlacesKolie : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

protected:
    /// A new parcel belongs to the order of the list in front, or to the one that the caller names.
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override
    {
        if (mode == omNew) {
            if (record.Context.toString().isEmpty())
                return false;
            const int type = DBScreenApp->ChooseRadio("Wybierz typ kolii", {"Kolia", "Kolia dodatkowa"});
            if (type < 0)
                return false;
            static_cast<TShellEKolieNg &>(record).ParcelType = TParcelType(type);
        }
        return TDBPlaces::PrepareEdit(record, key, mode);
    }
};

/// Shipments are made for an order, and then edited here.
class TDBPlacesSpedycja : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

protected:
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override
    {
        return mode != omNew && mode != omDelete && !key.toString().isEmpty() &&
               TDBPlaces::PrepareEdit(record, key, mode);
    }
};

TAreaPlaces ShippingPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesKolie>({.SysId = siKolie,
                                .Caption = "Koliowanie",
                                .Icon = "archive-insert",
                                .Right = ParcelsRight,
                                .Menu = amProdukcja,
                                .Turn = 43,
                                .List = ListOf<TFDBCprKolie, TShellkolie>(),
                                .Card = CardOf<TEprKolie, TShellEKolieNg>(),
                                .Names = {"SELECT CONCAT_WS(' ', Nr_kolii, opis) FROM pr_kolie_ng WHERE GUID = ?"},
                                .SearchFields = "Nr_kolii;opis"});
    places.Add<TDBPlacesSpedycja>(
        {.SysId = siSpedycja,
         .Caption = "Edycja spedycji",
         .Icon = "go-next-view",
         .Right = ShipmentsRight,
         .Card = CardOf<TEprSpedycja, TShellESpedycja>(),
         .Names = {"SELECT CONCAT_WS(' ', nrwewn, Temat) FROM crm_commisions WHERE GUID = ?"}});
});

} // namespace
