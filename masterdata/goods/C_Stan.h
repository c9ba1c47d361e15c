#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// What is in stock: a row for each goods item and warehouse. The open parameter is the place of the view in Views().
class TShellAktualnyrStanWyborMag : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellAktualnyrStanWyborMag();

    static QStringList Views();

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareFilteredSQL(const TSqlText &sql) override;
};
