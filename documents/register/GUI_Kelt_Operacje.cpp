#include "C_Operacje.h"
#include "C_PlacesSprzedaz.h"
#include "F_DBCOperacje.h"

static TAreaPlaces OperationPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesSprzedaz>(
        {.SysId = siSprzedaz,
         .Caption = "Kartoteka operacji",
         .Icon = "view-financial-list",
         .Right = "Kartoteka_operacji",
         .Menu = amEwidencja,
         .Turn = 21,
         .InPane = true,
         .List = ListOf<TFDBCOperacje, TShellOperacje>(),
         .Names = {QString("SELECT CONCAT_WS(' ', D.nazwa, NULLIF(") + DocumentNumberSQL +
                   ", '')) FROM opng O JOIN operdoc D ON D.rodzaj = O.rodzaj WHERE O.GUID = ?"},
         .SearchFields = "Numer;nrdokmag"});
});
