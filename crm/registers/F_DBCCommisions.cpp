#include "F_DBCCommisions.h"

#include <QActionGroup>
#include <QTabBar>
#include <QToolBar>

#include "crm/attachments/C_DocumentStore.h"
#include "crm/events/C_CommisionLooks.h"
#include "crm/frames/C_ViewButton.h"
#include "crm/frames/FR_CrmDetal.h"
#include "crm/frames/FR_CrmLog.h"
#include "crm/frames/FR_CrmOpis.h"
#include "crm/model/C_EventCommands.h"
#include "crm/model/D_CRM2.h"
#include "crm/model/D_ModelCRM.h"
#include "crm/printing/C_EventReports.h"
#include "crm/reminders/C_EventMails.h"
#include "crm/wizards/C_NewCommision.h"
#include "crm/wizards/E_NewCommisionsWizard.h"
#include "crm/wizards/E_StatusCommisionsWizard.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TBxMasterDataListener.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "masterdata/C_Attachments.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TApplication.h"
#include "shell/places/SysIds.h"

static const TSetting<int> StatusOfAltF9("CRM", "CRM_Status_przy_Alt_F9", csToCheck);
static const TSetting<bool> FixedFirstColumns("CRM", "CRM_wymuszone_poczatkowe_kol", false);

static const Right MayAddEvents{EventsRight, rlCreate}, MayEditEvents{EventsRight, rlEdit};

/// In the order of the drawers.
static constexpr int DrawerRoles[] = {TCommisionView::Performer, TCommisionView::Responsible, TCommisionView::AnyRole};

TFDBCCommisions::TFDBCCommisions(const QString &name, int sysId, TShlComsPersist &list, const TRegisterLook &look)
    : TFDBChild(name, sysId, &list), FList(list), FLook(look), FDrawers(new QTabBar), FStrip(new QWidget),
      FPages(new QTabWidget), FPageRows{&list}, FReader(new TEventReader(this, CurrentEvent(), FCurrentRows))
{
    FCurrentRows.SetDataSet(list.GetDataSet());
    FGL()->OnGetCellParams = [](TCellParams &cell) { PaintCommisionCell(cell); };
    FGL()->OnLayoutChanged = [this] { ArrangeColumns(); };
    FKind.SetShell(&list);
    list.FollowColumnsOf(*FGL());
    BuildStrip();
    AddEventCommands();
    AddStatusCommands();
    AddSpecialCommands();
    AddDetails();
    AcceptDrops([this](const TDropped &dropped) { Receive(dropped); });
    connect(&FList, &TShlComsPersist::Reopened, this, &TFDBCCommisions::ShowSums);
    ApplyView(FView);
}

TFDBCCommisions::~TFDBCCommisions()
{
    FKind.SetShell(nullptr);
}

TEventRow TFDBCCommisions::CurrentEvent() const
{
    return [this]() -> TShlComsPersist & { return Current(); };
}

// Presentations

int TFDBCCommisions::Presentation() const
{
    return FPages->currentIndex();
}

TShlComsPersist &TFDBCCommisions::PageRows() const
{
    return *FPageRows.value(Presentation(), &FList);
}

void TFDBCCommisions::AddPresentation(const QString &caption, QWidget *page, TShlComsPersist *rows)
{
    FPageRows += rows ? rows : &FList;
    FPages->addTab(page, caption);
}

void TFDBCCommisions::TurnPage()
{
    PresentationChanged();
    FCurrentRows.SetDataSet(PageRows().GetDataSet());
}

/// In a list of one contractor's events it is his.
void TFDBCCommisions::DoNew()
{
    TPlaces::Place(GetSysId())->ModifyItem({}, omNew, FList.KontrGUID);
}

void TFDBCCommisions::DoEdit()
{
    if (&Current() == &FList)
        TFDBChild::DoEdit();
    else if (Current().HasRecords())
        OpenEvent(Current().GetKeyValue());
}

/// The event may stand in another drawer, or have a status that is not shown.
void TFDBCCommisions::Notify(const QString &message, const QVariant &event, const QVariant &place)
{
    if (message != GOTOEVENT || place != GetSysId() || FList.LocateKey(event))
        return;
    ApplyView({});
    FList.LocateKey(event);
}

QString TFDBCCommisions::ExternalInfoKey() const
{
    return GetCommisionContractor(Current().GetKeyValue());
}

// What is shown

void TFDBCCommisions::BuildStrip()
{
    (new QHBoxLayout(FStrip))->setContentsMargins(0, 0, 0, 0);
    QMenu *const menu = Menu("&Widok")->addMenu(FLook.Views);
    AddDrawers(*menu);
    FViewActions = TM_CRM::SetupViewActions(this, [this](TStatusView status) {
        TCommisionView view = FView;
        view.StatusView = status;
        ApplyView(view);
    });
    menu->addActions(FViewActions);
    AddToStrip(NewViewButton(FLook.Views, FViewActions));
    if (FLook.Types)
        AddTypes(*menu);
    const QString kindsCaption = "Oglądasz rodzaje zdarzeń ...";
    const QList<QAction *> kinds =
        M_CRM->BuildKindActions(this, FList.Kinds(), [this](const TKindBrowser &kind) { ShowKind(kind); });
    Menu("&Widok")->addMenu(kindsCaption)->addActions(kinds);
    connect(&FKind, &TLocalFilterPersist::Cleared, kinds.first(), &QAction::trigger);
    AddToStrip(NewViewButton(kindsCaption, kinds));

    auto *const client = new QWidget;
    auto *const column = new QVBoxLayout(client);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(FStrip);
    column->addWidget(FGL(), 1);
    FPages->setDocumentMode(true);
    FPages->setTabBarAutoHide(true);
    FPages->setTabPosition(QTabWidget::South);
    FPages->addTab(client, FLook.List);
    SetClient(FPages);
    connect(FPages, &QTabWidget::currentChanged, this, [this] { TApplication::Safely([this] { TurnPage(); }); });
}

void TFDBCCommisions::AddToStrip(QWidget *widget)
{
    FStrip->layout()->addWidget(widget);
}

/// What the user has to do with the events.
void TFDBCCommisions::AddDrawers(QMenu &menu)
{
    const std::pair<QString, QString> drawers[] = {
        {FLook.Mine, "Zdarzenia, których jestem wykonawcą"},
        {"Jestem odpowiedzialny", "Zdarzenia, za które odpowiadam"},
        {"Wszystkie związane ze mną", "Wszystkie zdarzenia, z którymi jestem związany, ja albo moja grupa"}};
    FDrawers->setObjectName("Drawers");
    FDrawers->setDrawBase(false);
    FDrawers->setExpanding(false);
    FDrawers->setFocusPolicy(Qt::TabFocus);
    for (const auto &[caption, hint] : drawers) {
        const int drawer = FDrawers->addTab(caption);
        FDrawers->setTabToolTip(drawer, hint);
        menu.addAction(caption, FDrawers, [this, drawer] { FDrawers->setCurrentIndex(drawer); });
    }
    menu.addSeparator();
    connect(FDrawers, &QTabBar::currentChanged, this, [this](int drawer) {
        TCommisionView view = FView;
        view.Role = DrawerRoles[drawer];
        ApplyView(view);
        FocusView();
    });
    AddToStrip(FDrawers);
    static_cast<QBoxLayout *>(FStrip->layout())->addStretch(1);
}

void TFDBCCommisions::AddTypes(QMenu &menu)
{
    auto *const types = new QActionGroup(this);
    for (int type = 0; const char *const caption : {" · Wszystkie wchodzące", " · Tylko kancelaria", " · Reklamacje"}) {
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
    menu.addSeparator();
    menu.addActions(FTypeActions);
    AddToStrip(NewViewButton("Kancelaria i reklamacje", FTypeActions));
}

void TFDBCCommisions::ApplyView(const TCommisionView &view)
{
    FView = view;
    FList.SetOpenParam(view.OpenParam(), FList.IsActive());
    ShowView();
}

void TFDBCCommisions::ShowView()
{
    FGL()->GL()->SetEmptyText(FView.Role == TCommisionView::AnyRole
                                  ? "Brak zdarzeń w tym widoku"
                                  : "Brak zdarzeń w tej szufladzie. Pozostałe są w \"Wszystkie związane ze mną\".");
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
    FKind.Caption = "Rodzaj: " + kind.Caption;
    FKind.SetFilterText(kind.Condition(true));
    FKind.SetActive(!FKind.FilterText().IsEmpty());
    FKind.ApplyToShell();
}

void TFDBCCommisions::LoadReportMenu()
{
    TFDBChild::LoadReportMenu();
    AddEventReports(PresenterItems(), FList);
}

void TFDBCCommisions::PresentReport(int number, TPrintKind kind)
{
    if (!PresentEventReport(number, kind, Current()))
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
    AddDetail(new TFRCrmOpis(FCurrentRows), "Opis zgłoszenia");
    auto *const log = new TFRLogTasks(GetStoredId() + "_FFRLogTasks", &FCurrentRows);
    log->TimeSheetTarget = [this] { RecalcWorkDuration(Current().GetKeyValue()); };
    AddDetail(log, "Wykonane czynności");
    if (!FLook.Subordinate)
        return;
    auto *const listener = new TBxMasterDataListener(this, &FCurrentRows, "GUID");
    AddAction({.Caption = "Odśwież podległe",
               .Execute = [listener] { listener->RefreshListener(); },
               .Enabled = [this] { return Current().HasRecords(); }});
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
    operations += AddAction(
        ForEvent(row, {.Caption = "Nowe zdarzenie podległe",
                       .Needs = MayAddEvents,
                       .Execute = [this] { NewEventUnder(Current().GetKeyValue()); },
                       .Icon = "appointment-new",
                       .Enabled = [this] { return !KindDefinition(Current().GetRodzaj()).ChildKinds.empty(); }}));
    for (const TCommand &command : EventLinkCommands(row, MayAddEvents))
        operations += AddAction(command);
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
    AddAction(
        ForEvent(row,
                 {.Caption = "Zmień rodzaj zgłoszenia",
                  .Needs = MayEditEvents,
                  .Execute = [this] { ExecuteCommisionKindWizard(Current().GetKeyValue(), Current().GetRodzaj()); },
                  .Enabled = [this] { return Current().GetRodzaj() == rzNote || Current().GetRodzaj() == rzTask; },
                  .ForOne = true}),
        special);
    AddAction(ForEvent(row, {.Caption = "Stwórz szablon z tego zdarzenia",
                             .Needs = MayAddEvents,
                             .Execute = [this] { CreateTemplateFromEvent(Current().GetKeyValue()); },
                             .Icon = "document-save-as-template",
                             .ForOne = true}),
              special);
    if (FLook.Complaints)
        AddAction(ForEvent(row, {.Caption = "Przejście do operacji reklamacyjnej",
                                 .Execute = [this] { OpenComplaint(); },
                                 .Icon = "go-jump",
                                 .Visible = [] { return TPlaces::CanOpen(siSprzedaz); },
                                 .Enabled = [this] { return !Current()["idnoper"]->AsString().isEmpty(); }}),
                  special);
    for (const TCommand &command : EventContactCommands(row))
        AddAction(command);
    const auto isLetter = [this] {
        return ApplicationMailSender && Current().HasRecords() && Current().GetRodzaj() == rzCorrespondence;
    };
    AddAction(ForEvent(row, {.Caption = "Email - korespondencja seryjna",
                             .Needs = MayAddEvents,
                             .Execute = [this] { SendSerialMail(); },
                             .Icon = "mail-send",
                             .Visible = isLetter}),
              special);
    AddAction(ForEvent(
        row,
        {.Caption = "Pokaż kontrahentów",
         .Key = "Ctrl+1",
         .Execute = [this] { TPlaces::Place(siKontrahent)->GoToItem(GetCommisionContractor(Current().GetKeyValue())); },
         .Icon = "view-pim-contacts",
         .Visible = [] { return TPlaces::CanOpen(siKontrahent); },
         .Enabled = [this] { return !Current()["KontrahNazwa"]->IsNull(); }}));
    TFChild::AddAction({.Caption = "Format podsumowań", .Execute = [this] { FormatSums(); }}, Menu("&Widok"));
}

void TFDBCCommisions::FormatSums()
{
    QStringList captions;
    for (const TDCRM2::TDurationFormat &format : TDCRM2::SumFormats())
        captions += format.Caption;
    const int chosen = DBScreenApp->ChooseRadio("Wybierz format podsumowań...", captions, FSumFormat);
    if (chosen >= 0)
        FSumFormat = chosen;
    ShowSums();
}

/// A list that is read again has sums written as their columns are.
void TFDBCCommisions::ShowSums()
{
    const QString mask = TDCRM2::SumFormats()[FSumFormat].Mask;
    for (const char *const name : {"Duration", "Agg_Duration", "Work_Duration"}) {
        const TField *const column = FList.FindField(name);
        if (TField *const sum = column ? FList.AggLinkFields.FindLinkedField(*column) : nullptr)
            sum->SetDisplayFormat(mask.isEmpty() ? column->DisplayFormat() : mask);
    }
    FGL()->GL()->viewport()->update();
}

/// To everybody in the groups that are to be informed, each his own letter.
void TFDBCCommisions::SendSerialMail()
{
    const QString event = Current().GetKeyValue();
    QStringList groups;
    const auto informed = SqlWork->OpenQuery({"SELECT O.GUID FROM osoby O JOIN crm_usr_links CL ON CL.osoba = O.GUID "
                                              "WHERE CL.poziom = ? AND CL.commisionGUID = ? AND O.rodzaj = 0",
                                              int(plInformed), event});
    for (; !informed->Eof(); informed->Next())
        groups += (*informed)["GUID"]->AsString();
    if (groups.isEmpty())
        return DBScreenApp->ShowInfo("Brak grupy odbiorców");
    TMail mail = PrepareCommisionMail(event, {}, true, true);
    mail.SendMode = smEachHisOwn;
    mail.AddressSourceKind = "G";
    mail.AddressSources = groups;
    mail.ChooseRecipients = mail.EditMessage = mail.FromCompany = true;
    ApplicationMailSender->SendDirect(mail);
}

void TFDBCCommisions::OpenComplaint()
{
    TPlaces::Place(siSprzedaz)->GoToItem(Current()["idnoper"]->Value());
}

// What is dropped

void TFDBCCommisions::Receive(const TDropped &dropped)
{
    if (!Current().HasRecords())
        return;
    if (dropped.Files.isEmpty())
        return ReceiveText(dropped.Text);
    const auto isNotes = [](const QString &file) { return file.endsWith(".NOT", Qt::CaseInsensitive); };
    if (CanSeeAttachments() && std::ranges::none_of(dropped.Files, isNotes))
        AttachFiles(Current().GetTableName(), Current().GetKeyValue(), dropped.Files);
    CommisionsChanged({Current().GetKeyValue()});
}

/// The user says what becomes of it.
void TFDBCCommisions::ReceiveText(const QString &text)
{
    const QString event = Current().GetKeyValue();
    const bool isMail = text.startsWith("From:") || text.startsWith("Od:");
    QMenu menu;
    const auto store = [&](TStorageKind kind) {
        TNewDocument document = DocumentOfText(text);
        document.Storage = kind;
        StoreDocument(TDocumentLink::Of(Current()), document);
        CommisionsChanged({event});
    };
    const auto make = [&](const TKindSet &kinds) {
        ImportEvent({.Kind = rzRequest, .AllowedKinds = kinds, .Opis = text, .Data = QDateTime::currentDateTime()});
    };
    const auto add = [&](const QString &caption, const std::function<void()> &action) {
        menu.addAction(caption)->setData(QVariant::fromValue(action));
    };
    if (CanSeeAttachments() && MayWithDocumentsOf(Current().GetTableName(), daAdd)) {
        if (isMail)
            add("Zapisz jako wiadomość do dokumentów", [&] { store(skMail); });
        add("Zapisz jako notatkę do dokumentów", [&] { store(skNote); });
    }
    if (MayAddToEvents()) {
        add("Utwórz z E-Mail'a kolejne zdarzenie...",
            [&] { make(FList.Kinds().empty() ? AllCommisionKinds() : FList.Kinds()); });
        add("Utwórz z E-Mail'a zdarzenie \"E-Mail\"", [&] { make(AllCommisionKinds()); });
        add("Dodaj komentarz do zgłoszenia...", [&] { AddComment(event, text); });
    }
    if (const QAction *const chosen = menu.exec(QCursor::pos()))
        chosen->data().value<std::function<void()>>()();
}
