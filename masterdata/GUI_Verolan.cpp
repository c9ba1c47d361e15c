#include "GUI_Verolan.h"

#include "contractors/F_DBCKontrahent.h"
#include "contractors/GUI_Kontrahent.h"
#include "goods/F_DBCAktualnyrStanWyborMag.h"
#include "goods/F_DBCTowary.h"
#include "goods/GUI_Towary.h"
#include "persons/F_DBCHR.h"
#include "persons/GUI_HR.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"

TModule<TDGUI_Verolan> DGUI_Verolan;

TDGUI_Verolan::TDGUI_Verolan()
{
    FPlaces.push_back(std::make_unique<TDBPlacesKontrahent>());
    FPlaces.push_back(std::make_unique<TDBPlacesTowary>());
    FPlaces.push_back(std::make_unique<TDBPlacesHR>());
    AppCenter->Add(
        {siKontrahent, "Teczka kontrahentów", "view-pim-contacts", amEwidencja, true, NewWindow<TFDBCKontrahent>});
    AppCenter->Add({siTowary, "Kartoteka towarów i usług", "package", amEwidencja, true, NewWindow<TFDBCTowary>});
    AppCenter->Add({siStany, "Aktualny stan magazynów...", "view-list-details", amEwidencja, false,
                    NewWindow<TFDBCAktualnyrStanWyborMag>});
    AppCenter->Add({siHR, "Ewidencja osób i grup (HR)", "group", amEwidencja, true, NewWindow<TFDBCHR>});
}
