#include "E_SeriePodzespolyWizard.h"

#include "C_TOP.h"
#include "FR_WizardRows.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TSessionTables.h"
#include "framework/editors/TEWizardPersist.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "framework/props/Values.h"
#include "platform/data/Formats.h"
#include "production/construction/C_TOB.h"

namespace {

/// Which of the details that could form series are to.
class TESerieWizard : public TEWizardPersist
{
public:
    explicit TESerieWizard(const QString &caseGUID);

protected:
    bool ApplyResult() override;

private:
    const QString FCaseGUID;
    TFRWizardRows *const FGroups;
};

TESerieWizard::TESerieWizard(const QString &caseGUID)
    : TEWizardPersist("ESerieWizard", "Serie"), FCaseGUID(caseGUID),
      FGroups(new TFRWizardRows(
          "FGLPotencjalne", "Detal_GUID",
          {Col("Symbol_Rysunku", "Symb.Rys.", 8), Col("nr_poz", "Poz.rys.", 6), Col("Nazwa", "Nazwa", 16),
           Col("Asortyment_Nazwa", "Asortyment", 12), Col("Wymiar_XYZ", "Wymiary", 16), Col("Symbol_Serii", "Seria", 5),
           Col("Ilosc_detali", "Ilość detali|razem", 6), Col("Ilosc_detali_w_Serii", "Ilość detali|w seriach", 7),
           Col("Ilosc_detali_bez_serii", "Ilość detali|bez serii", 7),
           Quantity("Ilosc_detali_z_operacjami", "Ilość detali|z własnymi operacjami", 9),
           Quantity("Ilosc_seria_w_Serii", "Łączna ilość w serii", 8), Col("Symbol_Elementu", "Elementy", 14)},
          TFRWizardRows::TickedRows))
{
    FGroups->setMinimumWidth(fontMetrics().averageCharWidth() * 136);
    FGroups->GL()->SetEmptyText("Na żadnym rysunku nie ma jednakowych detali.");
    FGroups->Read({"CALL pr_seria_PotencjalneDetaleWSeriach(?)", caseGUID});
    AddPage({"Serie", "Zaznacz jednakowe detale, które mają być wykonywane razem.", Form{Control(FGroups)}});
}

bool TESerieWizard::ApplyResult()
{
    const TDataSet &groups = *FGroups->GetDataSet();
    QList<TSqlText> calls;
    for (const int row : FGroups->Rows.CheckedRows()) {
        const auto of = [&](const char *field) { return groups.ValueAt(row, groups[field]); };
        calls += TSqlText("CALL pr_seria_Create_Seria_For_Rys(?, ?, ?, ?, ?)", FCaseGUID, of("Detal_GUID"),
                          of("GUID_Rysunku"), of("nr_poz"), of("Asortyment"));
    }
    SaveTechnology(calls);
    return true;
}

/// The elements of a sub-assembly. Given a drawing, it makes the sub-assembly there first.
class TEPodzespolyWizard : public TEWizardPersist
{
public:
    TEPodzespolyWizard(const QString &caseGUID, const QString &guid, const QString &newBelow);

protected:
    bool ApplyResult() override;

private:
    void AddNamePage();

    const QString FCaseGUID, FGUID, FDrawing;
    QString FSymbol, FName;
    TFRWizardRows *const FElements;
    const TSessionTables FSessionTables{"temp_podzespol"};
};

TEPodzespolyWizard::TEPodzespolyWizard(const QString &caseGUID, const QString &guid, const QString &newBelow)
    : TEWizardPersist("EPodzespolyWizard", "Podzespoły"), FCaseGUID(caseGUID), FGUID(guid), FDrawing(newBelow),
      FElements(new TFRWizardRows("FGLPodzesplyCheck", "TobGUID",
                                  {Col("Rysunek_Symbol", "Rysunek", 10), Col("SymbolElementu", "Symbol Elementu", 12),
                                   Col("Nazwa", "Nazwa", 24), Quantity("IleSztElementu", "Szt.Elementu", 8),
                                   Col("Podzespol", "Podzespół", 12)},
                                  TFRWizardRows::TickedRows))
{
    if (!FDrawing.isEmpty())
        AddNamePage();
    SqlWork->ExecSQL({"CALL pr_TOB_Podzespol_GetElementy(?, ?)", FGUID, FCaseGUID});
    FElements->Rows.CheckFieldName = "Checked";
    FElements->NotSought({"Rysunek_Symbol"});
    FElements->Read("SELECT * FROM temp_podzespol ORDER BY Rysunek_Symbol, SymbolElementu");
    AddPage({"Zaznacz element", "Elementy w dokumentacji", Form{Control(FElements)}});
}

void TEPodzespolyWizard::AddNamePage()
{
    const QVariantList drawing = SqlWork->GetRowValues({"SELECT Symbol, Nazwa FROM pr_tob WHERE GUID = ?", FDrawing});
    FSymbol = "Podzespół - " + drawing.value(0).toString();
    FName = "Podzespół - " + drawing.value(1).toString();
    AddPage({drawing.value(0).toString(), drawing.value(1).toString(),
             Form{Input(FSymbol, "Symbol:").Width(30).MaxLength(150).Required(),
                  Input(FName, "Nazwa:").Wide().MaxLength(255)}});
}

bool TEPodzespolyWizard::ApplyResult()
{
    QList<TSqlText> calls{TSqlText("CALL pr_TOB_Lock(?)", FCaseGUID)};
    if (!FDrawing.isEmpty())
        calls += TSqlText("CALL pr_TOB_Podzespol_Create(?, ?, ?, ?)", FGUID, FDrawing, FSymbol, FName);
    const TDataSet &elements = *FElements->GetDataSet();
    for (int row = 0; row < elements.RecordCount(); ++row)
        calls += TSqlText("CALL pr_TOB_Podzespol_Add_To_Podzespol(?, ?, ?)", FGUID,
                          elements.ValueAt(row, elements["TobGUID"]), FElements->Rows.IsCheckedAt(row));
    calls += TSqlText("CALL pr_Recalc_TOB_After_Edit(?, '')", FCaseGUID);
    SaveTechnology(calls);
    return true;
}

} // namespace

QString ExecuteSeriePodzespolyWizard(TSeriesWizardMode mode, const QString &startGUID)
{
    const QString caseGUID = CaseOfObject(startGUID);
    if (caseGUID.isEmpty())
        return {};
    const bool isNew = mode == swNewSubAssembly;
    const QString guid = isNew ? NewGUIDString() : startGUID;
    const bool done = mode == swSeries ? TESerieWizard(caseGUID).Execute()
                                       : TEPodzespolyWizard(caseGUID, guid, isNew ? startGUID : QString()).Execute();
    return done ? guid : QString();
}
