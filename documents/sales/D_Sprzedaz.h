#pragma once

#include "C_NgPoSprzed.h"
#include "documents/prices/C_CenyObj.h"

struct TPricingTerms;

/// One sale, purchase or warehouse document whose fields follow one another: a contractor brings his terms, goods their
/// price, a quantity its values. An editor owns one, and so does whoever issues a document without a window:
///
///     TDSprzedaz sale;
///     if (sale.NewDocument({.Kind = dkFaktura, .KontrGUID = customer, .SourceWarehouse = 1})) {
///         sale.AddPosition(gate, 2);
///         sale.GetDocObject().ApplyChanges();
///     }
class TDSprzedaz : public QObject
{
    Q_OBJECT
public:
    TDSprzedaz();

    TINgPoCOMSprzed &GetDocObject() { return FDocument; }
    TShlEOpPo &Positions() { return FDocument.Positions; }

    // False when it may not be; the user has been told.
    bool NewDocument(const TNgTransact &start, IDocumentSource *source = nullptr);
    bool OpenDocument(const QString &guid) { return FDocument.ActivateByState(omEdit, guid); }

    /// At the price and discount that the contractor has, or at this net price. It is posted, and stays current.
    void AddPosition(const QString &goodsGUID, const TDecimal &quantity, const std::optional<TDecimal> &netPrice = {});

    /// The server prices the positions, and not the workstation.
    bool NewPriceRetrieval = false;

private:
    void WireHeader();
    void WirePositions();
    void ContractorChanged();
    void RateChanged();
    void FollowDayWithRate();
    void UpdateDueDate();
    void WarnOfShortage();
    void GoodsChanged();
    TPricingTerms PricingTerms() const;

    TINgPoCOMSprzed FDocument;
    TCenyObj FServerPrices;
};
