#pragma once

#include "masterdata/stock/C_StockStatement.h"

/// What came in, went out and is left of each goods item, summed from the positions of documents: up to a day it is
/// the stock of that day. The open parameter is a TStockView.
class TStockTurnoverShell : public TStatementShell
{
    Q_OBJECT
protected:
    explicit TStockTurnoverShell(const QString &filtersId);

    /// The positions "o" that touch those warehouses, with their goods "t".
    TSqlText MovesOf(const QVariantList &warehouses) const;
};

/// Over all warehouses of the user.
class TShellAll : public TStockTurnoverShell
{
    Q_OBJECT
public:
    TShellAll() : TStockTurnoverShell("cdsStanAll") {}

protected:
    TSqlText Describe(TStatementColumns &columns) override;
};

/// For each of the warehouses that he chooses, and for these together.
class TShellLista : public TStockTurnoverShell
{
    Q_OBJECT
public:
    TShellLista() : TStockTurnoverShell("cdsStanLista") {}

protected:
    bool AskQuestions() override;
    TSqlText Describe(TStatementColumns &columns) override;

private:
    QVariantList FWarehouses;
};
