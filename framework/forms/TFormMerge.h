#pragma once

#include <QPointer>

#include "TPersistForm.h"

/// Base of every window that lives inside the main window: lists, desks, browsers. One at a time is in front there,
/// with its menus among those of the main window; the others wait, hidden, as they were left.
///
/// It can also be shown by itself, modally, to choose something.
class TFormMerge : public TPersistForm
{
    Q_OBJECT
public:
    explicit TFormMerge(const QString &name);
    ~TFormMerge() override;

    /// The window is inside the main one.
    bool IsMerged() const { return FMerged; }
    int ShowModal() override;

    /// The window's own panel on the left takes the place of the main window's for as long as it is shown.
    void SetSidePanelVisible(bool visible);
    bool IsSidePanelVisible() const { return FSidePanelVisible; }

protected:
    friend class TParentAppForm;

    // What happens to it, in this order; call the inherited one.
    /// The window was put into the main one, or taken out of it.
    virtual void MergedApplied() {}
    /// The window is in sight: the control people work in takes the focus.
    virtual void FocusView() {}
    /// The window came to the front, for the first time or again; also before it is shown modally. Lists open here.
    virtual void InitView() {}
    /// Another one takes its place.
    virtual void DeactivateView() {}

    void SetSidePanel(QWidget *panel) { FSidePanel = panel; }
    /// A panel that the window cannot do without, such as its tree. It stands in the main window's navigation pane
    /// while that shows the window's place; else in its home, which is hidden meanwhile. The home has a layout.
    void SetDockedPanel(QWidget *panel, QWidget *home);
    void showEvent(QShowEvent *event) override;

private:
    void SetMerged();
    /// Null brings it home.
    void DockIn(QWidget *dock);

    bool FMerged = false;
    QWidget *FSidePanel = nullptr;
    QPointer<QWidget> FDocked;
    QWidget *FDockHome = nullptr;
    bool FSidePanelVisible = false;
};
