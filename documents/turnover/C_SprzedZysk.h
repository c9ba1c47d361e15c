#pragma once

#include "masterdata/stock/C_StockStatement.h"

/// What sales are summed by, or narrowed to: the open parameter of the statement.
enum TProfitGrouping {
    pgContractor,
    pgGoods,
    pgGoodsClass,
    pgSupplier,
    pgSalesman,
    pgRegion,
    pgZipCode,
    pgRoute,
    pgResponsible,
    pgVoivodeship
};

/// What was earned on the sales of a period. Goods on a delivery note are sold once it is invoiced. A context, as
/// ShowSalesProfit gives it, leaves the sales of one group. What has earned most comes first.
class TSprzedZyskShell : public TStatementShell
{
    Q_OBJECT
public:
    TSprzedZyskShell();

    /// In the order of TProfitGrouping.
    static QStringList Views();
    /// What the statement is narrowed to; empty for all sales.
    QString ProfitFilterCaption() const;
    /// The goods that a group has bought, or the buyers of goods.
    TProfitGrouping FirstGrouping() const;
    /// The columns that name a group stand first, however the user has arranged the others.
    void ApplyGroupingLayout();

protected:
    TSqlText Describe(TStatementColumns &columns) override;

private:
    TFieldDefsCollection FGroupColumns;
};

/// The statement for one contractor, one goods item or another group.
void ShowSalesProfit(TProfitGrouping kind, const QVariant &value);
