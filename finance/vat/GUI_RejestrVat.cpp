#include "C_RejestrVat.h"
#include "framework/data/Columns.h"
#include "framework/data/Rights.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "framework/lists/TFGridList.h"
#include "shell/places/TDBPlaces.h"

namespace {

/// A VAT register, with the sums of each rate below it.
class TFDBCRejSprzed : public TFDBChild
{
public:
    explicit TFDBCRejSprzed(TShellRejestrVat &list)
        : TFDBChild("FDBCRejSprzed", siRejestrySprzedazyVat, &list), FList(list)
    {
        SetViews(TShellRejestrVat::Registers());
        FGL()->GL()->SetEmptyText("Brak danych w zestawie.");
        FRates.KeyFieldName = "Stawka";
        FRates.FieldDefs() = {Col("Stawka", "Stawka", 14), Money("netto", "Netto").Sum(), Money("vat", "VAT").Sum(),
                              Money("brutto", "Brutto").Sum()};
        FSums->SetStoredId("FDBCRejSprzed_Stawki");
        FSums->SetShell(&FRates);
        TFChild::AddDetail(FSums, "Razem według stawek");
        connect(&list, &TShellRejestrVat::Reopened, this, &TFDBCRejSprzed::ShowRates);
        if (list.IsActive())
            ShowRates();
    }
    ~TFDBCRejSprzed() override { FSums->SetShell(nullptr); }

    bool GetPresentVisible(TGUIPresentType type) const override
    {
        return type != vprNew && TFDBChild::GetPresentVisible(type);
    }

protected:
    void LoadReportMenu() override { LoadSysMenuReports(FList.GetBrowserCode()); }

private:
    void ShowRates()
    {
        FRates.DefaultSQL = FList.RatesSQL();
        FRates.Reopen();
    }

    TShellRejestrVat &FList;
    TFlatCDSShell FRates;
    TFGridList *const FSums = new TFGridList;
};

/// The register's documents belong to the place of trade documents.
class TDBPlacesRejSprzed : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    bool HasCard() const override { return true; }
    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &) override
    {
        return CheckOperation(roOther, GetLevel(), "Rejestry_sprzedazy_widoczne_w_systemie") && mode != omNew &&
               mode != omDelete && TPlaces::Place(siSprzedaz)->ModifyItem(KeyOrCurrent(key), mode);
    }
    void ViewItem(const QVariant &key) override { ModifyItem(key, omOther, {}); }
};

} // namespace

static TAreaPlaces VatRegisterPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesRejSprzed>({.SysId = siRejestrySprzedazyVat,
                                    .Caption = "Rejestry VAT sprzedaży i zakupu",
                                    .Icon = "view-financial-list",
                                    .Right = "Rejestry_sprzedazy_widoczne_w_systemie",
                                    .Menu = amEwidencja,
                                    .Turn = 33,
                                    .List = ListOf<TFDBCRejSprzed, TShellRejestrVat>(),
                                    .SearchFields = "Numer;kontrnazwa"});
});
