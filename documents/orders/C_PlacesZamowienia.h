#pragma once

#include "shell/places/TDBPlaces.h"

class TDZamowienia;

/// Given to ModifyItem by whoever opens an order for its positions: there the work begins.
inline constexpr char ForPositions[] = "positions";

/// The place of orders. Each that is opened has an order object and an editor of its own.
class TDBPlacesZamowienia : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    bool HasCard() const override { return true; }
    /// A new one begins with the wizard. Orders are not deleted for good, but marked in their list.
    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra = {}) override;
    void ViewItem(const QVariant &key) override;
    void GoToItem(const QVariant &key) override;

private:
    bool BeginOrder(TDZamowienia &order);
};

/// Shows an open order in its editor; true when it was saved.
bool EditOrder(TDZamowienia &order);
