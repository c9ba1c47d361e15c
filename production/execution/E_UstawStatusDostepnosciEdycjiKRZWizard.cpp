#include "D_KRz.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/editors/TEWizardPersist.h"
#include "platform/data/TSQLDataSet.h"
#include "production/closing/C_Lista_Zlecen_Czynnych.h"
#include "production/technology/FR_WizardRows.h"

namespace {

class TEUstawStatusDostepnosciEdycjiKRZWizard : public TEWizardPersist
{
public:
    explicit TEUstawStatusDostepnosciEdycjiKRZWizard(bool lock);

private:
    void ReadPositions();
    bool BeforeExecute() override;
    bool ApplyResult() override;

    const bool FLock;
    bool FAllOrders = false, FAllDepartments = false;
    TFRWizardRows *const FOrders =
        new TFRWizardRows("EKRzLock_Zlecenie", "GUID", {Col("NrWewn", "Nr", 14), Col("Temat", "Temat", 50)});
    TFRWizardRows *const FDepartments =
        new TFRWizardRows("EKRzLock_Division", "GUID", {Col("Symbol", "Symbol", 10), Col("Nazwa", "Nazwa", 40)});
    TFRWizardRows *const FPositions = new TFRWizardRows(
        "EKRzLock_krpo", "GUID",
        {Col("NrWewn", "Nr KRZ", 12), Col("Nazwa_Wydzialu", "Wydział", 16), Col("Rys_SymbolNazwa", "Rys.", 18),
         Col("Elem_SymbolNazwa", "Element", 20), Col("Tob_SymbolNazwa", "TOB", 22), Quantity("Ile_Tob", "Ile TOB", 7),
         Col("Marszruta_G", "Marszruta", 16)},
        TFRWizardRows::TickedRows);
    const TSessionTables FSessionTables{"t_pr_krpo_Locked_tob"};
};

TEUstawStatusDostepnosciEdycjiKRZWizard::TEUstawStatusDostepnosciEdycjiKRZWizard(bool lock)
    : TEWizardPersist("EUstawStatusDostepnosciEdycjiKRZWizard", "Ustawienie statusu dostępnoci edycji KRZ"), FLock(lock)
{
    AddPage({.Title = "Wybór zlecenia",
             .Form = Form{Control(FOrders).Enabled([this] { return !FAllOrders; }), Input(FAllOrders, "Wszystkie")},
             .Next = [this] { return FAllOrders || FOrders->HasChoice("Nie ma otwartych podzleceń."); }});
    AddPage({.Title = "Z wydziału",
             .Form = Form{Control(FDepartments).Enabled([this] { return !FAllDepartments; }),
                          Input(FAllDepartments, "Wszystkie")},
             .Next = [this] { return FAllDepartments || FDepartments->HasChoice("Nie ma wydziałów produkcyjnych."); }});
    AddPage({.Title = "Zmiana statusu edycji KRZ",
             .SubTitle = FLock ? "Zaznaczone pozycje zostaną zablokowane." : "Zaznaczone pozycje zostaną odblokowane.",
             .Form = Form{Control(FPositions)},
             .Enter = [this] { ReadPositions(); }});
}

bool TEUstawStatusDostepnosciEdycjiKRZWizard::BeforeExecute()
{
    FOrders->Read("SELECT GUID, nrwewn AS NrWewn, Temat FROM v_crm_podzlecenia_open ORDER BY nrwewn");
    FDepartments->Read(Departments);
    return true;
}

void TEUstawStatusDostepnosciEdycjiKRZWizard::ReadPositions()
{
    SqlWork->ExecSQL({"CALL pr_krpo_Status_Lock(?, ?, ?, '', '')", FLock ? "LOCK_Prepare" : "UNLOCK_Prepare",
                      FAllOrders ? QString("") : FOrders->Key(), FAllDepartments ? QString("") : FDepartments->Key()});
    FPositions->Read("SELECT * FROM t_pr_krpo_Locked_tob ORDER BY NrWewn, lp_int");
    FPositions->TickIn("checked");
}

bool TEUstawStatusDostepnosciEdycjiKRZWizard::ApplyResult()
{
    if (!FPositions->HasTicks("Nie zaznaczono żadnej pozycji."))
        return false;
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"UPDATE t_pr_krpo_Locked_tob SET checked = GUID IN (?)", FPositions->TickedKeys()});
    SqlWork->ExecSQL("CALL pr_krpo_Status_Lock('Apply', '', '', '', '')");
    save.Commit();
    return true;
}

} // namespace

bool ExecuteKRzStatusLockWizard(const QString &mode)
{
    return TEUstawStatusDostepnosciEdycjiKRZWizard(mode == "LOCK").Execute();
}
