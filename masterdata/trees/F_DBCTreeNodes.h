#pragma once

#include "masterdata/dictionaries/F_DBCSlowniki.h"

class TDBOrgChart;
class TShell_Tree_Nodes;

/// The list window of a tree that people know as a chart: the company's places, its departments. A node dragged to
/// another one stands below it from then on.
class TFDBCTreeNodes : public TFDBCSlowniki
{
    Q_OBJECT
public:
    explicit TFDBCTreeNodes(TShell_Tree_Nodes &tree);

    IDBGUIViewer *MainViewer() override;

protected:
    void FocusView() override;

private:
    void MoveBelow(const QVariant &parent);

    TShell_Tree_Nodes &FTree;
    TDBOrgChart *FChart;
};
