#include "GUI_Slowniki.h"

#include "C_Magazyny.h"
#include "C_Odsetki.h"
#include "PlainDictionaries.h"

TPlace PlaceOf(const TDictionary &dictionary, const TWindowOverShell<TFDBChild> &list,
               const TWindowOverShell<TEData> &card)
{
    return {.SysId = dictionary.SysId,
            .Caption = dictionary.Caption,
            .Icon = dictionary.Icon,
            .Right = dictionary.Right,
            .Menu = dictionary.InMenu ? amSlowniki : amNone,
            .Group = dictionary.Group,
            .List = list,
            .Card = card,
            .CanDelete = dictionary.Deleted.isEmpty(),
            .SearchFields = dictionary.Order};
}

static TAreaPlaces DictionaryPlaces([](TAreaPlaces &places) {
    for (const TDictionary &dictionary : PlainDictionaries())
        places.Add(DictionaryPlace(dictionary));
    places.Add(DictionaryPlace<TShlMagazyny>());
    places.Add(DictionaryPlace<TShlKasy>());
    places.Add(DictionaryPlace<TShlOdsetkiNg>(TShlOdsetkiNg::Interest));
    places.Add(DictionaryPlace<TShlOdsetkiNg>(TShlOdsetkiNg::Depreciation));
});
