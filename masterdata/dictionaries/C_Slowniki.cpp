#include "C_Slowniki.h"

#include "framework/data/RecordUses.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/data/TLookupSql.h"
#include "framework/filters/TFilterItem.h"
#include "framework/props/IUser.h"
#include "framework/props/Values.h"
#include "platform/data/EError.h"

TShlSlownik::TShlSlownik(const TDictionary &dictionary, QObject *owner)
    : TDBAppShellModify(owner), FDictionary(dictionary)
{
    SetupShell(kmList, dictionary.Alias, dictionary.Key);
    FieldDefs() = dictionary.Columns;
    GetDataSet()->SetIndexFieldNames(dictionary.Order);
    DefaultSQL = dictionary.Select;
    DeletedFieldName = dictionary.Deleted;
    RightName = dictionary.Right.Name();
    PlaceId = LogId = dictionary.SysId;
    WriteChangeLog = true;
    ReadForKey = false;
    Permissions |= spDelete;
    if (!dictionary.Active.isEmpty())
        DefineFilters(QString("cds%1").arg(dictionary.SysId),
                      {Filter(dictionary.Active, "Tylko aktywne").Flags({ffLogic})});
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
    if (TField *const guid = FindField("GUID"))
        guid->SetValue(NewGUIDString());
    if (!FDictionary.Counted.isEmpty())
        FieldByName(FDictionary.Counted)
            ->SetValue(SqlWork->GetIntegerValue("SELECT IFNULL(MAX(" + TSqlText::Name(FDictionary.Counted) +
                                                " + 0), 0) + 1 FROM (" + FDictionary.Select + ") known"));
}

void TShlSlownik::NeedLevel(int level) const
{
    if (FDictionary.Right.Level() >= level)
        return;
    ShowPermissionMessage(level, RightName);
    throw EAbort();
}

void TShlSlownik::BeforePostHook()
{
    const bool isNew = GetDataSet()->State() == dsInsert || GetDataSet()->UpdateStatus() == usInserted;
    NeedLevel(isNew || ChangedKeys().Inserted.contains(KeyValue()) ? rlCreate : rlEdit);
    // Where a list of codes asks for the value alone, as that of allergens does, the value is its name too.
    if (FindField("DisplayValue") && !FDictionary.Columns.FindFieldDef("DisplayValue"))
        FieldByName("DisplayValue")->SetValue(FieldByName("Value")->Value());
    CheckKeysKept(*this);
    TDBAppShellModify::BeforePostHook();
}

void TShlSlownik::BeforeDeleteHook()
{
    if (IsStored(*this)) {
        NeedLevel(rlDelete);
        if (const TField *const system = FindField("System"); system && system->AsBoolean())
            throw EError("Jest to wartość systemowa i nie podlega edycji!");
    }
    TDBAppShellModify::BeforeDeleteHook();
}

bool TShlSlownik::CanMarkDeleted(const QVariant &key, bool deleted)
{
    if (deleted)
        CheckUnused(*this, key);
    return TDBAppShellModify::CanMarkDeleted(key, deleted);
}

bool TShlSlownik::CanApply()
{
    return TDBAppShellModify::CanApply() &&
           (!FDictionary.CanApply || !HasRecords() || FDictionary.CanApply(*GetDataSet()));
}

void TShlSlownik::AfterApplyChanges()
{
    TDBAppShellModify::AfterApplyChanges();
    if (!LastApplyOK())
        return;
    // What the SELECT takes from other tables follows from what was typed.
    RefreshRowsByKeys(ChangedKeys().Inserted + ChangedKeys().Modified);
    RefreshLookups();
}
