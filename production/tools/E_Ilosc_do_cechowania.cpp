#include "E_Ilosc_do_cechowania.h"

#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "production/technology/FR_WizardRows.h"

namespace {

class TEIlosc_do_cechowania : public TEOkCancelDlg
{
public:
    explicit TEIlosc_do_cechowania(const QString &caseGUID) : TEOkCancelDlg("Ilość do cechowania")
    {
        setObjectName("EIlosc_do_cechowania");
        FElements->SetEditable(true);
        FElements->GL()->DisableDownKeyAppend = true;
        FElements->Read({"SELECT GUID, symbol, nazwa, ilosc, Ilosc_Seria, Ilosc_do_cechowania FROM pr_tob "
                         "WHERE Def_Obj = 2 AND Case_GUID = ? ORDER BY symbol",
                         caseGUID});
        FElements->GL()->FocusFieldColumn("Ilosc_do_cechowania");
        SetForm(Form{Control(FElements)});
    }

private:
    bool CanAccept() override { return FElements->Rows.ApplyChanges(); }

    TFRWizardRows *const FElements =
        new TFRWizardRows("EIlosc_do_cechowania", "GUID",
                          {Col("symbol", "Symbol", 14).ReadOnly(), Col("nazwa", "Nazwa", 36).ReadOnly(),
                           Quantity("ilosc", "Ilość").ReadOnly(), Unseen("Ilosc_Seria"),
                           Quantity("Ilosc_do_cechowania", "Ilość do cechowania", 18)
                               .Rule("Ilosc_do_cechowania >= 0 AND Ilosc_do_cechowania <= Ilosc_Seria",
                                     "Oznaczyć można od 0 do tylu sztuk, ile ich jest.")});
};

} // namespace

bool ExecuteMarkingQuantities(const QString &caseGUID)
{
    return TEIlosc_do_cechowania(caseGUID).Execute();
}
