#include "GUI_Area_Nodes.h"

#include "D_Area_Nodes.h"
#include "E_Area_Nodes.h"
#include "F_DBCErp_Area_Nodes.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"

namespace {

class TDBPlacesErp_Area_Nodes : public TDBPlacesSlowniki
{
public:
    TDBPlacesErp_Area_Nodes() : TDBPlacesSlowniki(DArea_Nodes->Erp_Area_Nodes, NewWindow<TFDBCErp_Area_Nodes>) {}

protected:
    bool EditItem() override { return OpenEditWindow<TEErp_Area_Nodes>(*GetEditShell()); }
};

class TDBPlacesErp_Division_Schema : public TDBPlacesSlowniki
{
public:
    TDBPlacesErp_Division_Schema() : TDBPlacesSlowniki(DArea_Nodes->Erp_Division_Schema, NewWindow<TFDBCErp_Division_Schema>)
    {
    }

protected:
    bool EditItem() override { return OpenEditWindow<TEErp_Division_Schema>(*GetEditShell()); }
};

/// Bonuses have no list: their editor is one.
class TDBPlacesAreaNodesExt : public TDBPlaces
{
public:
    TDBPlacesAreaNodesExt() : TDBPlaces(siAreaNodesExt, nullptr, &DArea_Nodes->Erp_Area_NodesExt)
    {
        AppCenter->Add({.SysId = siAreaNodesExt,
                        .Caption = "Premie miesięczne miejsc",
                        .Icon = "office-chart-line",
                        .Menu = amSlowniki,
                        .Execute = [this] { EditNodeExtension(); },
                        .Group = "Organizacja"});
    }

    bool EditNodeExtension()
    {
        DArea_Nodes->Erp_Area_NodesExt.Reopen();
        return OpenEditWindow<TEAreaNodesExt>(*GetEditShell());
    }
};

} // namespace

std::vector<std::unique_ptr<TDBPlaces>> OrganisationPlaces()
{
    std::vector<std::unique_ptr<TDBPlaces>> places;
    places.push_back(std::make_unique<TDBPlacesErp_Area_Nodes>());
    places.push_back(std::make_unique<TDBPlacesErp_Division_Schema>());
    places.push_back(std::make_unique<TDBPlacesSlowniki>(DArea_Nodes->Erp_workgroups));
    places.push_back(std::make_unique<TDBPlacesAreaNodesExt>());
    return places;
}
