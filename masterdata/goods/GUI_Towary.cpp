#include "GUI_Towary.h"

#include "D_Towary.h"
#include "E_Towary.h"
#include "framework/data/SqlWork.h"
#include "shell/places/SysIds.h"

TDBPlacesTowary::TDBPlacesTowary() : TDBPlaces(siTowary, &DTowary->ShellTowary, &DTowary->ShellETowary) {}

QString TDBPlacesTowary::GetDisplayText(const QVariant &key, int kind)
{
    if (key.toString().isEmpty())
        return {};
    const TSqlText goods = TSqlText(" FROM TowrNg WHERE GUID = ?", key);
    return SqlWork->GetStringValue((kind == 1 ? TSqlText("SELECT symbol") : TSqlText("SELECT Nazwa")) + goods);
}

bool TDBPlacesTowary::EditItem()
{
    return OpenEditWindow<TETowary>(*GetEditShell(), GetShell());
}
