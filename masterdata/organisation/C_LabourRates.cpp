#include "C_LabourRates.h"

const TLookupSql
    Lookups::LabourRates("SELECT kod, nazwa, ROUND(kwota, 2) AS kwota FROM hr_unitprice_rate ORDER BY nazwa", "kod",
                         "nazwa;kwota");
