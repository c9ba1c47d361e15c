#include "FR_KontrahTasks.h"

#include "FR_ComsLink.h"
#include "FR_EventList.h"
#include "crm/events/C_Commisions.h"
#include "crm/links/FR_OsobyLink.h"
#include "crm/model/C_EventCommands.h"
#include "crm/wizards/C_NewCommision.h"
#include "framework/data/TBxMasterDataListener.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/IUser.h"

TFRKontrahTasks::TFRKontrahTasks(TDataSource *contractors) : FList(new TFRGridView("FRKontrahTasks"))
{
    FList->SetShell(&FEvents);
    FList->Title = "Zdarzenia kontrahenta";
    FList->GL()->SetEmptyText("Ten kontrahent nie ma zdarzeń, z którymi masz związek.");
    const QList<QAction *> commands = FillEventFrame(*this, *FList, Commands(), 2);
    connect(FList->GL(), &QAbstractItemView::doubleClicked, commands[1], &QAction::trigger);
    if (contractors)
        (new TBxMasterDataListener(this, contractors, "GUID"))->AddListenerFrame<TFRKontrahTasks>(this);
}

TFRKontrahTasks::~TFRKontrahTasks()
{
    delete FList; // before its rows
}

QList<TCommand> TFRKontrahTasks::Commands()
{
    const auto ofRow = [this](const QString &caption, const QString &key, const QString &icon,
                              const std::function<void(const QString &event)> &execute) {
        return TCommand{.Caption = caption,
                        .Key = key,
                        .Execute = [this, execute] { execute(FEvents.KeyValueAsString()); },
                        .Icon = icon,
                        .Enabled = [this] { return FEvents.HasRecords(); }};
    };
    const auto changes = [&ofRow](const QString &caption, const QString &key, const QString &icon,
                                  const std::function<void(const QString &event)> &execute) {
        TCommand command = ofRow(caption, key, icon, execute);
        command.Needs = {EventsRight, rlCreate};
        return command;
    };
    const auto links = [](TEcrm_commision_linkShell::TDirection direction) {
        return [direction](const QString &event) { ExecuteLinkDialog(direction, event); };
    };
    return {{.Caption = "Nowe zdarzenie podległe",
             .Needs = {EventsRight, rlCreate},
             .Execute = [this] { CreateEvent(); },
             .Icon = "document-new",
             .Enabled = [this] { return !FEvents.KontrGUID.isEmpty(); }},
            ofRow("Edytuj zadanie", "Ctrl+Return", "document-edit", [](const QString &event) { OpenEvent(event); }),
            changes("Osoby zdarzenia...", "F8", "system-users",
                    [this](const QString &event) { EditEventPersons(event, FEvents["Temat"]->AsString()); }),
            changes("Podłączne do...", {}, {}, links(TEcrm_commision_linkShell::ToWholes)),
            changes("Zdarzenia podległe", {}, {}, links(TEcrm_commision_linkShell::FromParts)),
            changes("Zmień status", {}, "flag", [](const QString &event) { ChangeStatus(event); }),
            ofRow("Przejdź do tego zdarzenia", {}, "go-jump", [](const QString &event) { GoToCommision(event); })};
}

void TFRKontrahTasks::CreateEvent()
{
    static const TKindSet kinds{rzStage, rzRequest, rzConclusion, rzMeeting,   rzVisit,         rzNote,
                                rzLetter, rzTask,   rzAgreement,  rzOrder,     rzCorrespondence};
    const QString made = NewEvent({.Kind = rzTask, .AllowedKinds = kinds, .KontrGUID = FEvents.KontrGUID});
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
    FEvents.KontrGUID.isEmpty() ? FEvents.Close() : FEvents.Reopen();
}
