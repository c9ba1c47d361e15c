#pragma once

#include "shell/places/TDBPlaces.h"

/// The place of receivables and payables. Their documents belong to other places, which open them; only settlement
/// documents proper are edited here.
class TDBPlacesRozrachunki : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    bool HasCard() const override { return true; }
    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra = {}) override;
    void ViewItem(const QVariant &key) override;
    /// For a contractor: what he pays late, or all that is open when nothing is.
    bool Browse(const QVariant &contractor = {}) override;

    /// The user ticks invoices of this contractor, for which one KP is made out.
    bool ShowCashForInvoices(const QVariant &contractor, const QVariantList &ticked = {});
    /// An employee has paid the purchase from an advance: the user says who.
    bool SettleAdvance(const QString &invoice);

private:
    bool ModifyOwn(const QVariant &key, TOpenMode mode);
};

TDBPlacesRozrachunki *DBPlacesRozrachunki();
