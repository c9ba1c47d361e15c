#pragma once

#include "documents/engine/C_NgPo.h"

/// What an order takes over from the offer that the customer has accepted: its terms and positions, as they were
/// offered.
///
///     TOfferSource source(offer);
///     TDZamowienia order;
///     if (order.NewDocument(source.Start(), &source))
class TOfferSource : public IDocumentSource
{
public:
    explicit TOfferSource(const QString &offer);
    ~TOfferSource() override;

    TNgTransact Start() const;
    bool FillDocument(TOpenMode mode, TINgPoCOM &document) override;

private:
    void CopyPositions(TINgPoCOM &document) const;

    const std::unique_ptr<TDataSet> FOffer;
};

/// Every command that orders an offer needs it.
inline constexpr char OrderOfferRight[] = "ZM_TWORZ_ZAM_Z_OFERTY";
/// Asks the clerk about this offer, which he reads by its number: in a list he may have ticked others.
bool HasCustomerAccepted(const QString &offer);
/// Makes the order, and saves it; its key. An offer is ordered once.
QString OrderOffer(const QString &offer);
/// Orders an offer for whoever is in front of a list of orders. An area that keeps offers of its own puts in what it
/// does then.
inline QString (*OrderListedOffer)(const QString &offer) = OrderOffer;
