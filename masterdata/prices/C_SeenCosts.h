#pragma once

#include "framework/data/Rights.h"

/// What the company pays, and what it earns by that, is told only to those who have all of these rights.
inline const QStringList CostRights{"cennik|cenyzakupu", "GlobWidocznoscCenZakupu"},
    ProfitRights = CostRights + QStringList{"Pole_Zysk_visible"};

/// The user may know what goods cost the company.
inline bool SeesCosts()
{
    return HasRights(CostRights);
}

/// What all sales to somebody have earned tells of no goods what they cost.
inline const QStringList TurnoverProfitRights{"Pole_Zysk_visible"};
inline bool SeesProfitOfTurnover()
{
    return HasRights(TurnoverProfitRights);
}
