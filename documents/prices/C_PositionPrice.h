#pragma once

#include "masterdata/prices/C_Prices.h"

class TDataSet;

/// What the document knows of its contractor, and how it is being priced.
struct TPricingTerms
{
    bool SalePrices = true; // see UsesSalePrices
    QString AkwizytorGUID;
    int KontrPriceClass = 0;
    TDecimal KontrDiscount;
    bool InPositionsEditor = false;
    bool AsksLater = false; // see AskForSpecialPrice
};

/// The terms that stand in the header of a document or an order.
TPricingTerms PricingTermsOf(const TDataSet &header, bool inPositionsEditor = false);

/// The question that the current position of a document or an order puts to the price list, on the header's terms or
/// on others.
TPriceQuestion PriceQuestionOf(const TDataSet &positions, const TDataSet &header);
TPriceQuestion PriceQuestionOf(const TDataSet &positions, const TDataSet &header, const TPricingTerms &terms);

/// The best that may be taken; empty when there is none. The conditions of discounts are put to the user only while he
/// edits positions; that of an offer always. Where he is asked later, none is met yet.
std::optional<TPriceAnswer> GetPositionPrice(const TPriceQuestion &question, bool inPositionsEditor = false,
                                             bool asksLater = false);
/// Writes price and price class into the current position of a document of this kind. It is reckoned from then on as
/// the list has its prices: net or gross.
void WritePrice(TDataSet &positions, const TPriceAnswer &answer, int kind);
/// Writes price, discount and price class into the current position, which is edited and not posted. Without a price in
/// the lists it keeps its own; a missing rate raises before anything is written.
void ApplyPriceListPrice(TDataSet &positions, const TDataSet &header, const TPricingTerms &terms);
/// The current position has a price that no condition hangs on: puts those of better ones to the user. Unless one is
/// met all stays as it is, also what he has typed meanwhile.
void AskForSpecialPrice(TDataSet &positions, const TDataSet &header);

/// The document has another contractor: prices all positions for him.
void ReapplyPricesForContractor(TDataSet &positions, const TDataSet &header, const TPricingTerms &terms);
