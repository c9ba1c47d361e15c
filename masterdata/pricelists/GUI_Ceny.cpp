#include "E_MultiCeny.h"
#include "E_Skladniki_cen.h"
#include "framework/data/Columns.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/SidePanels.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"

namespace {

const char PriceListRight[] = "cennik|cenyzakupu", ComponentsRight[] = "matrab|poziom";

class TDBPlacesCeny : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// The prices of the goods that have this key, or these keys; of all without any.
    bool Browse(const QVariant &goods) override
    {
        if (!CheckOperation(roOther, GetLevel(), PriceListRight))
            return false;
        TShlEECeny prices(goods);
        prices.Reopen();
        return TEMultiCeny(prices).OpenRecord(prices);
    }
};

class TDBPlacesSkladnikiCen : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// The components of the goods that have this key; without one those of a branch.
    bool Browse(const QVariant &goods) override
    {
        return CheckOperation(roOther, GetLevel(), ComponentsRight) &&
               ShowPriceComponents(goods.toString(),
                                   SqlWork->GetStringValue({"SELECT TreeNode FROM TowrNg WHERE GUID = ?", goods}));
    }

    // They tell what is earned on the purchase price.
    int GetLevel() const override { return TPlaceRight(PriceListRight).Level() > 0 ? TDBPlaces::GetLevel() : 0; }
};

class TFDBCSkladniki_dict : public TFDBCSlowniki
{
public:
    explicit TFDBCSkladniki_dict(TShlSlownik &components) : TFDBCSlowniki(components)
    {
        Tasks()->AddTaskButtons(
            {AddAction({.Caption = "Składniki cenowe klasyfikacji",
                        .Execute = [] { TPlaces::Place(siSkladnikiCen)->Browse(); },
                        .Icon = "view-list-tree",
                        .Visible = [this] { return !IsModal() && TPlaces::CanOpen(siSkladnikiCen); }})});
    }
};

TDictionary PriceComponentNames()
{
    return {.SysId = siSkladniki_dict,
            .Caption = "Składniki cen",
            .Group = "Towary",
            .Right = "SL_TOWARY",
            .Select = "SELECT idn, nazwa, typ, ref FROM skladniki_dict",
            .Columns = {Col("nazwa", "Nazwa", 40).Required(),
                        Col("typ", "Typ", 18).OneOf({"Procent od...", "Procent sumy", "Wartość dodana"}).Default("0"),
                        Col("ref", "Nr odniesienia").Default("0")}};
}

} // namespace

static TAreaPlaces PriceListPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesCeny>(
        {.SysId = siCeny,
         .Caption = "Cennik",
         .Icon = "view-financial-list",
         .Right = PriceListRight,
         .Names = {"SELECT CONCAT_WS(', ', T.symbol, K.nazwa) FROM cennik C JOIN TowrNg T ON T.GUID = C.idntowr "
                   "LEFT JOIN klasycen K ON K.idn = C.klasa WHERE C.guid = ?"}});
    places.Add<TDBPlacesSkladnikiCen>({.SysId = siSkladnikiCen,
                                       .Caption = "Składniki cenowe",
                                       .Icon = "accessories-calculator",
                                       .Right = ComponentsRight});
    places.Add(DictionaryPlace<TShlSlownik, TFDBCSkladniki_dict>(PriceComponentNames()));
});
