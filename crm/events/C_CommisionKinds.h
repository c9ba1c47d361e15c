#pragma once

#include <QStringList>

#include <array>
#include <set>

#include "platform/data/TSqlText.h"

// One table, crm_commisions, holds every event: from a note to a contract, a work card or a shipment. Here stands what
// the program knows of their kinds and statuses. What a company may change about a kind (its name, colour and usual
// duration, and its sub-kinds) stands in crm_rodzaje: ask M_CRM.

/// crm_commisions.Rodzaj
enum TCommisionKind {
    rzPlan, // and contracts
    rzStage,
    rzRequest,
    rzConclusion,
    rzMeeting,
    rzVisit,
    rzNote,
    rzLetter,
    rzTask,
    rzWorkTime,
    rzTerm,
    rzAgreement, // and offers
    rzOrder,     // and sub-orders
    rzOther,     // and shipments
    rzWorkCard,  // and transfers
    rzCorrespondence
};
constexpr int CommisionKindCount = 16;
using TKindSet = std::set<int>;
TKindSet AllCommisionKinds();

/// Rodzaj with PodRodzaj.
struct TKindKey
{
    int Kind = rzPlan, SubKind = 0;
    auto operator<=>(const TKindKey &) const = default;
};
inline constexpr TKindKey ContractKind{rzPlan, 1}, ComplaintKind{rzRequest, 2}, OfferKind{rzAgreement, 1},
    OrderKind{rzOrder, 0}, SubOrderKind{rzOrder, 1}, ShipmentKind{rzOther, 3}, NumberedKind{rzOther, 4};
/// Contracts and orders have a row in zlec, and a right of their own.
inline bool IsCostOrderKind(const TKindKey &kind)
{
    return kind == ContractKind || kind.Kind == rzOrder;
}

/// Work cards, transfers and shipments stand beside the events of an order, and are kept by production.
inline bool IsShopFloorKind(const TKindKey &kind)
{
    return kind.Kind == rzWorkCard || kind == ShipmentKind;
}

/// crm_usr_links.poziom: what a person has to do with an event.
enum TPersonLevel { plCreator, plResponsible, plPerformer, plInformed, plClient };
constexpr int PersonLevelCount = 5;

struct TKindDefinition
{
    QString Nazwa;
    QString TopicLabel; // in mails about an event
    bool UsesTimeRange = false;
    std::array<QString, PersonLevelCount> LevelNames;
    TKindSet LinkKinds;  // may be linked to an event of this kind
    TKindSet ChildKinds; // may be made under it
};
/// A kind that the program does not know is like rzOther.
const TKindDefinition &KindDefinition(int kind);

/// Notes and letters tell of what has happened: they are done when they are written.
inline bool IsBornDone(int kind)
{
    return kind == rzNote || kind == rzLetter;
}

/// The own cost of such events is the work of its performers at their rates.
inline bool IsPersonalCostKind(int kind)
{
    return kind == rzVisit || kind == rzTask;
}

/// crm_commisions.Status; the names stand in the table status.
enum TCommisionStatus {
    csReported = 1,
    csInProgress = 2,
    csDone = 3,
    csFinished = 4,
    csSuspended = 5,
    csReserved = 6,
    csToCheck = 7,
    csRejected = 8,
    csHandedOver = 9,
    csReportedAgain = 10,
    csSettled = 11,
    csAtCustomer = 12,
    csContractToCheck = 13
};

/// Lists offer the statuses in these groups.
enum TStatusView { svAll, svReported, svInProgress, svOpen, svFinished, svToCheck };
struct TStatusViewDefinition
{
    QString Caption, Hint;
    int ImageIndex;         // as CommisionStatusImageIndex counts
    std::set<int> Statuses; // none: all
};
/// In the order of TStatusView.
const QList<TStatusViewDefinition> &StatusViews();
/// For the table "C". Empty for svAll and for what is no view.
TSqlText StatusViewCondition(int view);
