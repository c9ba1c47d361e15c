#pragma once

#include "C_Kontakty.h"

/// Persons and groups of persons. The filter text says whose: "_" everybody's, "__" our own company's, else the key of
/// a contractor.
class TShellHR : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellHR();

    TShellKontakty Kontakty{this, "osobaGUID"};

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareBaseSQL() override;
    void FilterTextChanged() override { Reopen(); }
};
