#pragma once

#include <QObject>

#include "documents/prices/C_CenyObj.h"
#include "platform/data/TDecimal.h"

class TINgPoCOM;
struct TPricingTerms;

/// What a trade document and an order have in common while somebody works on them: a contractor brings his terms, goods
/// their price. Who owns the document derives from this, and has its fields call these operations.
class TDDokument : public QObject
{
    Q_OBJECT
public:
    /// At the price and discount that the contractor has, or at this net price. It is posted, and stays current.
    void AddPosition(const QString &goodsGUID, const TDecimal &quantity, const std::optional<TDecimal> &netPrice = {});

    /// The server prices the positions, and not the workstation.
    bool NewPriceRetrieval = false;

protected:
    /// The document is only kept: the owner makes it after this.
    explicit TDDokument(TINgPoCOM &document) : FDocument(document) {}

    void ContractorChanged();
    void GoodsChanged();
    TPricingTerms PricingTerms() const;

private:
    TINgPoCOM &FDocument;
    TCenyObj FServerPrices;
};
