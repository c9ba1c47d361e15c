#include "C_ZlecTIP.h"

TZlecTIP::TZlecTIP(QObject *owner) : TClientDataSetBrowseShell(owner)
{
    SetupShell(kmList, {}, "GUID");
}

void TZlecTIP::SetZlecGUID(const QString &key)
{
    if (std::exchange(FZlecGUID, key) != key)
        Reopen();
}

QString TZlecTIP::GetCaption()
{
    if (!HasRecords())
        Reopen();
    if (!HasRecords())
        return {};
    return QString("Zlec.nr: %1 - \"%2\"").arg(FieldByName("Nrwewn")->AsString(), FieldByName("Temat")->AsString());
}
