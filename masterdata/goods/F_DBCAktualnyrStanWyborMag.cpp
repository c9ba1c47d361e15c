#include "F_DBCAktualnyrStanWyborMag.h"

#include "D_Stan.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "shell/places/SysIds.h"

TFDBCAktualnyrStanWyborMag::TFDBCAktualnyrStanWyborMag()
    : TFDBChild("FDBCAktualnyrStanWyborMag", siStany, &DStan->ShellAktualnyrStanWyborMag)
{
    SetViews(TShellAktualnyrStanWyborMag::Views());
    if (TPlaces::Place(siTowary))
        EnablePresent(vptEdit);
}

void TFDBCAktualnyrStanWyborMag::DoEdit()
{
    TPlaces::Place(siTowary)->ModifyItem(Shell()->FieldByName("GUID")->Value(), omEdit);
}
