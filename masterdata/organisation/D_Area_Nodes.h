#pragma once

#include "C_Area_Nodes.h"
#include "framework/data/TLookupSql.h"
#include "framework/data/TSingleEntry.h"
#include "shell/start/TModule.h"

/// How the company is organised: its places, its departments, who works together, and the bonuses that places earn.
class TDArea_Nodes : public QObject
{
    Q_OBJECT
public:
    /// The session has one table of bonuses, and so one shell and one card for them.
    TShellErp_Area_NodesExt Erp_Area_NodesExt;
    TSingleEntry BonusesEntry{"Premie miesięczne miejsc są już otwarte w innym oknie."};
};

extern TModule<TDArea_Nodes> DArea_Nodes;

namespace Lookups {
extern const TLookupSql AreaNodes, Divisions, ProductionDivisions;
}
