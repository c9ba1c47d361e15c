#include "F_DBCRejestry.h"

#include "framework/forms/SidePanels.h"
#include "shell/places/SysIds.h"

TFDBCZgloszeniaWnioski::TFDBCZgloszeniaWnioski(TShlZgloszenia &list)
    : TFDBCCommisions("FDBCZgloszenia", siZgloszenia, list, {.Types = true, .Complaints = true})
{
    Tasks()->setToolTip("Teczka zgłoszeń zawiera zgłoszenia od kontrahentów i zlecenia wewnętrzne.");
}

TFDBCTask::TFDBCTask(TShlTasks &list)
    : TFDBCCommisions("FDBCTask", siZadania, list,
                      {.Views = "Oglądasz zadania ...", .Mine = "Moje zadania", .Subordinate = false})
{
    Tasks()->setToolTip("Zawiera zadania do wykonania.");
}

TFDBCSpotkaniaWizyty::TFDBCSpotkaniaWizyty(TShlWizytySpotkania &list)
    : TFDBCCommisions("FDBCWizytySpotkania", siWizytySpotkania, list, {.Views = "Oglądasz spotkania ..."})
{
    Tasks()->setToolTip("Rejestr wizyt i spotkań.");
}

TFDBCPismaZgloszenia::TFDBCPismaZgloszenia(TShlPismaZgloszenia &list)
    : TFDBCCommisions("FDBCPismaZgloszenia", siPismaZgloszenia, list, {.Types = true, .Complaints = true})
{
    Tasks()->setToolTip("Teczka zgłoszeń zawiera korespondencję i zgłoszenia od kontrahentów.");
}
