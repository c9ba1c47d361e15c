#pragma once

#include "C_CommisionLinks.h"
#include "crm/events/C_Commisions.h"

/// The frames show an event's links by these.
enum TLinkCategory { lcAny, lcStages, lcRequests, lcMeetings, lcAllKinds };
/// What may be chosen for a new link there.
TKindSet LinkCategoryKinds(int category);

/// The links of one event, to be numbered, added and removed: those to its wholes, or those of its parts, among which
/// its children always stand. NRE is the number as people read it, "2.3". As a detail it has the links of its master's
/// event, and is saved with it.
class TEcrm_commision_linkShell : public TDBAppShellModify
{
    Q_OBJECT
public:
    enum TDirection { ToWholes, FromParts };

    explicit TEcrm_commision_linkShell(TDirection direction, QObject *owner = nullptr);

    // In force from the next opening
    QString EventGUID;
    int LinkType = PartLinkType;
    int Category = 0;         // crm_commision_link.typ of the links shown and made
    int KindCategory = lcAny; // of the events at the other end
    std::optional<int> Kind;  // of the event: only what may be linked to it is shown among its parts

    /// With the event at the other end, unless it is there.
    void AddLink(const QString &other);

    /// Whose links they are.
    QString Event() const;

protected:
    TSqlText GetDefaultSQL() override;
    void NewRecordHook() override;
    void ApplyRecord() override;
    void AfterApplyChanges() override;

private:
    const TDirection FDirection;
};
