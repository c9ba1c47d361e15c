#pragma once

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

    /// All there are, the oldest first.
    static const QList<TFormMerge *> &All();

    /// It is inside the main window.
    bool IsMerged() const { return FMerged; }
    int ShowModal() override;

    /// The window's own panel on the left takes the place of the main window's, and the other way round.
    void SetSidePanelVisible(bool visible);
    bool IsSidePanelVisible() const { return FSidePanelVisible; }

protected:
    friend class TParentAppForm;

    // What happens to it, in this order; call the inherited one.
    /// It was put into the main window, or taken out of it.
    virtual void MergedApplied() {}
    /// It is in sight: the control people work in takes the focus.
    virtual void FocusView() {}
    /// It came to the front, for the first time or again; also before it is shown modally. Lists open here.
    virtual void InitView() {}
    /// Another one takes its place.
    virtual void DeactivateView() {}

    void SetSidePanel(QWidget *panel) { FSidePanel = panel; }
    void showEvent(QShowEvent *event) override;

private:
    void SetMerged();

    bool FMerged = false;
    QWidget *FSidePanel = nullptr;
    bool FSidePanelVisible = false;
};
