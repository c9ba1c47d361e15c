#include "C_SlownikiHR.h"
#include "C_Umiejetnosci.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"

namespace {

/// A new feature begins with the choice of its class.
class TDBPlacesCechyHR : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra) override
    {
        QVariant featureClass = extra;
        if (mode == omNew && featureClass.isNull() &&
            !TPlaces::Place(siKlasyCechOsob)->Choose(featureClass, "Wybierz klasę do której należy tworzona cecha"))
            return false;
        return TDBPlaces::ModifyItem(key, mode, featureClass);
    }
};

} // namespace

static TAreaPlaces PersonnelPlaces([](TAreaPlaces &places) {
    for (const TDictionary &dictionary : PlainPersonnelDictionaries())
        places.Add(DictionaryPlace(dictionary));
    places.Add(DictionaryPlace<TShellPracownicy>());
    places.Add<TDBPlacesCechyHR>(DictionaryPlace<TShellCechyHR>());
    places.Add(DictionaryPlace<TShellPotencjalHR>());
    places.Add(DictionaryPlace<TShellStanowiska>());
    places.Add(DictionaryPlace<TShellCechyStanowisk>());
    places.Add(DictionaryPlace<TShellKlasyfikacjaCech>());
    places.Add(DictionaryPlace<TShellEMiejZatrGUS>());
});
