#pragma once

#include "masterdata/trees/F_DBCTreeNodes.h"

/// The company's places. Warehouses, and what stands in them, are made here.
class TFDBCErp_Area_Nodes : public TFDBCTreeNodes
{
    Q_OBJECT
public:
    explicit TFDBCErp_Area_Nodes(TShell_Tree_Nodes &places);

private:
    void CreateWarehouse();
    void CreateRacks();
    void ReadNew(const QVariant &key);
};
