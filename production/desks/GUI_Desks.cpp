#include "F_CMistrzowka.h"
#include "F_CNadzor.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"

static TAreaPlaces Desks([](TAreaPlaces &) {
    AppCenter->Add({.SysId = siMistrzowka,
                    .Caption = "Mistrzówka",
                    .Icon = "tools",
                    .Right = "Tesmar_Mistrz",
                    .Menu = amProdukcja,
                    .Turn = 40,
                    .InPane = true,
                    .NewWindow = NewWindow<TFCMistrzowka>});
    AppCenter->Add({.SysId = siNadzorProd,
                    .Caption = "Nadzór produkcji",
                    .Icon = "view-statistics",
                    .Right = "Tesmar_NadzorProd",
                    .Menu = amProdukcja,
                    .Turn = 50,
                    .InPane = true,
                    .NewWindow = NewWindow<TFCNadzor>});
});
