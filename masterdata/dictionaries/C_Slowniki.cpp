#include "C_Slowniki.h"

#include "framework/data/SqlWork.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/props/Values.h"
#include "platform/data/EError.h"
#include "platform/data/TSqlResult.h"
#include "shell/places/AppCenter.h"

TShlSlownik::TShlSlownik(const TDictionary &dictionary, QObject *owner)
    : TDBAppShellModify(owner), FDictionary(dictionary), FFilters(QString("cds%1").arg(dictionary.SysId))
{
    auto *const rows = new TBroxSQLClientDataSet(this);
    rows->FieldDefs = dictionary.Columns;
    rows->SetIndexFieldNames(dictionary.Order);
    SetupShell(rows, kmList, dictionary.Alias, dictionary.Key);
    DefaultSQL = dictionary.Select;
    RightName = dictionary.Right.isEmpty() ? PlaceRight(dictionary.SysId) : dictionary.Right;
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
    if (TField *const guid = FindField("GUID"))
        guid->SetValue(NewGUIDString());
}

void TShlSlownik::BeforeDeleteHook()
{
    TDBAppShellModify::BeforeDeleteHook();
    if (GetDataSet()->UpdateStatus() == usInserted)
        return;
    if (const TField *const system = FindField("System"); system && system->AsBoolean())
        throw EError("Jest to wartość systemowa i nie podlega edycji!");
    const auto uses =
        SqlWork->GetConnection()->Select({"CALL _Record_Uses(?, ?, ?)", GetMainTableName(), KeyFieldName, KeyValue()});
    QStringList places;
    for (int row = 0; row < uses->RowCount(); ++row)
        places += uses->Value(row, "caption").toString();
    if (!places.isEmpty())
        throw EError("Tej pozycji nie można usunąć, bo korzystają z niej inne dane:\n" +
                     places.join(", "));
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

void TShlSlownik::OfferFilters()
{
    if (FDictionary.Active.isEmpty() || GetFilters())
        return;
    FFilters.Filters.Define({Filter(FDictionary.Active, "Tylko aktywne").Flags({ffLogic})});
    FFilters.SaveProfileAfterDlg = true;
    SetFilters(&FFilters);
}
