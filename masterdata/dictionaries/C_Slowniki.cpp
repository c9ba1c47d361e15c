#include "C_Slowniki.h"

#include "framework/data/TJClientDataSet.h"
#include "framework/props/Values.h"
#include "platform/forms/TApplication.h"
#include "shell/places/AppCenter.h"

TShlSlownik::TShlSlownik(const TDictionary &dictionary, QObject *owner)
    : TDBAppShellModify(owner), FDictionary(dictionary)
{
    auto *const rows = new TBroxSQLClientDataSet(this);
    rows->FieldDefs = dictionary.Columns;
    rows->SetIndexFieldNames(dictionary.Order);
    SetupShell(rows, kmList, dictionary.Alias, dictionary.Key);
    DefaultSQL = dictionary.Select;
    RightName = PlaceRight(dictionary.SysId);
    ReadForKey = false;
    Permissions |= spDelete;
}

void TShlSlownik::AfterOpenHook()
{
    TDBAppShellModify::AfterOpenHook();
    if (const TField *const key = FindField(KeyFieldName); key && key->AutoIncrement())
        GetDataSet()->SetTempKeys(true, KeyFieldName);
}

void TShlSlownik::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    if (TField *const guid = FindField(QStringLiteral("GUID")))
        guid->SetValue(NewGUIDString());
}

void TShlSlownik::AfterApplyChanges()
{
    TDBAppShellModify::AfterApplyChanges();
    if (!LastApplyOK())
        return;
    // What the SELECT takes from other tables follows from what was typed.
    RefreshRowsByKeys(ChangedKeys().Inserted + ChangedKeys().Modified);
    Q_EMIT Saved();
}
