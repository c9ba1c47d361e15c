#include "TFDBChild.h"

#include <QMenuBar>

#include "C_PrintMenu.h"
#include "IPresentRep.h"
#include "TFDetailList.h"
#include "TFLP_Filters.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TBxMasterDataListener.h"
#include "framework/data/TDBAppShellModify.h"
#include "framework/editors/TEData.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/grids/TGridSearch.h"
#include "framework/props/IEventLog.h"
#include "framework/props/IUser.h"
#include "framework/props/TDProfile.h"
#include "framework/props/TSetting.h"
#include "framework/props/TUpodobania.h"
#include "framework/props/Texts.h"
#include "framework/reports/IApplicationMailSender.h"
#include "platform/data/TRowView.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/ChoiceControls.h"
#include "platform/forms/TApplication.h"
#include "platform/forms/TViewSearch.h"
#include "platform/forms/TypedWork.h"

static const TSetting<QString> ExternalInfoURL("", "ExternalInfoURL", "");

IPresentRep *PresentRep = nullptr;

static const QString RecordMenu = QStringLiteral("&Dane");
constexpr int FirstMenuReport = 10000;

/// A closed group's heading stands for records that nobody sees.
static bool IsOnHeading(const TFGridList &list)
{
    return list.GL()->Model()->IsHeading(list.GL()->currentIndex());
}

TFDBChild::TFDBChild(const QString &name, int sysId, TPersistentDataSetBrowseShell *shell)
    : TFChild(name), FGrid(new TFGridList(this)), FTasks(new TFLP_Default)
{
    SetClient(FGrid);
    FGrid->SetCheckMarks(true);
    FGrid->GL()->installEventFilter(this);
    connect(FGrid->GL(), &QAbstractItemView::doubleClicked, this, [this] { Activate(); });
    AddRecordCommands();
    AddInformationCommands();
    BuildBin();

    FTasks->AddTaskButtons(
        {Standard(gtEditorProperties), Standard(vprNew), Standard(vptEdit), Standard(vptDelete), Standard(vptPrint)});
    AddSlide(FTasks, QStringLiteral("Zadania i szczegóły"));
    SetSidePanelVisible(false);
    PresenterItems().AddReport({.Caption = QStringLiteral("Raport pozycji w bieżącym widoku"),
                                .Number = 0,
                                .Description = QStringLiteral("Domyślny raport danych"),
                                .Default = true});
    PresenterItems().OnExecuteItem = [this](int number, TPrintKind kind) {
        // The others may be of one record.
        const bool isOfList = number == 0 || number >= FirstMenuReport;
        if (!isOfList && IsOnHeading(ListInFront()))
            return DBScreenApp->ShowWarning("Wybrany jest nagłówek grupy. Wskaż wiersz, którego ma dotyczyć wydruk.");
        if (!isOfList && FShell && FShell->CheckedRows().size() == 1) // those of several ask for them
            ListInFront().GoToMeant();
        if (!isOfList || !FShell || !FShell->IsActive() || FShell->IsEditing() || FGrid->OnRefresh)
            return PresentReport(number, kind);
        // A paper has its own order, and what colleagues have saved meanwhile. Behind it he goes on in what he sees.
        FShell->KeepPosition([&] {
            TRowView::KeepOrder(*FShell->GetDataSet(), false);
            FShell->ReopenKeepPosition();
            // The list shows them by now: what is marked there is printed.
            FShell->GetDataSet()->EnableControls();
            const auto still = qScopeGuard([this] { FShell->GetDataSet()->DisableControls(); });
            PresentReport(number, kind);
        });
    };
    EnablePresent(vptPrint);
    EnablePresent(vptPreview);
    EnablePresent(vptSendMail, ApplicationMailSender != nullptr);

    // Moving fast through a list changes the texts once.
    FStatusTimer.setSingleShot(true);
    FStatusTimer.callOnTimeout(this, [this] { ShowStatus(); });
    FollowStatusOf(*FGrid);

    SetDialogMode(dmClose);
    SetStoredId(name);
    SetSysId(sysId);
    SetShell(shell);
}

TFDBChild::~TFDBChild()
{
    delete FGrid; // while what it tells still finds the window
}

void TFDBChild::SetShell(TPersistentDataSetBrowseShell *shell)
{
    FShell = shell;
    FGrid->SetShell(shell);
    if (auto *const list = dynamic_cast<TClientDataSetBrowseShell *>(shell); list && list->LogId == 0)
        list->LogId = qMax(0, GetSysId());
}

IDBGUIViewer *TFDBChild::MainViewer()
{
    return FGrid;
}

TFGridList &TFDBChild::ListInFront() const
{
    auto *const list = dynamic_cast<TFGridList *>(const_cast<TFDBChild *>(this)->MainViewer());
    return list ? *list : *FGrid;
}

void TFDBChild::DragOver(const QPoint &point)
{
    const QWidget *const rows = FGrid->GL()->viewport();
    if (const QPoint place = rows->mapFromGlobal(point); rows->isVisible() && rows->rect().contains(place))
        FGrid->GL()->DragOverMoveRow(place);
}

void TFDBChild::UpdateCaption()
{
    TFChild::UpdateCaption();
    FTasks->SetTitle(windowIcon(), windowTitle());
}

// Commands

TActionCore *TFDBChild::AddAction(const TCommand &given, const QString &submenu)
{
    // What a command asks before it is on is a question about the record.
    TCommand command = given;
    if ((given.Enabled || given.ForOne) && !given.ForMany) {
        const std::function<bool()> enabled = given.Enabled ? given.Enabled : [] { return true; };
        command.Enabled = [=, this] { return !IsOnHeading(ListInFront()) && ListInFront().HoldsForMeant(enabled); };
        command.Execute = [=, this] {
            if (EndSearches(*this) && ListInFront().GoToMeant(!given.ForOne) && enabled())
                given.Execute();
        };
    }
    QMenu *menu = Menu(RecordMenu);
    if (submenu.isEmpty())
        return TFChild::AddAction(command, menu);
    const QList<QMenu *> menus = menu->findChildren<QMenu *>(QString(), Qt::FindDirectChildrenOnly);
    const auto known = std::find_if(menus.begin(), menus.end(), [&](QMenu *one) { return one->title() == submenu; });
    menu = known == menus.end() ? menu->addMenu(submenu) : *known;
    TActionCore *const action = TFChild::AddAction(command, menu);
    // A menu without a command for this user is not offered.
    const auto follow = [menu] {
        menu->menuAction()->setVisible(std::ranges::any_of(menu->actions(), &QAction::isVisible));
    };
    connect(action, &QAction::visibleChanged, menu, follow);
    follow();
    return action;
}

TActionCore *TFDBChild::AddStatement(const TCommand &command)
{
    if (!FStatements)
        AddSlide(FStatements = new TFLP_Zestawienia, QStringLiteral("Zestawienia"));
    TActionCore *const action = AddAction(command, QStringLiteral("Zestawienia"));
    FStatements->AddStatementButtons({action});
    return action;
}

void TFDBChild::AddRecordCommands()
{
    // The records' own menu stands before those of the window.
    QMenu *const menu = Menu(RecordMenu);
    menuBar()->insertMenu(Menu(QStringLiteral("&Edycja"))->menuAction(), menu);
    Fill(menu, {Standard(vprNew), Standard(vptEdit), Standard(vptDelete)});
    AddAction({.Caption = "Przywróć ten rekord ",
               .Execute = [this] { RestoreSelected(); },
               .Icon = "edit-undo",
               .Visible = [this] { return IsShowingDeleted(); },
               .Enabled = [this] { return FGrid->HasData(); }});
    AddAction({.Caption = "Pokaż usunięte elementy",
               .Execute = [this] { ShowDeleted(!IsShowingDeleted()); },
               .Icon = "user-trash",
               .Visible = [this] { return CanShowDeleted(); },
               .Checked = [this] { return IsShowingDeleted(); }});
    Fill(menu, {nullptr});
}

void TFDBChild::AddInformationCommands()
{
    QMenu *const menu = Menu(QStringLiteral("&Widok"));
    const auto add = [&](const TCommand &command) { TFChild::AddAction(command, menu); };
    const auto hasShell = [this] { return FShell != nullptr; };
    menu->addSeparator();
    menu->addActions(FGrid->GroupActions());
    menu->addSeparator();
    add({.Caption = "Pokaż ustawienia filtracji....",
         .Execute =
             [this] {
                 DBScreenApp->ShowText(QStringLiteral("Ustawienia filtracji dla: ") + windowTitle(),
                                       FShell->GetFilterCaption());
             },
         .Visible = hasShell});
    add({.Caption = "Pokaż polecenie SQL",
         .Execute = [this] { DBScreenApp->ShowText("Polecenie SQL", FormatSelectSQL(FShell->GetSQL())); },
         .Visible = hasShell});
    add({.Caption = "Dodatkowe informacje",
         .Execute = [this] { OpenExternalInfo(); },
         .Visible = [] { return !ExternalInfoURL().isEmpty(); }});
    add({.Caption = "Dodaj notatkę do logu",
         .Execute = [this] { AddNoteToLog(); },
         .Visible = [] { return EventLog != nullptr; }});
    add({.Caption = "Pokaż LOG systemowy dla tej pozycji",
         .Execute = [this] { EventLog->ShowLog(GetSysId(), FShell->FieldByName("GUID")->AsString()); },
         .Icon = "view-history",
         .Visible = [this] { return EventLog && FShell && FShell->FindField("GUID"); },
         .Enabled = [this] { return FShell->HasRecords(); }});
    add({.Caption = "Pomoc",
         .Key = "F1",
         .Execute = [this] { OpenHelpWikiPage(GetStoredId()); },
         .Icon = "help-contents",
         .Visible = [] { return !HelpServer.isEmpty(); }});
    FGrid->GL()->BeforeExport = [this] {
        if (EventLog)
            EventLog->WriteText(GetSysId(), 120, QStringLiteral("Export danych z kartoteki"),
                                FShell ? FShell->GetMainTableName() : QString(), QStringLiteral("Export"));
    };
}

QString TFDBChild::ExternalInfoKey() const
{
    return FShell ? FShell->KeyValueAsString() : QString();
}

/// The company's address for more about a record, with the session, the place and the record's key in its gaps.
void TFDBChild::OpenExternalInfo()
{
    QString address = ExternalInfoURL();
    for (const QString &value :
         {User ? User->GetSessionGUID() : QString(), QString::number(GetSysId()), ExternalInfoKey()})
        if (const int gap = address.indexOf(QLatin1String("%s")); gap >= 0)
            address.replace(gap, 2, QString::fromLatin1(QUrl::toPercentEncoding(value)));
    const QString scheme = QUrl(address).scheme();
    if (scheme == QLatin1String("https") || scheme == QLatin1String("http"))
        DBScreenApp->ShellOpen(address);
    else
        DBScreenApp->ShowInfo(QStringLiteral("Opcja niedostępna w tej wersji."));
}

void TFDBChild::AddNoteToLog()
{
    QString note;
    if (!DBScreenApp->EditMemo(note, QStringLiteral("Wprowadź notatkę do log-u")) || note.isEmpty())
        return;
    const bool open = FShell && FShell->IsActive();
    EventLog->WriteText(GetSysId(), 9, note, open ? FShell->GetMainTableName() : QString(),
                        open ? FShell->KeyValueAsString() : QStringLiteral("Notatka"));
}

/// The place that edits these records; null for a list without one.
IDBPlacesPersistant *TFDBChild::Place() const
{
    IDBPlacesPersistant *const place = TPlaces::Find(GetSysId());
    return place && place->HasCard() ? place : nullptr;
}

void TFDBChild::DoNew()
{
    Place()->ModifyItem({}, omNew);
}

void TFDBChild::DoEdit()
{
    if (Place()->ModifyItem(FShell->KeyValue(), omEdit) && FListener)
        FListener->RefreshListener(); // the card may have changed them too
}

void TFDBChild::DoDelete()
{
    if (FShell && !FShell->DeletedFieldName.isEmpty())
        DeleteSelected();
    else
        DeleteForGood();
}

/// One after another, until one of them may not go: that one stays ticked, with those behind it.
void TFDBChild::DeleteForGood()
{
    for (const QVariant &key : AskWhatToDelete(false))
        if (!Place()->DeleteConfirmed(key))
            return;
}

namespace {

/// Hears which records of a place were saved last.
struct TLastSaved : IPlacesActor
{
    explicit TLastSaved(int sysId) : SysId(sysId) {}
    void Notify(const QString &message, const QVariant &place, const QVariant &keys) override
    {
        if (message == RECORDSCHANGED && place == SysId && !keys.toList().isEmpty())
            Keys = keys.toList();
    }

    /// Some records have parts in the same table that no list shows: the last that this one does, if there is any.
    QVariant ToShow(TPersistentDataSetShell &list) const
    {
        const auto shown =
            std::find_if(Keys.rbegin(), Keys.rend(), [&](const QVariant &key) { return list.LocateKey(key); });
        return shown != Keys.rend() ? *shown : Keys.value(Keys.size() - 1);
    }

    const int SysId;
    QVariantList Keys;
};

} // namespace

/// However a window makes its records, nobody is to look in vain for the one he has just saved.
void TFDBChild::ExecutePresent(TGUIPresentType type)
{
    if (type == vptEdit && !ListInFront().GoToMeant())
        return;
    const QPointer<TFDBChild> self = this;
    TEData::TOpener opener{*this, FShell};
    do {
        if (const auto next = std::exchange(opener.Next, {})) {
            type = next->isNull() ? vprNew : vptEdit;
            if (!next->isNull() && !FShell->LocateKey(*next))
                return;
        }
        TLastSaved saved(GetSysId());
        const QScopedValueRollback opens(TEData::Opener, &opener);
        TFChild::ExecutePresent(type);
        if (self && FShell && (type == vprNew || type == vptEdit))
            FGrid->ShowSaved(type == vprNew && GoesToSaved ? saved.ToShow(*FShell) : QVariant());
    } while (self && opener.Next);
}

/// Somebody knows how.
bool TFDBChild::CanPresent(TGUIPresentType type) const
{
    if (IsSwitchedOff(type))
        return false;
    if (type == vptDelete && FShell && !FShell->DeletedFieldName.isEmpty())
        return true;
    return Place() && (type == vprNew || type == vptEdit || (type == vptDelete && Place()->CanDelete()));
}

bool TFDBChild::GetPresentVisible(TGUIPresentType type) const
{
    static const QHash<TGUIPresentType, int> levels = {{vprNew, rlCreate}, {vptEdit, rlView}, {vptDelete, rlDelete}};
    const bool allowed = !User || !FShell || FShell->RightName.isEmpty() || !levels.contains(type) ||
                         User->GetLevel(FShell->RightName) >= levels[type];
    return allowed && (CanPresent(type) || TFChild::GetPresentVisible(type));
}

bool TFDBChild::GetPresentEnabled(TGUIPresentType type) const
{
    const bool needsRow =
        type == vptEdit || type == vptDelete || type == vptPrint || type == vptPreview || type == vptSendMail;
    const bool changes = type == vprNew || type == vptDelete;
    return (CanPresent(type) || TFChild::GetPresentEnabled(type)) && !(needsRow && !FGrid->HasData()) &&
           !(changes && IsShowingDeleted()) && !(type == vptEdit && IsOnHeading(ListInFront()));
}

// Parts that a window may have

void TFDBChild::SetViews(const QStringList &names)
{
    FViews = NewDropDownList();
    FViews->setObjectName("Views");
    FViews->addItems(names);
    FViews->setToolTip(QStringLiteral("Widok"));
    FViews->setFocusPolicy(Qt::TabFocus);
    QAction *const first = ToolBar()->actions().value(0);
    ToolBar()->insertWidget(first, FViews);
    ToolBar()->insertSeparator(first);
    connect(FViews, &QComboBox::activated, this, [this](int view) {
        FShell->SetOpenParam(view, true);
        FocusView();
    });
}

void TFDBChild::OfferPreferences(TUpodobania &preferences)
{
    TFChild::AddAction({.Caption = "Upodobania...",
                        .Execute =
                            [&preferences] {
                                if (preferences.Edit() && ProfileStore)
                                    ProfileStore->SaveStored(preferences);
                            },
                        .Icon = "configure"},
                       Menu("&Widok"));
}

namespace {

/// What belongs to a record may have been saved with it, or by a command of its own.
class TDetailsListener : public TBxMasterDataListener, IPlacesActor
{
public:
    TDetailsListener(TFDBChild &list, TDataSource *master, const QString &keyField)
        : TBxMasterDataListener(&list, master, keyField), FList(list)
    {
    }

private:
    void Notify(const QString &message, const QVariant &place, const QVariant &keys) override
    {
        if (message == RECORDSCHANGED && place == FList.GetSysId() && keys.toStringList().contains(KeyValue()))
            RefreshSoon();
    }

    const TFDBChild &FList;
};

} // namespace

/// The keyboard may still be there when he types the next record's name.
void TFDBChild::AddDetail(QWidget *detail, const QString &caption)
{
    TFChild::AddDetail(detail, caption);
    for (TViewSearch *const search : detail->findChildren<TViewSearch *>())
        search->OnMissed = [this, search](const QString &text) {
            search->End();
            FGrid->GL()->setFocus();
            for (const QChar sign : text) // he goes on with the word
                FGrid->GL()->Search().Type(sign);
            return true;
        };
}

TFGridList *TFDBChild::AddDetail(TDBAppShellModify &shell, const QString &caption)
{
    if (!FListener)
        FListener = new TDetailsListener(*this, FGrid->DS(), FShell->KeyFieldName);
    auto *const list = new TFDetailList(shell);
    list->SetStoredId(GetStoredId() + QLatin1Char('_') + caption);
    FDetailLists += list;
    AddDetail(list, caption);
    FListener->AddListenerFrame(list);
    return list;
}

// Keys and clicks

void TFDBChild::Activate()
{
    if (!FGrid->HasData() || FGrid->GL()->ToggleGroup())
        return;
    if (!IsModal() || FDialogMode == dmClose)
        ExecutePresent(vptEdit);
    else if (CanAccept())
        CloseWith(mrOk);
}

/// Who ticks some and then goes to one more means that one, too, unless he has forgotten the ticks.
static bool TakesPointed(const TFGridList &list)
{
    TPersistentDataSetShell &rows = *list.Shell();
    if (!list.IsBesideTicked())
        return true;
    const QList<int> ticked = rows.CheckedRows();
    const TModalResult answer = DBScreenApp->MessageBoxKind(
        "Zaznaczone są inne pozycje niż wskazana. Czy wybrać je razem z nią?",
        "Tak, razem:\n" + NamesInLines(ticked.size(), [&](qsizetype i) { return list.RowName(ticked[i]); }) +
            "\n\nNie, tylko wskazaną:\n" + list.RowName(rows.GetDataSet()->RecNo() - 1),
        mkYesNoCancel);
    if (answer == mrCancel)
        return false;
    if (answer == mrNo)
        rows.UncheckAll();
    rows.CheckCurrent();
    return true;
}

bool TFDBChild::CanAccept()
{
    if (FDialogMode != dmClose && !EndSearches(*this))
        return false;
    if (FDialogMode != dmChoose || !IsOnHeading(*FGrid))
        return !FTakesSeveral || TakesPointed(*FGrid);
    DBScreenApp->ShowInfo("Wybrany jest nagłówek grupy. Wskaż wiersz.");
    FGrid->setFocus(); // there he looks for it
    return false;
}

bool TFDBChild::eventFilter(QObject *watched, QEvent *event)
{
    if (watched != FGrid->GL() || !FGrid->GL()->IsOpenedBy(*event))
        return TFChild::eventFilter(watched, event);
    Activate();
    return true;
}

// The recycle bin

void TFDBChild::BuildBin()
{
    FBin = new QFrame;
    FBinIcon = new QLabel;
    FBinText = new QLabel;
    auto *const back = new QToolButton;
    back->setText(QStringLiteral("<<  Powróć do przeglądarki"));
    back->setAutoRaise(true);
    connect(back, &QToolButton::clicked, this, [this] { ShowDeleted(false); });
    auto *const row = new QHBoxLayout(FBin);
    row->addWidget(FBinIcon);
    row->addWidget(FBinText, 1);
    row->addWidget(back);
    FBin->setAutoFillBackground(true);
    FBin->setBackgroundRole(QPalette::Midlight);
    SetBanner(FBin);
}

bool TFDBChild::CanShowDeleted() const
{
    return FShell && !FBeginChoice && !FShell->DeletedFieldName.isEmpty() && GetPresentVisible(vptDelete);
}

TCommand TFDBChild::ForCurrent(TCommand command) const
{
    command.Enabled = [this] { return FShell->HasRecords() && !IsShowingDeleted(); };
    return command;
}

TCommand TFDBChild::ForChosen(TCommand command) const
{
    command = ForCurrent(command);
    command.ForMany = true;
    return command;
}

bool TFDBChild::IsShowingDeleted() const
{
    return FShell && FShell->ShowDeleted;
}

void TFDBChild::ShowDeleted(bool deleted)
{
    if (!CanShowDeleted() || deleted == IsShowingDeleted())
        return;
    FShell->ShowDeleted = deleted;
    const auto update = qScopeGuard([this] { UpdateBin(); });
    FShell->Reopen();
}

void TFDBChild::UpdateBin()
{
    const bool empty = !FGrid->HasData();
    const int size = fontMetrics().height() * 2;
    const QIcon icon = QIcon::fromTheme(empty ? QStringLiteral("user-trash") : QStringLiteral("user-trash-full"));
    FBinIcon->setPixmap(icon.pixmap(size, size));
    FBinText->setText(empty ? QStringLiteral("Kosz jest pusty ...")
                            : QStringLiteral("Kosz - Usunięte elementy...\n") + windowTitle());
    FBin->setVisible(IsShowingDeleted());
}

void TFDBChild::MarkDeleted(const QVariantList &records, bool deleted)
{
    // They belong to the other list now; after a failure, some of them.
    const auto refresh = qScopeGuard([this] {
        TApplication::Safely(
            [this] { FShell->TimeFieldName.isEmpty() ? FShell->CloseReopenKeepPosition() : FShell->RefreshChanged(); });
    });
    FShell->MarkRowsDeleted(records, deleted, true);
}

QVariantList TFDBChild::AskWhatToDelete(const TFGridList &list, bool defaultYes)
{
    return list.AskAboutChosen("Czy chcesz usunąć tę pozycję?",
                               "Liczba pozycji do usunięcia: %1.\nCzy napewno chcesz usunąć te pozycje?", defaultYes);
}

bool TFDBChild::DeleteSelected()
{
    const QVariantList records = IsShowingDeleted() ? QVariantList() : AskWhatToDelete(true);
    if (!records.isEmpty())
        MarkDeleted(records, true);
    return !records.isEmpty();
}

void TFDBChild::RestoreSelected()
{
    if (!IsShowingDeleted() || !FShell->HasRecords())
        return;
    MarkDeleted(FShell->ChosenKeys(), false);
    UpdateBin();
}

// Reports

void TFDBChild::PresentReport(int number, TPrintKind kind)
{
    if (number == 0)
        FGrid->PrintDataSet(windowTitle(), kind, FViews ? FViews->currentText() : QString());
    else if (number >= FirstMenuReport)
        PresentRep->PresentList(GetSysMenuScenario(number), FShell, kind);
}

void TFDBChild::LoadSysMenuReports(const QString &placeGUID)
{
    if (PresentRep)
        AddSysMenuReports(PresenterItems(), placeGUID, FirstMenuReport);
}

QString TFDBChild::GetSysMenuScenario(int number)
{
    return ::GetSysMenuScenario(number - FirstMenuReport);
}

// Coming and going

void TFDBChild::LoadStoredProps()
{
    TFChild::LoadStoredProps();
    FGrid->SetStoredId(GetStoredId());
    FGrid->LoadLayout();
    for (TFGridList *const list : FDetailLists)
        list->LoadLayout();
    if (FViews && !FBeginChoice) {
        FViews->setCurrentIndex(PropsContainer.ItemByName(QStringLiteral("Views"))->IndexA);
        FShell->SetOpenParam(FViews->currentIndex(), FShell->IsActive());
    } else if (FViews) {
        FViews->setCurrentIndex(FShell->GetOpenParam());
    }
}

void TFDBChild::SaveStoredProps()
{
    FGrid->SaveLayout();
    for (TFGridList *const list : FDetailLists)
        list->SaveLayout();
    if (FViews)
        PropsContainer.ItemByName(QStringLiteral("Views"))->IndexA = FViews->currentIndex();
    TFChild::SaveStoredProps();
}

void TFDBChild::MergedApplied()
{
    TFChild::MergedApplied();
    Menu("&Plik")->menuAction()->setVisible(false); // all of it stands among the records' commands
}

bool TFDBChild::HasChanges() const
{
    return FShell && FShell->IsActive() && (FShell->IsEditing() || FShell->GetChangeCount() > 0);
}

void TFDBChild::InitView()
{
    TFChild::InitView();
    if (!FShell || FShell->IsActive())
        return ComeBack();
    // Should it fail, the list says what to do; the reason is shown by whoever shows errors.
    FGrid->GL()->SetInactiveText(QStringLiteral("Lista nie jest jeszcze odczytana. Klawisz F5 próbuje ponownie."));
    FShell->OpenIfClosed();
    FShell->First();
    if (TDataSetModel &rows = *FGrid->GL()->Model(); rows.HasLevels()) {
        rows.SetOpenLevels(0);
        FGrid->GL()->setCurrentIndex(rows.index(0, 0));
        if (!FShell->GetDataSet()->IsComplete()) // branches come with the other rows
            connect(
                &rows, &QAbstractItemModel::layoutChanged, this, [&rows] { rows.SetOpenLevels(0); },
                Qt::SingleShotConnection);
    }
}

/// Whoever comes back to a list takes it for what the company knows.
void TFDBChild::ComeBack()
{
    if (!FShell || FGrid->OnRefresh)
        return;
    const TGridList &grid = *FGrid->GL();
    const int lines = grid.Model()->rowCount(), height = grid.viewport()->height();
    QList<int> inSight;
    for (int line = grid.rowAt(0); line >= 0 && line < lines && grid.rowViewportPosition(line) < height; ++line)
        if (const int row = grid.Model()->PlaceOf(grid.Model()->index(line, 0)); row >= 0)
            inSight += row;
    FShell->ReadNews(inSight);
    ReadBeside();
}

void TFDBChild::ReadBeside()
{
    for (auto *const details : findChildren<TBxMasterDataListener *>(Qt::FindDirectChildrenOnly))
        details->RefreshSoon();
}

void TFDBChild::FocusView()
{
    FGrid->GL()->setFocus();
}

void TFDBChild::DeactivateView()
{
    if (Standard(gtEditorProperties)->isChecked())
        FGrid->ExecuteGUI(gtEditorProperties);
    TFChild::DeactivateView();
}

/// Named views stand beside the list; the menu leads there.
void TFDBChild::AddViews(TFLP_Filters &views)
{
    static const QString caption = QStringLiteral("Widoki filtrowane...");
    AddSlide(&views, caption);
    QMenu *const menu = Menu(QStringLiteral("&Widok"));
    menu->addSeparator();
    TFChild::AddAction({.Caption = caption,
                        .Execute =
                            [this] {
                                SetSidePanelVisible(true);
                                Slides()->ActivateSlide(caption);
                            },
                        .Icon = "view-filter"},
                       menu);
    TFChild::AddAction({.Caption = "Zapisz widok jako...",
                        .Execute = [&views] { views.SaveAs(); },
                        .Icon = "document-save-as",
                        .Visible = [] { return ProfileStore != nullptr; }},
                       menu);
}

void TFDBChild::showEvent(QShowEvent *event)
{
    if (!FMenuGiven) {
        FMenuGiven = true;
        Fill(Menu(RecordMenu), {nullptr, Standard(vptPrint), Standard(vptPreview), Standard(vptSendMail)});
        FGrid->AddMenuActions(Menu(RecordMenu)->actions());
        Fill(Menu(RecordMenu), {Standard(gtExport)}); // the list's own menu has it already
        if (TFilterConteners *const filters = FShell ? FShell->GetFilters() : nullptr) {
            filters->CoreID = GetSysId();
            AddViews(*new TFLP_Filters(*FShell, *FGrid));
        }
    }
    TFChild::showEvent(event);
    if (FBeginChoice && !event->spontaneous())
        TApplication::Safely(FBeginChoice);
    ShowStatus();
}

void TFDBChild::FollowStatusOf(TFGridList &list)
{
    const auto later = [this] { FStatusTimer.start(50); };
    connect(list.DS(), &TDataSource::StateChange, this, later);
    connect(list.DS(), &TDataSource::DataChange, this, later);
    connect(list.GL()->selectionModel(), &QItemSelectionModel::selectionChanged, this, later);
    connect(list.GL()->Model(), &TDataSetModel::Notified, this, later); // of ticks
}

void TFDBChild::ShowStatus()
{
    const TTelling telling;
    const TFGridList &list = ListInFront();
    const int marked = list.Shell() ? int(list.Shell()->MarkedRows().size()) : 0; // as commands will take them
    const TDataSet *const dataSet = list.GetDataSet();
    const std::vector<int> order = list.GL()->Model()->Order(); // a tree or groups
    const auto line = order.empty() ? order.end() : std::ranges::find(order, dataSet->RecNo() - 1);
    const TDataSetTexts texts =
        GetDataSetStateTexts(dataSet, false, marked, line == order.end() ? 0 : int(line - order.begin()) + 1);
    SetStatusText(spPosition, texts.Count);
    SetStatusText(spState, texts.State);
    SetStatusText(spInfo, texts.Filter);
}

void TFDBChild::SetDialogMode(TDialogMode mode)
{
    static const char *const captions[] = {"Zamknij", "Wybierz", "OK"};
    FDialogMode = mode;
    if (mode == dmChoose && !FTakesSeveral)
        FGrid->SetCheckMarks(false);
    ButtonOk()->setText(QString::fromUtf8(captions[mode]));
    ButtonCancel()->setVisible(mode == dmChoose);
    // A hidden button has no key.
    ButtonOk()->setShortcut(QKeySequence(mode == dmChoose ? "Ctrl+F10" : "Esc"));
}

void TFDBChild::MakeChooser(const std::function<void()> &begin, bool several)
{
    FBeginChoice = begin;
    FTakesSeveral = several;
    SetStoredId(GetStoredId() + "_Wybor");
}

int ShowDBChildModal(TFDBChild &window, TFDBChild::TDialogMode mode, const QString &captionSuffix)
{
    window.SetDialogMode(mode);
    window.SetCaptionSuffix(captionSuffix);
    return window.ShowModal();
}
