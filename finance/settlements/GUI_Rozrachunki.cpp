#include "C_PlacesRozrachunki.h"
#include "C_Rozrachunki.h"
#include "F_DBCRozrachunki.h"

static TAreaPlaces SettlementPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesRozrachunki>({.SysId = siRozrachunki,
                                      .Caption = "Rozrachunki",
                                      .Icon = "view-financial-transfer-reconcile",
                                      .Right = "opng|rodzaj|RO|visible",
                                      .Menu = amEwidencja,
                                      .Turn = 32,
                                      .InPane = true,
                                      .List = ListOf<TFDBCRozrachunki, TShellRozrachunki>(),
                                      .Names = {"SELECT CONCAT(D.nazwa, ' ', O.Numer) FROM v_rozrachunki O "
                                                "JOIN operdoc D ON D.rodzaj = O.rodzaj WHERE O.GUID = ?"},
                                      .SearchFields = "Numer;PlatnikSymbol"});
});
