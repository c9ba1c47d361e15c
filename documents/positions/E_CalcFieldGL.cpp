#include "E_CalcFieldGL.h"

#include "framework/data/JDB.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "platform/data/TDataSource.h"

bool ShowCalcFieldGL(const QString &caption, const QRect &cell, TDataSet &rows, const TDecimal &quantityM,
                     const TDecimal &quantityL, const QString &guid)
{
    if (rows.Locate("GUID", guid) && rows.FindField("ilosc_L")) {
        rows.Edit();
        rows.SetFieldValues("ilosc_L;ilosc_M",
                            QVariantList{QVariant::fromValue(quantityL), QVariant::fromValue(quantityM)});
        rows.Post();
    }
    TDataSource source(nullptr, &rows);
    auto *const grid = new TGridList;
    grid->SetDataSource(&source);
    grid->SetOption(dgEditing, true);
    grid->DisableDownKeyAppend = true;
    grid->Model()->OnGetCellParams = [&](TCellParams &params) {
        if (rows["GUID"]->AsString() == guid)
            params.Bold = true, params.Color = Qt::blue;
    };
    TEOkCancelDlg dialog(caption, Form{Control(grid)});
    if (cell.left() > 0)
        dialog.move(cell.topLeft());
    const bool accepted = dialog.Execute();
    accepted ? DataSetPostIfEditing(&rows) : DataSetCancelIfEditing(&rows);
    return accepted;
}
