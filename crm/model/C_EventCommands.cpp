#include "C_EventCommands.h"

#include "crm/events/C_ECommision.h"
#include "crm/wizards/E_NewCommisionsWizard.h"
#include "crm/wizards/E_StatusCommisionsWizard.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/editors/TEData.h"
#include "framework/props/JClasses.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"

std::optional<TKindKey> GetEventKind(const QString &guid)
{
    const QVariantList row =
        SqlWork->GetRowValues({"SELECT Rodzaj, PodRodzaj FROM crm_commisions WHERE GUID = ?", guid});
    if (row.isEmpty())
        return {};
    return TKindKey{row[0].toInt(), row[1].toInt()};
}

int GetKindSysId(int kind)
{
    static const QHash<int, int> registers = {{rzPlan, siPlany},
                                              {rzMeeting, siWizytySpotkania},
                                              {rzVisit, siWizytySpotkania},
                                              {rzLetter, siPismaZgloszenia},
                                              {rzTask, siZadania},
                                              {rzTerm, siTerminarz},
                                              {rzAgreement, siUmowy},
                                              {rzOrder, siUmowy}};
    return registers.value(kind, siZgloszenia);
}

IDBPlacesPersistant *GetPlaceForKind(int kind)
{
    IDBPlacesPersistant *const own = TPlaces::Find(GetKindSysId(kind));
    return own ? own : TPlaces::Find(siKontraktyZlecenia);
}

/// Whoever keeps contracts and orders need not be one who works with events.
static IDBPlacesPersistant *PlaceOfEvent(const QString &guid)
{
    const auto kind = GetEventKind(guid);
    if (!kind)
        return nullptr;
    return IsCostOrderKind(*kind) && !TPlaces::CanOpen(GetKindSysId(kind->Kind)) ? TPlaces::Find(siKontraktyZlecenia)
                                                                                 : GetPlaceForKind(kind->Kind);
}

bool OpenEvent(const QString &guid, TOpenMode mode, const QVariant &extra)
{
    IDBPlacesPersistant *const place = PlaceOfEvent(guid);
    return place && place->ModifyItem(guid, mode, extra);
}

bool GoToCommision(const QString &guid, bool warnIfMissing)
{
    IDBPlacesPersistant *const place = PlaceOfEvent(guid);
    if (!place || !place->GetShell() || !TPlaces::CanOpen(place->GetSysId()))
        return false;
    AppCenter->ExecuteSysId(place->GetSysId());
    TPlaces::Broadcast(GOTOEVENT, guid, place->GetSysId()); // the register turns to a view that has it
    place->GetShell()->OpenIfClosed();
    const bool found = place->GetShell()->LocateKey(guid);
    if (!found && warnIfMissing)
        DBScreenApp->ShowMessage("Brak tego zdarzenia w bieżącym widoku!");
    return found;
}

bool AddComment(const QString &guid, const QString &text)
{
    TShlEComsPersist event;
    return event.OpenEvent(guid) && event.AddCommisionComment(text);
}

bool CreateTemplateFromEvent(const QString &guid)
{
    return PlaceOfEvent(guid) && CheckCommisionAccessWithMessage(guid) && OpenEvent(CopyCommisionAsTemplate(guid));
}

QString ChangeStatus(const QVariantList &events, int status)
{
    if (events.size() < 2)
        return ExecuteStatusCommisionsWizard(events.value(0).toString(), status);
    ChangeStatusOfEvents(events, status);
    return {};
}

QString NewEvent(const TInitCommsFlags &init)
{
    const QString made = ExecuteNewCommisionsWizard(init);
    if (!made.isEmpty()) {
        TEData::JustMade = made;
        OpenEvent(made);
    }
    return made;
}

QString NewEventUnder(const QString &parent, const TKindSet &kinds)
{
    const auto kind = GetEventKind(parent);
    TKindSet allowed = kind ? KindDefinition(kind->Kind).ChildKinds : TKindSet();
    std::erase_if(allowed, [&](int one) { return !kinds.contains(one); });
    if (allowed.empty())
        return {};
    return ExecuteNewCommisionsWizard({.Kind = allowed.contains(rzTask) ? int(rzTask) : *allowed.begin(),
                                       .AllowedKinds = allowed,
                                       .ParentGUID = parent});
}

QString ImportEvent(TInitCommsFlags init)
{
    if (!init.GUID.isEmpty() && GetEventKind(init.GUID)) {
        DBScreenApp->ShowMessage("Zdarzenie takie zostało już zaimportowane!");
        return {};
    }
    if (init.Temat.isEmpty())
        init.Temat = TopicFromMailText(init.Opis).left(250);
    return ExecuteNewCommisionsWizard(init);
}

QString TopicFromMailText(const QString &text)
{
    static const QRegularExpression topic("(?:Temat|Subject):(.*)");
    return topic.match(text).captured(1).trimmed();
}
