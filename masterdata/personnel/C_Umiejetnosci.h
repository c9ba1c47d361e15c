#pragma once

#include "masterdata/dictionaries/C_Slowniki.h"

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
