#pragma once

#include "platform/data/TDataSource.h"
#include "platform/forms/TFormDialog.h"

class TClientDataSetBrowseShell;
class TJDBTreeView;

/// Chooses an account in the tree of the chart, which must be open: it is the current one after OK. Only accounts
/// that have none below them can be chosen.
class TFKonta : public TFormDialog
{
public:
    explicit TFKonta(TClientDataSetBrowseShell &chart);

private:
    bool CanChoose() const;
    void Find();

    TClientDataSetBrowseShell &FChart;
    TDataSource FSource;
    TJDBTreeView *const FTree;
};
