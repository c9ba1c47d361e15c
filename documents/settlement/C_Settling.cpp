#include "C_Settling.h"

#include "documents/engine/C_NgPo.h"
#include "framework/data/SqlWork.h"
#include "framework/props/JClasses.h"

TRozliczeniaGUI *RozliczeniaGUI = nullptr;

void HoldSettled(const QString &guid)
{
    SqlWork->ExecSQL({"CALL kelt_rozrach_tools('HOLD', ?, '', '', '', '')", guid});
}

void RecomputeSettled(const QString &guid)
{
    SqlWork->ExecSQL({"CALL kelt_rozrach_tools('RECOMPUTE', ?, '', '', '', '')", guid});
}

bool OpenAndSettle(TINgPoCOMDokumenty &document, const QString &guid)
{
    if (!RozliczeniaGUI || !document.ActivateByState(omOther, guid))
        return false;
    if (document["rozrachunek"]->AsInteger() == 0) {
        DBScreenApp->ShowMessage("Dokument ten nie podlega rozliczeniom");
        return false;
    }
    if (document["Tymczasowa"]->AsInteger() != 0 && document["CRozliczone"]->AsDecimal().IsZero()) {
        DBScreenApp->ShowMessage("Dokument tymczasowy można rozliczyć dopiero wtedy, gdy przestanie być tymczasowy.");
        return false;
    }
    return RozliczeniaGUI->SelectAndSettle(document);
}

void GuardSettlementSwitch(TINgPoCOMDokumenty &document)
{
    if (!document.Interactive || document["rozrachunek"]->AsInteger() != 0 || document["CRozliczone"]->AsDecimal() == 0)
        return;
    DBScreenApp->ShowMessage("Jeśli chcesz aby dokument ten nie podlegał rozliczeniom\n"
                             "musisz go najpierw odrozliczyć i zapisać w bazie.");
    document.Set("rozrachunek", 1);
}
