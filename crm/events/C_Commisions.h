#pragma once

#include "C_CommisionKinds.h"
#include "framework/data/IDBExtRecord.h"
#include "framework/data/TDBAppShellModify.h"
#include "platform/data/TDecimal.h"

// What anybody may ask of an event, or do to it, by its key. Nothing here needs a window, and what writes joins the
// save that is going on. An empty person is the one at the keyboard.

/// What the user may do with the events that he sees.
inline constexpr char EventsRight[] = "crm|poziom";
/// To see all contracts and orders, and what he may do with them.
inline constexpr char ContractsRight[] = "slow_zlecenie|poziom";
/// The one of the two that says what he may do with events of a kind.
inline const char *RightOfKind(const TKindKey &kind)
{
    return IsCostOrderKind(kind) ? ContractsRight : EventsRight;
}
/// Make events, and add to those that he sees. Frames ask it that are told nothing else.
bool MayAddToEvents();

// Who sees what. The alias is that of crm_commisions in the SELECT.
/// Holds for the events that are linked to the user or to one of his groups, templates left out. With a level of
/// persons only for those linked on it.
TSqlText VisibleCommisions(const QString &alias = "C", std::optional<int> level = {});
/// Events that the user may see, and all contracts and orders for whoever has the right to them.
TSqlText VisibleInCases(const QString &alias = "C");
/// Every list, sum and reminder asks at least this.
TSqlText NoTemplates(const QString &alias = "C");
/// Whether he may open it: he is linked to it, or an administrator, or it is a contract or an order and he has that
/// right.
bool CheckCommisionAccess(const QString &guid, const QString &person = {});
/// A refusal is shown.
bool CheckCommisionAccessWithMessage(const QString &guid, const QString &person = {});
/// To its papers the right to contracts and orders is not enough.
bool CheckCommisionPapersWithMessage(const QString &guid);
/// Raises for what production keeps: what has been carried out stands behind its status.
void RefuseShopFloorKinds(const QString &guid);
void SetReadState(const QString &guid, bool read, const QString &person = {});

/// Opens the event, gives it the status and saves it with its history. Rejecting a contract or an order also marks it
/// deleted, any other status brings it back. False when there is no such event; raises when those below it decide.
bool SetCommisionStatus(const QString &guid, int status);
/// Deleting an event rejects it. Brought back it is reported again, or as far as those below it are. Raises when that
/// would leave a live order under a deleted one; what is only planned for an order is named first.
bool SetCommisionDeleted(const QString &guid, bool deleted);

/// Whom the event is for: the first one, where it has several. The author's own firm is nobody's client.
QString GetCommisionContractor(const QString &guid);

// Sums
/// Has the server recompute dates, hours, progress, cost and status of the event and then of its ancestors; with down,
/// of its whole subtree and of nothing above. Who changes an event by SQL calls it; the edit shells do so themselves.
void UpdateCommisionAggregates(const QString &guid, bool down = false);
/// Has it reckon anew what the event and all below it cost and earn by documents and hours.
void ReckonEventMoney(const QString &guid);
/// Saves that touch the tree take turns. Who writes an event by SQL calls this first, inside his save.
void LockCommisionTree();
/// The hours of its time sheets; nothing when it has none.
std::optional<TDecimal> GetTimeSheetHours(const QString &guid);
/// Saves the event with those hours as its actual duration. False when there is no such event.
bool RecalcWorkDuration(const QString &guid);
/// What a visit or task costs by the hours that each has noted for it, or else by its own for each performer, at their
/// rates; 0 for other kinds. An actual duration that sums up what several have noted is nobody's.
TDecimal GetPersonalCost(int kind, const QString &guid);
/// Writes that as the own cost of a visit or task.
void StoreOwnCost(int kind, const QString &guid);

// Templates
bool IsCommisionTemplate(const QString &guid);
/// Copies an event with its persons as a template of the user. The key of the copy; empty when there is no such event.
QString CopyCommisionAsTemplate(const QString &guid);

/// Once the save is committed, every open list of events reads these and their ancestors again.
void CommisionsChanged(const QStringList &guids);
/// The place under which RECORDSCHANGED tells of that, whatever the kind.
constexpr int AnyCommisionPlace = -1;

/// Base of every shell whose rows are events: the table goes by "C", the key is GUID.
class TShlComsPersist_ : public TDBAppShellModify, public IDBExtRecord
{
    Q_OBJECT
public:
    /// The kind of new rows.
    TKindKey DefaultKind;

    // What the current event is
    int GetRodzaj() const { return FieldByName("Rodzaj")->AsInteger(); }
    int GetPodRodzaj() const { return FieldByName("PodRodzaj")->AsInteger(); }
    TKindKey GetKind() const { return {GetRodzaj(), GetPodRodzaj()}; }

    QString GetCaption() const override { return HasRecords() ? FieldByName("Temat")->AsString() : QString(); }
    QString GetKeyValue() const override { return KeyValue().toString(); }
    QString GetTableName() const override { return "crm_commisions"; }
    QString GetBrowserCode() const override { return BrowserCode; }
    QString BrowserCode;

protected:
    TShlComsPersist_(TKeyMode keyMode, TKindKey defaultKind);

    /// What events cost and earn follows the documents and hours saved since.
    TSqlText GetPreOpenSQL() override { return "CALL crm_budowy('FOLLOW', '', '', '', '', '', '', '')"; }
};

// How their amounts are written
inline constexpr char ProgressFormat[] = "0\"%\";0\"%\";\"(brak)\"";
inline constexpr char HoursFormat[] = "TH\"(brak)\"";
inline constexpr char CostFormat[] = "###,###,##0.00;-###,###,##0.00;\"-\"";
inline constexpr char ProfitFormat[] = "###,###,##0.00;###,###,##0.00\" strata\";\"brak zysku\"";
