#include "GUI_Kontrahent.h"

#include "D_Kontrahent.h"
#include "E_Kontrahent.h"
#include "framework/data/SqlWork.h"
#include "shell/places/SysIds.h"

TDBPlacesKontrahent::TDBPlacesKontrahent()
    : TDBPlaces(siKontrahent, &DKontrahent->ShlKontrah, &DKontrahent->ShlEKontrah)
{
}

QString TDBPlacesKontrahent::GetDisplayText(const QVariant &key, int)
{
    return key.toString().isEmpty()
               ? QString()
               : SqlWork->GetStringValue(TSqlText("SELECT nazwa FROM kontrah WHERE GUID = ?", key));
}

bool TDBPlacesKontrahent::EditItem()
{
    return OpenEditWindow<TEKontrahent>(*GetEditShell(), GetShell());
}
