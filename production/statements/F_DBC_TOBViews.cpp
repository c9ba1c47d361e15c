#include "F_DBC_TOBViews.h"

#include "C_PrintTOB.h"
#include "R_TOBPresentRep.h"
#include "crm/contracts/C_ZlecTIP.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/JClasses.h"
#include "production/construction/D_TOB.h"

enum TStatementReport { srStatement = 100, srVariant };

TFDBC_TOBViews::TFDBC_TOBViews(TShellPrintTOB &rows)
    : TFDBChild("FDBC_TOBViews_" + rows.Statement.Id, -1, &rows), FRows(rows)
{
    TZlecTIP order;
    order.SetZlecGUID(rows.CaseGUID);
    FOrder = order.GetCaption();
    FGL()->SetCheckMarks(false);
    FGL()->GL()->SetEmptyText("Zlecenie nie ma takich pozycji.");
    FGL()->OnGetCellParams = [&rows](TCellParams &cell) {
        if (const QString &mark = rows.Statement.Table.MarkedIf; !mark.isEmpty() && rows[mark]->AsBoolean())
            cell.Color = Qt::red;
    };
    UpdateCaption();
}

void TFDBC_TOBViews::UpdateCaption()
{
    setWindowTitle(FRows.Statement.Caption.trimmed() + " - " + FOrder);
}

void TFDBC_TOBViews::InitView()
{
    TFDBChild::InitView();
    if (!FRows.Statement.Table.Grouped)
        return;
    FGL()->GL()->SetGroups({"Grupa"});
    FGL()->GL()->Model()->SetOpenLevels(1);
}

void TFDBC_TOBViews::LoadReportMenu()
{
    const TStatement &statement = FRows.Statement;
    PresenterItems().Clear(); // its own paper comes first
    PresenterItems().AddReport({.Caption = statement.Caption, .Number = srStatement, .Default = true});
    if (!statement.VariantId.isEmpty())
        PresenterItems().AddReport({statement.VariantCaption, srVariant});
    PresenterItems().AddReport({"Prezentacja z przeglądarki", 0});
}

void TFDBC_TOBViews::PresentReport(int number, TPrintKind kind)
{
    if (number < srStatement)
        return TFDBChild::PresentReport(number, kind);
    RTOBPresentRep->PresentShell(number == srVariant ? FRows.Statement.VariantId : FRows.Statement.Id, &FRows, {}, {},
                                 {}, TPresentMode(PrintKindToReportMode(kind)));
}

void ShowStatement(const TStatement &statement, const QString &caseGUID)
{
    TShellPrintTOB rows(statement, caseGUID);
    rows.Reopen(true);
    if (rows.Cancelled)
        return;
    TFDBC_TOBViews window(rows);
    ShowDBChildModal(window, TFDBChild::dmClose);
}

QList<TCommand> StatementCommands(const QList<TStatement> &statements, const std::function<QString()> &caseGUID)
{
    QList<TCommand> commands;
    for (const TStatement &statement : statements)
        if (statement.InMenu)
            commands += {statement.Caption,
                         {},
                         Right{statement.IsOfTechnology() ? TechnologyRight : ConstructionRight},
                         [&statement, caseGUID] { ShowStatement(statement, caseGUID()); }};
    return commands;
}
