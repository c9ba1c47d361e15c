#pragma once

#include "framework/data/TDBAppShellModify.h"

/// Goods and services. The open parameter is the place of the view in Views().
class TShellTowary : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TShellTowary(TClientDataSet *dataSet);

    static QStringList Views();

protected:
    TSqlText GetDefaultSQL() override;
};

/// Stock of the current goods item, by warehouse.
class TTowaryPoBrowse : public TDBAppShellModify
{
    Q_OBJECT
public:
    TTowaryPoBrowse(TClientDataSet *dataSet, TShellTowary *goods);

protected:
    TSqlText GetDefaultSQL() override;
};
