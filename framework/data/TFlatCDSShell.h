#pragma once

#include "TClientDataSetBrowseShell.h"
#include "TJClientDataSet.h"

/// A shell with a dataset of its own: for short lists that code looks things up in.
///
///     TFlatCDSShell recipes("SELECT GUID, Nazwa FROM rcng WHERE nieaktywna = 0");
///     recipes.Reopen();
class TFlatCDSShell : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TFlatCDSShell(const TSqlText &sql = {}, QObject *owner = nullptr) : TClientDataSetBrowseShell(owner)
    {
        DefaultSQL = sql;
        SetupShell(&FlatDataSet, kmList, {}, QStringLiteral("GUID"));
    }

    TBroxSQLClientDataSet FlatDataSet;
};
