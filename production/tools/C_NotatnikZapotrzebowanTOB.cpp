#include "C_NotatnikZapotrzebowanTOB.h"

#include "framework/data/SqlWork.h"
#include "production/construction/C_ETOB.h"
#include "production/construction/C_TOBRules.h"
#include "production/construction/D_TOB.h"

TShellNotatnikZapotrzebowanTOB::TShellNotatnikZapotrzebowanTOB() : TShellTOB_(tvTechnology)
{
    for (const char *const name : {"GUID_serii", "marszruta", "status_top_str"})
        FieldDefs()[name].Visible = false;
    for (const char *const name : {"ElementyParent", "ParamA_Str", "SymbolTowrNg"})
        FieldDefs()[name].Visible = true;
}

TShellENotatnikZapotrzebowanTOB::TShellENotatnikZapotrzebowanTOB()
{
    SetupShell(kmRecord, "tob", "GUID");
    DefaultSQL = "SELECT tob.* FROM pr_tob tob";
    FieldDefs() = {Col("Symbol", "Symbol"), Col("Nazwa", "Nazwa"), Quantity("Ilosc", "Ilość").Default("1"),
                   Col("Uwagi", "Uwagi")};
    FieldDefs()["Ilosc"].OnValidate = [this](TField *pieces) {
        CheckPieces(FieldByName("Def_Obj")->AsInteger(), pieces->AsDecimal());
    };
}

void TShellENotatnikZapotrzebowanTOB::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    const int kind = M_Tesmar().ChooseRootKind(true);
    FieldByName("Case_GUID")->SetValue(Context);
    FieldByName("Def_Obj")->SetValue(kind);
    FieldByName("Img_Idx")->SetValue(M_Tesmar().GetKindImageIndex(kind));
}

void TShellENotatnikZapotrzebowanTOB::ApplyRecord()
{
    const QString caseGUID = FieldByName("Case_GUID")->AsString();
    if (caseGUID.isEmpty())
        throw EError("Najpierw wybierz podzlecenie (F9).");
    SqlWork->ExecSQL({"CALL pr_TOB_Lock(?)", caseGUID});
    const QStringList known = LinesToLookAt(caseGUID);
    TDBAppShellModify::ApplyRecord();
    RecalcAfterEdit(caseGUID);
    FToLookAt = LinesToLookAt(caseGUID, known);
}

void TShellENotatnikZapotrzebowanTOB::ApplyEnded(bool ok)
{
    TDBAppShellModify::ApplyEnded(ok);
    if (!ok)
        return;
    TobChanged();
    ShowLinesToLookAt(std::exchange(FToLookAt, {}));
}
