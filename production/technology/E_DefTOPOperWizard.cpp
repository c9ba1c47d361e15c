#include "E_DefTOPOperWizard.h"

#include "C_TOP.h"
#include "FR_WizardRows.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "platform/data/TSQLDataSet.h"

namespace {

/// What of the sub-order a template is computed from. Masses are kept in kilograms, norms are for a tonne.
constexpr struct
{
    const char *Template, *Figure;
    int Divisor;
} IndicatorInputs[] = {{"rcpo_PAL", "Element_Masa_Do_A", 1000},
                       {"rcpo_PAL1", "Element_Masa_Do_B", 1000},
                       {"rcpo_PAL2", "Element_Masa_Do_C", 1000},
                       {"rcpo_PAL3", "Element_Masa_Do_D", 1000},
                       {"rcpo_KPL", "Element_Masa_W_Zleceniu", 1000},
                       {"rcpo_LS", "Detal_PowPokrycia_LS", 1},
                       {"rcpo_LAP", "Detal_PowPokrycia_LAP", 1},
                       {"rcpo_LAP1", "Element_PowPokrycia", 1},
                       {"rcpo_MH_MR", "Element_PowPokrycia", 1},
                       {"rcpo_TR", "Element_Masa_W_Zleceniu", 1000},
                       {"rcpo_RC3", "Element_Ilosc", 1}};

TDecimal IndicatorInput(const QString &templateGUID, const TDataSet &figures)
{
    for (const auto &input : IndicatorInputs)
        if (templateGUID == input.Template)
            return figures[input.Figure]->AsDecimal().DividedBy(input.Divisor, 6);
    return 1;
}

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

/// Of the ticked templates, else of the current one.
bool TEDefTOPOperWizard::BuildCalculation()
{
    const QVariantList ticked = FTemplates->TickedKeys(),
                       keys = ticked.isEmpty() ? QVariantList{FTemplates->Key()} : ticked;
    FCalculation->Read("SELECT GUID AS RcNgGUID, towrsymb AS Symbol, opis AS Nazwa, Ilosc AS Factor, "
                       "CAST(1 AS DECIMAL(18,6)) AS Ilosc_We, CAST(Ilosc AS DECIMAL(18,6)) AS Ilosc_Wy, "
                       "GetJednostki2Str(jednostka, pr_jednostka_in, '') AS Jednostka FROM rcpo WHERE GUID IN (" +
                       TSqlText::List(keys) + ") ORDER BY towrsymb");
    const auto figures = SqlWork->OpenQuery({"CALL pr_InfoMasyPowTOB(?, '')", FCaseGUID});
    TDataSet &rows = *FCalculation->GetDataSet();
    for (rows.First(); !rows.Eof(); rows.Next()) {
        rows.Edit();
        rows["Ilosc_We"]->SetValue(QVariant::fromValue(IndicatorInput(FCalculation->Key(), *figures)));
        rows.Post();
    }
    rows.First();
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
