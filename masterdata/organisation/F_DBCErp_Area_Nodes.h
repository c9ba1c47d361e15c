#pragma once

#include "masterdata/trees/F_DBCTreeNodes.h"

/// The company's places. Warehouses, and what stands in them, are made here.
class TFDBCErp_Area_Nodes : public TFDBCTreeNodes
{
    Q_OBJECT
public:
    TFDBCErp_Area_Nodes();

private:
    void CreateWarehouse();
    void CreateRacks();
    void ReadNew(const QVariant &key);
};
