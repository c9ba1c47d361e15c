#include "F_DBCProjekty.h"

#include "framework/forms/SidePanels.h"
#include "framework/props/JClasses.h"
#include "shell/places/SysIds.h"

TFDBCProjekty::TFDBCProjekty(TShlPlany &list)
    : TFDBCCommisions("FDBCPlany", siPlany, list, {.Views = "Oglądasz plany ..."})
{
    Tasks()->setToolTip("Plany i projekty.");
}

void TFDBCProjekty::DoDelete()
{
    DBScreenApp->ShowInfo("Brak możliwości usuwania rekordów,\nsugerujemy zmianę statusu");
}
