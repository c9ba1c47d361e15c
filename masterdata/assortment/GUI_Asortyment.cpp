#include "C_Asortyment.h"
#include "F_DBCErp_Asort_types.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"
#include "masterdata/trees/E_TreeNodes.h"

static TAreaPlaces AssortmentPlaces([](TAreaPlaces &places) {
    places.Add(DictionaryPlace<TShellAsortymentFolders, TFDBCErp_Asort_types, TETreeNodes>());
});
