#include "HiddenRows.h"

#include "TRowView.h"

QList<int> HiddenRows(const TDataSet &dataSet)
{
    QList<int> rows;
    if (const TRowView *const view = TRowView::Of(dataSet); view && dataSet.HidesRows())
        for (const TRowId row : view->Store().Order())
            if (view->Store().Exists(row) && view->PlaceOf(row) < 0)
                rows += -2 - int(row);
    return rows;
}
