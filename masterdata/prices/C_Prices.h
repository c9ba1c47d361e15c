#pragma once

#include "masterdata/kinds/C_DocKinds.h"
#include "platform/data/TDecimal.h"
#include "platform/data/TSqlText.h"

// This customer, these goods, this day, this currency: what price? The rules stand on the server, in
// database/routines/prices/kelt_ceny_tool.sql.

struct TPriceQuestion
{
    bool SalePrices = true;
    int Kind = dkFaktura;
    QDate Date;
    QString Goods;
    QString KontrGUID, AkwizytorGUID;
    int PriceClass = 0;
    bool ClassIsChosen = false; // by the user, who wants the price of no other one
    TDecimal Discount;          // the contractor's own
    int Currency = 0, RateTable = 0;
    TDecimal PositionRate; // 0: that of the day
};

struct TPriceAnswer
{
    std::optional<TDecimal> Price; // before the discount, in the document's currency
    TDecimal Discount;
    int PriceClass = 0;
    bool Gross = false;
    bool FromOffer = false;
    QString Condition; // asks the user whether it is met; empty when there is none
};

/// What may be taken, the best first. A rate that is needed and missing raises.
QList<TPriceAnswer> PositionPrices(const TPriceQuestion &question);

/// The least and the most that the same rules may give, to be held against a discount that the user types: whether the
/// conditions of offers and discounts are met is his to say. The base of a purchase is the contractor's own.
struct TDiscountSpan
{
    TDecimal Least, Most;
};
TDiscountSpan GetCatalogueDiscount(const TPriceQuestion &question);

/// Which side of the price list a kind of documents takes.
bool UsesSalePrices(const TDocKindRec &kind, int kontrPriceClass);

enum TMatrixListMode { mlAll, mlOfGoods, mlOfContractor };
/// The rows of the discount matrix that name these goods or this contractor, by key or by a branch above the path.
TSqlText BuildDiscountMatrixListSQL(TMatrixListMode mode, const QString &guid = {}, const QString &path = {});
