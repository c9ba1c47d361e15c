#include "C_KontrahBranze.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"

namespace {

class TFDBCBranze : public TFDBCSlowniki
{
public:
    explicit TFDBCBranze(TShlKontrahBranze &industries) : TFDBCSlowniki(industries) {}
};

class TDBPlacesBranze : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    bool Browse(const QVariant &contractor) override
    {
        const QString name = TPlaces::Place(siKontrahent)->GetDisplayText(contractor);
        return ChooseRecord({.Caption = "Branże kontrahenta :  " + name, .Context = contractor}) != nullptr;
    }
};

} // namespace

static TAreaPlaces IndustryPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesBranze>(DictionaryPlace<TShlKontrahBranze, TFDBCBranze>());
});
