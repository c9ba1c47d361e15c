#include "GUI_Verolan.h"

#include "contractors/D_Kontrahent.h"
#include "contractors/F_DBCKontrahent.h"
#include "goods/D_Towary.h"
#include "goods/F_DBCTowary.h"
#include "persons/D_HR.h"
#include "persons/F_DBCHR.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"

TModule<TDGUI_Verolan> DGUI_Verolan;

TDGUI_Verolan::TDGUI_Verolan()
{
    FPlaces.push_back(std::make_unique<TDBPlaces>(siKontrahent, &DKontrahent->ShlKontrah));
    FPlaces.push_back(std::make_unique<TDBPlaces>(siTowary, &DTowary->ShellTowary));
    FPlaces.push_back(std::make_unique<TDBPlaces>(siHR, &DHR->ShellHR));
    AppCenter->Add(
        {siKontrahent, "Teczka kontrahentów", "x-office-address-book", amEwidencja, true, NewWindow<TFDBCKontrahent>});
    AppCenter->Add(
        {siTowary, "Kartoteka towarów i usług", "package-x-generic", amEwidencja, true, NewWindow<TFDBCTowary>});
    AppCenter->Add({siHR, "Ewidencja osób i grup (HR)", "system-users", amEwidencja, true, NewWindow<TFDBCHR>});
}
