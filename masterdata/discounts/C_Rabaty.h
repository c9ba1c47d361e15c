#pragma once

#include "framework/data/TDBAppShellModify.h"
#include "masterdata/prices/C_Prices.h"

/// Whose discounts are looked at.
struct TDiscountContext
{
    TMatrixListMode Kind = mlAll;
    QString Goods, GoodsPath, ContractorPath, Contractor;
};

/// How a discount names the goods, or the contractors, that it is for.
enum TDiscountScope { scOne, scBranch, scClass };

/// Goods that a discount is for: a card, a node of the classification with its path, or a discount class.
struct TDiscountedGoods
{
    TDiscountScope Scope;
    QVariant Key;
    QString Name; // the card's symbol, or the path
};

/// Rows of the discount matrix.
class TShlMatRab : public TDBAppShellModify
{
    Q_OBJECT
public:
    explicit TShlMatRab(const TDiscountContext &context);

    TDiscountContext For;

    /// In place of those that the current row was for.
    void SetGoods(const TDiscountedGoods &goods);
    void SetContractor(const QString &key);

protected:
    TSqlText GetDefaultSQL() override;
    void CalcFieldsHook() override;
    void NewRecordHook() override;
    void BeforePostHook() override;
    void ApplyRecord() override;
};
