#include "F_DBCCommisions.h"

#include <QActionGroup>
#include <QTabBar>
#include <QToolBar>
#include <QToolButton>

#include "crm/attachments/C_DocumentStore.h"
#include "crm/events/C_CommisionLooks.h"
#include "crm/frames/FR_CrmDetal.h"
#include "crm/frames/FR_CrmLog.h"
#include "crm/frames/FR_CrmOpis.h"
#include "crm/model/C_EventCommands.h"
#include "crm/model/D_CRM2.h"
#include "crm/model/D_ModelCRM.h"
#include "crm/printing/C_EventReports.h"
#include "crm/wizards/C_NewCommision.h"
#include "crm/wizards/E_NewCommisionsWizard.h"
#include "crm/wizards/E_StatusCommisionsWizard.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JSql.h"
#include "framework/data/TBxMasterDataListener.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "masterdata/C_Attachments.h"
#include "shell/places/SysIds.h"

static const TSetting<int> StatusOfAltF9("CRM", "CRM_Status_przy_Alt_F9", csToCheck);
static const TSetting<bool> FixedFirstColumns("CRM", "CRM_wymuszone_poczatkowe_kol", false);

static const Right MayAddEvents{EventsRight, rlCreate}, MayEditEvents{EventsRight, rlEdit};

/// In the order of the drawers.
static constexpr int DrawerRoles[] = {TCommisionView::Performer, TCommisionView::Responsible, TCommisionView::AnyRole};

TFDBCCommisions::TFDBCCommisions(const QString &name, int sysId, TShlComsPersist &list, const TRegisterLook &look)
    : TFDBChild(name, sysId, &list), FList(list), FLook(look), FDrawers(new QTabBar), FStrip(new QWidget),
      FReader(new TEventReader(this, CurrentEvent(), *FGL()->DS()))
{
    FGL()->OnGetCellParams = [](TCellParams &cell) { PaintCommisionCell(cell); };
    FGL()->OnLayoutChanged = [this] { ArrangeColumns(); };
    FKind.SetShell(&list);
    BuildStrip();
    AddEventCommands();
    AddStatusCommands();
    AddSpecialCommands();
    AddDetails();
    AcceptDrops([this](const TDropped &dropped) { Receive(dropped); });
    ApplyView(FView);
}

TFDBCCommisions::~TFDBCCommisions()
{
    FKind.SetShell(nullptr);
}

TEventRow TFDBCCommisions::CurrentEvent() const
{
    return [this]() -> TShlComsPersist & { return FList; };
}

// What is shown

void TFDBCCommisions::BuildStrip()
{
    auto *const row = new QHBoxLayout(FStrip);
    row->setContentsMargins(0, 0, 0, 0);
    row->addWidget(FDrawers);
    row->addStretch(1);
    const QStringList drawers{FLook.Mine, "Jestem odpowiedzialny", "Wszystkie związane ze mną"};
    const QStringList hints{"Zdarzenia, których jestem wykonawcą", "Zdarzenia, za które odpowiadam",
                            "Wszystkie zdarzenia, z którymi jestem związany, ja albo moja grupa"};
    FDrawers->setObjectName("Drawers");
    FDrawers->setDrawBase(false);
    FDrawers->setExpanding(false);
    FDrawers->setFocusPolicy(Qt::TabFocus);
    QMenu *const menu = Menu("&Widok")->addMenu(FLook.Views);
    auto *const group = new QActionGroup(this);
    for (int drawer = 0; drawer < drawers.size(); ++drawer) {
        FDrawers->addTab(drawers[drawer]);
        FDrawers->setTabToolTip(drawer, hints[drawer]);
        QAction *const action = group->addAction(drawers[drawer]);
        connect(action, &QAction::triggered, this, [this, drawer] { FDrawers->setCurrentIndex(drawer); });
        menu->addAction(action);
    }
    menu->addSeparator();
    connect(FDrawers, &QTabBar::currentChanged, this, [this](int drawer) {
        TCommisionView view = FView;
        view.Role = DrawerRoles[drawer];
        ApplyView(view);
        FocusView();
    });

    FViewActions = TM_CRM::SetupViewActions(this, [this](TStatusView status) {
        TCommisionView view = FView;
        view.StatusView = status;
        ApplyView(view);
    });
    menu->addActions(FViewActions);
    AddViewMenu(FLook.Views, FViewActions);
    if (FLook.Types) {
        auto *const types = new QActionGroup(this);
        for (int type = 0;
             const char *const caption : {" · Wszystkie wchodzące", " · Tylko kancelaria", " · Reklamacje"}) {
            QAction *const action = types->addAction(QString::fromUtf8(caption));
            action->setCheckable(true);
            connect(action, &QAction::triggered, this, [this, type] {
                TCommisionView view = FView;
                view.ViewType = type;
                ApplyView(view);
            });
            ++type;
        }
        FTypeActions = types->actions();
        menu->addSeparator();
        menu->addActions(FTypeActions);
        AddViewMenu("Kancelaria i reklamacje", FTypeActions);
    }
    const QString kindsCaption = "Oglądasz rodzaje zdarzeń ...";
    const QList<QAction *> kinds =
        M_CRM->BuildKindActions(this, FList.Kinds(), [this](const TKindBrowser &kind) { ShowKind(kind); });
    Menu("&Widok")->addMenu(kindsCaption)->addActions(kinds);
    AddViewMenu(kindsCaption, kinds);

    auto *const client = new QWidget;
    auto *const column = new QVBoxLayout(client);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(FStrip);
    column->addWidget(FGL(), 1);
    SetClient(client);
}

void TFDBCCommisions::AddToStrip(QWidget *widget)
{
    FStrip->layout()->addWidget(widget);
}

/// A button that says which of them is in force.
QToolButton *TFDBCCommisions::AddViewMenu(const QString &caption, const QList<QAction *> &actions)
{
    auto *const button = new QToolButton;
    button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    button->setPopupMode(QToolButton::InstantPopup);
    button->setAutoRaise(true);
    button->setToolTip(caption);
    auto *const menu = new QMenu(button);
    menu->addActions(actions);
    button->setMenu(menu);
    const auto show = [button](const QAction &action) {
        button->setText(action.text().remove(" · "));
        button->setIcon(action.icon());
    };
    for (const QAction *const action : actions) {
        connect(action, &QAction::toggled, button, [show, action](bool on) {
            if (on)
                show(*action);
        });
        if (action->isChecked())
            show(*action);
    }
    AddToStrip(button);
    return button;
}

void TFDBCCommisions::ApplyView(const TCommisionView &view)
{
    FView = view;
    FList.SetOpenParam(view.OpenParam(), FList.IsActive());
    ShowView();
}

void TFDBCCommisions::ShowView()
{
    const QSignalBlocker quiet(FDrawers);
    FDrawers->setCurrentIndex(int(std::ranges::find(DrawerRoles, FView.Role) - DrawerRoles));
    if (QAction *const view = FViewActions.value(FView.StatusView))
        view->setChecked(true);
    if (QAction *const type = FTypeActions.value(FView.ViewType))
        type->setChecked(true);
}

/// Among the rows that are there.
void TFDBCCommisions::ShowKind(const TKindBrowser &kind)
{
    TSqlText condition = IntSetToSQLIn(0, CommisionKindCount - 1, kind.Kinds, "Rodzaj");
    if (kind.SubKind)
        condition = TSqlText("Rodzaj = ? AND PodRodzaj = ?", *kind.Kinds.begin(), *kind.SubKind);
    FKind.SetFilterText(condition);
    FKind.SetActive(!condition.IsEmpty());
    FKind.ApplyToShell();
}

void TFDBCCommisions::LoadReportMenu()
{
    TFDBChild::LoadReportMenu();
    AddEventReports(PresenterItems(), FList);
}

void TFDBCCommisions::PresentReport(int number, TPrintKind kind)
{
    if (!PresentEventReport(number, kind, FList))
        TFDBChild::PresentReport(number, kind);
}

void TFDBCCommisions::LoadStoredProps()
{
    TFDBChild::LoadStoredProps();
    // Who chooses an event, or looks at those of a contractor, looks among all.
    TCommisionView view{.Role = IsModal() ? TCommisionView::AnyRole : TCommisionView::Performer};
    if (const TPropsContainerItem *const item = PropsContainer.ItemByName("Comms"); !item->IsNew && !IsModal()) {
        view.StatusView = item->IndexA;
        view.Role = item->IndexB;
    }
    ApplyView(view);
}

void TFDBCCommisions::SaveStoredProps()
{
    TPropsContainerItem *const item = PropsContainer.ItemByName("Comms");
    item->IndexA = FView.StatusView;
    item->IndexB = FView.Role;
    TFDBChild::SaveStoredProps();
}

/// The company can want the same first columns for everybody.
void TFDBCCommisions::ArrangeColumns()
{
    if (!FixedFirstColumns() || !FList.IsActive())
        return;
    for (int place = 0; const char *const name : {"idn", "Temat", "NameStatus", "PriorytetLK"})
        if (TField *const column = FList.FindField(name))
            column->SetIndex(place++);
}

void TFDBCCommisions::AddDetails()
{
    DetailPanel()->SetPresentMode(TFRDP::InTabs);
    AddDetail(new TFRCrmOpis(*FGL()->DS()), "Opis zgłoszenia");
    auto *const log = new TFRLogTasks(GetStoredId() + "_FFRLogTasks", FGL()->DS());
    log->MayChange = [] { return User->GetLevel(EventsRight) >= rlCreate; };
    log->TimeSheetTarget = [this] { RecalcWorkDuration(FList.GetKeyValue()); };
    AddDetail(log, "Wykonane czynności");
    if (!FLook.Subordinate)
        return;
    auto *const listener = new TBxMasterDataListener(this, FGL()->DS(), "GUID");
    const auto add = [&](const QString &caption, const QString &name, const TKindSet &kinds) {
        auto *const below = new TFRCrmDetal(GetStoredId() + name, kinds);
        AddDetail(below, caption);
        listener->AddListenerFrame(below);
    };
    add("Zadania", "_FFRDetalTasks", {rzTask});
    add("Zdarzenia podległe", "_FFRDetalComms", SubordinateKinds);
}

// Commands

void TFDBCCommisions::AddEventCommands()
{
    const TEventRow row = CurrentEvent();
    QList<QAction *> operations;
    operations += AddAction(EventPersonsCommand(row, MayAddEvents));
    operations += AddAction(EventDocumentsCommand(row, "Podłączone dokumenty ", "Ctrl+O"));
    operations +=
        AddAction(ForEvent(row, {.Caption = "Nowe zdarzenie podległe",
                                 .Needs = MayAddEvents,
                                 .Execute = [this] { NewEventUnder(FList.GetKeyValue()); },
                                 .Icon = "appointment-new",
                                 .Enabled = [this] { return !KindDefinition(FList.GetRodzaj()).ChildKinds.empty(); }}));
    for (QAction *const action : {operations[0], operations[1]})
        ToolBar()->addAction(action);
    Tasks()->AddExtraButtons(operations);
    for (const TCommand &command : FReader->Commands())
        AddAction(command);
}

void TFDBCCommisions::AddStatusCommands()
{
    const auto add = [this](const QString &caption, const QString &key, int status) {
        TActionCore *const action =
            AddAction(EventStatusCommand(CurrentEvent(), caption, key, MayAddEvents, status), "Status...");
        action->setIcon(status == AnyStatus ? QIcon::fromTheme("flag")
                                            : CommisionStatusIcon(CommisionStatusImageIndex(status, 0)));
        return action;
    };
    ToolBar()->addSeparator();
    ToolBar()->addAction(add("Zmień status zdarzenia", "Alt+F6", AnyStatus));
    add("Zmień status na \"w realizacji\"", {}, csInProgress);
    ToolBar()->addAction(add("Zmień status na \"do sprawdzenia\"", "Alt+F9", StatusOfAltF9()));
    ToolBar()->addAction(add("Zmień status na \"zrealizowane\"", "Alt+F10", csDone));
    ToolBar()->addAction(add("Odrzuć ", "Alt+F11", csRejected));
    ToolBar()->addAction(add("Zmień status na \"przekazane\"", "Alt+F12", csHandedOver));
}

void TFDBCCommisions::AddSpecialCommands()
{
    const TEventRow row = CurrentEvent();
    const QString special = "Specjalne...";
    AddAction(ForEvent(row, {.Caption = "Zmień rodzaj zgłoszenia",
                             .Needs = MayEditEvents,
                             .Execute = [this] { ExecuteCommisionKindWizard(FList.GetKeyValue(), FList.GetRodzaj()); },
                             .Enabled = [this] { return FList.GetRodzaj() == rzNote || FList.GetRodzaj() == rzTask; }}),
              special);
    AddAction(ForEvent(row, {.Caption = "Stwórz szablon z tego zdarzenia",
                             .Needs = MayAddEvents,
                             .Execute = [this] { CreateTemplateFromEvent(FList.GetKeyValue()); },
                             .Icon = "document-save-as-template"}),
              special);
    if (FLook.Complaints)
        AddAction(ForEvent(row, {.Caption = "Przejście do operacji reklamacyjnej",
                                 .Execute = [this] { OpenComplaint(); },
                                 .Icon = "go-jump",
                                 .Visible = [] { return TPlaces::CanOpen(siSprzedaz); },
                                 .Enabled = [this] { return FList.GetPodRodzaj() == 2; }}),
                  special);
    AddAction(ForEvent(row, {.Caption = "Pokaż kontrahentów",
                             .Key = "Ctrl+1",
                             .Execute = [this] { TPlaces::Place(siKontrahent)->GoToItem(FList["KontrGUID"]->Value()); },
                             .Icon = "view-pim-contacts",
                             .Visible = [] { return TPlaces::CanOpen(siKontrahent); },
                             .Enabled = [this] { return !FList["KontrGUID"]->AsString().isEmpty(); }}));
    TFChild::AddAction({.Caption = "Format podsumowań", .Execute = [this] { FormatSums(); }}, Menu("&Widok"));
}

void TFDBCCommisions::FormatSums()
{
    QStringList captions;
    for (const TDCRM2::TDurationFormat &format : TDCRM2::SumFormats())
        captions += format.Caption;
    const int chosen = DBScreenApp->ChooseRadio("Wybierz format podsumowań...", captions);
    if (chosen < 0)
        return;
    for (const char *const name : {"Duration", "Agg_Duration", "Work_Duration"}) {
        const TField *const column = FList.FindField(name);
        TField *const sum = column ? FList.AggLinkFields.FindLinkedField(*column) : nullptr;
        const QString mask = TDCRM2::SumFormats()[chosen].Mask;
        if (sum)
            sum->SetDisplayFormat(mask.isEmpty() ? column->DisplayFormat() : mask);
    }
    FGL()->GL()->viewport()->update();
}

void TFDBCCommisions::OpenComplaint()
{
    TPlaces::Place(siSprzedaz)->GoToItem(FList["idnoper"]->Value());
}

// What is dropped

void TFDBCCommisions::Receive(const TDropped &dropped)
{
    if (!FList.HasRecords())
        return;
    if (dropped.Files.isEmpty())
        return ReceiveText(dropped.Text);
    const auto isNotes = [](const QString &file) { return file.endsWith(".NOT", Qt::CaseInsensitive); };
    if (CanSeeAttachments() && std::ranges::none_of(dropped.Files, isNotes))
        AttachFiles(FList.GetTableName(), FList.GetKeyValue(), dropped.Files);
    CommisionsChanged({FList.GetKeyValue()});
}

/// The user says what becomes of it.
void TFDBCCommisions::ReceiveText(const QString &text)
{
    const QString event = FList.GetKeyValue();
    const bool isMail = text.startsWith("From:") || text.startsWith("Od:");
    QMenu menu;
    const auto store = [&](TStorageKind kind) {
        TNewDocument document = DocumentOfText(text);
        document.Storage = kind;
        StoreDocument(TDocumentLink::Of(FList), document);
        CommisionsChanged({event});
    };
    const auto make = [&](const TKindSet &kinds) {
        ImportEvent({.Kind = rzRequest, .AllowedKinds = kinds, .Opis = text, .Data = QDateTime::currentDateTime()});
    };
    const auto add = [&](const QString &caption, const std::function<void()> &action) {
        menu.addAction(caption)->setData(QVariant::fromValue(action));
    };
    if (CanSeeAttachments() && MayWithDocumentsOf(FList.GetTableName(), daAdd)) {
        if (isMail)
            add("Zapisz jako wiadomość do dokumentów", [&] { store(skMail); });
        add("Zapisz jako notatkę do dokumentów", [&] { store(skNote); });
    }
    if (User->GetLevel(EventsRight) >= rlCreate) {
        add("Utwórz z E-Mail'a kolejne zdarzenie...",
            [&] { make(FList.Kinds().empty() ? AllCommisionKinds() : FList.Kinds()); });
        add("Utwórz z E-Mail'a zdarzenie \"E-Mail\"", [&] { make(AllCommisionKinds()); });
        add("Dodaj komentarz do zgłoszenia...", [&] { AddComment(event, text); });
    }
    if (const QAction *const chosen = menu.exec(QCursor::pos()))
        chosen->data().value<std::function<void()>>()();
}
