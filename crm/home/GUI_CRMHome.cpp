#include "F_CRMHome.h"
#include "shell/places/TDBPlaces.h"

static TAreaPlaces HomePlaces([](TAreaPlaces &) {
    AppCenter->Add({.SysId = siCRMHome,
                    .Caption = "CRM na dzisiaj",
                    .Icon = "go-home",
                    .Right = "crm|poziom",
                    .Menu = amCRM,
                    .InPane = true,
                    .NewWindow = NewWindow<TFCRMHome>});
});
