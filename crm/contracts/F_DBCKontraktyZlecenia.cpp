#include "F_DBCKontraktyZlecenia.h"

#include <QSplitter>
#include <QTabWidget>
#include <QToolBar>

#include "C_EKontraktyZlecenia.h"
#include "E_ChangeParentGUID.h"
#include "E_ZleceniaKosztoweWizard.h"
#include "F_GLDPPozycjeHarmonogramSplat.h"
#include "crm/editors/E_Etapy.h"
#include "crm/events/C_CommisionLooks.h"
#include "crm/frames/C_EventRow.h"
#include "crm/frames/FR_CrmLog.h"
#include "crm/links/C_CommisionLinks.h"
#include "crm/model/C_EventCommands.h"
#include "crm/wizards/E_StatusCommisionsWizard.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/IUser.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TFormView.h"
#include "shell/places/SysIds.h"

static const Right MayAddToCases{ContractsRight, rlCreate}, MayRearrangeCases{ContractsRight, rlEdit};

static void ShowAsCaseTree(TFGridList &tree)
{
    tree.GL()->Model()->SetTree("GUID", "ParentGUID");
    tree.GL()->SetOption(dgExpandGroups, true);
    tree.OnGetCellParams = [](TCellParams &cell) {
        PaintCommisionCell(cell, "NrWewn");
        if (cell.Field->FieldName() == "Przeterminowany" && cell.Field->AsInteger() > 0)
            cell.Icon = QIcon::fromTheme("data-warning");
    };
}

TFDBCKontraktyZlecenia::TFDBCKontraktyZlecenia(TShellKontraktyZlecenia &list)
    : TFDBChild("FDBCKontraktyZlecenia", siKontraktyZlecenia, &list), FList(list), FPages(new QTabWidget),
      FCaseTree(new TFRGridView("FFRKontraktyZleceniaInfo_TV")), FPositions(new TFGLDPPozycjeHarmonogramSplat)
{
    FCurrentRows.SetDataSet(list.GetDataSet());
    BuildPages();
    AddViewChoice();
    AddNewCommands();
    AddStatusCommands();
    AddEventCommands();
    AddCaseCommands();
    AddSearchBox();
    FCaseTree->AddMenuActions(Menu("&Dane")->actions());
    FollowStatusOf(*FCaseTree);

    FLog = new TFRLogTasks("FFRLogTasks1", &FCurrentRows);
    FLog->MayChange = [] { return User->GetLevel(ContractsRight) >= rlCreate; };
    FLog->TimeSheetTarget = [this] { RecalcWorkDuration(Current().GetKeyValue()); };
    AddDetail(FLog, "Wykonano czynności");

    using namespace std::chrono_literals;
    FReading.setSingleShot(true);
    FReading.setInterval(3s);
    FReading.callOnTimeout(this, [this] {
        if (isVisible() && !FKeptUnread.contains(FCase.GetKeyValue()))
            FCase.SetRead(true);
    });
}

TFDBCKontraktyZlecenia::~TFDBCKontraktyZlecenia()
{
    // Before the rows that they show.
    FPages->disconnect(this);
    FCaseTree->DS()->disconnect(this);
    delete FLog;
    delete FCaseTree;
}

// Pages

void TFDBCKontraktyZlecenia::BuildPages()
{
    FGL()->SetCheckMarks(false);
    ShowAsCaseTree(*FGL());
    ShowAsCaseTree(*FCaseTree);
    FCaseTree->SetTree("GUID", "ParentGUID");
    FCaseTree->SetShell(&FCase);
    FCaseTree->PrintEnabled = false; // the window does it
    FCaseTree->SetDragActive(
        [](const QVariantList &keys, const QVariant &parent) {
            for (const QVariant &key : keys)
                if (User->GetLevel(ContractsRight, true) >= rlEdit)
                    MoveCommisionLink(key.toString(), parent.toString());
        },
        true);
    FCaseTree->GL()->installEventFilter(this);
    connect(FCaseTree->GL(), &QAbstractItemView::doubleClicked, this, [this] { ExecutePresent(vptEdit); });
    connect(FCaseTree->DS(), &TDataSource::DataChange, this, [this] { CaseRowChanged(); });

    auto *const casePage = new QSplitter(Qt::Vertical);
    casePage->addWidget(FCaseTree);
    casePage->addWidget(FPositions);
    FPositions->hide();
    FPages->setDocumentMode(true);
    FPages->addTab(FGL(), "Przeglądaj");
    FPages->addTab(casePage, "Stan zlecenia, kontraktu");
    SetClient(FPages);
    connect(FPages, &QTabWidget::currentChanged, this, [this] { TApplication::Safely([this] { PageTurned(); }); });
}

bool TFDBCKontraktyZlecenia::IsCasePage() const
{
    return FPages->currentIndex() == 1;
}

TShellKontraktyZleceniaPersist &TFDBCKontraktyZlecenia::Current()
{
    return IsCasePage() ? static_cast<TShellKontraktyZleceniaPersist &>(FCase) : FList;
}

TFGridList *TFDBCKontraktyZlecenia::CurrentTree() const
{
    return IsCasePage() ? FCaseTree : FGL();
}

IDBGUIViewer *TFDBCKontraktyZlecenia::MainViewer()
{
    return CurrentTree();
}

void TFDBCKontraktyZlecenia::PageTurned()
{
    if (IsCasePage()) {
        FCase.SetCaseGUID(FList.RootOfCurrent());
        FCase.LocateKey(FList.KeyValue());
    } else {
        FList.LocateKey(FCase.KeyValue());
        FCase.Close();
    }
    FCurrentRows.SetDataSet(Current().GetDataSet());
    FocusView();
}

void TFDBCKontraktyZlecenia::CaseRowChanged()
{
    FReading.start();
    const bool isSettled = FCase.HasRecords() && FCase.GetKind() == NumberedKind;
    FPositions->setVisible(isSettled);
    if (isSettled)
        FPositions->SetOrder(FCase.GetKeyValue());
}

void TFDBCKontraktyZlecenia::InitView()
{
    const bool opens = !FList.IsActive();
    TFDBChild::InitView();
    if (opens)
        FGL()->GL()->Model()->SetOpenLevels(INT_MAX);
}

void TFDBCKontraktyZlecenia::FocusView()
{
    CurrentTree()->GL()->setFocus();
}

/// The list has only contracts and orders: any other event is shown in its case.
void TFDBCKontraktyZlecenia::GoTo(const QString &key)
{
    if (key.isEmpty() || Current().LocateKey(key))
        return;
    FPages->setCurrentIndex(FList.LocateKey(key) ? 0 : 1);
    Current().LocateKey(key);
}

bool TFDBCKontraktyZlecenia::eventFilter(QObject *watched, QEvent *event)
{
    if (watched != FCaseTree->GL() || !FCaseTree->GL()->IsOpenedBy(*event))
        return TFDBChild::eventFilter(watched, event);
    ExecutePresent(vptEdit);
    return true;
}

void TFDBCKontraktyZlecenia::AddViewChoice()
{
    QStringList names;
    for (const TStatusViewDefinition &view : FList.Views())
        names += view.Caption;
    SetViews(names);
    auto *const choice = findChild<QComboBox *>("Views");
    choice->setToolTip("Oglądasz zdarzenia ...");
    for (int view = 0; view < names.size(); ++view) {
        choice->setItemIcon(view, CommisionStatusIcon(FList.Views()[view].ImageIndex));
        choice->setItemData(view, FList.Views()[view].Hint, Qt::ToolTipRole);
    }
}

void TFDBCKontraktyZlecenia::AddSearchBox()
{
    const auto found = [this] {
        FPages->setCurrentIndex(0);
        if (!FSought.isEmpty() && !FList.LocateKey(std::exchange(FSought, {})))
            DBScreenApp->ShowMessage("Brak takiej pozycji w tym widoku");
        FocusView();
    };
    TFormElement field = Input(FSought, "Szukaj:").As(ekLookup).Width(22).OnChange(found);
    field.P.List = TLookupSql("SELECT C.GUID, C.nrwewn, C.Temat FROM crm_commisions C JOIN zlec USING (GUID)", "GUID",
                              "nrwewn;Temat")
                       .Searched("C.deleted = 0 AND " + VisibleInCases());
    auto *const box = new TFormView(Form{field});
    FPages->setCornerWidget(box);
    FindNextAction(this)->setShortcut({});
    AddAction({.Caption = "Szukaj numeru zlecenia/kontraktu",
               .Key = "F3",
               .Execute = [box] { box->FocusFirst(); },
               .Icon = "edit-find"});
}

// Commands

TActionCore *TFDBCKontraktyZlecenia::AddRowAction(TCommand command, const QString &submenu)
{
    command.Enabled = [this, also = command.Enabled] {
        return Current().HasRecords() && !IsShowingDeleted() && (!also || also());
    };
    return AddAction(command, submenu);
}

void TFDBCKontraktyZlecenia::AddNewCommands()
{
    QList<QAction *> actions;
    for (const TCostOrderKind &kind : TCostOrderKind::All()) {
        const auto fits = [this, &kind] {
            return !IsShowingDeleted() &&
                   (!kind.Parent || (Current().HasRecords() && Current().GetKind() == kind.Parent));
        };
        actions += AddAction({.Caption = kind.Caption,
                              .Needs = MayAddToCases,
                              .Execute = [this, &kind] { NewItem(kind.Code); },
                              .Enabled = fits});
        actions.last()->setIcon(CommisionKindIcon(CommisionKindImageIndex(kind.Kind.Kind, kind.Kind.SubKind)));
    }
    actions += AddRowAction({.Caption = "Nowe zdarzenie do ...",
                             .Needs = MayAddToCases,
                             .Execute = [this] { GoTo(NewEventUnder(Current().GetKeyValue())); },
                             .Icon = "appointment-new",
                             .Enabled = [this] { return !KindDefinition(Current().GetRodzaj()).ChildKinds.empty(); }});
    Tasks()->AddExtraButtons(actions);
    Menu("&Dane")->addSeparator();
}

void TFDBCKontraktyZlecenia::AddStatusCommands()
{
    const auto add = [this](const QString &caption, const QString &key, int status) {
        const auto follow = [this](const QString &made) { GoTo(made); };
        TActionCore *const action = AddRowAction(EventStatusCommand([this]() -> TShlComsPersist & { return Current(); },
                                                                    caption, key, MayAddToCases, status, follow),
                                                 "Status...");
        action->setIcon(status == AnyStatus ? QIcon::fromTheme("flag")
                                            : CommisionStatusIcon(CommisionStatusImageIndex(status, 0)));
        ToolBar()->addAction(action);
    };
    ToolBar()->addSeparator();
    add("Zmień status zdarzenia", "Alt+F6", AnyStatus);
    add("Zmień status na \"do sprawdzenia\"", "Alt+F9", csContractToCheck);
    add("Zmień status na \"zrealizowane\"", "Alt+F10", csDone);
    add("Odrzuć ", "Alt+F11", csRejected);
    add("Zmień status na \"przekazane\"", "Alt+F12", csHandedOver);
}

void TFDBCKontraktyZlecenia::AddEventCommands()
{
    const TEventRow row = [this]() -> TShlComsPersist & { return Current(); };
    ToolBar()->addAction(AddRowAction(EventPersonsCommand(row, MayAddToCases)));
    ToolBar()->addAction(AddRowAction(EventDocumentsCommand(row, "Podłączone dokumenty ")));
    for (const TCommand &command : EventContactCommands(row))
        AddRowAction(command);
    for (const bool read : {true, false})
        AddRowAction({.Caption = read ? "Oznacz jako przeczytane" : "Oznacz jako nie przeczytane",
                      .Execute = [this, read] { MarkRead(read); },
                      .Icon = read ? "mail-mark-read" : "mail-mark-unread",
                      .Enabled = [this, read] { return Current().CanSetRead(read); },
                      .ForMany = true});

    const QString special = "Specjalne...";
    AddRowAction({"Edytuj podległe", "Alt+Return", MayRearrangeCases, [this] { Edit(true); }}, special);
    const auto changes = [&](const char *caption, bool (*change)(TClientDataSetBrowseShell & events)) {
        AddRowAction({.Caption = caption,
                      .Needs = MayRearrangeCases,
                      .Execute = [=, this] { change(Current()); },
                      .ForOne = true},
                     special);
    };
    changes("Zmień nadrzędne", ChangeParent);
    changes("Zmień rodzaj zdarzenia na ...", ChangeKind);
}

void TFDBCKontraktyZlecenia::AddCaseCommands()
{
    const auto open = [this](const QString &caption, int place) {
        AddRowAction({.Caption = caption,
                      .Execute = [this, place] { TPlaces::Place(place)->GoToItem(FCase.KeyValue()); },
                      .Visible = [this, place] { return IsCasePage() && TPlaces::CanOpen(place); },
                      .Enabled = [this] { return FCase.GetRodzaj() == rzOrder; }});
    };
    open("Pokaż dokumentację techniczną TOB", siTOB);
    open("Notatnik zapotrzebowań TOB", siNotatnikZapotrzebowanTOB);
    AddRowAction({.Caption = "Nalicz postęp realizacji planu",
                  .Execute =
                      [this] {
                          UpdateCommisionAggregates(FCase.CaseGUID(), true);
                          FList.RefreshChanged();
                      },
                  .Icon = "accessories-calculator",
                  .Visible = [this] { return IsCasePage(); }});
}

void TFDBCKontraktyZlecenia::NewItem(const QString &code)
{
    GoTo(NewCostOrder(code, Current().GetKeyValue()));
}

void TFDBCKontraktyZlecenia::MarkRead(bool read)
{
    const QVariantList events = Current().SetChosenRead(read);
    for (const QVariant &event : events)
        read ? void(FKeptUnread.remove(event.toString())) : void(FKeptUnread.insert(event.toString()));
    FList.RefreshRowsByKeys(events);
}

void TFDBCKontraktyZlecenia::DoEdit()
{
    Edit(false);
}

/// The special stages of a project are edited with the project, or in the list of its stages.
void TFDBCKontraktyZlecenia::Edit(bool subordinate)
{
    if (User->GetLevel(ContractsRight) < rlEdit)
        return DBScreenApp->ShowWarning("Brak uprawnienia do edycji dokumentu.");
    const QString key = Current().GetKeyValue(), parent = Current()["ParentGUID"]->AsString();
    const bool withParent = Current().GetRodzaj() == rzStage && Current().GetPodRodzaj() > 0 && !parent.isEmpty();
    const QString whole = withParent ? parent : key;
    const auto kind = GetEventKind(whole);
    if (subordinate && kind && KindDefinition(kind->Kind).ChildKinds.contains(rzStage))
        EditItemsOf(whole, {rzStage});
    else
        OpenEvent(whole);
    FList.RefreshRow(key); // it has been read now
    Current().LocateKey(key);
}

void TFDBCKontraktyZlecenia::DoDelete()
{
    if (!IsCasePage())
        TFDBChild::DoDelete();
    else
        for (const QVariant &event : FCaseTree->AskAboutChosen("Czy chcesz usunąć tę pozycję?", {}, true))
            SetCommisionDeleted(event.toString(), true); // the user may not see all that is below it
}

/// In a case only what has nothing below it is deleted.
bool TFDBCKontraktyZlecenia::GetPresentEnabled(TGUIPresentType type) const
{
    if (IsCasePage() && (type == vptEdit || type == vptDelete))
        return FCase.HasRecords() && (type == vptEdit || !FCaseTree->HasBelowChosen());
    return TFDBChild::GetPresentEnabled(type);
}

void TFDBCKontraktyZlecenia::PresentReport(int number, TPrintKind kind)
{
    if (IsCasePage() && number == 0)
        FCaseTree->PrintDataSet(FPages->tabText(1), kind);
    else
        TFDBChild::PresentReport(number, kind);
}
