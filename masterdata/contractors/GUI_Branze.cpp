#include "C_KontrahBranze.h"
#include "framework/props/IUser.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"

namespace {

class TFDBCBranze : public TFDBCSlowniki
{
public:
    explicit TFDBCBranze(TShlKontrahBranze &industries) : TFDBCSlowniki(industries)
    {
        SetCaptionSuffix(TPlaces::Place(siKontrahent)->GetDisplayText(industries.Context));
    }
};

class TDBPlacesBranze : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    // Taking an industry from a contractor is only a change of him.
    int GetLevel() const override { return TDBPlaces::GetLevel() >= rlEdit ? int(rlDelete) : TDBPlaces::GetLevel(); }

protected:
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override
    {
        return TDBPlaces::PrepareEdit(record, key, mode == omDelete ? omEdit : mode);
    }
};

} // namespace

static TAreaPlaces IndustryPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesBranze>(DictionaryPlace<TShlKontrahBranze, TFDBCBranze>());
});
