#include "TParentAppForm.h"

#include <QMenuBar>
#include <QStatusBar>

#include "IAppTree.h"
#include "platform/forms/Signs.h"
#include "platform/forms/TApplication.h"

static QList<TParentAppForm *> MainWindows;
static QPointer<TParentAppForm> InUse;

// THistForm

void THistForm::Add(int sysId)
{
    if (FNavigating || sysId < 0)
        return;
    if (FPlaces.isEmpty() || FPlaces.last() != sysId)
        FPlaces += sysId;
    FIndex = FPlaces.size() - 1;
}

void THistForm::GoTo(int index)
{
    if (index < 0 || index >= FPlaces.size() || FNavigating || !AppTree)
        return;
    const QScopedValueRollback<bool> navigating(FNavigating, true);
    AppTree->ExecuteSysId(FPlaces[index]);
    FIndex = index;
}

void THistForm::Keep(const std::function<bool(int sysId)> &allowed)
{
    QList<int> kept;
    int index = -1;
    for (int i = 0; i < FPlaces.size(); ++i) {
        if (allowed(FPlaces[i]) && (kept.isEmpty() || kept.last() != FPlaces[i]))
            kept += FPlaces[i];
        if (i == FIndex)
            index = kept.size() - 1;
    }
    FPlaces = kept;
    FIndex = index;
}

// TParentAppForm

TParentAppForm::TParentAppForm(const QString &name) : TPersistForm(name), FChildHost(new QStackedWidget(this))
{
    MainWindows += this;
    InUse = this;
}

TParentAppForm::~TParentAppForm()
{
    MainWindows.removeOne(this);
    if (InUse == this)
        InUse = MainWindows.isEmpty() ? nullptr : MainWindows.first();
}

TParentAppForm *TParentAppForm::Instance()
{
    return InUse;
}

TParentAppForm *TParentAppForm::Of(const QWidget *widget)
{
    while (widget && !qobject_cast<const TParentAppForm *>(widget))
        widget = widget->parentWidget();
    return const_cast<TParentAppForm *>(static_cast<const TParentAppForm *>(widget));
}

const QList<TParentAppForm *> &TParentAppForm::All()
{
    return MainWindows;
}

void TParentAppForm::OfferEverywhere(QWidget &window)
{
    const QList<QAction *> own = window.findChildren<QAction *>();
    for (QAction *const command : InUse ? InUse->findChildren<QAction *>() : QList<QAction *>())
        if (command->property(Signs::Everywhere).toBool() &&
            std::ranges::none_of(own, [&](const QAction *one) { return one->shortcut() == command->shortcut(); }))
            window.addAction(command);
}

bool TParentAppForm::event(QEvent *event)
{
    if (event->type() == QEvent::WindowActivate)
        InUse = this;
    return TPersistForm::event(event);
}

void TParentAppForm::Notify(const QString &message, const QVariant &, const QVariant &)
{
    if (message == UPDATEUPRAWNIENIA)
        RightsChanged();
}

void TParentAppForm::MergeChild(TFormMerge *child)
{
    if (!child)
        return;
    if (child != FActiveChild) {
        if (TParentAppForm *const holder = Of(child); holder && holder != this)
            holder->GiveAway(child);
        setUpdatesEnabled(false);
        const auto painted = qScopeGuard([this] { setUpdatesEnabled(true); });
        Unmerge();
        Embed(child);
        FHistory.Add(child->GetSysId());
    } else {
        child->FocusView(); // called for from the pane beside it, too
    }
    ChildSwitched();
    child->InitView();
}

void TParentAppForm::GiveAway(TFormMerge *child)
{
    const bool wasInFront = child == FActiveChild;
    if (wasInFront)
        Unmerge();
    FChildHost->removeWidget(child);
    ArrangeSidePanels();
    if (wasInFront)
        ChildTaken();
}

void TParentAppForm::Embed(TFormMerge *child)
{
    FActiveChild = child;
    TApplication::ContentsChanged(); // the second press of a double click on a tile is for none of its rows
    if (FChildHost->indexOf(child) < 0)
        FChildHost->addWidget(child);
    child->SetMerged();
    TakeToolBars();
    if (QWidget *const bar = child->menuWidget()) {
        for (QAction *const menu : bar->actions())
            if (menu->isVisible()) {
                menuBar()->insertAction(FLastMenu ? FLastMenu->menuAction() : nullptr, menu);
                FChildMenus += menu;
            }
        bar->hide();
    }
    FChildHost->setCurrentWidget(child);
    if (FSidePanel && FSidePanelWanted)
        child->SetSidePanelVisible(false);
    ArrangeSidePanels();
    child->FocusView();
}

void TParentAppForm::Unmerge()
{
    for (const QPointer<QAction> &menu : std::exchange(FChildMenus, {}))
        if (menu)
            menuBar()->removeAction(menu);
    if (!FActiveChild) {
        qDeleteAll(std::exchange(FChildBars, {})); // of a window that went by itself
        return;
    }
    FActiveChild->DeactivateView();
    FActiveChild->DockIn(nullptr);
    ReturnToolBars();
    FActiveChild = nullptr;
}

/// Tool bars stand above the side panel too, so that no button moves when that comes, goes or changes its width.
void TParentAppForm::TakeToolBars()
{
    if (!FSidePanel)
        return;
    for (QToolBar *const bar : FActiveChild->findChildren<QToolBar *>(QString(), Qt::FindDirectChildrenOnly)) {
        FChildBars += bar;
        addToolBar(bar);
        if (!bar->testAttribute(Qt::WA_WState_ExplicitShowHide)) // else somebody has hidden it
            bar->show(); // not only later: rows that come back have no more room than before
    }
}

void TParentAppForm::ReturnToolBars()
{
    for (const QPointer<QToolBar> &bar : std::exchange(FChildBars, {}))
        if (bar)
            FActiveChild->addToolBar(bar);
}

void TParentAppForm::CloseChildren()
{
    const QPointer<TFormMerge> child = FActiveChild;
    Unmerge();
    if (child)
        child->hide();
    ArrangeSidePanels();
}

TFormMerge *TParentAppForm::FindChildForSysId(int)
{
    return nullptr;
}

bool TParentAppForm::OpenChildForSysId(int sysId)
{
    TFormMerge *const child = FindChildForSysId(sysId);
    MergeChild(child);
    return child;
}

void TParentAppForm::SetHistoryMenu(QMenu *menu, bool back)
{
    connect(menu, &QMenu::aboutToShow, this, [this, menu, back] {
        menu->clear();
        const int step = back ? -1 : 1;
        const QList<int> &places = FHistory.Places();
        for (int index = FHistory.Index() + step; index >= 0 && index < places.size(); index += step) {
            const int place = places[index];
            const QString caption = AppTree ? AppTree->GetCaption(place) : QString();
            menu->addAction(AppTree ? AppTree->GetIcon(place) : QIcon(), caption, this,
                            [this, index] { FHistory.GoTo(index); });
        }
    });
}

// What belongs to one window at a time

void TParentAppForm::SetSidePanelVisible(bool visible)
{
    FSidePanelWanted = visible;
    if (visible && FActiveChild)
        FActiveChild->SetSidePanelVisible(false);
    ArrangeSidePanels();
}

void TParentAppForm::ArrangeSidePanels()
{
    if (!FSidePanel)
        return;
    const bool shown = FSidePanelWanted && !(FActiveChild && FActiveChild->IsSidePanelVisible());
    FSidePanel->setVisible(shown);
    if (FActiveChild)
        FActiveChild->DockIn(shown ? DockFor(FActiveChild->GetSysId()) : nullptr);
}

bool TParentAppForm::IsSidePanelVisible() const
{
    return FSidePanel && !FSidePanel->isHidden();
}
