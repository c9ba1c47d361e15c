#pragma once

#include "masterdata/stock/C_StockStatement.h"

/// What the positions "o" of each goods item add up to. Each sum is reckoned once, however often a statement needs it.
class TGoodsSums
{
public:
    /// Over the positions for which the condition holds: an expression for the statement of goods.
    TSqlText Sum(const TSqlText &amount, const TSqlText &condition);
    /// For the SELECT that adds up those which the expressions name, each behind a comma.
    TSqlText Columns(const TSqlText &expressions) const;
    /// For one that reads all from such a SELECT "b", less those of "c" if there is one.
    TSqlText Names(const TSqlText &expressions, bool less) const;

private:
    QList<TSqlText> FSums;
};

/// What came in, went out and is left of each goods item, summed from the positions of documents: up to a day it is
/// the stock of that day. The open parameter is a TStockView.
class TStockTurnoverShell : public TStatementShell
{
    Q_OBJECT
protected:
    explicit TStockTurnoverShell(const QString &filtersId);

    /// Adds the columns of the goods "t", and returns the warehouses that they are about.
    virtual QVariantList AddTurnover(TStatementColumns &columns) = 0;

    TSqlText Describe(TStatementColumns &columns) override;
    TSqlText PrepareFilteredSQL(const TSqlText &sql) override;
    TSqlText GetFirstKeysSQL(const QString &order) override;

    TGoodsSums FSums;

private:
    std::optional<QDate> LastDay() const;

    QVariantList FWarehouses;
};

/// Over all warehouses of the user.
class TShellAll : public TStockTurnoverShell
{
    Q_OBJECT
public:
    TShellAll() : TStockTurnoverShell("cdsStanAll") {}

protected:
    QVariantList AddTurnover(TStatementColumns &columns) override;
};

/// For each of the warehouses that he chooses, and for these together.
class TShellLista : public TStockTurnoverShell
{
    Q_OBJECT
public:
    TShellLista() : TStockTurnoverShell("cdsStanLista") {}

protected:
    bool AskQuestions() override;
    QVariantList AddTurnover(TStatementColumns &columns) override;

private:
    QVariantList FChosen;
};
