#include "E_EdycjaStanowMin.h"

#include "C_StockRights.h"
#include "framework/data/Columns.h"
#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/forms/StandardActions.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "platform/forms/TFormDialog.h"
#include "shell/places/TDBPlaces.h"

namespace {

/// The stock rows of one goods item. Only their minimum changes, and only where the user may write documents.
class TShlStanyMin : public TClientDataSetBrowseShell
{
public:
    explicit TShlStanyMin(const QString &goodsGUID) : FGoods(goodsGUID)
    {
        SetupShell(kmList, "tp", "idn");
        Permissions = spEdit;
        DefaultSQL = {"SELECT tp.idn, tp.idntowr, tp.magazyn, tp.stan_minimalny FROM TowrPo tp WHERE tp.idntowr = ? "
                      "AND tp.magazyn IN (?)",
                      FGoods, WarehousesOfUser(rlView)};
        FieldDefs() = {Col("magazyn", "Id mag", 9), Col("Opis", "Magazyn", 36).Calculated(ftString).Size(120),
                       Quantity("stan_minimalny", "Wartość", 14).ZeroAs("jak w karcie")};
        FieldDefs()["magazyn"].ExtOptions.Editing = false;
        for (const char *const name : {"magazyn", "Opis"})
            FieldDefs()[name].ExtOptions.Focusing = false;
        GetDataSet()->SetIndexFieldNames("magazyn");
    }

    /// A warehouse that has no row gets one.
    void GoToWarehouse(int warehouse)
    {
        PostIfEditing();
        if (Locate("magazyn", warehouse))
            return;
        GetDataSet()->Append();
        FieldByName("stan_minimalny")->SetReadOnly(false);
        FieldByName("idntowr")->SetValue(FGoods);
        FieldByName("magazyn")->SetValue(warehouse);
        FieldByName("stan_minimalny")->SetValue(0);
        Post();
    }

protected:
    void CalcFieldsHook() override
    {
        FieldByName("Opis")->SetValue(DSlowniki->ShlMagazyny.GetWarehouseName(FieldByName("magazyn")->AsInteger()));
    }
    void AfterScrollHook() override
    {
        FieldByName("stan_minimalny")->SetReadOnly(!FEditable.contains(FieldByName("magazyn")->AsInteger()));
    }

private:
    const QString FGoods;
    const QVariantList FEditable = WarehousesOfUser(rlCreate);
};

class TFEdycjaStanowMin : public TFormDialog
{
public:
    TFEdycjaStanowMin(TShlStanyMin &rows, const QString &goodsGUID)
        : TFormDialog("Edycja stanów minimalnych dla wybranego towaru"), FRows(rows), FList(new TFGridList)
    {
        const int line = fontMetrics().height();
        FList->setMinimumSize(line * 30, line * 12);
        FList->SetShell(&rows);
        FList->GL()->SetIndicators({});
        FList->GL()->SetOption(dgEditing, true);
        FList->GL()->DisableDownKeyAppend = true;
        FList->GL()->Paper.EndsWith = {"stan_minimalny"}; // another warehouse may follow
        FList->GL()->SetEmptyText("<Brak magazynów>");
        IDBPlacesPersistant &goods = *TPlaces::Place(siTowary);
        SetForm(Form{Text("Symbol: " + goods.GetDisplayText(goodsGUID, 1)).Heading(),
                     Text("Nazwa: " + goods.GetDisplayText(goodsGUID)).Heading(), Control(FList).Wide()});
        View()->EnterMovesOn = true; // behind the last minimum to "Zapisz"
        const QString add = "Dodaj stan do nowego magazynu";
        FList->AddMenuActions({new TActionCore(this, {add, "Ctrl+N", {}, [this] { AddWarehouse(); }, "list-add"})});
        AddSideButton(
            add, [this] { AddWarehouse(); }, "list-add");
        AddButton("Zapisz", mrOk);
        AddButton("Anuluj", mrCancel);
    }

protected:
    void showEvent(QShowEvent *event) override
    {
        TFormDialog::showEvent(event);
        FocusMinimum();
    }
    bool CanAccept() override { return FRows.ApplyChanges(); }

private:
    void AddWarehouse()
    {
        if (QVariant warehouse; ChooseWarehouse(warehouse, "Wybierz magazyn ", rlCreate))
            FRows.GoToWarehouse(warehouse.toInt());
        FocusMinimum();
    }
    void FocusMinimum()
    {
        FList->GL()->setFocus();
        FList->GL()->FocusFieldColumn("stan_minimalny");
    }

    TShlStanyMin &FRows;
    TFGridList *const FList;
};

} // namespace

bool EditMinimumStock(const QString &goodsGUID)
{
    TShlStanyMin rows(goodsGUID);
    rows.Reopen();
    rows.First();
    return TFEdycjaStanowMin(rows, goodsGUID).exec() == mrOk;
}
