#include "C_ETowary.h"
#include "C_PlacesTowary.h"
#include "C_Stan.h"
#include "C_Towary.h"
#include "E_Towary.h"
#include "F_DBCAktualnyrStanWyborMag.h"
#include "F_DBCTowary.h"
#include "shell/places/TDBPlaces.h"

static TAreaPlaces GoodsPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesTowary>(
        {.SysId = siTowary,
         .Caption = "Kartoteka towarów i usług",
         .Icon = "package",
         .Right = "towrng|poziom",
         .Menu = amEwidencja,
         .InPane = true,
         .List = ListOf<TFDBCTowary, TShellTowary>(),
         .Card = CardOf<TETowary, TShellETowary>(),
         .Names = {"SELECT Nazwa FROM TowrNg WHERE GUID = ?", "SELECT symbol FROM TowrNg WHERE GUID = ?"},
         .SearchFields = "symbol;Nazwa"});
    places.Add({.SysId = siStany,
                .Caption = "Aktualny stan magazynów...",
                .Icon = "view-list-details",
                .Right = "towrng|poziom",
                .Menu = amEwidencja,
                .List = ListOf<TFDBCAktualnyrStanWyborMag, TShellAktualnyrStanWyborMag>(),
                .SearchFields = "symbol;nazwa"});
});
