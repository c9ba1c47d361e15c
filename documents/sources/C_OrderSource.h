#pragma once

#include "C_OrderPositions.h"
#include "documents/engine/C_NgPo.h"

/// What a document takes over from the order that it realises: a row of "zmng" and positions of "zmpo", in datasets
/// that may have further columns and lack some. Without a window:
///
///     TOrderSource source(order, positions);
///     TDSprzedaz sale;
///     if (sale.NewDocument(source.Start(), &source))
///         sale.GetDocObject().ApplyChanges();
class TOrderSource : public IDocumentSource
{
public:
    TOrderSource(const TDataSet &order, const TDataSet &positions, TOrderPrices prices = opOrdered);

    /// Begins a document of the kind that the order asks for, in its warehouses and currency. Another kind that
    /// realises it may be put in.
    TNgTransact Start() const;
    /// The kinds that realise an order of this kind; a single one leaves no choice.
    QSet<int> Kinds() const;

    bool FillDocument(TOpenMode mode, TINgPoCOM &document) override;

private:
    TNgTransact StartOfProduction(TNgTransact start) const;
    void FillHeader(TINgPoCOM &document) const;
    void DateStandingOrder(TINgPoCOM &document) const;

    const TDataSet &FOrder, &FPositions;
    const TOrderPrices FPrices;
    const int FKind;
};

/// How a document says which order it is for.
QString ConcernsOrder(const QString &number);
/// Whoever realises an order of that kind says which prices he wants; he begins with what he prefers. A purchase at
/// home leaves him nothing to choose. None when he would rather not realise it.
std::optional<TOrderPrices> AskOrderPrices(int orderKind, bool isAbroad);
/// May this user make any document that realises the order? Says so when he may not.
bool MayRealiseOrder(const TDataSet &order);
/// Begins a document from the order's header row and the given positions (columns of "zmpo", "DoRealizacji" and
/// "MogeZrealizowac"), and shows its editor. True when it was saved.
bool RealiseOrder(TClientDataSet &order, TClientDataSet &positions);
