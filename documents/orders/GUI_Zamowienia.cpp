#include "C_PlacesZamowienia.h"
#include "C_Zamowienia.h"
#include "F_DBCZamowienia.h"

static TAreaPlaces OrderPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesZamowienia>({.SysId = siZamowienia,
                                     .Caption = "Zamówienia",
                                     .Icon = "view-task",
                                     .Right = "ZM_BROWSER",
                                     .Menu = amEwidencja,
                                     .Turn = 20,
                                     .InPane = true,
                                     .List = ListOf<TFDBCZamowienia, TShellZamowienia>(),
                                     .Names = {"SELECT CONCAT(D.nazwa, ' ', N.nrzamw) "
                                               "FROM zmng N JOIN operdoc D ON D.rodzaj = N.rodzaj "
                                               "WHERE N.GUID = ?"},
                                     .SearchFields = "nrzamw;nrzamwkontr"});
});
