#pragma once

#include <functional>

#include "documents/kinds/C_DocKinds.h"
#include "masterdata/currencies/C_ExchangeRates.h"

// This customer, these goods, this day, this currency: what price? Nothing here reads the database.

struct TPriceQuestion
{
    bool SalePrices = true;
    int Kind = dkFaktura;
    QDate Date;
    QString Goods;
    QString KontrGUID, AkwizytorGUID;
    QString KontrPattern; // the contractor's classification, for who wants the discounts of whole branches
    int PriceClass = 0;
    TDecimal Discount; // the contractor's own
    int Currency = 0, RateTable = 0;
    TDecimal PositionRate = 1;
};

/// A row of "cennik".
struct TListPrice
{
    int PriceClass = 0;
    TDecimal Price;
    TCurrencyRate Currency;
    bool Gross = false;
    TDecimal Promotional;
    QDate PromotionFrom, PromotionTo;
    TDecimal Discount; // of a purchase price

    TDecimal PriceOn(QDate day, bool promotions) const;
};

/// Of a class with prices in several currencies: the one asked for, else the home one. Null when it has none.
const TListPrice *ListPriceOfClass(const QList<TListPrice> &prices, int priceClass, int currency);

/// An active row of "oferty".
struct TOffer
{
    TDecimal Price, ForUnits, Discount;
    TCurrencyRate Currency;
    bool Gross = false;
    QString Condition;
};

/// A row of "matrab". It names its goods in one of three ways, its contractors in one of two.
struct TMatrixRow
{
    QString Goods, GoodsPath;
    int GoodsDiscountClass = 0;
    QString Contractor, ContractorPath;
    int PriceClass = 0;
    TDecimal Percent;
    int Priority = 0;
    QDate ValidUntil;
    QString Condition;
};

/// A row of "tabrabat".
struct TClassDiscount
{
    int PriceClass = 0;
    TDecimal Percent;
};

/// What the company's books hold on one question.
struct TPriceFacts
{
    QString TreeNode;
    int GoodsDiscountClass = 0;
    TDecimal EvidencePrice, LastPurchasePrice; // of the goods' card
    TDecimal AcquirerDiscount;
    TCurrencyRate DocumentCurrency;
    int KontrDiscountClass = 0;
    std::optional<TClassDiscount> ClassDiscount; // for the discount classes of contractor and goods
    QList<TListPrice> Prices;                    // of the side asked for
    QList<TOffer> Offers;                        // the newest first
    QList<TMatrixRow> Matrix;
};

struct TPricePolicy
{
    bool HierarchicalDiscounts = true;
    bool DiscountsExpire = false;
    bool AsksDiscountCondition = false;
    bool Promotions = true;
    bool FallsBackToFirstClass = false;
    bool EvidencePriceOnPW = false, EvidencePriceOnRW = false, EvidencePriceOnStockTaking = false;
    int HomePlaces = 2, ForeignPlaces = 4;
    /// Puts a condition to the user.
    std::function<bool(const QString &question)> Ask = [](const QString &) { return true; };
};

struct TPriceAnswer
{
    std::optional<TDecimal> Price; // before the discount, in the document's currency
    TDecimal Discount;
    int PriceClass = 0;
    bool Gross = false;
    bool FromOffer = false;
};

/// A sale takes the first of: the contractor's offer, the discount matrix, the table of discount classes, his price
/// class. A purchase: the evidence price where the company wants it, the supplier's offer, the purchase price
/// list; what comes from the company itself, the last purchase price. A rate that is needed and missing raises.
TPriceAnswer PriceByRules(const TPriceQuestion &question, const TPriceFacts &facts, const TPricePolicy &policy);
/// The least and the most that the same rules may give, to be held against a discount that the user types: whether the
/// conditions of offers and discounts are met is his to say. The base of a purchase is the contractor's own.
struct TDiscountSpan
{
    TDecimal Least, Most;
};
TDiscountSpan CatalogueByRules(const TPriceQuestion &question, const TPriceFacts &facts, TPricePolicy policy);

/// Which side of the price list a kind of documents takes.
bool UsesSalePrices(const TDocKindRec &kind, int kontrPriceClass);
/// "A|B" covers itself and "A|B|C", but not "A|BC".
bool PathCovers(const QString &branch, const QString &path);
