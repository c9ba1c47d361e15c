#pragma once

#include "crm/events/C_CommisionKinds.h"
#include "framework/data/TPersistentDataSetBrowseShell.h"

class IDBPlacesPersistant;
struct TInitCommsFlags; // wizards/C_NewCommision.h

// What any window may have the user do with an event, without knowing who looks after its kind. All answer false when
// the event or the place that is needed is not there, or the user gave up.

std::optional<TKindKey> GetEventKind(const QString &guid);
/// The number of the register in which events of that kind are opened.
int GetKindSysId(int kind);
/// Without that register the place of contracts stands in, whose card shows any event.
IDBPlacesPersistant *GetPlaceForKind(int kind);

/// In its card; true when something was saved.
bool OpenEvent(const QString &guid, TOpenMode mode = omEdit, const QVariant &extra = {});
/// In its register.
bool GoToCommision(const QString &guid, bool warnIfMissing = true);
/// What it tells the register with the number p2: to show the event with the key p1.
inline const QString GOTOEVENT = QStringLiteral("GOTOEVENT");
bool AddComment(const QString &guid, const QString &text);
/// Copies it as a template of the user, and opens the copy.
bool CreateTemplateFromEvent(const QString &guid);
/// Without a status the user chooses. Of one event by the wizard: the key of the event made to follow it, else its own;
/// empty when the user gave up. Several get the same one, and nothing follows them.
QString ChangeStatus(const QVariantList &events, int status = -1);

// New events, by their wizard. The key; empty when none was made.
/// Makes a new event and opens its card.
QString NewEvent(const TInitCommsFlags &init);
/// Makes an event of a kind that may stand under that one, and is among those given.
QString NewEventUnder(const QString &parent, const TKindSet &kinds = AllCommisionKinds());
/// One that comes from outside, such as a mail, whose text gives it a topic when it has none. The same key is refused
/// the second time.
QString ImportEvent(TInitCommsFlags init);

/// What stands behind "Temat:" or "Subject:" in the first line that has one.
QString TopicFromMailText(const QString &text);
