#include "GUI_Area_Nodes.h"

#include "D_Area_Nodes.h"
#include "E_AreaNodesExt.h"
#include "F_DBCErp_Area_Nodes.h"
#include "masterdata/trees/GUI_TreeNodes.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"

namespace {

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

private:
    void EditNodeExtension()
    {
        DArea_Nodes->Erp_Area_NodesExt.Reopen();
        OpenEditWindow<TEAreaNodesExt>(*GetEditShell());
    }
};

} // namespace

std::vector<std::unique_ptr<TDBPlaces>> OrganisationPlaces()
{
    std::vector<std::unique_ptr<TDBPlaces>> places;
    places.push_back(std::make_unique<TDBPlacesTreeNodes>(DArea_Nodes->Erp_Area_Nodes, NewWindow<TFDBCErp_Area_Nodes>));
    places.push_back(std::make_unique<TDBPlacesTreeNodes>(DArea_Nodes->Erp_Division_Schema));
    places.push_back(std::make_unique<TDBPlacesSlowniki>(DArea_Nodes->Erp_workgroups));
    places.push_back(std::make_unique<TDBPlacesAreaNodesExt>());
    return places;
}
