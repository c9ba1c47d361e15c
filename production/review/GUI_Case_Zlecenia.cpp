#include "F_DBCCase_Zlecenia.h"
#include "shell/places/TDBPlaces.h"

static TAreaPlaces ReviewPlaces([](TAreaPlaces &places) {
    places.Add({.SysId = siCase_Zlecenia,
                .Caption = "Przeglądanie zlecenia",
                .Icon = "view-list-details",
                .Right = "Tesmar_Case_Zlecenia_NDE",
                .Menu = amProdukcja,
                .Turn = 13,
                .InPane = true,
                .List = ListOf<TFDBCCase_Zlecenia, TShellCase_zlecenia>(),
                .SearchFields = "nrwewn;Temat"});
});
