#include "crm/events/C_CommisionLooks.h"
#include "crm/events/C_ECommision.h"
#include "crm/model/C_EventCommands.h"
#include "crm/model/D_ModelCRM.h"
#include "crm/reminders/D_Reminders.h"
#include "crm/wizards/E_NewCommisionsWizard.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"
#include "shell/window/TMainWindow.h"

// What the main windows offer for events: new ones, also from templates, and the reminders.

/// A short text, known as such by its sub-kind.
static void NewNote()
{
    constexpr int quickNote = 1;
    const QString made = ExecuteNewCommisionsWizard({.Kind = rzNote, .AllowedKinds = {rzNote}, .AsNote = true});
    TShlEComsPersist note;
    if (made.isEmpty() || !note.OpenEvent(made))
        return;
    note.SetStatus(csReported);
    note.EditIfNeeded();
    note["PodRodzaj"]->SetValue(quickNote);
    note.ApplyChanges();
}

static void FillTemplates(QMenu &menu)
{
    menu.clear();
    menu.addAction(QIcon::fromTheme("view-refresh"), "Odśwież listę szablonów", &menu,
                   [&menu] { FillTemplates(menu); });
    menu.addSeparator();
    const auto templates = SqlWork->OpenQuery(
        {"SELECT C.GUID, C.Temat, C.Rodzaj, C.PodRodzaj FROM crm_commisions C WHERE C.template_osoba IN (SELECT "
         "grupaGUID FROM grupy_osob WHERE osobaGUID = ?) AND C.deleted = 0 ORDER BY C.Rodzaj, C.PodRodzaj, C.Temat",
         User->GetUserGUID()});
    if (templates->IsEmpty())
        menu.addAction("(Brak zdefiniowanych szablonów)", &menu,
                       [] { DBScreenApp->ShowWarning("Brak zdefiniowanych szablonów!"); });
    for (; !templates->Eof(); templates->Next()) {
        const TKindKey kind{(*templates)["Rodzaj"]->AsInteger(), (*templates)["PodRodzaj"]->AsInteger()};
        menu.addAction(CommisionKindIcon(M_CRM->GetKindImageIndex(kind)),
                       (*templates)["Temat"]->AsString().replace(u'&', "&&"), &menu,
                       [kind, key = (*templates)["GUID"]->AsString()] {
                           NewEvent({.Kind = kind.Kind, .AllowedKinds = {kind.Kind}, .SzablonGUID = key});
                       });
    }
}

static void AddEventMenus(TMainWindow &window)
{
    const Right creates{EventsRight, rlCreate};
    const auto offered = [&window] { return window.IsOffered(siCRMHome); };
    QMenu *const system = window.Menu("&System");
    auto *const events = new QMenu("Nowe &zdarzenie", system);
    events->setIcon(QIcon::fromTheme("list-add"));
    const auto add = [&](const char *caption, int icon, const TKindSet &kinds) {
        window
            .AddAction({.Caption = caption,
                        .Needs = creates,
                        .Execute = [kinds] { NewEvent({.Kind = *kinds.begin(), .AllowedKinds = kinds}); },
                        .Visible = offered},
                       events)
            ->setIcon(CommisionKindIcon(icon));
    };
    add("Plan, projekt, przedsięwzięcie", rzPlan, {rzPlan});
    add("Zgłoszenie, wniosek", rzRequest, {rzRequest, rzConclusion});
    add("Korespondencja", rzLetter, {rzLetter});
    add("Spotkanie, wizyta", rzMeeting, {rzMeeting, rzVisit});
    add("Zadanie", rzTask, {rzTask});
    add("Termin", rzTerm, {rzTerm});
    add("Umowa, oferta itp.", rzAgreement, {rzAgreement});
    events->addSeparator();
    window.AddAction({"Notatka ...", "F11", creates, NewNote, "view-pim-notes", offered}, events);
    window.AddAction(
        {.Caption = "Zgłoszenie jako Notatka ...",
         .Key = "Ctrl+F11",
         .Needs = creates,
         .Execute =
             [] { ExecuteNewCommisionsWizard({.Kind = rzRequest, .AllowedKinds = {rzRequest}, .AsNote = true}); },
         .Icon = "mail-task",
         .Visible = offered},
        events);

    auto *const templates = new QMenu("Kreuj z &szablonów ...", system);
    QObject::connect(templates, &QMenu::aboutToShow, templates, [templates] {
        if (templates->isEmpty())
            FillTemplates(*templates);
    });
    QAction *const first = system->actions().value(0);
    system->insertMenu(first, events);
    system->insertMenu(first, templates);
    system->insertSeparator(first);
    // Above the menus of the window in front, where everybody sees it.
    auto *const button = new QToolButton;
    button->setText("Nowe zdarzenie...");
    button->setToolTip("Nowa pozycja...");
    button->setIcon(events->icon());
    button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    button->setPopupMode(QToolButton::InstantPopup);
    button->setMenu(events);
    window.AddToCorner(button);
    window.OnRightsChanged([=] {
        const bool may = offered() && User->GetLevel(EventsRight) >= rlCreate;
        for (QMenu *const menu : {events, templates})
            menu->menuAction()->setVisible(may);
        button->setVisible(may);
        templates->clear();
    });

    window.AddAction({.Caption = "Pokaż przypomnienia",
                      .Execute = [] { DReminders->ShowReminders(); },
                      .Icon = "appointment-reminder",
                      .Visible = offered},
                     window.Menu("&Opcje"));
}

static const TMainMenuPart EventMenus(AddEventMenus);
