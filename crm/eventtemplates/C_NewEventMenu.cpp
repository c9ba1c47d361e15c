#include "C_NewEventMenu.h"

#include <QMenu>

#include "C_SzablonyCRM.h"
#include "crm/events/C_CommisionLooks.h"
#include "crm/events/C_Commisions.h"
#include "crm/events/C_ECommision.h"
#include "crm/model/D_ModelCRM.h"
#include "crm/wizards/C_NewCommision.h"
#include "crm/wizards/E_NewCommisionsWizard.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/editors/TEData.h"
#include "framework/forms/TParentAppForm.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/IUser.h"
#include "platform/data/EachRow.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"
#include "shell/places/AreaCommands.h"
#include "shell/places/SysIds.h"

/// Whose card it is: a contractor's own, or that of a document, a person or an event of his.
static QVariant ContractorOf(const TEData &card)
{
    const TPersistentDataSetShell &record = *card.Shell();
    if (card.GetSysId() == siKontrahent)
        return record.KeyValue();
    const TField *const contractor = record.FindField("KontrGUID");
    return contractor ? contractor->Value() : GetCommisionContractor(record.KeyValueAsString());
}

/// Who looks at a contractor may mean him: he is proposed where the wizard asks for one, and null else.
static QVariant ContractorInFront(int kind)
{
    if (!M_CRM->Kind({kind}).IsKontrah)
        return {};
    QWidget *const front = QApplication::activeWindow();
    if (const auto *const card = qobject_cast<TEData *>(front))
        return ContractorOf(*card);
    const auto *const main = qobject_cast<TParentAppForm *>(front);
    const auto *const list = main ? qobject_cast<TFDBChild *>(main->ActiveChild()) : nullptr;
    return list && list->GetSysId() == siKontrahent ? list->Shell()->KeyValue() : QVariant();
}

/// A few words, whose first line is the topic. A note waits for somebody to read it, and is known by its sub-kind.
static void NewNote(int kind)
{
    constexpr int quickNote = 1;
    const QString made = ExecuteNewCommisionsWizard(
        {.Kind = kind, .AllowedKinds = {kind}, .AsNote = true, .KontrGUID = ContractorInFront(kind).toString()});
    TShlEComsPersist note;
    if (made.isEmpty() || kind != rzNote || !note.OpenEvent(made))
        return;
    note.SetStatus(csReported);
    note.EditIfNeeded();
    note["PodRodzaj"]->SetValue(quickNote);
    note.ApplyChanges();
}

static void FillTemplates(QMenu &menu)
{
    menu.clear();
    TShellSzablonyCRM templates;
    templates.Reopen();
    if (!templates.HasRecords())
        menu.addAction("(Brak zdefiniowanych szablonów)")->setEnabled(false);
    ReadEachRow(*templates.GetDataSet(), [&] {
        const TKindKey kind{templates["Rodzaj"]->AsInteger(), templates["PodRodzaj"]->AsInteger()};
        menu.addAction(CommisionKindIcon(M_CRM->GetKindImageIndex(kind)), templates["Temat"]->AsString(),
                       [key = templates.KeyValueAsString()] { NewEventFromTemplate(key); });
    });
}

void FillNewEventMenu(QMenu &menu)
{
    struct TNewKind
    {
        const char *Caption;
        int Place, Kind;
    };
    static const TNewKind kinds[] = {{"Plan, projekt, przedsięwzięcie", siPlany, rzPlan},
                                     {"Zgłoszenie, wniosek", siZgloszenia, rzRequest},
                                     {"Korespondencja", siPismaZgloszenia, rzLetter},
                                     {"Spotkanie, wizyta", siWizytySpotkania, rzMeeting},
                                     {"Umowa, oferta itp.", siUmowy, rzAgreement},
                                     {"Zadanie", siZadania, rzTask},
                                     {"Termin", siTerminarz, rzTerm}};
    if (!MayAddToEvents())
        return;
    for (const TNewKind &kind : kinds)
        menu.addAction(CommisionKindIcon(CommisionKindImageIndex(kind.Kind, 0)), QString::fromUtf8(kind.Caption),
                       [kind] { TPlaces::Place(kind.Place)->ModifyItem({}, omNew, ContractorInFront(kind.Kind)); });
    menu.addSeparator();
    QAction *const note = menu.addAction(CommisionKindIcon(rzNote), "Notatka ...", [] { NewNote(rzNote); }),
                   *const request = menu.addAction("Zgłoszenie jako Notatka ...", [] { NewNote(rzRequest); });
    note->setShortcut(Qt::Key_F11);
    request->setShortcut(Qt::CTRL | Qt::Key_F11);
    for (QAction *const command : {note, request})
        command->setProperty(Signs::Everywhere, true);
    menu.addSeparator();
    QMenu *const templates = menu.addMenu("Kreuj z szablonów ...");
    QObject::connect(templates, &QMenu::aboutToShow, templates,
                     [templates] { TApplication::Safely([templates] { FillTemplates(*templates); }); });
}

static const TAreaCommands NewEvents(amCRM, [](QMenu &menu) {
    if (!MayAddToEvents())
        return;
    QMenu *const made = new QMenu("Nowe zdarzenie", &menu);
    made->setIcon(QIcon::fromTheme("appointment-new"));
    FillNewEventMenu(*made);
    QAction *const first = menu.actions().value(0);
    menu.insertSeparator(first);
    menu.insertMenu(menu.actions().value(0), made);
});

/// A key has one action in a window.
static const TAreaCommands NewEventsAboveLists(amNone, [](QMenu &menu) {
    FillNewEventMenu(menu);
    for (QAction *const action : menu.actions())
        action->setShortcut({});
});
