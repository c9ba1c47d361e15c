#include "GUI_ERP_cechy.h"

#include "D_ERP_cechy.h"
#include "E_ERP_cechy.h"
#include "masterdata/dictionaries/F_DBCSlowniki.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"

namespace {

class TDBPlacesERP_cechy_def : public TDBPlaces
{
public:
    TDBPlacesERP_cechy_def() : TDBPlaces(siERP_cechy_def, &DERP_cechy->Classes, &DERP_cechy->EClasses)
    {
        const TDictionary &description = DERP_cechy->Classes.Dictionary();
        AppCenter->Add({.SysId = description.SysId,
                        .Caption = description.Caption,
                        .Icon = description.Icon,
                        .Menu = amSlowniki,
                        .NewWindow = [] { return new TFDBCSlowniki(DERP_cechy->Classes); }});
    }

protected:
    bool CanDelete() const override { return true; }
    bool EditItem() override { return OpenEditWindow<TEERP_cechy_def>(*GetEditShell(), GetShell()); }
};

} // namespace

std::vector<std::unique_ptr<TDBPlaces>> FeaturePlaces()
{
    std::vector<std::unique_ptr<TDBPlaces>> places;
    places.push_back(std::make_unique<TDBPlacesERP_cechy_def>());
    return places;
}
