#pragma once

#include "TFormMerge.h"
#include "framework/props/JPlaces.h"

class QStackedWidget;

/// Where the user has been, for going back and forth.
class THistForm
{
public:
    /// Nothing is added while the history itself leads somewhere.
    void Add(int sysId);
    bool CanBack() const { return FIndex > 0; }
    bool CanForward() const { return FIndex + 1 < FPlaces.size(); }
    int Index() const { return FIndex; }
    const QList<int> &Places() const { return FPlaces; }
    /// Opens the place at that position again; one that cannot be opened leaves the history as it is.
    void GoTo(int index);
    /// Leaves out the places that the user may not open any more.
    void Keep(const std::function<bool(int sysId)> &allowed);

private:
    QList<int> FPlaces;
    int FIndex = -1;
    bool FNavigating = false;
};

/// Base of the main windows: holds the window in front (TFormMerge), with its menus, and remembers the way there.
class TParentAppForm : public TPersistForm, public IPlacesActor
{
    Q_OBJECT
public:
    explicit TParentAppForm(const QString &name);
    ~TParentAppForm() override;

    /// The one in use last; null without any.
    static TParentAppForm *Instance();
    /// The one that holds the widget; null when it stands by itself.
    static TParentAppForm *Of(const QWidget *widget);
    /// The oldest first.
    static const QList<TParentAppForm *> &All();

    /// Lets the keys of commands work there that can't wait until it is closed, as the note of a call: those with
    /// `Signs::Everywhere`.
    static void OfferEverywhere(QWidget &window);

    /// Brings a window to the front. From then on it is this window's, also when another main window had it.
    void MergeChild(TFormMerge *child);
    TFormMerge *ActiveChild() const { return FActiveChild; }
    /// False when no window stands for the place.
    bool OpenChildForSysId(int sysId);
    /// Before the program ends: the window in front leaves, and settings are stored.
    void CloseChildren();

    THistForm &History() { return FHistory; }
    void HistoryBack() { FHistory.GoTo(FHistory.Index() - 1); }
    void HistoryForward() { FHistory.GoTo(FHistory.Index() + 1); }
    /// Makes a menu list the places behind or ahead, the nearest first, each time it opens.
    void SetHistoryMenu(QMenu *menu, bool back);

    /// The side panel gives way to the panel of the window in front, and comes back when that goes.
    void SetSidePanelVisible(bool visible);
    bool IsSidePanelVisible() const;
    /// Whether the user may show and hide it.
    virtual bool MaySwitchSidePanel() const { return true; }
    /// After a change to what either of them wants on the left.
    void ArrangeSidePanels();

    void Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;
    using TPersistForm::Notify;

protected:
    /// The window for a place; null when it has none.
    virtual TFormMerge *FindChildForSysId(int sysId);
    /// Where the side panel takes in the panel of that place's window (a widget with a layout); null when it does not.
    virtual QWidget *DockFor(int /*sysId*/) { return nullptr; }
    /// Another window is in front.
    virtual void ChildSwitched() {}
    /// Another main window has taken the one in front.
    virtual void ChildTaken() {}
    /// The rights changed, maybe with the user.
    virtual void RightsChanged() {}
    bool event(QEvent *event) override;

    /// The area for the window in front; put it where it belongs.
    QStackedWidget *ChildHost() const { return FChildHost; }
    void SetSidePanel(QWidget *panel) { FSidePanel = panel; }
    /// Menus of the window in front stand before this one.
    void SetLastMenu(QMenu *menu) { FLastMenu = menu; }

private:
    void Embed(TFormMerge *child);
    void GiveAway(TFormMerge *child);
    void Unmerge();
    void TakeToolBars();
    void ReturnToolBars();

    QStackedWidget *FChildHost;
    QPointer<TFormMerge> FActiveChild;
    QList<QPointer<QAction>> FChildMenus;
    QList<QPointer<QToolBar>> FChildBars;
    QPointer<QWidget> FSidePanel;
    bool FSidePanelWanted = true;
    QPointer<QMenu> FLastMenu;
    THistForm FHistory;
};
