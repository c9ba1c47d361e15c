#include "FR_KontrahTasks.h"

#include "FR_ComsLink.h"
#include "FR_CrmDetal.h"
#include "FR_EventList.h"
#include "crm/links/FR_OsobyLink.h"
#include "crm/model/C_EventCommands.h"
#include "crm/wizards/C_NewCommision.h"
#include "framework/data/TBxMasterDataListener.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/IUser.h"

TFRKontrahTasks::TFRKontrahTasks(TDataSource *contractors, bool deferred) : FList(new TFRGridView("FRKontrahTasks"))
{
    FList->SetShell(&FEvents);
    FEvents.FollowColumnsOf(*FList);
    FList->Title = "Zdarzenia kontrahenta";
    FList->GL()->SetEmptyText("Ten kontrahent nie ma zdarzeń, z którymi masz związek.");
    const QList<QAction *> commands = FillEventFrame(*this, *FList, Commands(), 2);
    connect(FList->GL(), &QAbstractItemView::doubleClicked, commands[1], &QAction::trigger);
    if (contractors)
        (new TBxMasterDataListener(this, contractors, "GUID", deferred))->AddListenerFrame<TFRKontrahTasks>(this);
}

TFRKontrahTasks::~TFRKontrahTasks()
{
    delete FList; // before its rows
}

QList<TCommand> TFRKontrahTasks::Commands()
{
    const Right adds{EventsRight, rlCreate}, looks{EventsRight};
    const auto ofRow = [this](const QString &caption, const QString &key, const Right &needs, const QString &icon,
                              const std::function<void(const QString &event)> &execute) {
        return TCommand{.Caption = caption,
                        .Key = key,
                        .Needs = needs,
                        .Execute = [this, execute] { execute(FEvents.KeyValueAsString()); },
                        .Icon = icon,
                        .Enabled = [this] { return FEvents.HasRecords(); }};
    };
    const auto links = [](TEcrm_commision_linkShell::TDirection direction) {
        return [direction](const QString &event) { ExecuteLinkDialog(direction, event); };
    };
    return {
        {.Caption = "Nowe zdarzenie podległe",
         .Needs = adds,
         .Execute = [this] { CreateEvent(); },
         .Icon = "document-new",
         .Enabled = [this] { return !FEvents.KontrGUID.isEmpty(); }},
        ofRow("Edytuj zadanie", "Ctrl+Return", looks, "document-edit", [](const QString &event) { OpenEvent(event); }),
        ofRow("Osoby zdarzenia...", "F8", adds, "system-users",
              [this](const QString &event) { EditEventPersons(event, FEvents["Temat"]->AsString()); }),
        ofRow("Podłączne do...", {}, adds, {}, links(TEcrm_commision_linkShell::ToWholes)),
        ofRow("Zdarzenia podległe", {}, adds, {}, links(TEcrm_commision_linkShell::FromParts)),
        ofRow("Zmień status", {}, adds, "flag", [this](const QString &) { ChangeStatus(FEvents.ChosenKeys()); }),
        ofRow("Przejdź do tego zdarzenia", {}, looks, "go-jump", [](const QString &event) { GoToCommision(event); })};
}

void TFRKontrahTasks::CreateEvent()
{
    const QString made = NewEvent({.Kind = rzTask, .AllowedKinds = SubordinateKinds, .KontrGUID = FEvents.KontrGUID});
    if (made.isEmpty())
        return;
    Read();
    FEvents.LocateKey(made);
}

void TFRKontrahTasks::SetKontrGUID(const QString &contractor)
{
    if (std::exchange(FEvents.KontrGUID, contractor) == contractor)
        return;
    FStale = true;
    if (isVisible())
        Read();
}

void TFRKontrahTasks::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    if (FStale)
        Read();
}

void TFRKontrahTasks::Read()
{
    FStale = false;
    // Contractors are looked at by people who have nothing to do with events.
    FEvents.KontrGUID.isEmpty() || !User->HasRight(EventsRight) ? FEvents.Close() : FEvents.Reopen();
}
