#pragma once

#include "C_Statements.h"
#include "framework/data/TClientDataSetBrowseShell.h"

/// The rows of one statement, for its window and its paper.
class TShellPrintStatement : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    const TStatement &Statement;
    const QString CaseGUID; // its sub-order; empty when it is about several

    /// For one of its tables, as the filters are now.
    virtual TSqlText CallFor(const TStatementTable &table) const = 0;
    /// What stands below its title when it is about no single sub-order.
    virtual QString Heading() const { return "Zestawienie zbiorcze"; }

protected:
    TShellPrintStatement(const TStatement &statement, const QString &caseGUID);

    TSqlText GetDefaultSQL() override { return CallFor(Statement.Table); }
    /// The filters are arguments of the call.
    TSqlText PrepareFilteredSQL(const TSqlText &) override { return CallFor(Statement.Table); }

private:
    void DefineColumns();
};

/// A statement of construction or technology, with the filters that it uses.
class TShellPrintTOB : public TShellPrintStatement
{
    Q_OBJECT
public:
    TShellPrintTOB(const TStatement &statement, const QString &caseGUID, const QString &cardGUID = {});

    const QString CardGUID;

    TSqlText CallFor(const TStatementTable &table) const override;

private:
    void DefineStatementFilters();
    QVariant ArgumentFor(TStatementArgument argument) const;
    QString ValueOf(const QString &filter) const;
};
