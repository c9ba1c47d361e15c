#pragma once

#include "C_Statements.h"
#include "framework/data/TClientDataSetBrowseShell.h"

/// The rows of one statement of construction or technology for a sub-order, with the filters that the statement uses.
class TShellPrintTOB : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShellPrintTOB(const TStatement &statement, const QString &caseGUID, const QString &cardGUID = {});

    const TStatement &Statement;
    const QString CaseGUID, CardGUID;

    /// For one of its tables, as the filters are now.
    TSqlText CallFor(const TStatementTable &table) const;

protected:
    TSqlText GetDefaultSQL() override { return CallFor(Statement.Table); }
    /// The filters are arguments of the call.
    TSqlText PrepareFilteredSQL(const TSqlText &) override { return CallFor(Statement.Table); }

private:
    void DefineColumns();
    void DefineStatementFilters();
    QVariant ArgumentFor(TStatementArgument argument) const;
    QString ValueOf(const QString &filter) const;
};
