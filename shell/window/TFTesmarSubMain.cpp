#include "TFTesmarSubMain.h"

#include <QMenuBar>

#include "framework/forms/TFChild.h"
#include "framework/props/IUser.h"
#include "platform/forms/TApplication.h"
#include "shell/login/TDMain.h"
#include "shell/places/AreaCommands.h"
#include "shell/places/SysIds.h"
#include "shell/start/TDVerolan.h"
#include "shell/user/TIUser60.h"

#include "TCurtains.h"
#include "TFAbout.h"
#include "TNavigationPane.h"

using namespace std::chrono_literals;

TModule<TFTesmarSubMain> FTesmarSubMain;

static const char *const Maximized = "Windows/TFTesmarSubMain/Maximized";

/// Of a right that changes the window only when it has been given.
static std::optional<int> GivenLevel(const QString &right)
{
    return User->HasPlace(right) ? std::optional(User->GetLevelNoAdmin(right)) : std::nullopt;
}

/// Who is to see nothing but the foreman's desk.
static bool IsOnlyForeman()
{
    return GivenLevel("Tesmar_Mistrzowka") > rlNone;
}

static bool IsOffered(int sysId)
{
    return IsNodeVisible(sysId) && (sysId == siMistrzowka || !IsOnlyForeman());
}

static bool IsPaneTakenAway()
{
    return IsOnlyForeman() || GivenLevel("Tesmar_NoHideLeftPanel") == rlNone;
}

bool TFTesmarSubMain::MaySwitchSidePanel() const
{
    return !IsOnlyForeman() && GivenLevel("Tesmar_NoHideLeftPanel").value_or(rlView) == rlView;
}

TFTesmarSubMain::TFTesmarSubMain()
    : TParentAppForm(QStringLiteral("TFTesmarSubMain")), FLMP(new TNavigationPane), FPage(new QLabel),
      FUser(new QToolButton)
{
    BuildMenus();
    BuildCorners();
    BuildPage();
    AppTree = AppCenter;
    AppCenter->Open = [this](int sysId) { OpenSysId(sysId); };

    connect(&FIdle, &TIdleLock::Idle, this, &TFTesmarSubMain::Lock);
    FPing.callOnTimeout(this, [this] {
        if (DMain->Connection.Busy())
            return;
        FPing.stop(); // it may ask the user to log in again
        const auto goOn = qScopeGuard([this] { FPing.start(); });
        DMain->JConnection.KeepSession();
    });
    FPing.start(30s);

    UpdateCaption();
    RightsChanged();
    QSettings().value(QString::fromLatin1(Maximized), true).toBool() ? showMaximized() : show();
    GoHome();
}

TFTesmarSubMain::~TFTesmarSubMain()
{
    AppTree = nullptr;
    AppCenter->Open = nullptr;
}

void TFTesmarSubMain::UpdateCaption()
{
    setWindowTitle(QStringLiteral("(%1)  %2").arg(DMain->DatabaseName(), AppSupport->GetTitle()));
}

// What it consists of

/// A hasty Enter loses nobody's work.
static bool WantsToEnd()
{
    QStringList unsaved;
    for (const QWidget *const widget : QApplication::allWidgets())
        if (const auto *const window = qobject_cast<const TPersistForm *>(widget); window && window->HasChanges())
            unsaved += window->windowTitle();
    const QString question = "Czy chcesz zakończyć aplikację?";
    return unsaved.isEmpty() ? DBScreenApp->AskYesNo(question)
                             : DBScreenApp->AskYesNo(
                                   question + "\nNiezapisane zmiany zostaną utracone:\n" + unsaved.join(u'\n'), false);
}

void TFTesmarSubMain::BuildMenus()
{
    QMenu *const system = Menu("&System");
    AddAction(
        {.Caption = "Strona główna aplikacji", .Key = "Alt+Home", .Execute = [this] { GoHome(); }, .Icon = "go-home"},
        system);
    system->addSeparator();
    FUser->addAction(AddAction({.Caption = "Zablokuj aplikację",
                                .Key = "Ctrl+Alt+L",
                                .Execute = [this] { Lock(); },
                                .Icon = "system-lock-screen"},
                               system));
    FUser->addAction(AddAction(
        {.Caption = "Przelogowanie użytkownika", .Execute = [this] { ReLogin(); }, .Icon = "system-switch-user"},
        system));
    FUser->addAction(AddAction(
        {.Caption = "Zmiana hasła", .Execute = [] { DMain->JConnection.ChangePassword(); }, .Icon = "password-copy"},
        system));
    system->addSeparator();
    AddAction({.Caption = "Zam&knij",
               .Key = "Alt+F4",
               .Execute =
                   [this] {
                       if (WantsToEnd())
                           close();
                   },
               .Icon = "application-exit"},
              system);
    BuildAreaMenus();

    QMenu *const options = Menu("&Opcje");
    SetLastMenu(options);
    TIUser60 &user = DMain->LoggedInUser();
    QMenu *const administrator = options->addMenu(QStringLiteral("Administrator"));
    AddAction({.Caption = "Włącz tryb administratora",
               .Key = "Ctrl+Alt+Home",
               .Execute = [&user] { user.EnterAdminMode(); },
               .Icon = "security-high",
               .Enabled = [&user] { return !user.IsAdminModeActive(); }},
              administrator);
    AddAction({.Caption = "Włącz tryb autoryzacji",
               .Execute = [&user] { user.EnterAuthorizationMode(); },
               .Enabled = [&user] { return !user.HasModes(); }},
              administrator);
    AddAction({.Caption = "Wyłącz tryb administratora i autoryzacji",
               .Execute = [&user] { user.LeaveModes(); },
               .Enabled = [&user] { return user.HasModes(); }},
              administrator);
    AddAction({.Caption = "Odśwież uprawnienia", .Execute = [] { DVerolan->RefreshModel(); }, .Icon = "view-refresh"},
              options);
    options->addSeparator();
    AddAction({.Caption = "Pokaż panel wyboru",
               .Execute = [this] { SetSidePanelVisible(!IsSidePanelVisible()); },
               .Icon = "view-sidetree",
               .Enabled = [this] { return MaySwitchSidePanel(); },
               .Checked = [this] { return IsSidePanelVisible(); }},
              options);
    AddAction({.Caption = "Czasowe chowanie panela wyboru",
               .Execute = [this] { FLMP->SetUseTimerLP(!FLMP->GetUseTimerLP()); },
               .Checked = [this] { return FLMP->GetUseTimerLP(); }},
              options);
    AddAction({.Caption = "Aktywacja panela na ruch myszy",
               .Execute = [this] { FLMP->SetActivateOnMouseMoveLP(!FLMP->GetActivateOnMouseMoveLP()); },
               .Enabled = [this] { return FLMP->GetUseTimerLP(); },
               .Checked = [this] { return FLMP->GetActivateOnMouseMoveLP(); }},
              options);
    AddAction({.Caption = "O Systemie...", .Execute = [] { TFAbout().exec(); }, .Icon = "help-about"}, Menu("Pomo&c"));
}

/// A menu for each area, in the order of TAppMenu. Their keys are none that the menus of lists have.
void TFTesmarSubMain::BuildAreaMenus()
{
    for (const char *const area : {"Ew&idencja", "Słow&niki", "CR&M", "Prod&ukcja", "Na&rzędzia"})
        FAreaMenus += Menu(QString::fromUtf8(area));
}

/// The one of that caption within the menu, or the menu itself.
static QMenu &GroupMenu(QMenu &menu, const QString &caption)
{
    if (caption.isEmpty())
        return menu;
    for (QMenu *const group : menu.findChildren<QMenu *>(QString(), Qt::FindDirectChildrenOnly))
        if (group->title() == caption)
            return *group;
    return *menu.addMenu(caption);
}

void TFTesmarSubMain::FillAreaMenus()
{
    for (QMenu *const menu : FAreaMenus) {
        qDeleteAll(menu->findChildren<QMenu *>(QString(), Qt::FindDirectChildrenOnly));
        menu->clear();
    }
    for (const TAppNode &node : AppCenter->Nodes())
        if (node.Menu != amNone && IsOffered(node.SysId))
            GroupMenu(*FAreaMenus[node.Menu - 1], node.Group)
                .addAction(QIcon::fromTheme(node.Icon), node.Caption, this,
                           [sysId = node.SysId] { AppCenter->ExecuteSysId(sysId); });
    for (const TAreaCommands *const commands : TAreaCommands::All())
        commands->Fill(*FAreaMenus[commands->Menu - 1]);
    for (QMenu *const menu : FAreaMenus)
        menu->menuAction()->setVisible(!menu->isEmpty());
}

/// The way back on the left of the menus, the user on the right.
void TFTesmarSubMain::BuildCorners()
{
    auto *const way = new QWidget;
    auto *const buttons = new QHBoxLayout(way);
    buttons->setContentsMargins(0, 0, 0, 0);
    buttons->setSpacing(0);
    const auto add = [&](const TCommand &command, bool back) {
        auto *const button = new QToolButton;
        button->setDefaultAction(AddAction(command));
        auto *const places = new QMenu(button);
        SetHistoryMenu(places, back);
        button->setMenu(places);
        buttons->addWidget(button);
        return button;
    };
    QToolButton *const back = add({.Caption = "Poprzednie",
                                   .Key = "Alt+Left",
                                   .Execute = [this] { HistoryBack(); },
                                   .Icon = "go-previous",
                                   .Enabled = [this] { return History().CanBack(); }},
                                  true);
    QToolButton *const forward = add({.Caption = "Następne",
                                      .Key = "Alt+Right",
                                      .Execute = [this] { HistoryForward(); },
                                      .Icon = "go-next",
                                      .Enabled = [this] { return History().CanForward(); }},
                                     false);
    FUser->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    FUser->setPopupMode(QToolButton::InstantPopup);
    for (QToolButton *const button : {back, forward, FUser}) {
        button->setAutoRaise(true);
        button->setFocusPolicy(Qt::NoFocus);
        button->setIconSize(QSize(1, 1) * fontMetrics().height());
    }
    menuBar()->setCornerWidget(way, Qt::TopLeftCorner);
    menuBar()->setCornerWidget(FUser, Qt::TopRightCorner);
}

void TFTesmarSubMain::BuildPage()
{
    FPage->setAlignment(Qt::AlignCenter);
    FPage->setWordWrap(true);
    FPage->setText(QStringLiteral("Nie masz jeszcze uprawnień do żadnej części systemu.\nNada je administrator."));
    ChildHost()->addWidget(FPage);

    auto *const central = new QWidget;
    auto *const row = new QHBoxLayout(central);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(0);
    row->addWidget(FLMP);
    row->addWidget(ChildHost(), 1);
    setCentralWidget(central);
    SetSidePanel(FLMP);
}

// Opening

void TFTesmarSubMain::OpenSysId(int sysId)
{
    const TAppNode *const node = AppCenter->Find(sysId);
    if (!node)
        return;
    if (node->NewWindow) {
        OpenChildForSysId(sysId);
    } else {
        History().Add(sysId);
        node->Execute();
    }
}

TFormMerge *TFTesmarSubMain::FindChildForSysId(int sysId)
{
    QPointer<TFormMerge> &window = FWindows[sysId];
    const TAppNode *const node = AppCenter->Find(sysId);
    if (!window && node && node->NewWindow) {
        window = node->NewWindow();
        window->SetSysId(sysId);
    }
    return window;
}

void TFTesmarSubMain::GoHome()
{
    if (IsOnlyForeman() && AppCenter->Find(siMistrzowka))
        return OpenSysId(siMistrzowka);
    for (const TAppNode &node : AppCenter->Nodes())
        if (node.InPane && node.NewWindow && IsOffered(node.SysId))
            return OpenSysId(node.SysId);
    ChildHost()->setCurrentWidget(FPage);
}

QWidget *TFTesmarSubMain::DockFor(int sysId)
{
    return FLMP->DockFor(sysId);
}

void TFTesmarSubMain::ChildSwitched()
{
    if (ActiveChild())
        FLMP->SetCurrent(ActiveChild()->GetSysId());
    ShowUser();
}

void TFTesmarSubMain::ShowUser()
{
    const bool lent = User->IsAdminModeActive() && !DMain->LoggedInUser().IsAdministrator();
    FUser->setText(User->GetFullName());
    FUser->setIcon(QIcon::fromTheme(lent ? QStringLiteral("security-high") : QStringLiteral("user-identity")));
    if (auto *const child = qobject_cast<TFChild *>(ActiveChild()))
        child->SetStatusText(TFChild::spUser,
                             (lent ? QStringLiteral("Tryb administratora: ") : QStringLiteral("Użytkownik: ")) +
                                 User->GetFullName());
}

// Who may do what

bool TFTesmarSubMain::Notify(const QString &message, const QVariant &p1, const QVariant &p2)
{
    if (message == USERCHANGED) {
        // The windows are arranged and filtered as the other one liked it.
        for (const int sysId : FWindows.keys())
            CloseWindow(sysId);
        History() = {};
        FLMP->LoadPreferences();
        GoHome();
    }
    return TParentAppForm::Notify(message, p1, p2);
}

void TFTesmarSubMain::RightsChanged()
{
    FLMP->Reload();
    FillAreaMenus();
    History().Keep(IsOffered);
    const bool wasTakenAway = std::exchange(FPaneTakenAway, IsPaneTakenAway());
    if (FPaneTakenAway || wasTakenAway)
        SetSidePanelVisible(!FPaneTakenAway);
    FIdle.SetMinutes(DVerolan->IdleLockMinutes());
    ShowUser();
    CloseForbidden();
}

/// Windows of places that the user may not open any more.
void TFTesmarSubMain::CloseForbidden()
{
    if (QApplication::activeModalWidget()) { // he may be editing what the window shows
        QTimer::singleShot(1s, this, &TFTesmarSubMain::CloseForbidden);
        return;
    }
    const int active = ActiveChild() ? ActiveChild()->GetSysId() : -1;
    for (const int sysId : FWindows.keys())
        if (!IsOffered(sysId))
            CloseWindow(sysId);
    if (active >= 0 && !ActiveChild())
        GoHome();
}

void TFTesmarSubMain::CloseWindow(int sysId)
{
    const QPointer<TFormMerge> window = FWindows.take(sysId);
    if (!window)
        return;
    if (window == ActiveChild())
        CloseChildren();
    delete window;
}

void TFTesmarSubMain::ReLogin()
{
    if (DBScreenApp->AskYesNo(
            QStringLiteral("Zalogowany użytkownik to: \n%1\nCzy przelogować użytkownika?").arg(User->GetFullName())) &&
        DVerolan->ReLogin(true))
        DBScreenApp->ShowInfo(QStringLiteral("Zmiana użytkownika powiodła się."));
}

void TFTesmarSubMain::Lock()
{
    if (std::exchange(FLocked, true))
        return;
    DMain->LoggedInUser().LeaveModes(); // what was lent was lent to the one who has gone
    // Nobody takes over what another one is editing.
    const bool allowOther = !QApplication::activeModalWidget();
    bool unlocked = false;
    {
        const TCurtains curtains("Aplikacja jest zablokowana");
        while (!unlocked && isVisible()) // the program may end meanwhile, as with the desktop session
            TApplication::Safely([&] { unlocked = DVerolan->ReLogin(allowOther); });
    }
    FLocked = false;
    if (unlocked)
        DBScreenApp->ShowInfo(QStringLiteral("Aplikacja została odblokowana."));
}

void TFTesmarSubMain::closeEvent(QCloseEvent *event)
{
    // Who ends the program in another way has said already that he means it.
    if (event->spontaneous() && !WantsToEnd()) {
        event->ignore();
        return;
    }
    CloseChildren();
    QSettings().setValue(QString::fromLatin1(Maximized), isMaximized());
    TParentAppForm::closeEvent(event);
}
