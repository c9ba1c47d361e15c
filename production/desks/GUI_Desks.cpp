#include "F_CMistrzowka.h"
#include "F_CNadzor.h"
#include "shell/places/SysIds.h"
#include "shell/places/TDBPlaces.h"

static TAreaPlaces Desks([](TAreaPlaces &) {
    AppCenter->Add({siMistrzowka, "Mistrzówka", "tools", "Tesmar_Mistrz", amProdukcja, true, NewWindow<TFCMistrzowka>});
    AppCenter->Add({siNadzorProd, "Nadzór produkcji", "view-statistics", "Tesmar_NadzorProd", amProdukcja, true,
                    NewWindow<TFCNadzor>});
});
