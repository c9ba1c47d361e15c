#include "F_DBCTowary.h"

#include "D_Towary.h"
#include "framework/lists/TFGridList.h"
#include "platform/forms/TDataSetModel.h"
#include "shell/places/SysIds.h"

TFDBCTowary::TFDBCTowary() : TFDBChild(QStringLiteral("FDBCTowary"), siTowary, &DTowary->ShellTowary)
{
    SetViews(TShellTowary::Views());
    AddDetail(DTowary->TowaryPo, QStringLiteral("Stan w magazynach"));
    LoadSysMenuReports(QStringLiteral("T_BROWSER"));
    // As the status of the goods has it.
    FGL()->OnGetCellParams = [](TCellParams &cell) {
        if (const int colour = DTowary->cdsTowary["kolor"]->AsInteger())
            cell.Color = QColor(QRgb(colour));
        cell.Bold = DTowary->cdsTowary["styl"]->AsInteger() == 1;
    };
}
