#include "F_DBCTerminarz.h"

#include "framework/forms/SidePanels.h"
#include "shell/places/SysIds.h"

TFDBCTerminarz::TFDBCTerminarz(TShlTerminarz &list)
    : TFDBCCommisions("FDBCTerminarz", siTerminarz, list, {.Views = "Oglądasz terminy ...", .Subordinate = false})
{
    Tasks()->setToolTip("Zawiera terminy.");
}
