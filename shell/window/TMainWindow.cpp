#include "TMainWindow.h"

#include <QMenuBar>

#include "framework/forms/TFChild.h"
#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "shell/login/TDMain.h"
#include "shell/places/AreaCommands.h"
#include "shell/places/SysIds.h"
#include "shell/user/TIUser60.h"

#include "TNavigationPane.h"

using namespace std::chrono_literals;

// Pages of the navigation pane that the company may take away
static const TSetting<bool> ShowsHome("CRM\\LP", "Aktywny_CRM_na_dzisiaj", true),
    ShowsRequests("CRM\\LP", "Aktywny_Zdarzenia", true), ShowsTerms("CRM\\LP", "Aktywny_Terminarz", true),
    ShowsTasks("CRM\\LP", "Aktywny_Zadania", true), ShowsAll("CRM\\LP", "Aktywny_Zdarzenia_kontrah", true),
    ShowsPlans("CRM\\LP", "Aktywny_Projekty", true), ShowsAgreements("CRM\\LP", "Aktywny_Oferty", true),
    ShowsMeetings("CRM\\LP", "Aktywny_Wizyty_Spotkania", true), ShowsPersons("CRM\\LP", "Aktywny_HR", true),
    ShowsContracts("CRM\\LP", "Aktywny_Kontrakty_Zlecenia", true);

/// A place's own, whichever main window shows it.
static QHash<int, QPointer<TFormMerge>> PlaceWindows;

TMainWindow::TMainWindow(const QString &name)
    : TParentAppForm(name), FLMP(new TNavigationPane([this] { return PanePlaces(); },
                                                     [this](const TAppNode &node) { return CaptionOf(node); })),
      FPage(new QLabel), FUser(new QToolButton), FNew(new QToolButton)
{
    BecomeCentre();
}

TMainWindow::~TMainWindow()
{
    for (TParentAppForm *const other : All())
        if (auto *const window = qobject_cast<TMainWindow *>(other); window && window != this) {
            window->BecomeCentre();
            return;
        }
    AppTree = nullptr;
    AppCenter->Open = nullptr;
    PlaceWindows.clear();
}

/// Whatever is opened by its number from now on opens here.
void TMainWindow::BecomeCentre()
{
    AppTree = AppCenter;
    AppCenter->Open = [this](int sysId) { OpenSysId(sysId); };
}

bool TMainWindow::event(QEvent *event)
{
    if (event->type() == QEvent::WindowActivate)
        BecomeCentre();
    return TParentAppForm::event(event);
}

// What it consists of

/// A menu for each area, in the order of TAppMenu. Their keys are none that the menus of lists have, nor Alt+N, by
/// which hands answer what a window that has closed didn't ask.
void TMainWindow::BuildAreaMenus()
{
    for (const char *const area : {"CR&M", "Ew&idencja", "Prod&ukcja", "Słowni&ki", "Na&rzędzia"})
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

void TMainWindow::FillAreaMenus()
{
    for (QMenu *const menu : FAreaMenus + QList<QMenu *>{FNew->menu()}) {
        qDeleteAll(menu->findChildren<QMenu *>(QString(), Qt::FindDirectChildrenOnly));
        menu->clear();
    }
    const TAppNode *before = nullptr;
    for (const TAppNode &node : AppCenter->Nodes()) {
        if (node.Menu == amNone || !IsOffered(node.SysId))
            continue;
        QMenu &menu = GroupMenu(*FAreaMenus[node.Menu - 1], node.Group);
        if (before && before->Menu == node.Menu && before->Group == node.Group && before->Turn / 10 != node.Turn / 10)
            menu.addSeparator();
        menu.addAction(QIcon::fromTheme(node.Icon), CaptionOf(node), this,
                       [sysId = node.SysId] { AppCenter->ExecuteSysId(sysId); });
        before = &node;
    }
    for (const TAreaCommands *const commands : TAreaCommands::All())
        if (QMenu *const menu = commands->Menu == amNone ? FNew->menu() : FAreaMenus[commands->Menu - 1];
            IsOffered(siCRMHome) || !menu->isEmpty())
            commands->Fill(*menu);
    for (QMenu *const menu : FAreaMenus)
        menu->menuAction()->setVisible(!menu->isEmpty());
    FNew->setVisible(!FNew->menu()->isEmpty());
}

void TMainWindow::AddPaneCommands(QMenu &options)
{
    AddAction({.Caption = "Pokaż panel wyboru",
               .Execute = [this] { SetSidePanelVisible(!IsSidePanelVisible()); },
               .Icon = "view-sidetree",
               .Enabled = [this] { return MaySwitchSidePanel(); },
               .Checked = [this] { return IsSidePanelVisible(); }},
              &options);
    AddAction({.Caption = "Czasowe chowanie panela wyboru",
               .Execute = [this] { FLMP->SetUseTimerLP(!FLMP->GetUseTimerLP()); },
               .Checked = [this] { return FLMP->GetUseTimerLP(); }},
              &options);
    AddAction({.Caption = "Aktywacja panela na ruch myszy",
               .Execute = [this] { FLMP->SetActivateOnMouseMoveLP(!FLMP->GetActivateOnMouseMoveLP()); },
               .Enabled = [this] { return FLMP->GetUseTimerLP(); },
               .Checked = [this] { return FLMP->GetActivateOnMouseMoveLP(); }},
              &options);
}

static void StyleCornerButton(QToolButton &button)
{
    button.setAutoRaise(true);
    button.setFocusPolicy(Qt::NoFocus);
    button.setIconSize(QSize(1, 1) * button.fontMetrics().height());
}

/// The way back on the left of the menus, what can be made and the user on the right.
void TMainWindow::BuildCorners(const QList<QAction *> &userCommands)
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
    FUser->addActions(userCommands);
    FUser->setAttribute(Qt::WA_TransparentForMouseEvents, userCommands.isEmpty()); // then it only tells the name
    for (QToolButton *const button : {back, forward})
        StyleCornerButton(*button);
    menuBar()->setCornerWidget(way, Qt::TopLeftCorner);
    auto *const right = new QWidget;
    (new QHBoxLayout(right))->setContentsMargins(0, 0, 0, 0);
    menuBar()->setCornerWidget(right, Qt::TopRightCorner);
    FNew->setText(QStringLiteral("Nowe zdarzenie..."));
    FNew->setToolTip(QStringLiteral("Nowa pozycja..."));
    FNew->setIcon(QIcon::fromTheme(QStringLiteral("list-add")));
    FNew->setMenu(new QMenu(FNew));
    for (QToolButton *const button : {FNew, FUser}) {
        StyleCornerButton(*button);
        button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        button->setPopupMode(QToolButton::InstantPopup);
        right->layout()->addWidget(button);
    }
}

void TMainWindow::BuildPage()
{
    FPage->setAlignment(Qt::AlignCenter);
    FPage->setWordWrap(true);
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

static QString MaximizedKey(const QObject &window)
{
    return QString("Windows/%1/Maximized").arg(QString::fromLatin1(window.metaObject()->className()));
}

void TMainWindow::ShowAsLeft()
{
    QSettings().value(MaximizedKey(*this), true).toBool() ? showMaximized() : show();
}

void TMainWindow::closeEvent(QCloseEvent *event)
{
    CloseChildren();
    QSettings().setValue(MaximizedKey(*this), isMaximized());
    TParentAppForm::closeEvent(event);
}

// Opening

bool TMainWindow::IsOffered(int sysId) const
{
    return IsNodeVisible(sysId);
}

QString TMainWindow::CaptionOf(const TAppNode &node) const
{
    return node.Caption;
}

bool TMainWindow::HasPage(int sysId)
{
    static const QHash<int, const TSetting<bool> *> pages{{siCRMHome, &ShowsHome},
                                                          {siZgloszenia, &ShowsRequests},
                                                          {siZadania, &ShowsTasks},
                                                          {siTerminarz, &ShowsTerms},
                                                          {siZdarzeniaKontrahenta, &ShowsAll},
                                                          {siPlany, &ShowsPlans},
                                                          {siUmowy, &ShowsAgreements},
                                                          {siWizytySpotkania, &ShowsMeetings},
                                                          {siHR, &ShowsPersons},
                                                          {siKontraktyZlecenia, &ShowsContracts}};
    return !pages.contains(sysId) || (*pages[sysId])();
}

QList<int> TMainWindow::PanePlaces() const
{
    QList<int> places;
    for (const TAppNode &node : AppCenter->Nodes())
        if (node.InPane && HasPage(node.SysId) && IsNodeVisible(node.SysId))
            places += node.SysId;
    return places;
}

int TMainWindow::HomePlace() const
{
    return siCRMHome;
}

void TMainWindow::OpenSysId(int sysId)
{
    const TAppNode *const node = AppCenter->Find(sysId);
    if (!node)
        return;
    auto *const first = qobject_cast<TMainWindow *>(All().first());
    if (node->NewWindow && !IsOffered(sysId) && first && first != this) {
        first->show();
        first->raise();
        first->activateWindow();
        first->BecomeCentre();
        return first->OpenSysId(sysId);
    }
    if (node->NewWindow) {
        OpenChildForSysId(sysId);
    } else {
        History().Add(sysId);
        node->Execute();
    }
}

TFormMerge *TMainWindow::FindChildForSysId(int sysId)
{
    QPointer<TFormMerge> &window = PlaceWindows[sysId];
    const TAppNode *const node = AppCenter->Find(sysId);
    if (!window && node && node->NewWindow) {
        window = node->NewWindow();
        window->SetSysId(sysId);
    }
    return window;
}

void TMainWindow::GoHome()
{
    const auto canOpen = [this](int sysId) {
        const TAppNode *const node = AppCenter->Find(sysId);
        return node && node->NewWindow && IsOffered(sysId);
    };
    const QList<int> places = QList<int>{HomePlace()} + PanePlaces();
    if (const auto place = std::ranges::find_if(places, canOpen); place != places.end())
        return OpenSysId(*place);
    FMayNothing = true;
    FPage->setText(QStringLiteral("Nie masz jeszcze uprawnień do żadnej części systemu.\nNada je administrator."));
    ChildHost()->setCurrentWidget(FPage);
}

QWidget *TMainWindow::DockFor(int sysId)
{
    return FLMP->DockFor(sysId);
}

void TMainWindow::ChildSwitched()
{
    if (ActiveChild())
        FLMP->SetCurrent(ActiveChild()->GetSysId());
    ShowUser();
}

void TMainWindow::ChildTaken()
{
    FPage->setText(QStringLiteral("To okno otwarto w drugim oknie głównym."));
    ChildHost()->setCurrentWidget(FPage);
    FLMP->SetCurrent(-1);
}

void TMainWindow::ShowUser()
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

void TMainWindow::Notify(const QString &message, const QVariant &p1, const QVariant &p2)
{
    if (message == USERCHANGED) {
        // The windows are arranged and filtered as the other one liked it, whichever main window holds them.
        for (const int sysId : PlaceWindows.keys())
            CloseWindow(sysId);
        History() = {};
        FLMP->LoadPreferences();
        GoHome();
    }
    TParentAppForm::Notify(message, p1, p2);
}

void TMainWindow::RightsChanged()
{
    FLMP->Reload();
    FillAreaMenus();
    History().Keep([this](int sysId) { return MayStay(sysId); });
    ShowUser();
    CloseForbidden();
    if (std::exchange(FMayNothing, false)) // until now
        GoHome();
}

/// Windows of places that the user may not open any more.
void TMainWindow::CloseForbidden()
{
    if (QApplication::activeModalWidget()) { // he may be editing what the window shows
        QTimer::singleShot(1s, this, &TMainWindow::CloseForbidden);
        return;
    }
    const int active = ActiveChild() ? ActiveChild()->GetSysId() : -1;
    for (const int sysId : PlaceWindows.keys())
        if (const TFormMerge *const window = PlaceWindows[sysId]; window && Of(window) == this && !MayStay(sysId))
            CloseWindow(sysId);
    if (active >= 0 && !ActiveChild())
        GoHome();
}

void TMainWindow::CloseWindow(int sysId)
{
    const QPointer<TFormMerge> window = PlaceWindows.take(sysId);
    if (!window)
        return;
    if (TParentAppForm *const holder = Of(window); holder && window == holder->ActiveChild())
        holder->CloseChildren();
    delete window;
}
