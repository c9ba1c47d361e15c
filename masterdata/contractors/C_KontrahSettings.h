#pragma once

#include "framework/props/TSetting.h"

// What the company has set for both the list of contractors and their card.
inline const TSetting<QString> InsurerName1("", "NazwaUbezpieczyciela1", "Ubezpieczyciel 1");
inline const TSetting<QString> InsurerName2("", "NazwaUbezpieczyciela2", "Ubezpieczyciel 2");
inline const TSetting<bool> ShowsContractNumber("", "Kontrah_nr_umowy_widoczny", false);
