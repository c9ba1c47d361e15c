#pragma once

#include "framework/forms/TParentAppForm.h"

class QLabel;
class QToolButton;
class TNavigationPane;
struct TAppNode;

/// What the main windows have in common: menus and a pane with the places that each offers, the way back, the user. A
/// place has one window, which stands in the main window where it was opened last.
class TMainWindow : public TParentAppForm
{
    Q_OBJECT
public:
    ~TMainWindow() override;

    /// One that this window does not offer opens in the program's first main window.
    void OpenSysId(int sysId);
    /// As large as it was left, or over the whole screen.
    void ShowAsLeft();
    /// The start page, or the first place that the user may open.
    void GoHome();
    /// Whether the user finds the place here.
    virtual bool IsOffered(int sysId) const;

    void Notify(const QString &message, const QVariant &p1, const QVariant &p2) override;

protected:
    explicit TMainWindow(const QString &name);

    /// What a place is called in the menus and the pane here.
    virtual QString CaptionOf(const TAppNode &node) const;
    /// The company shows that place in its navigation panes.
    static bool HasPage(int sysId);
    /// The places of the pane, from the top.
    virtual QList<int> PanePlaces() const;
    virtual int HomePlace() const;
    /// The window of that place stays open when the user's rights have changed.
    virtual bool MayStay(int sysId) const { return IsOffered(sysId); }

    /// After the menus that a window has before them: "CR&M", "Ew&idencja", "Prod&ukcja" ...
    void BuildAreaMenus();
    /// The commands about the pane, in a menu behind those of the window in front.
    void AddPaneCommands(QMenu &options);
    void BuildCorners(const QList<QAction *> &userCommands);
    void BuildPage();
    QWidget *DockFor(int sysId) override;
    TFormMerge *FindChildForSysId(int sysId) override;
    void ChildSwitched() override;
    void ChildTaken() override;
    void RightsChanged() override;
    bool event(QEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    void BecomeCentre();
    void FillAreaMenus();
    void ShowUser();
    void CloseForbidden();
    void CloseWindow(int sysId);

    TNavigationPane *FLMP;
    QLabel *FPage;
    bool FMayNothing = false; // which the page says
    QToolButton *FUser, *FNew;
    QList<QMenu *> FAreaMenus;
};
