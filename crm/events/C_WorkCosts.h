#pragma once

#include "masterdata/contractors/C_Kontrahent.h"
#include "masterdata/persons/C_Osoby.h"
#include "masterdata/prices/C_SeenPrices.h"

/// What a single visit or task costs by its performers tells what they earn.
inline const QStringList WorkCostRights = CostRights + PersonalDataRights;
/// The columns that do, with the rights that they need there.
inline const std::pair<QString, QStringList> WorkCostColumns[]{{"koszt_wlasny", WorkCostRights},
                                                               {"koszt_calkowity", WorkCostRights},
                                                               {"koszt_calkowity_progress", WorkCostRights},
                                                               {"kwota_zysk", ProfitRights + PersonalDataRights}};
