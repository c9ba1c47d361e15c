#include "C_Instancje.h"

#include "R_TowrPresentRep.h"
#include "framework/data/Columns.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/lists/TFGridList.h"

bool ShowInstanceAlerts(TInstanceAlerts kind, const QString &instanceGUID)
{
    TFlatCDSShell remarks({"CALL erp_instancje_tools(?, ?, '', '', '', '')",
                           QString(kind == iaInstance ? "descr.select.msgs" : "descr.select.msgs.terminal"),
                           instanceGUID});
    remarks.KeyFieldName = "idn";
    remarks.FieldDefs() = {Col("Msg", "Komunikaty", 44),
                           Col("towrnazwa", "Nazwa towaru", 26),
                           Col("kont_symbol", "Kontr symb", 12),
                           Col("extraA", "Info", 12),
                           Col("Imiona", "Imiona", 10),
                           Col("Nazwisko", "Nazwisko", 12),
                           Col("nazwa_egzemplarza", "Nazwa egz.", 16),
                           Col("kod_kreskowy", "Kod kreskowy", 14)};
    remarks.Reopen();
    if (!remarks.HasRecords())
        return true;

    TEDBChoice dialog("Uwagi do instancji", remarks);
    dialog.FGL()->setMinimumWidth(dialog.fontMetrics().averageCharWidth() * 90);
    dialog.FGL()->OnGetCellParams = [kind](TCellParams &cell) { cell.Bold = kind == iaInstance; };
    const auto present = [&remarks](TPresentMode mode) {
        return [&remarks, mode] { RTowrPresentRep->PresentShell("Kelt_ALERTYINSTANCJI", &remarks, {}, {}, {}, mode); };
    };
    dialog.AddSideButton("Podgląd", present(pmPreview), "document-print-preview");
    dialog.AddSideButton("Drukuj...", present(pmPrint), "document-print");
    return dialog.Execute();
}
