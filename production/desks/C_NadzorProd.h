#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// The work centres as their cards stand now: a row for each of them and each sub-order.
class TShell_GniazdaStan : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShell_GniazdaStan();

protected:
    TSqlText GetPreOpenSQL() override { return "CALL ad_pr_Tool('GNIAZDA_Stan', '', '', '', '', '', '')"; }
};

/// The work centres with what was issued and done in a period.
class TShell_GniazdaOkres : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShell_GniazdaOkres();

    /// What stands in one row: empty both, "G" a work centre, "P" a sub-order.
    QString ViewCode;

protected:
    TSqlText GetPreOpenSQL() override;
    TSqlText PrepareFilteredSQL(const TSqlText &sql) override;
    void AfterOpenHook() override;
};
