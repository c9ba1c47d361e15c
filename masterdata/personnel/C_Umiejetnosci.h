#pragma once

#include "framework/props/TSetting.h"
#include "masterdata/dictionaries/C_Slowniki.h"

/// What is recorded about the staff belongs to the group of whoever records it, not to everybody.
inline const TSetting<bool> PersonnelGetsUsersGroup("Place", "Inicjuj_grupe_upr_pracownik", false);

/// Skills and licences of all persons, with the dates for which they hold. A user sees those of his groups.
class TShellPotencjalHR : public TShlSlownik
{
    Q_OBJECT
public:
    TShellPotencjalHR();

protected:
    TSqlText GetDefaultSQL() override;
    void NewRecordHook() override;
};
