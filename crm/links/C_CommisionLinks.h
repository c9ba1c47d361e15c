#pragma once

#include "crm/events/C_CommisionKinds.h"

// Events form a tree by ParentGUID. Beside that crm_commision_link says which event is a part of which, and with what
// number; an event may be a part of several. All of these refuse to make an event its own ancestor, recompute the sums
// on both sides, log a new parent, and join the save that is going on.

/// crm_commision_link.Link_Typ; any other only says that two events have to do with each other.
constexpr int PartLinkType = 1;

/// What an event of that kind may be under, as a condition on crm_commisions; empty when it is all one. An order is
/// part of a contract and made of sub-orders, never the other way round.
const char *ConditionOfParents(const TKindKey &kind);
/// Raises when an event, of the kind that it is now, may not be under its parent, or its parts not under it.
void CheckPlaceInTree(const QString &event);

/// A part gets the whole for its parent; it stays a part of the former one too.
void AddCommisionLink(const QString &part, const QString &whole, int linkType = PartLinkType, int number = 0,
                      int position = 0);
/// Takes the event from under its parent and puts it under another, or under none.
void MoveCommisionLink(const QString &event, const QString &parent);
/// Takes an event out of the one that it was a part of.
void RemoveCommisionLink(const QString &part, const QString &whole);
/// The parent alone, without a link.
void SetParentGUID(const QString &event, const QString &parent, bool onlyWhenEmpty = false);
