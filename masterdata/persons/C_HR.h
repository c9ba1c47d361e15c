#pragma once

#include "framework/data/TDBAppShellModify.h"

/// Persons and groups of persons. The filter text says whose: "_" everybody's, "__" our own company's, else the key of
/// a contractor.
class TShellHR : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TShellHR(TClientDataSet *dataSet);

protected:
    TSqlText GetDefaultSQL() override;
    TSqlText PrepareBaseSQL() override;
    void FilterTextChanged() override { Reopen(); }
};

/// Telephones and addresses of the current person or contractor.
class TShellKontakty : public TDBAppShellModify
{
    Q_OBJECT
public:
    TShellKontakty(TClientDataSet *dataSet, TClientDataSetBrowseShell *master, const QString &masterLinkField);

protected:
    TSqlText GetDefaultSQL() override;
};
