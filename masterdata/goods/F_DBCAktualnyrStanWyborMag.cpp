#include "F_DBCAktualnyrStanWyborMag.h"

#include "C_Stan.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "shell/places/SysIds.h"

TFDBCAktualnyrStanWyborMag::TFDBCAktualnyrStanWyborMag(TShellAktualnyrStanWyborMag &list)
    : TFDBChild("FDBCAktualnyrStanWyborMag", siStany, &list)
{
    SetViews(TShellAktualnyrStanWyborMag::Views());
    EnablePresent(vptEdit);
}

void TFDBCAktualnyrStanWyborMag::DoEdit()
{
    TPlaces::Place(siTowary)->ModifyItem(Shell()->FieldByName("GUID")->Value(), omEdit);
}
