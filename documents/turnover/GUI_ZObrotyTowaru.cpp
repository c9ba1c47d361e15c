#include "C_PlacesZObrotyTowaru.h"
#include "C_ZObrotyTowaru.h"
#include "F_DBCZObrotyTowaru.h"

static TAreaPlaces TurnoverPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesZObrotyTowaru>({.SysId = siObrotyTowaru,
                                        .Caption = "Zestawienia Obrotu Towaru",
                                        .Icon = "office-chart-bar",
                                        .Right = "Obroty_Towaru",
                                        .Menu = amEwidencja,
                                        .Turn = 40,
                                        .InPane = true,
                                        .List = ListOf<TFDBCZObrotyTowaru, TShellZObrotyTowaru>(),
                                        .SearchFields = "nazwa;towrsymb"});
});
