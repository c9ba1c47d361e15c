#pragma once

#include "platform/data/TDecimal.h"

class TDataSet;
class TField;
class TINgPoCOM;
class TShlPo;
struct TDocKindRec;
struct TPriceQuestion;

// What a user types into a position. He is told what he may not do.
/// Raises when it is no number.
TDecimal NumberTypedInto(const TField &field, const QString &text);
bool MayTypeNetPrice();
/// A sale's values, and with which of them a position begins, tell its price as well.
bool MaySetValues(const TDocKindRec &kind);
/// A discount may differ by so many points from what the price list answers to the position's question. Empty when it
/// may be given.
QString DiscountRefusal(const TPriceQuestion &question, const TDecimal &discount);
/// Tells the refusal and aborts, so that it stays in its cell to be corrected.
TDecimal DiscountTypedInto(const TField &field, const QString &text, const TDataSet &position, const TDataSet &header);
/// Leaves out of a position that was copied elsewhere what nobody could type into this new one, and what follows by
/// itself. Its price is worth as much in the document's currency.
void FitCopiedPosition(QVariantMap &copied, const TDataSet &position, const TDataSet &header);
/// In a stock-taking: what was counted is what the books say and the difference, which alone moves stock.
void FollowCountedQuantity(TDataSet &position, const TField &changed);
/// A position calls its goods as its "TypSymbolow" says: as we do, the producer, the supplier or the contractor.
void TakeSymbolOfGoods(TDataSet &position, const TDataSet &header);
/// What a clerk is to know who sells them, if the company wants it shown.
void ShowRemarksForSeller(const QVariant &goods);
/// A gross value that is typed is the supplier's: what it cost to bring the goods is shared out to it anew.
void ForgetCosts(TDataSet &position);
/// What follows from the quantity: the position's weight, and how many packages and auxiliary units it is.
void FollowQuantity(TDataSet &position);

/// The numbers of a document's positions: values, packages, what the user may do with prices and discounts, and the
/// costs of a purchase. Unless it says otherwise an operation is about the current position.
class TSubOper_Pozycje
{
public:
    explicit TSubOper_Pozycje(TINgPoCOM &document) : FDocument(document) {}

    /// Values, weight and packages follow the number that the position's mode starts from.
    void RecalcByRodzajPrzeliczenia();
    void GrossValueTyped();
    /// Brings it to nothing, so that the save drops it, and goes to the next one.
    void RepostCurrentPosition();
    /// Warns and aborts when it belongs to an invoice by now.
    void CheckNotInvoiced() const;
    /// Warns and aborts when it is a position of an order, and documents have realised some of it.
    void CheckNotRealised() const;

    // 0 counts as 1.
    void QuantityFromPackages(int count);
    void QuantityFromAuxUnits(const TDecimal &units);

    // What the user types, as far as his rights go
    void NetPriceSetText(TField *price, const QString &text);
    void DiscountSetText(TField *discount, const QString &text);
    /// A gross price or a value.
    void FigureSetText(TField *figure, const QString &text);

    /// The position has got other goods, of which this is the row.
    void GoodsChanged(const TDataSet &goods);

    // All positions
    /// In a purchase its costs, its duty and its value at the header's rate are shared out, to the last grosz.
    void SpreadPurchaseCosts();

private:
    void Reckon();
    void BeginWith(const QString &name, const TDecimal &typed);
    TShlPo &Positions() const;
    bool SpreadsCosts() const;

    TINgPoCOM &FDocument;
    bool FRecalcBusy = false;
};
