#pragma once

#include "crm/events/C_CommisionKinds.h"
#include "framework/data/TClientDataSetBrowseShell.h"

// Templates of events. Each has an owner, a person or a group, and is offered to whoever is in it.

/// Templates of the user, by kind and name, or of one kind alone.
class TShellSzablonyCRM : public TClientDataSetBrowseShell
{
    Q_OBJECT
public:
    explicit TShellSzablonyCRM(std::optional<TKindKey> kind = {});

    void OpenKind(TKindKey kind);
};

/// Makes a template of some event of that kind which the user sees. Its key; empty when there is none.
QString CreateTemplateOfKind(TKindKey kind);
/// With its persons and its log. An event that is no template stays.
void DeleteTemplate(const QString &guid);
/// The key of the event made.
QString NewEventFromTemplate(const QString &guid);
