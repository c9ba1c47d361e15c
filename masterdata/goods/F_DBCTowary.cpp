#include "F_DBCTowary.h"

#include "C_Towary.h"
#include "framework/lists/TFGridList.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/SysIds.h"

TFDBCTowary::TFDBCTowary(TShellTowary &list) : TFDBChild("FDBCTowary", siTowary, &list)
{
    SetViews(TShellTowary::Views());
    AddDetail(list.TowaryPo, "Stan w magazynach");
    LoadSysMenuReports("T_BROWSER");
    // As the status of the goods has it.
    FGL()->OnGetCellParams = [&list](TCellParams &cell) {
        if (const int colour = list["kolor"]->AsInteger())
            cell.Color = QColor(QRgb(colour));
        cell.Bold = list["styl"]->AsInteger() == 1;
    };
}
