#include "TShownRows.h"

#include "TRowView.h"

TShownRows::TShownRows(const TDataSet &dataSet)
{
    if (const TRowView *const view = TRowView::Of(dataSet)) {
        FRows = view->Rows();
        FFirstId = view->Store().IdOf(TRowId(0));
    }
}
