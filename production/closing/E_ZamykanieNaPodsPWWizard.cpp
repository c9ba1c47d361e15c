#include "E_AnalizaZamykaniaZlecDlg.h"

#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "production/technology/FR_WizardRows.h"

namespace {

class TEZamykanieNaPodsPWWizard : public TEWizardPersist
{
public:
    explicit TEZamykanieNaPodsPWWizard(TBulkClosing mode);

protected:
    bool BeforeExecute() override;
    bool ApplyResult() override;

private:
    static TSqlText Call(const char *action)
    {
        return {"CALL crm_div_links_CloseOpen_tool(?, '', '', '', '', '', '')", action};
    }

    const TBulkClosing FMode;
    TFRWizardRows *const FCandidates =
        new TFRWizardRows("EZamykanieNaPodsPW", "Id",
                          {Col("NrWewn", "Nr wewn", 14), Col("Nr_Sprawy", "Nr sprawy", 14),
                           Col("Wydzial_Symbol", "Symbol wydziału", 10), Col("Wydzial_Nazwa", "Nazwa wydziału", 30)},
                          TFRWizardRows::TickedRows);
    const TSessionTables FSessionTables{"t_crm_div_links_kandydaci_do_close_open"};
};

TEZamykanieNaPodsPWWizard::TEZamykanieNaPodsPWWizard(TBulkClosing mode)
    : TEWizardPersist("EZamykanieNaPodsPWWizard", "Zamykanie/Otwieranie na podstawie przekazów"), FMode(mode)
{
    const QString title = mode == bcClose ? "Zamykanie zleceń na podstawie przekazów"
                                          : "Otwieranie zamkniętych zleceń na podstawie przekazów";
    FCandidates->GL()->SetEmptyText("<Brak przekazów>");
    AddPage({.Title = title, .SubTitle = title, .Form = Form{Control(FCandidates)}});
}

bool TEZamykanieNaPodsPWWizard::BeforeExecute()
{
    SqlWork->ExecSQL(Call(FMode == bcClose ? "SELECT.Opened.na.podstawie.zrealizowanych.przekazow"
                                           : "SELECT.Closed.na.podstawie.zrealizowanych.przekazow"));
    FCandidates->Read("SELECT CONCAT(PodzlecGUID, divGUID) AS Id, t.* FROM t_crm_div_links_kandydaci_do_close_open t "
                      "ORDER BY NrWewn, Wydzial_Symbol");
    return true;
}

/// A refusal is shown, and the wizard stays with what was ticked.
bool TEZamykanieNaPodsPWWizard::ApplyResult()
{
    if (!FCandidates->HasTicks("Nie zaznaczono żadnego zlecenia."))
        return false;
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL("UPDATE t_crm_div_links_kandydaci_do_close_open SET checked = CONCAT(PodzlecGUID, divGUID) IN (" +
                     TSqlText::List(FCandidates->TickedKeys()) + ")");
    SqlWork->ExecSQL(Call(FMode == bcClose ? "APPLY.Close" : "APPLY.Open"));
    save.Commit();
    return true;
}

} // namespace

bool ExecuteZamykanieNaPodsPW(TBulkClosing mode)
{
    return TEZamykanieNaPodsPWWizard(mode).Execute();
}
