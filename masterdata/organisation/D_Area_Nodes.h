#pragma once

#include "C_Area_Nodes.h"
#include "shell/start/TModule.h"

/// How the company is organised: its places, its departments, who works together, and the bonuses that places earn.
class TDArea_Nodes : public QObject
{
    Q_OBJECT
public:
    TDArea_Nodes();

    TShell_Tree_Nodes Erp_Area_Nodes, Erp_Division_Schema;
    TShlSlownik Erp_workgroups;
    TBroxSQLClientDataSet cdsEArea_NodesExt;
    TShellErp_Area_NodesExt Erp_Area_NodesExt{&cdsEArea_NodesExt};

    // To choose from
    TLookupList Places();
    TLookupList Divisions();
    TLookupList ProductionDivisions();
};

extern TModule<TDArea_Nodes> DArea_Nodes;
