#pragma once

#include "C_ZlecKontrakt.h"
#include "crm/events/C_ECommision.h"

/// An event of any kind, and when it is a contract or an order also its row of zlec. Number and subject stand in both,
/// and whichever is edited, the other follows at once.
class TShellEKontraktyZlecenia : public TShlEComsPersist
{
    Q_OBJECT
public:
    explicit TShellEKontraktyZlecenia(TKindKey defaultKind = OrderKind);

    TShellEKontrakty Kontrakt;
    TShellEZlec Zlecenie;

    /// The one of the two that an event of this kind has; null for other kinds and for templates.
    TShellEZlecPersist *CostOrder();
    /// Gives a new event that row, by its number, subject and parent. Nothing happens for other kinds.
    void BeginCostOrder(const QString &contractor);

protected:
    void ApplyRecord() override;

private:
    void FollowChange(const TField &changed);
};

/// The ways to make a contract or an order.
struct TCostOrderKind
{
    QString Code, Caption;
    TKindKey Kind;
    std::optional<TKindKey> Parent; // what it must stand under

    /// "K", "Z", "KZ", "PZ".
    static const QList<TCostOrderKind> &All();
    /// Raises for another code.
    static const TCostOrderKind &Of(const QString &code);
    /// Raises unless that is a live event of the kind needed.
    void CheckParent(const QString &parent) const;
};

struct TNewCostOrder
{
    QString Code, Parent;
    QString Number; // empty: the next one
    QString Subject, Contractor;
};
/// Saves the event, its row of zlec, its persons and its place in the tree, all or nothing. Gives the key.
QString CreateCostOrder(const TNewCostOrder &order);

/// An event that becomes a contract or an order gets its row of zlec, and a number unless it has one of its own. False
/// when there is no such event.
bool SetCommisionKind(const QString &key, TKindKey kind);
