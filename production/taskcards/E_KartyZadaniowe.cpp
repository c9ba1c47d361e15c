#include "E_KartyZadaniowe.h"

#include "C_KartyZadaniowe.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "platform/forms/TFormDialog.h"
#include "production/brigades/C_RDB.h"

namespace {

class TEKartyZadaniowe : public TFormDialog
{
public:
    TEKartyZadaniowe();
    ~TEKartyZadaniowe() override;

protected:
    bool CanAccept() override { return SettleChanges(); }
    void AfterLastField() override;
    void reject() override;

private:
    enum TGrouping { grNone, grPersons, grCards };

    void AddCommands();
    void ArrangeColumns();
    void ChangeGrouping();
    void ChangeDay();
    void Refresh();
    bool HasUnsaved() const { return FEvents.IsEditing() || FEvents.GetChangeCount() > 0; }
    /// Asks about what is not saved; false when the user wants to go on with it.
    bool SettleChanges();
    void Save();
    void AddEvent();
    void AddEventOf(const QString &workerGUID, const QString &card);
    void DeleteEvent();

    const bool FMayEdit = User->GetLevel("PracaNaKartachZadaniowychEdycja") > rlNone;
    TShellKartyZadaniowe FEvents;
    TFRGridView *const FList;
    QDate FDay = FEvents.Day;
    int FGrouping = grPersons, FShownGrouping = grPersons;
};

QString LayoutOf(int grouping)
{
    return QString("GVLayout_TEKartyZadaniowe_rodzaj_%1").arg(grouping);
}

TEKartyZadaniowe::TEKartyZadaniowe()
    : TFormDialog("Praca na kartach zadaniowych "), FList(new TFRGridView(LayoutOf(grPersons)))
{
    setObjectName("EKartyZadaniowe");
    FEvents.SetEditable(FMayEdit);
    FList->SetShell(&FEvents);
    FList->SetCheckMarks(false);
    FList->SetEditable(FMayEdit);
    FList->Title = "Praca na kartach zadaniowych";
    FList->GL()->DisableDownKeyAppend = true;
    FList->GL()->SetEmptyText("Tego dnia nikt nie pracował na kartach zadaniowych.");
    FList->OnRefresh = [this] { Refresh(); };
    FList->setMinimumSize(QSize(64, 24) * fontMetrics().height());
    FList->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    SetForm(Form{Row{Input(FDay, "Data: ").Required().OnChange([this] { ChangeDay(); }),
                     Input(FGrouping, " Grupuj: ")
                         .Choices({{grNone, "Bez grupowania"}, {grPersons, "Osoby"}, {grCards, "Kod karty"}})
                         .OnChange([this] { ChangeGrouping(); })},
                 Control(FList)});
    View()->EnterMovesOn = true; // Enter after a typed day shows that day
    AddButton("Ok", mrOk);
    AddCommands();
    connect(&FEvents, &TShellKartyZadaniowe::Reopened, FList, [this] { FList->GL()->Model()->SetOpenLevels(1); });
    FEvents.Reopen(true);
    ArrangeColumns();
}

TEKartyZadaniowe::~TEKartyZadaniowe()
{
    delete FList; // before its rows
}

void TEKartyZadaniowe::AddCommands()
{
    const auto add = [this](const QString &button, const TCommand &command) {
        auto *const action = new TActionCore(this, command);
        QPushButton *const pressed = AddSideButton(
            button, [action] { action->trigger(); }, command.Icon);
        pressed->setEnabled(action->isEnabled());
        connect(action, &QAction::changed, pressed, [action, pressed] { pressed->setEnabled(action->isEnabled()); });
        return action;
    };
    const auto isThere = [this] { return FEvents.HasRecords(); };
    const auto mayChange = [this] { return FMayEdit && FEvents.HasRecords(); };
    add(" Dodaj <F2>", {.Caption = "Dodaj",
                        .Key = "F2",
                        .Execute = [this] { AddEvent(); },
                        .Icon = "list-add",
                        .Enabled = [this] { return FMayEdit && FEvents.IsActive(); }});
    add(" Usuń <Ctrl+D>", {.Caption = "Usuń",
                           .Key = "Ctrl+D",
                           .Execute = [this] { DeleteEvent(); },
                           .Icon = "edit-delete",
                           .Enabled = mayChange});
    add("Odśwież <F5>", {.Caption = "Odśwież",
                         .Key = "F5",
                         .Execute =
                             [this] {
                                 if (SettleChanges())
                                     FEvents.ReopenKeepPosition(true);
                             },
                         .Icon = "view-refresh"});
    QAction *const save = add(" Zapisz <F10>", {.Caption = "Zapisz",
                                                .Key = "F10",
                                                .Execute = [this] { Save(); },
                                                .Icon = "document-save",
                                                .Enabled = [this] { return FMayEdit && HasUnsaved(); }});
    if (!FMayEdit)
        save->setToolTip("Brak uprwnienia do edcyji.");
    FList->AddMenuActions({new TActionCore(this, {.Caption = "Pokaż log",
                                                  .Execute =
                                                      [this] {
                                                          DBScreenApp->ShowText(FEvents["NazwiskoImiona"]->AsString(),
                                                                                FEvents["EventLog"]->AsString());
                                                      },
                                                  .Icon = "view-history",
                                                  .Enabled = isThere})});
}

// Grouping: each has a layout of its own, which the list keeps by itself.

void TEKartyZadaniowe::ArrangeColumns()
{
    if (!FEvents.IsActive())
        return;
    const bool byPersons = FShownGrouping == grPersons, byCards = FShownGrouping == grCards;
    FEvents["K_ZAD_code"]->SetVisible(!byCards);
    FEvents["NazwiskoImiona"]->SetVisible(!byPersons);
    FEvents["nrewidencyjny"]->SetVisible(!byPersons);
    FList->GL()->SetGroups(byPersons ? QStringList{"NazwiskoImiona_nrewidencyjny"}
                           : byCards ? QStringList{"K_ZAD_code"}
                                     : QStringList());
    FList->GL()->Model()->SetOpenLevels(1);
}

void TEKartyZadaniowe::ChangeGrouping()
{
    FList->SaveLayout();
    FShownGrouping = FGrouping;
    ArrangeColumns();
    FList->SetStoredId(LayoutOf(FGrouping));
    FList->LoadLayout();
    FList->GL()->Model()->SetOpenLevels(1);
}

// What is not saved is asked about before anything takes its place.

bool TEKartyZadaniowe::SettleChanges()
{
    if (!HasUnsaved())
        return true;
    const TModalResult answer = DBScreenApp->MessageBoxKind(
        "Dokonano modyfikacji danych!", "Czy chcesz potwierdzić zmiany na serwerze ?", mkYesNoCancel);
    if (answer == mrYes)
        return FEvents.Save();
    if (answer == mrNo)
        FEvents.CancelChanges();
    return answer == mrNo;
}

void TEKartyZadaniowe::reject()
{
    if (!SettleChanges())
        return;
    FEvents.DropEmptyEvents();
    TFormDialog::reject();
}

void TEKartyZadaniowe::ChangeDay()
{
    if (FDay == FEvents.Day)
        return;
    if (!SettleChanges()) {
        FDay = FEvents.Day;
        return View()->Refresh();
    }
    FEvents.Day = FDay;
    FEvents.Reopen();
}

void TEKartyZadaniowe::Refresh()
{
    if (SettleChanges())
        FEvents.ReopenKeepPosition();
}

// Events

/// Whoever is typing an event anew goes on with it.
void TEKartyZadaniowe::Save()
{
    const bool isNew = FList->GL()->IsHalfTyped();
    if (FEvents.Save() && isNew)
        FList->GL()->TypeOn();
}

void TEKartyZadaniowe::AddEvent()
{
    if (HasUnsaved() && !FEvents.Save())
        return;
    TShellWorkers workers;
    if (FEvents.HasRecords())
        workers.Locate("NrEwidencyjny", FEvents["nrewidencyjny"]->Value());
    if (!EDBChoiceExecute("Wybierz pracownika", workers) || !workers.HasRecords())
        return;
    // Where cards are headings, it is of the card among whose entries he stands; no cell shows it.
    const bool byCards = FShownGrouping == grCards;
    QString card = byCards && FEvents.HasRecords() ? FEvents["K_ZAD_code"]->AsString() : QString();
    if (byCards && card.isEmpty() && !DBScreenApp->InputQuery("Dodaj", "Kod karty zadaniowej:", card))
        return;
    AddEventOf(workers.KeyValueAsString(), card.trimmed());
}

void TEKartyZadaniowe::AddEventOf(const QString &workerGUID, const QString &card)
{
    TGridList &events = *FList->GL();
    FEvents.AddEvent(workerGUID, card);
    events.setCurrentIndex(events.Model()->IndexOf(FEvents.GetDataSet()->RecNo() - 1));
    events.FocusFieldColumn(FShownGrouping == grCards ? "StartTime" : "K_ZAD_code"); // and from there along the row
    events.TypeOn();
    events.setFocus();
}

/// Behind an event that is typed anew the worker's next one follows, wherever his others stand. Below a card's heading
/// it is somebody else's, and the next day may follow a standing one.
void TEKartyZadaniowe::AfterLastField()
{
    if (!FList->GL()->IsHalfTyped())
        return;
    if (FShownGrouping == grCards)
        FList->GL()->HoldTyping("Następnego pracownika dodaje się klawiszem F2.");
    else if (const QString worker = FEvents["osobaguid"]->AsString(); !HasUnsaved() || FEvents.Save())
        AddEventOf(worker, {});
}

void TEKartyZadaniowe::DeleteEvent()
{
    for (const QVariant &event : FList->AskAboutChosen("Czy napewno usunąć wpis?"))
        if (FEvents.LocateKey(event))
            FEvents.DeleteEvent();
}

} // namespace

bool CanShowKartyZadaniowe()
{
    return User && User->GetLevel("PracaNaKartachZadaniowychShow") > rlNone;
}

void ShowKartyZadaniowe()
{
    if (User->GetLevel("PracaNaKartachZadaniowychShow", true) > rlNone)
        TEKartyZadaniowe().exec();
}
