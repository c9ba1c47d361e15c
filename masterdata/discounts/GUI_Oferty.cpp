#include "E_OfertyDlg.h"
#include "framework/data/Rights.h"
#include "shell/places/TDBPlaces.h"

namespace {

const char OffersRight[] = "kontrah|poziom";

class TDBPlacesOferty : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// The offers of the contractor who has that key.
    bool Browse(const QVariant &contractor) override { return MayLook() && ShowOfertyDlg({}, contractor.toString()); }

    /// The place's one command: the offers for the goods that have this key.
    void ExecuteCommand(const QVariant &goods, int) override
    {
        if (MayLook())
            ShowOfertyDlg(goods.toString(), {});
    }

private:
    bool MayLook() const { return CheckOperation(roOther, GetLevel(), OffersRight); }
};

} // namespace

static TAreaPlaces OfferPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesOferty>(
        {.SysId = siOferty, .Caption = "Oferty cenowe", .Icon = "view-list-text", .Right = OffersRight});
});
