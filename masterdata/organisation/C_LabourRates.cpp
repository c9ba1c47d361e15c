#include "C_LabourRates.h"

const TLookupSql Lookups::LabourRates("SELECT kod, nazwa, IF((SELECT _Sees_Costs()), ROUND(kwota, 2), NULL) AS kwota "
                                      "FROM hr_unitprice_rate ORDER BY nazwa",
                                      "kod", "nazwa;kwota;kod"); // people type the code, too
