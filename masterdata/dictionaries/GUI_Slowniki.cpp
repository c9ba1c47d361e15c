#include "GUI_Slowniki.h"

#include "C_Magazyny.h"
#include "C_Odsetki.h"
#include "PlainDictionaries.h"

/// A row goes by its column "nazwa", unless that is somebody else's, or by the first one that is wider than a number.
static QStringList NamesOf(const TDictionary &dictionary)
{
    constexpr int narrowestName = 12;
    const TFieldDefsItem *name = dictionary.Columns.FindFieldDef("nazwa");
    if (name && name->ReadOnly)
        name = nullptr;
    for (const auto &column : dictionary.Columns)
        if (!name && column->DisplayWidth >= narrowestName)
            name = &*column;
    if (!name || dictionary.Select.IsEmpty() || dictionary.Key.contains(u';'))
        return {};
    const TSqlText select = "SELECT " + TSqlText::Name(name->FieldName) + " FROM (" + dictionary.Select + ") D WHERE " +
                            TSqlText::Name(dictionary.Key);
    return {QString::fromUtf8(select.ToServer()) + " = ?"};
}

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
            .Names = NamesOf(dictionary),
            .SearchFields = dictionary.Order};
}

static TAreaPlaces DictionaryPlaces([](TAreaPlaces &places) {
    for (const TDictionary &dictionary : PlainDictionaries())
        places.Add(DictionaryPlace(dictionary));
    places.Add(DictionaryPlace<TShlMagazyny>());
    places.Add(DictionaryPlace<TShlOdsetkiNg>(TShlOdsetkiNg::Interest));
    places.Add(DictionaryPlace<TShlOdsetkiNg>(TShlOdsetkiNg::Depreciation));
});
