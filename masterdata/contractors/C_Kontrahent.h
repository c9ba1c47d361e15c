#pragma once

#include "masterdata/persons/C_Kontakty.h"

/// Contractors of all kinds. The open parameter is the place of the view in Views().
class TShlKontrah : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShlKontrah();

    static QStringList Views();

    TShellKontakty Kontakty{this, "kontrGUID"};

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareFilteredSQL(const TSqlText &sql) override;
};
