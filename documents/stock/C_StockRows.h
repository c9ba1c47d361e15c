#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// Stock beside its minimum: a row for each goods item and warehouse. The open parameter is a TStockView.
class TShlStockRows : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShlStockRows();

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText GetFirstKeysSQL(const QString &order) override;
};
