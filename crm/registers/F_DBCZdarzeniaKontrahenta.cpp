#include "F_DBCZdarzeniaKontrahenta.h"

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/forms/SidePanels.h"
#include "shell/places/SysIds.h"

TFDBCZdarzeniaKontrahenta::TFDBCZdarzeniaKontrahenta(TShlZdarzeniaKontrahenta &list)
    : TFDBCCommisions("FDBCZdarzeniaKontrahenta", siZdarzeniaKontrahenta, list, {.Complaints = true})
{
    Tasks()->setToolTip("Rejestr zdarzeń związanych z kontrahentem.");
}

void TFDBCZdarzeniaKontrahenta::InitView()
{
    TFDBCCommisions::InitView();
    if (const QString contractor = List().KontrGUID; !contractor.isEmpty())
        SetCaptionSuffix('"' + TPlaces::Place(siKontrahent)->GetDisplayText(contractor) + '"');
}
