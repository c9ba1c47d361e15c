#include "C_TOP.h"
#include "E_TimesWizards.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "production/construction/C_TOBRules.h"
#include "production/construction/D_TOB.h"
#include "production/tools/FR_SubOrders.h"

namespace {

class TEZmianyTPZWizard : public TEWizardPersist
{
public:
    explicit TEZmianyTPZWizard(const QString &caseGUID);

protected:
    bool ApplyResult() override;

private:
    QString Drawing() const { return FAllDrawings ? QString() : FDrawings->Key(); }
    bool TakeOrder();
    bool TakeDrawing();

    TFRSubOrders *const FOrders;
    TFRWizardRows *const FDrawings, *const FOperations;
    bool FAllDrawings = true;
    TDecimal FSetUp;
    const TSessionTables FSessionTables{"temp_pr_top_view"};
};

TEZmianyTPZWizard::TEZmianyTPZWizard(const QString &caseGUID)
    : TEWizardPersist("EZmianyTPZWizard", "Zmiany TPZ na zleceniu"), FOrders(new TFRSubOrders("EZmianyTPZ_Zlecenia")),
      FDrawings(
          new TFRWizardRows("EZmianyTPZ_Rysunki", "GUID", {Col("Symbol", "Symbol", 16), Col("Nazwa", "Nazwa", 40)})),
      FOperations(new TFRWizardRows("EZmianyTPZ_Operacje", "rcpoGUID",
                                    {Col("operacja", "Operacja", 12), Col("kod_op", "Opis", 44)}))
{
    FOrders->ReadOrders();
    FOrders->Rows.LocateKey(caseGUID);
    FOperations->GL()->SetEmptyText("Nie ma tu operacji, które nie są jeszcze na kartach.");
    AddPage({.Title = "Wybór zlecenia", .Form = Form{Control(FOrders)}, .Next = [this] { return TakeOrder(); }});
    AddPage({.Title = "Rysunki zlecenia",
             .Form = Form{Input(FAllDrawings, "&Bez rysunku"),
                          Control(FDrawings).Enabled([this] { return !FAllDrawings; })},
             .Next = [this] { return TakeDrawing(); }});
    AddPage({.Title = "Operacje zlecenia", .Form = Form{Control(FOperations)}, .Next = [this] {
                 return FOperations->Rows.HasRecords();
             }});
    AddPage({"Zmiana TPZ dala wybranych operacji", "Operacje, które są już na kartach, pozostaną bez zmian.",
             Form{Input(FSetUp, "TPZ:").Format("0.00####").Width(10)}});
}

bool TEZmianyTPZWizard::TakeOrder()
{
    FDrawings->Read(OrderObjects(FOrders->Key(), tobDrawing));
    return FOrders->Rows.HasRecords();
}

bool TEZmianyTPZWizard::TakeDrawing()
{
    SqlWork->ExecSQL({"CALL pr_TOP_Create_Temp_Top(?, FALSE, FALSE)", FOrders->Key()});
    FOperations->Read({"SELECT rcpoGUID, MIN(operacja) AS operacja, MIN(kod_op) AS kod_op FROM temp_pr_top_view "
                       "WHERE ? IN ('', Rysunek_GUID) AND is_free GROUP BY rcpoGUID ORDER BY 2",
                       Drawing()});
    return true;
}

bool TEZmianyTPZWizard::ApplyResult()
{
    SaveTechnology({TSqlText("CALL pr_TOP_SetTPZForTOB(?, ?, ?, ?)", FOrders->Key(), Drawing(), FOperations->Key(),
                             FSetUp.Rounded(6))});
    return true;
}

} // namespace

bool ExecuteZmianyTPZWizard(const QString &caseGUID)
{
    return TEZmianyTPZWizard(caseGUID).Execute();
}
