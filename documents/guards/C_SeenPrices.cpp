#include "C_SeenPrices.h"

#include "framework/props/IUser.h"
#include "masterdata/goods/C_Towary.h"

bool SeesCosts()
{
    return HasPurchasePriceRight() && (!User || User->HasRight("GlobWidocznoscCenZakupu"));
}

bool SeesPricesOf(const TDocKindRec &kind)
{
    const bool tellsCosts =
        kind.Group == dgPurchases || kind.Group == dgOtherPurchases ||
        (kind.Group == dgOrders && !kind.IsOneOf({dkZamowienieOdbiorcy, dkZamowienieEksportowe, dkOferta})) ||
        (kind.Group == dgWarehouse && !kind.IsOneOf({dkWZ, dkMinusWZ, dkZwrot}));
    return !tellsCosts || SeesCosts() || User->HasRight("edycja_ceny_netto");
}

TDocGroups GroupsWithSeenTotals(TDocGroups groups)
{
    return SeesCosts() ? groups : groups -= TDocGroups{dgPurchases, dgOtherPurchases};
}
