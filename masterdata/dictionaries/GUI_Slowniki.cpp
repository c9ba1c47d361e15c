#include "GUI_Slowniki.h"

#include "E_EditRecord.h"
#include "F_DBCSlowniki.h"
#include "shell/places/AppCenter.h"

TDBPlacesSlowniki::TDBPlacesSlowniki(TShlSlownik &dictionary, std::function<TFormMerge *()> newWindow)
    : TDBPlaces(dictionary.Dictionary().SysId, &dictionary, &dictionary)
{
    const TDictionary &description = dictionary.Dictionary();
    if (!newWindow)
        newWindow = [&dictionary] { return new TFDBCSlowniki(dictionary); };
    AppCenter->Add({.SysId = description.SysId,
                    .Caption = description.Caption,
                    .Icon = description.Icon,
                    .Menu = description.InMenu ? amSlowniki : amNone,
                    .NewWindow = newWindow,
                    .Group = description.Group});
}

bool TDBPlacesSlowniki::PrepareEdit(const QVariant &key, TOpenMode mode, const QVariant &extra)
{
    GetShell()->OpenIfClosed();
    // As it is now: somebody else may have changed it since the list was read.
    if (mode != omNew)
        GetShell()->RefreshRow(KeyOrCurrent(key));
    return TDBPlaces::PrepareEdit(key, mode, extra);
}

bool TDBPlacesSlowniki::EditItem()
{
    return TEEditRecord(static_cast<TShlSlownik &>(*GetShell())).OpenRecord(*GetEditShell());
}
