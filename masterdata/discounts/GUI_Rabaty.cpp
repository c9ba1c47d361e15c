#include "E_KatRabat.h"
#include "E_Rabaty.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/SidePanels.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"

namespace {

const char DiscountTableRight[] = "Edycja_Tabeli_Rabatow", DiscountMatrixRight[] = "matrab|poziom";

class TFDBCKlasyRabatowe : public TFDBCSlowniki
{
public:
    explicit TFDBCKlasyRabatowe(TShlKlasyRabatowe &classes) : TFDBCSlowniki(classes)
    {
        Tasks()->AddTaskButtons({AddAction({.Caption = "Tabela rabatów",
                                            .Needs = {DiscountTableRight},
                                            .Execute = [] { EditDiscountTable(); },
                                            .Icon = "table"}),
                                 AddAction({.Caption = "Macierz rabatów",
                                            .Needs = {DiscountMatrixRight},
                                            .Execute = [] { TPlaces::Place(siMacierzRabatow)->Browse(); },
                                            .Icon = "view-list-details"})});
    }
};

class TDBPlacesKlasyRabatowe : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// The place's one command: the discount table.
    void ExecuteCommand(const QVariant &, int) override
    {
        if (User->GetLevel(DiscountTableRight, true) > rlNone)
            EditDiscountTable();
    }
};

class TDBPlacesMacierzRabatow : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// The discounts of the contractor who has that key; all without one.
    bool Browse(const QVariant &contractor) override
    {
        return Show({.Kind = contractor.isValid() ? mlOfContractor : mlAll, .Contractor = contractor.toString()});
    }

    /// The place's one command: the discounts of the goods that have this key.
    void ExecuteCommand(const QVariant &goods, int) override
    {
        Show({.Kind = mlOfGoods,
              .Goods = goods.toString(),
              .GoodsPath = SqlWork->GetStringValue({"SELECT TreeNode FROM TowrNg WHERE GUID = ?", goods})});
    }

private:
    bool Show(const TDiscountContext &context) const
    {
        return CheckOperation(roOther, GetLevel(), DiscountMatrixRight) && ShowDiscountMatrix(context);
    }
};

} // namespace

static TAreaPlaces DiscountPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesKlasyRabatowe>(DictionaryPlace<TShlKlasyRabatowe, TFDBCKlasyRabatowe>());
    places.Add<TDBPlacesMacierzRabatow>({.SysId = siMacierzRabatow,
                                         .Caption = "Macierz rabatów",
                                         .Icon = "view-list-details",
                                         .Right = DiscountMatrixRight});
});
