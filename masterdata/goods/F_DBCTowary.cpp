#include "F_DBCTowary.h"

#include "D_Towary.h"
#include "framework/lists/TFGridList.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/SysIds.h"

TFDBCTowary::TFDBCTowary() : TFDBChild("FDBCTowary", siTowary, &DTowary->ShellTowary)
{
    SetViews(TShellTowary::Views());
    AddDetail(DTowary->TowaryPo, "Stan w magazynach");
    LoadSysMenuReports("T_BROWSER");
    // As the status of the goods has it.
    FGL()->OnGetCellParams = [](TCellParams &cell) {
        if (const int colour = DTowary->cdsTowary["kolor"]->AsInteger())
            cell.Color = QColor(QRgb(colour));
        cell.Bold = DTowary->cdsTowary["styl"]->AsInteger() == 1;
    };
}
