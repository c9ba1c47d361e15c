#include "TFormMerge.h"

#include "TParentAppForm.h"

TFormMerge::TFormMerge(const QString &name) : TPersistForm(name) {}

TFormMerge::~TFormMerge()
{
    delete FDocked; // it may stand elsewhere
}

int TFormMerge::ShowModal()
{
    if (!IsModal())
        InitView();
    return TPersistForm::ShowModal();
}

void TFormMerge::showEvent(QShowEvent *event)
{
    TPersistForm::showEvent(event);
    if (IsModal())
        FocusView();
}

void TFormMerge::SetMerged()
{
    if (std::exchange(FMerged, true))
        return;
    MergedApplied();
}

void TFormMerge::SetSidePanelVisible(bool visible)
{
    FSidePanelVisible = visible;
    if (FSidePanel)
        FSidePanel->setVisible(visible);
    if (TParentAppForm *const main = FMerged ? TParentAppForm::Of(this) : nullptr)
        main->ArrangeSidePanels();
}

void TFormMerge::SetDockedPanel(QWidget *panel, QWidget *home)
{
    FDocked = panel;
    FDockHome = home;
    DockIn(nullptr);
}

void TFormMerge::DockIn(QWidget *dock)
{
    QWidget *const place = dock ? dock : FDockHome;
    if (!FDocked || FDocked->parentWidget() == place)
        return;
    place->layout()->addWidget(FDocked);
    FDocked->show();
    FDockHome->setVisible(!dock);
}
