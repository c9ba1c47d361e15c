#pragma once

#include "platform/data/TDataSource.h"
#include "platform/forms/TFormDialog.h"

/// A production list before it is printed. What is corrected here changes the paper, not the order.
class TFDfListProd : public TFormDialog
{
public:
    explicit TFDfListProd(TDataSet &lines);
    ~TFDfListProd() override { delete View(); } // before the source that it shows

    /// True when it is to be printed.
    bool Execute();

private:
    TDataSource FLines;
};
