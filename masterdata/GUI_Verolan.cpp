#include "GUI_Verolan.h"

#include "assortment/D_Asortyment.h"
#include "assortment/GUI_Asortyment.h"
#include "calendar/D_Kalendarz.h"
#include "codelists/D_SlownPierw.h"
#include "codelists/GUI_SlownPierw.h"
#include "contractors/D_Kontrahent.h"
#include "contractors/F_DBCKontrahent.h"
#include "contractors/GUI_Kontrahent.h"
#include "currencies/D_Waluty.h"
#include "currencies/GUI_Waluty.h"
#include "dictionaries/D_Slowniki.h"
#include "dictionaries/GUI_Slowniki.h"
#include "features/D_ERP_cechy.h"
#include "features/GUI_ERP_cechy.h"
#include "goods/D_Stan.h"
#include "goods/D_Towary.h"
#include "goods/F_DBCAktualnyrStanWyborMag.h"
#include "goods/F_DBCTowary.h"
#include "goods/GUI_Towary.h"
#include "organisation/D_Area_Nodes.h"
#include "organisation/GUI_Area_Nodes.h"
#include "persons/D_HR.h"
#include "persons/F_DBCHR.h"
#include "persons/GUI_HR.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "trees/D_TreeDict.h"
#include "trees/GUI_TreeDict.h"

TModule<TDGUI_Verolan> DGUI_Verolan;

QList<TModuleBase *> MasterdataModules()
{
    // clang-format off
    return {
        &DSlowniki,
        &DWaluty,
        &DTreeDict,
        &DSlownPierw,
        &DERP_cechy,
        &DAsortyment,
        &DArea_Nodes,
        &DKalendarz,
        &DHR,
        &DKontrahent,
        &DTowary,
        &DStan,
        &DGUI_Verolan,
    };
    // clang-format on
}

TDGUI_Verolan::TDGUI_Verolan()
{
    for (TShlSlownik *const dictionary : DSlowniki->Dictionaries())
        FPlaces.push_back(std::make_unique<TDBPlacesSlowniki>(*dictionary));
    for (const auto makePlaces :
         {CurrencyPlaces, TreePlaces, CodeListPlaces, FeaturePlaces, AssortmentPlaces, OrganisationPlaces})
        std::ranges::move(makePlaces(), std::back_inserter(FPlaces));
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
