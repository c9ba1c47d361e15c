#pragma once

#include "crm/attachments/C_CrmDoc.h"
#include "crm/contracts/C_EKontraktyZlecenia.h"

/// The order document of an offer as its card shows it: number, version, contractor, terms.
class TShlOfferHeader : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShlOfferHeader();
    /// Reads it.
    void SetEventGUID(const QString &event);

protected:
    TSqlText GetDefaultSQL() override;

private:
    QString FEvent;
};

/// The goods of an event in all versions of the offer, with what the warehouse has of them.
class TShlOfferPositions : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    TShlOfferPositions();
    /// Reads them.
    void SetOrderGUID(const QString &order);
    /// Shows those of one version.
    void ShowVersion(int version);

protected:
    TSqlText GetDefaultSQL() override;

private:
    QString FOrder;
};

/// An offer, agreement, certificate, order or contract with what goes along: the order document of an offer, the row of
/// zlec of the others (CostOrder), and what was agreed. The order document gives an offer its number and deadline, and
/// a description or deadline changed here becomes its.
class TShlEUmowy : public TShellEKontraktyZlecenia
{
    Q_OBJECT
public:
    explicit TShlEUmowy(TKindKey defaultKind = OfferKind);

    TShlOfferHeader Oferta;
    TShlOfferPositions Pozycje;
    TShlCrmDoc Dokumenty;

    bool IsOffer() const { return HasRecords() && GetKind() == OfferKind; }
    /// The order document was changed elsewhere.
    void LoadOrder();
    int OfferVersion() const { return Oferta.HasRecords() ? Oferta["wersja"]->AsInteger() : 0; }

protected:
    void BeforeOpenForKey(const QVariant &key) override;
    void AfterEditEvents() override;
    void ApplyRecord() override;
    void AfterCloseHook() override;

private:
    void TakeFromOrder(const char *field, const QVariant &value);
};
