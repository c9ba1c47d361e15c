#include "F_DBCSlowniki.h"

#include "C_Slowniki.h"
#include "framework/lists/TFGridList.h"

static TShlSlownik *WithFilters(TShlSlownik &dictionary)
{
    dictionary.OfferFilters();
    return &dictionary;
}

TFDBCSlowniki::TFDBCSlowniki(TShlSlownik &dictionary)
    : TFDBChild(QString("ShlShell%1").arg(dictionary.Dictionary().SysId), dictionary.Dictionary().SysId,
                WithFilters(dictionary))
{
    if (dictionary.Dictionary().Cells)
        FGL()->OnGetCellParams = [&dictionary](TCellParams &cell) {
            dictionary.Dictionary().Cells(cell, *dictionary.GetDataSet());
        };
}
