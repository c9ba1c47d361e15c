#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"

/// The chart of accounts, which the company's bookkeeping keeps and this program only reads: that of the accounting
/// year, or the last one before it.
class TDPlanKont : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TDPlanKont();

    /// As people write an account: "*|201|01" is "201-01".
    static QString FormatSymbol(const QString &symbol);

protected:
    TSqlText GetDefaultSQL() override;
    void CalcFieldsHook() override;
};
