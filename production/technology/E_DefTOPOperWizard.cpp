#include "E_DefTOPOperWizard.h"

#include "C_TOP.h"
#include "FR_WizardRows.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "platform/data/EachRow.h"
#include "platform/data/TSQLDataSet.h"

namespace {

void ComputeIndicator(TField *input)
{
    const TDataSet &row = *input->DataSet();
    row["Ilosc_Wy"]->SetValue(
        QVariant::fromValue(OperationHours(row["Factor"]->AsDecimal(), input->AsDecimal(), 1, 0)));
}

class TEDefTOPOperWizard : public TEWizardPersist
{
public:
    explicit TEDefTOPOperWizard(const QString &caseGUID);

protected:
    bool BeforeExecute() override;
    bool ApplyResult() override;

private:
    bool BuildCalculation();

    const QString FCaseGUID;
    TFRWizardRows *const FTemplates, *const FCalculation;
};

TEDefTOPOperWizard::TEDefTOPOperWizard(const QString &caseGUID)
    : TEWizardPersist("EDefTOPOperWizard", "Definicje operacji technologicznej wizard"), FCaseGUID(caseGUID),
      FTemplates(new TFRWizardRows("GL_FGLRcNg", "GUID",
                                   {Col("towrsymb", "Symbol", 10), Col("Opis", "Opis", 36), Quantity("TPZ", "TPZ", 7)},
                                   TFRWizardRows::TickedRows)),
      FCalculation(
          new TFRWizardRows("EDefTOPOperWizard_Calc", "RcNgGUID",
                            {Col("Symbol", "Symbol", 8).ReadOnly(), Col("Nazwa", "Nazwa", 24).ReadOnly(),
                             Quantity("Ilosc_We", "Ilość").Required().OnChange(ComputeIndicator),
                             Quantity("Factor", "Przelicz", 7).ReadOnly(), Col("Jednostka", "Jednostka", 9).ReadOnly(),
                             Quantity("Ilosc_Wy", "Wynik").ReadOnly().Sum()}))
{
    FTemplates->GL()->SetEmptyText("<Brak szablonów>");
    FCalculation->SetEditable(true);
    FCalculation->GL()->DisableDownKeyAppend = true;
    FCalculation->Keep("Ilosc_We;Ilosc_Wy");
    AddPage({.Title = "Szablony operacji technologicznych",
             .SubTitle = "Szablon operacji technologicznej Ng",
             .Form = Form{Control(FTemplates)},
             .Next = [this] { return BuildCalculation(); }});
    AddPage({.Title = "Wskaźnikowe obliczenie godzin technologicznych ",
             .Form = Form{Control(FCalculation)},
             .Enter = [this] { FCalculation->GL()->FocusFieldColumn("Ilosc_We"); }});
}

bool TEDefTOPOperWizard::BeforeExecute()
{
    FTemplates->Read("SELECT * FROM v_pr_rcpo_praca WHERE Top_oper_def_type IN ('KPL', 'LAP', 'LS', 'PAL') "
                     "ORDER BY towrsymb");
    return true;
}

/// The calculation of the ticked templates, else of the current one.
bool TEDefTOPOperWizard::BuildCalculation()
{
    const QVariantList ticked = FTemplates->TickedKeys(),
                       keys = ticked.isEmpty() ? QVariantList{FTemplates->Key()} : ticked;
    const auto inputs = SqlWork->OpenQuery({"CALL pr_InfoMasyPowTOB(?, '')", FCaseGUID});
    TDataSet &rows = *FCalculation->GetDataSet();
    const auto propose = [&] {
        ForEachRow(rows, [&] {
            if (!inputs->Locate("rcpoGUID", FCalculation->Key()))
                return;
            rows.Edit();
            rows["Ilosc_We"]->SetValue((*inputs)["Ilosc_We"]->Value());
        });
    };
    FCalculation->Read("SELECT GUID AS RcNgGUID, towrsymb AS Symbol, opis AS Nazwa, Ilosc AS Factor, "
                       "CAST(1 AS DECIMAL(18,6)) AS Ilosc_We, CAST(Ilosc AS DECIMAL(18,6)) AS Ilosc_Wy, "
                       "GetJednostki2Str(jednostka, pr_jednostka_in, '') AS Jednostka FROM rcpo WHERE GUID IN (" +
                           TSqlText::List(keys) + ") ORDER BY towrsymb",
                       propose);
    return !rows.IsEmpty();
}

bool TEDefTOPOperWizard::ApplyResult()
{
    TDataSet &rows = *FCalculation->GetDataSet();
    rows.CheckBrowseMode();
    QList<TSqlText> calls;
    for (int row = 0; row < rows.RecordCount(); ++row)
        calls += TSqlText("CALL pr_TOP_WSK_Create_(?, '', ?, '', ?, 1, 0, '', TRUE)", FCaseGUID,
                          rows.ValueAt(row, rows["RcNgGUID"]), rows.ValueAt(row, rows["Ilosc_We"]));
    SaveTechnology(calls);
    return true;
}

} // namespace

bool ExecuteDefTOPOperWizard(const QString &caseGUID)
{
    return TEDefTOPOperWizard(caseGUID).Execute();
}
