#include "production/construction/D_TOB.h"
#include "production/construction/F_DBC_TOB.h"
#include "production/construction/GUI_TOB.h"

static TAreaPlaces TechnologyPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesOfTree>({.SysId = siTOP,
                                 .Caption = "Dokumentacja technologiczna",
                                 .Icon = "tools",
                                 .Right = TechnologyRight,
                                 .Menu = amProdukcja,
                                 .InPane = true,
                                 .List = ListOf<TFDBC_TOP, TShellTOB_>(tvTechnology),
                                 .Names = {"SELECT CONCAT_WS(' ', Symbol, Nazwa) FROM pr_tob WHERE GUID = ?"},
                                 .SearchFields = "Symbol;Nazwa"});
});
