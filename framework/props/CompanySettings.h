#pragma once

#include "TSetting.h"

// Settings that several layers read.

inline const TSetting<QString> CompanyName("DaneFirmy", "Pelna_nazwa", "");
inline const TSetting<QString> CompanyShortName("DaneFirmy", "Nazwa_skrocona", "(brak danych)");
/// Where reports of errors are mailed.
inline const TSetting<QString> ReportAddress("Mail", "System_raport_mail", "");
