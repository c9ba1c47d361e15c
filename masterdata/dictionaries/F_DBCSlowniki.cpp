#include "F_DBCSlowniki.h"

#include "C_Slowniki.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/lists/TFGridList.h"

TFDBCSlowniki::TFDBCSlowniki(TShlSlownik &dictionary)
    : TFDBChild(QString("ShlShell%1").arg(dictionary.Dictionary().SysId), dictionary.Dictionary().SysId, &dictionary)
{
    if (dictionary.Dictionary().Cells)
        FGL()->OnGetCellParams = [&dictionary](TCellParams &cell) {
            dictionary.Dictionary().Cells(cell, *dictionary.GetDataSet());
        };
}

/// What is no longer used is not offered. Who needs it all the same switches the filter off.
void TFDBCSlowniki::LoadStoredProps()
{
    TFDBChild::LoadStoredProps();
    const QString active = static_cast<TShlSlownik *>(Shell())->Dictionary().Active.section(u'.', -1);
    const bool chooses = IsModal() && !ButtonCancel()->isHidden();
    if (TFilterItem *const filter =
            chooses && !active.isEmpty() ? Shell()->GetFilters()->Filters.FindByField(active) : nullptr) {
        filter->Active = true;
        Shell()->Reopen();
    }
}
