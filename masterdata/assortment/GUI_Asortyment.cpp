#include "GUI_Asortyment.h"

#include "D_Asortyment.h"
#include "F_DBCErp_Asort_types.h"
#include "masterdata/trees/GUI_TreeNodes.h"
#include "shell/places/AppCenter.h"

std::vector<std::unique_ptr<TDBPlaces>> AssortmentPlaces()
{
    std::vector<std::unique_ptr<TDBPlaces>> places;
    places.push_back(std::make_unique<TDBPlacesTreeNodes>(DAsortyment->Folders, NewWindow<TFDBCErp_Asort_types>));
    return places;
}
