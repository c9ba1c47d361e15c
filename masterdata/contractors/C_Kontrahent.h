#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// Contractors of all kinds. The open parameter is the place of the view in Views().
class TShlKontrah : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TShlKontrah(TClientDataSet *dataSet);

    static QStringList Views();

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareFilteredSQL(const TSqlText &sql) override;
};
