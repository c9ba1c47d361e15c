#pragma once

#include "framework/data/TDBAppShellModify.h"

/// Stock of the current goods item, by warehouse.
class TTowaryPoBrowse : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TTowaryPoBrowse(TClientDataSetBrowseShell *goods);

protected:
    TSqlText GetDefaultSQL() override;
};

/// Goods and services. The open parameter is the place of the view in Views().
class TShellTowary : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellTowary();

    static QStringList Views();

    TTowaryPoBrowse TowaryPo{this};

protected:
    TSqlText GetDefaultSQL() override;
};
