#include "F_DBCSlowniki.h"

#include "C_Slowniki.h"
#include "framework/lists/TFGridList.h"

TFDBCSlowniki::TFDBCSlowniki(TShlSlownik &dictionary)
    : TFDBChild(QString("ShlShell%1").arg(dictionary.Dictionary().SysId), dictionary.Dictionary().SysId, &dictionary)
{
    if (dictionary.Dictionary().Cells)
        FGL()->OnGetCellParams = [&dictionary](TCellParams &cell) {
            dictionary.Dictionary().Cells(cell, *dictionary.GetDataSet());
        };
}
