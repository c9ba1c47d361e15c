#include "F_DBCProjekty.h"
#include "F_DBCRejestry.h"
#include "F_DBCTerminarz.h"
#include "F_DBCUmowy.h"
#include "F_DBCZdarzeniaKontrahenta.h"
#include "crm/contracts/E_KontraktyZlecenia.h"
#include "crm/editors/E_Commision.h"
#include "crm/editors/E_Zadania.h"
#include "crm/events/C_ETasks.h"
#include "crm/eventtemplates/E_SzablonyCRM.h"
#include "crm/model/C_EventCommands.h"
#include "crm/offers/E_Umowy.h"
#include "crm/wizards/C_NewCommision.h"
#include "framework/data/Rights.h"
#include "framework/props/IUser.h"
#include "shell/places/TDBPlaces.h"

namespace {

/// Who is not linked to an event does not open it, and new ones are made by their wizard. A register may hold several
/// kinds: each opens in the card of its own.
class TDBPlacesZgloszenia : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// The extra value is the contractor of a new one.
    bool ModifyItem(const QVariant &key, TOpenMode mode, const QVariant &extra) override
    {
        if (mode != omNew) {
            const QVariant event = KeyOrCurrent(key);
            const auto kind = mode == omEdit ? GetEventKind(event.toString()) : std::nullopt;
            IDBPlacesPersistant *const own = kind ? GetPlaceForKind(kind->Kind) : this;
            return own == this ? TDBPlaces::ModifyItem(key, mode, extra) : own->ModifyItem(event, mode, extra);
        }
        if (!CheckOperation(roNew, GetLevel(), EventsRight))
            return false;
        const auto *const list = qobject_cast<const TShlComsPersist *>(GetShell());
        TInitCommsFlags init{.KontrGUID = extra.toString()};
        if (list) {
            init.Kind = list->DefaultKind.Kind;
            init.AllowedKinds = list->NewKinds();
        }
        const QString made = NewEvent(init);
        if (!made.isEmpty())
            RefreshRows({made});
        return !made.isEmpty();
    }

protected:
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override
    {
        const QString event = KeyOrCurrent(key).toString();
        if (event.isEmpty() || !CheckCommisionAccessWithMessage(event))
            return false;
        RefuseShopFloorKinds(event);
        const char *const right = RightOfKind(GetEventKind(event).value_or(TKindKey()));
        return (mode != omDelete || CheckOperation(roDelete, User->GetLevel(right), right)) &&
               TDBPlaces::PrepareEdit(record, event, mode);
    }
};

} // namespace

/// What the places of events have in common.
static TPlace EventPlace(TPlace place)
{
    place.Right = EventsRight;
    place.Menu = amCRM;
    place.Names = {"SELECT Temat FROM crm_commisions WHERE GUID = ?"};
    place.SearchFields = "nrwewn;Temat";
    return place;
}

static TAreaPlaces EventPlaces([](TAreaPlaces &places) {
    const auto anyEvent = CardOf<TEKontraktyZlecenia, TShellEKontraktyZlecenia>();
    places.Add<TDBPlacesZgloszenia>(EventPlace({.SysId = siZgloszenia,
                                                .Caption = "Zgłoszenia, zlecenia",
                                                .Icon = "mail-task",
                                                .Right = EventsRight,
                                                .Turn = 20,
                                                .List = ListOf<TFDBCZgloszeniaWnioski, TShlZgloszenia>(),
                                                .Card = CardOf<TECommision, TShlEComsPersist>()}));
    places.Add<TDBPlacesZgloszenia>(EventPlace({.SysId = siZadania,
                                                .Caption = "Zadania do wykonania",
                                                .Icon = "view-task",
                                                .Right = EventsRight,
                                                .Turn = 11,
                                                .InPane = true,
                                                .List = ListOf<TFDBCTask, TShlTasks>(),
                                                .Card = CardOf<TEZadania, TShlEZadania>()}));
    places.Add<TDBPlacesZgloszenia>(EventPlace({.SysId = siWizytySpotkania,
                                                .Caption = "Wizyty i spotkania",
                                                .Icon = "user-group-properties",
                                                .Right = EventsRight,
                                                .Turn = 22,
                                                .List = ListOf<TFDBCSpotkaniaWizyty, TShlWizytySpotkania>(),
                                                .Card = CardOf<TECommision, TShlEComsPersist>()}));
    places.Add<TDBPlacesZgloszenia>(EventPlace({.SysId = siPlany,
                                                .Caption = "Plany i projekty",
                                                .Icon = "project-development",
                                                .Right = EventsRight,
                                                .Turn = 24,
                                                .List = ListOf<TFDBCProjekty, TShlPlany>(),
                                                .Card = CardOf<TEUmowy, TShlEUmowy>()}));
    places.Add<TDBPlacesZgloszenia>(EventPlace({.SysId = siTerminarz,
                                                .Caption = "Terminarz",
                                                .Icon = "view-calendar-day",
                                                .Right = EventsRight,
                                                .Turn = 12,
                                                .List = ListOf<TFDBCTerminarz, TShlTerminarz>(),
                                                .Card = CardOf<TECommision, TShlEComsPersist>()}));
    places.Add<TDBPlacesZgloszenia>(EventPlace({.SysId = siPismaZgloszenia,
                                                .Caption = "Korespondencja - pisma, zgłoszenia",
                                                .Icon = "mail-message",
                                                .Right = EventsRight,
                                                .Turn = 21,
                                                .List = ListOf<TFDBCPismaZgloszenia, TShlPismaZgloszenia>(),
                                                .Card = CardOf<TEZadania, TShlEComsPersist>()}));
    places.Add<TDBPlacesZgloszenia>(EventPlace({.SysId = siUmowy,
                                                .Caption = "Oferty, umowy ...",
                                                .Icon = "document-sign",
                                                .Right = EventsRight,
                                                .Turn = 23,
                                                .List = ListOf<TFDBCUmowy, TShlUmowy>(),
                                                .Card = CardOf<TEUmowy, TShlEUmowy>()}));
    places.Add<TDBPlacesZgloszenia>(EventPlace({.SysId = siZdarzeniaKontrahenta,
                                                .Caption = "Zdarzenia kontrahenta",
                                                .Icon = "view-pim-contacts",
                                                .Right = EventsRight,
                                                .Turn = 25,
                                                .List = ListOf<TFDBCZdarzeniaKontrahenta, TShlZdarzeniaKontrahenta>(),
                                                .Card = anyEvent}));
    AppCenter->Add({.SysId = siSzablonyCRM,
                    .Caption = "Szablony zdarzeń CRM",
                    .Icon = "document-save-as-template",
                    .Right = EventsRight,
                    .Menu = amCRM,
                    .Turn = 31,
                    .Execute = ShowTemplates});
});
