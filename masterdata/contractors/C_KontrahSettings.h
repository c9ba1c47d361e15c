#pragma once

#include "framework/props/TSetting.h"

// What the company has set for both the list of contractors and their card.
inline const TSetting<QString> InsurerName1("", "NazwaUbezpieczyciela1", "Ubezpieczyciel 1");
inline const TSetting<QString> InsurerName2("", "NazwaUbezpieczyciela2", "Ubezpieczyciel 2");
inline const TSetting<bool> ShowsContractNumber("", "Kontrah_nr_umowy_widoczny", false);

// What a card of trade terms says unless something else is agreed.
inline const TMemoSetting
    UsualTransportTerms("Karta uzgodnien", "Koszty transportu",
                        "dla dostaw o wartości netto powyżej PLN 3000 Dostawca pokrywa koszty transportu\r"
                        "dla dostaw o wartości poniżej PLN 3000 Odbiorca płaci ryczałt netto PLN 30");
inline const TMemoSetting UsualTermsRemarks("Karta uzgodnien", "Warunki Handlowe - Uwagi", " ");
