#include "FR_OsobyLink.h"

#include "crm/events/C_ECommision.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "masterdata/persons/C_ChoiceOsoby.h"
#include "masterdata/persons/C_Osoby.h"
#include "masterdata/search/C_SearchHR.h"
#include "shell/places/SysIds.h"

namespace {

/// A card has room for several of these.
class TFewPersons : public TGridList
{
public:
    QSize sizeHint() const override { return {fontMetrics().averageCharWidth() * 44, fontMetrics().lineSpacing() * 5}; }
    QSize minimumSizeHint() const override { return {sizeHint().width() / 2, fontMetrics().lineSpacing() * 3}; }
};

} // namespace

TFROsobyLink::TFROsobyLink(TUser_linksShellPersist &links, int level)
    : FLinks(links), FLevel(level), FGrid(new TFewPersons)
{
    FShown.SetupShell(kmList, {}, "idn");
    FShown.FieldDefs() = {Col("NazwiskoImie", "Osoba...", 30),
                          level == plClient ? Col("KontrahNazwa", "Kontrahent", 30) : Col("nazwa_dzialu", "Dział", 16)};
    FShown.SetCloneSource(&links);
    FGrid->SetDataSource(FShown.DS());
    FGrid->SetReadOnly(true);
    FGrid->SetOptions(dgTitles);
    FGrid->SetAutoFitColWidths(true);
    FGrid->Model()->OnGetCellParams = [this](TCellParams &cell) {
        cell.Bold = IsGroup();
        if (cell.Field == FShown["NazwiskoImie"])
            cell.Icon = QIcon::fromTheme(IsGroup() ? "system-users" : "user-identity");
    };

    auto *const bar = new QToolBar;
    bar->setOrientation(Qt::Vertical);
    bar->setIconSize({16, 16});
    auto *const row = new QHBoxLayout(this);
    row->setContentsMargins(2, 2, 2, 2);
    row->setSpacing(0);
    row->addWidget(FGrid);
    row->addWidget(bar);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setFocusProxy(FGrid);
    if (level != plCreator)
        AddCommands(*bar);

    if (const auto *const events = links.GetMasterShell())
        connect(events->GetDataSet(), &TDataSet::AfterScroll, this, &TFROsobyLink::FollowEvent);
    connect(FShown.GetDataSet(), &TDataSet::AfterOpen, this, &TFROsobyLink::FollowEvent);
    FollowEvent();
}

void TFROsobyLink::AddCommands(QToolBar &bar)
{
    const auto mayAdd = [this] { return MayEdit(); };
    const auto mayChange = [this] { return MayEdit() && FShown.HasRecords(); };
    const auto command = [this](const TCommand &description) {
        auto *const action = new TActionCore(this, description);
        action->setShortcutContext(Qt::WidgetWithChildrenShortcut);
        FGrid->addAction(action);
        return action;
    };
    TActionCore *const change = command({.Caption = "Zmień osobę",
                                         .Execute = [this] { ChangePerson(); },
                                         .Icon = "document-edit",
                                         .Enabled = mayChange});
    TActionCore *const add = command({.Caption = "Dodaj osobę",
                                      .Key = "Ins",
                                      .Execute = [this] { ActionAddExecute(); },
                                      .Icon = "list-add",
                                      .Enabled = mayAdd});
    if (FLevel == plPerformer)
        command({.Caption = "Stawki i wydajność", .Execute = [this] { EditRate(); }, .Enabled = mayChange});
    command({.Caption = "Ustaw \"widoczne w terminarzu\"",
             .Execute = [this] { ToggleCalendar(); },
             .Enabled = mayChange,
             .Checked = [this] { return FShown.HasRecords() && FShown["w_terminarzu"]->AsInteger() != 0; }});
    command({.Caption = "Pokaż pozycje z grupy",
             .Execute = [this] { OpenGroup(); },
             .Visible = [] { return TPlaces::CanOpen(siGrupyHR); },
             .Enabled = [this] { return FShown.HasRecords() && IsGroup(); }});
    TActionCore *const remove = command({.Caption = "&Usuń osobę",
                                         .Key = "Del",
                                         .Execute = [this] { DeletePerson(); },
                                         .Icon = "list-remove",
                                         .Enabled = mayChange});
    bar.addActions({add, change, remove});
    FGrid->setContextMenuPolicy(Qt::ActionsContextMenu);
    connect(FGrid, &QAbstractItemView::doubleClicked, change, [change] {
        change->Refresh();
        change->trigger();
    });
}

void TFROsobyLink::showEvent(QShowEvent *event)
{
    QGroupBox::showEvent(event);
    if (!FLinks.EventGUID().isEmpty())
        FLinks.OpenIfClosed();
}

void TFROsobyLink::FollowEvent()
{
    setTitle(FLinks.GetLevelName(FLevel));
    // Rows of a table are parts of an event, and new ones take its people over.
    const auto *const events = FLinks.GetMasterShell();
    const bool isNewPart =
        events && events->KeyMode == kmList &&
        (events->GetDataSet()->State() == dsInsert || events->GetDataSet()->UpdateStatus() == usInserted);
    FGrid->SetEmptyText(isNewPart ? "Osoby jak w zdarzeniu głównym" : "Brak wyznaczonych osób lub grup");
    TDataSet &shown = *FShown.GetDataSet();
    shown.SetFiltered(false);
    shown.SetOnFilterRecord([this, event = FLinks.EventGUID()](TDataSet *link) {
        return (*link)["poziom"]->AsInteger() == FLevel && (*link)["commisionGUID"]->AsString() == event;
    });
    shown.SetFiltered(true);
}

bool TFROsobyLink::MayEdit() const
{
    const auto *const events = FLinks.GetMasterShell();
    return !FLinks.EventGUID().isEmpty() && !FLinks.ReadOnly() && !(events && events->ReadOnly());
}

bool TFROsobyLink::IsGroup() const
{
    return FShown["Rodzaj"]->AsInteger() == 0;
}

bool TFROsobyLink::GoToLink()
{
    return FShown.HasRecords() && FLinks.LocatePerson(FShown["osoba"]->AsString(), FLevel);
}

void TFROsobyLink::ActionAddExecute()
{
    TChoiceOsoby choice;
    choice.AddLevel(FLevel);
    choice.SetAllChecked(IsCommisionTemplate(FLinks.EventGUID()));
    FLinks.LoadChoiceOsoby(choice);
    if (!ChoosePersons(choice))
        return;
    TDataSet &shown = *FShown.GetDataSet();
    const int before = shown.RecordCount();
    FLinks.ApplyChoiceOsoby(choice);
    if (shown.RecordCount() > before)
        shown.Last(); // the next command is for who was added
}

void TFROsobyLink::ChangePerson()
{
    if (IsGroup())
        return OpenGroup();
    if (QString person = FShown["osoba"]->AsString(); SearchPerson(person) && GoToLink())
        FLinks.ReplacePerson(person);
}

void TFROsobyLink::OpenGroup()
{
    TPlaces::Place(siGrupyHR)->ModifyItem(FShown["osoba"]->Value(), omEdit);
}

void TFROsobyLink::DeletePerson()
{
    if (DBScreenApp->AskYesNo("Czy usunąć tę osobę z listy?\n\n" + FShown["NazwiskoImie"]->AsString()) && GoToLink())
        FLinks.Delete();
}

void TFROsobyLink::EditRate()
{
    if (!GoToLink())
        return;
    TEOkCancelDlg dialog(QString("%1 - Stawka i wydajność osoby").arg(FLinks["NazwiskoImie"]->AsString()));
    // What a person earns is confidential: the others may only type another rate over it.
    const QVariant rate = FLinks["stawka_h"]->Value();
    FLinks.EditIfNeeded();
    if (!MaySeePersonalData())
        FLinks["stawka_h"]->Clear();
    dialog.SetForm(
        Form{Field("stawka_h", "Stawka:").Hint("Pusta pozostaje bez zmiany."), Field("wydajnosc", "Wydajność:")},
        ValuesOf(FLinks.DS()));
    if (!dialog.Execute())
        return FLinks.CancelIfEditing();
    if (FLinks["stawka_h"]->IsNull())
        FLinks["stawka_h"]->SetValue(rate);
    FLinks.PostIfEditing();
}

void TFROsobyLink::ToggleCalendar()
{
    if (!GoToLink())
        return;
    FLinks.EditIfNeeded();
    FLinks["w_terminarzu"]->SetValue(int(FLinks["w_terminarzu"]->AsInteger() == 0));
    FLinks.Post();
}

bool EditEventPersons(const QString &event, const QString &title, bool checkAccess)
{
    TShlEComsPersist shell;
    if ((checkAccess && !CheckCommisionAccessWithMessage(event)) || !shell.OpenEvent(event))
        return false;
    TChoiceOsoby choice;
    choice.Title = title;
    choice.AddStandardLevels();
    choice.SetAllChecked(IsCommisionTemplate(event));
    shell.Persons.LoadChoiceOsoby(choice);
    if (!ChoosePersons(choice))
        return true;
    shell.Persons.ApplyChoiceOsoby(choice);
    return shell.ApplyChanges();
}
