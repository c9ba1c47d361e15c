#pragma once

#include "C_PriceRules.h"

/// The price rules on the company's books and settings, in three round trips. The conditions of discounts are put to
/// the user only while he edits positions; that of an offer always.
TPriceAnswer GetPositionPrice(const TPriceQuestion &question, bool inPositionsEditor = false);
TDiscountSpan GetCatalogueDiscount(const TPriceQuestion &question);

/// Today's list price of a class, at the newest rates. 0 when the class has none; a missing rate raises.
TDecimal GetPriceInDocumentCurrency(const QString &goods, int priceClass, int currency, int rateTable, bool purchase);

enum TMatrixListMode { mlAll, mlOfGoods, mlOfContractor };
/// The rows of the discount matrix that name these goods or this contractor, by key or by a branch above the path.
TSqlText BuildDiscountMatrixListSQL(TMatrixListMode mode, const QString &guid = {}, const QString &path = {});
