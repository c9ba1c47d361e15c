#include "TFTesmarSubMain.h"

#include "framework/props/IUser.h"
#include "platform/forms/TApplication.h"
#include "shell/login/TDMain.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "shell/start/TDVerolan.h"
#include "shell/user/TIUser60.h"

#include "TCurtains.h"
#include "TFAbout.h"

using namespace std::chrono_literals;

TModule<TFTesmarSubMain> FTesmarSubMain;

/// The level of a right that changes the window only when it has been given.
static std::optional<int> GivenLevel(const QString &right)
{
    return User->HasPlace(right) ? std::optional(User->GetLevelNoAdmin(right)) : std::nullopt;
}

/// Who is to see nothing but the foreman's desk.
static bool IsOnlyForeman()
{
    return GivenLevel("Tesmar_Mistrzowka") > rlNone;
}

bool TFTesmarSubMain::IsOffered(int sysId) const
{
    return IsNodeVisible(sysId) && (sysId == siMistrzowka || !IsOnlyForeman());
}

/// What the foreman's desk has opened is not offered elsewhere.
bool TFTesmarSubMain::MayStay(int sysId) const
{
    return FOnlyForeman && IsOnlyForeman() ? IsNodeVisible(sysId) : IsOffered(sysId);
}

int TFTesmarSubMain::HomePlace() const
{
    return IsOnlyForeman() ? siMistrzowka : siCRMHome;
}

static bool IsPaneTakenAway()
{
    return IsOnlyForeman() || GivenLevel("Tesmar_NoHideLeftPanel") == rlNone;
}

bool TFTesmarSubMain::MaySwitchSidePanel() const
{
    return !IsOnlyForeman() && GivenLevel("Tesmar_NoHideLeftPanel").value_or(rlView) == rlView;
}

TFTesmarSubMain::TFTesmarSubMain() : TMainWindow(QStringLiteral("TFTesmarSubMain"))
{
    BuildMenus();
    BuildCorners(FUserCommands);
    BuildPage();

    qApp->installEventFilter(this);
    connect(&FIdle, &TIdleLock::Idle, this, &TFTesmarSubMain::Lock);
    FPing.callOnTimeout(this, &TFTesmarSubMain::KeepSession);
    FPing.start(30s);

    UpdateCaption();
    RightsChanged();
    ShowAsLeft();
    GoHome();
}

/// The places whose lists the others show go next.
TFTesmarSubMain::~TFTesmarSubMain()
{
    for (TParentAppForm *const other : QList(All()))
        if (other != this && qobject_cast<TMainWindow *>(other))
            delete other;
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
    FUserCommands += AddAction({.Caption = "Zablokuj aplikację",
                                .Key = "Ctrl+Alt+L",
                                .Execute = [this] { Lock(); },
                                .Icon = "system-lock-screen"},
                               system);
    FEverywhere += FUserCommands.last();
    FUserCommands += AddAction(
        {.Caption = "Przelogowanie użytkownika", .Execute = [this] { ReLogin(); }, .Icon = "system-switch-user"},
        system);
    FUserCommands += AddAction(
        {.Caption = "Zmiana hasła", .Execute = [] { DMain->JConnection.ChangePassword(); }, .Icon = "password-copy"},
        system);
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
    FEverywhere += AddAction({.Caption = "Włącz tryb administratora",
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
    AddPaneCommands(*options);
    AddAction({.Caption = "O Systemie...", .Execute = [] { TFAbout().exec(); }, .Icon = "help-about"}, Menu("Pomo&c"));
}

void TFTesmarSubMain::RightsChanged()
{
    const bool wasTakenAway = std::exchange(FPaneTakenAway, IsPaneTakenAway());
    TMainWindow::RightsChanged();
    FOnlyForeman = IsOnlyForeman();
    if (FPaneTakenAway || wasTakenAway)
        SetSidePanelVisible(!FPaneTakenAway);
    FIdle.SetMinutes(DVerolan->IdleLockMinutes());
}

void TFTesmarSubMain::ReLogin()
{
    if (DBScreenApp->AskYesNo(
            QStringLiteral("Zalogowany użytkownik to: \n%1\nCzy przelogować użytkownika?").arg(User->GetFullName())) &&
        DVerolan->ReLogin(true, true))
        DBScreenApp->ShowInfo(QStringLiteral("Zmiana użytkownika powiodła się."));
}

void TFTesmarSubMain::Lock()
{
    if (TIdleLock::Locked)
        return;
    if (DMain->Connection.Busy()) { // nobody could be asked who he is before the server has answered
        QTimer::singleShot(1s, this, &TFTesmarSubMain::Lock);
        return;
    }
    // Nobody takes over what another one is editing.
    const bool allowOther = !QApplication::activeModalWidget();
    bool unlocked = false;
    // Until the notice at the end is read, too: its Enter must not answer something that has come up over it.
    const QScopedValueRollback locked(TIdleLock::Locked, true);
    {
        const TCurtains curtains("Aplikacja jest zablokowana");
        // What was lent was lent to the one who has gone.
        TApplication::Safely([] { DMain->LoggedInUser().LeaveModes(); });
        while (!unlocked && isVisible()) // the program may end meanwhile, as with the desktop session
            TApplication::Safely([&] {
                unlocked = DVerolan->ReLogin(allowOther);
                if (!unlocked)
                    EndWithoutSession();
            });
    }
    if (unlocked)
        DBScreenApp->ShowInfo(QStringLiteral("Aplikacja została odblokowana."));
}

/// The user's login may have been blocked, and in the middle of a card no colleague can go on for him.
void TFTesmarSubMain::EndWithoutSession()
{
    if (DMain->JConnection.HasSession() ||
        !DBScreenApp->AskYesNo(QStringLiteral("Serwer zakończył sesję: %1.\nCzy zakończyć program? Niezapisane zmiany "
                                              "przepadną.")
                                   .arg(User->GetFullName()),
                               false))
        return;
    hide();
    QCoreApplication::exit();
}

void TFTesmarSubMain::KeepSession()
{
    if (DMain->Connection.Busy())
        return;
    if (TIdleLock::Locked) { // he is being asked who he is
        DMain->JConnection.HasSession();
        return;
    }
    try {
        DMain->JConnection.KeepSession();
    } catch (const ESessionEnded &) {
        Lock();
    }
}

/// The menu hears its keys in this window alone. A clerk may also leave his desk in the middle of an invoice, whose
/// dialog takes the keys of all other windows away, or work in the second main window.
bool TFTesmarSubMain::eventFilter(QObject *, QEvent *event)
{
    if (event->type() != QEvent::KeyPress || TIdleLock::Locked)
        return false;
    const QKeySequence keys(static_cast<QKeyEvent *>(event)->keyCombination());
    const auto command = std::ranges::find(FEverywhere, keys, [](const QAction *action) { return action->shortcut(); });
    if (command == FEverywhere.end())
        return false;
    QTimer::singleShot(0, *command, &QAction::trigger);
    return true;
}

void TFTesmarSubMain::closeEvent(QCloseEvent *event)
{
    // Who ends the program in another way has said already that he means it.
    if (event->spontaneous() && !WantsToEnd()) {
        event->ignore();
        return;
    }
    // Without it the others have nobody to lock them, nor a way to log in again.
    for (TParentAppForm *const other : All())
        if (other != this)
            other->close();
    TMainWindow::closeEvent(event);
}
