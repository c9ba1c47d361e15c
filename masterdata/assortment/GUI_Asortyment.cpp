#include "C_Asortyment.h"
#include "F_DBCErp_Asort_types.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"
#include "masterdata/trees/E_TreeNodes.h"

namespace {

class TEAsortymentFolders : public TETreeNodes
{
public:
    explicit TEAsortymentFolders(TShellAsortymentFolders &folders) : TETreeNodes(folders)
    {
        SetCaption("Grupy asortymentu - klasyfikacja");
    }
};

} // namespace

static TAreaPlaces AssortmentPlaces([](TAreaPlaces &places) {
    places.Add(DictionaryPlace<TShellAsortymentFolders, TFDBCErp_Asort_types, TEAsortymentFolders>());
});
