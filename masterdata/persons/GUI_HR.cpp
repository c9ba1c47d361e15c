#include "GUI_HR.h"

#include "D_HR.h"
#include "E_HR.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"
#include "shell/places/SysIds.h"

TDBPlacesHR::TDBPlacesHR() : TDBPlaces(siHR, &DHR->ShellHR, &DHR->ShellEHR) {}

QString TDBPlacesHR::GetDisplayText(const QVariant &key, int)
{
    return key.toString().isEmpty() ? QString()
                                    : SqlWork->GetStringValue(TSqlText(
                                          "SELECT TRIM(CONCAT(Nazwisko, ' ', Imiona)) FROM osoby WHERE GUID = ?", key));
}

bool TDBPlacesHR::EditItem()
{
    if (DHR->ShellEHR["rodzaj"]->AsInteger() != 0)
        return OpenEditWindow<TEHR>(*GetEditShell(), GetShell());
    DBScreenApp->ShowWarning("Nie można edytować danych grup.");
    return false;
}
