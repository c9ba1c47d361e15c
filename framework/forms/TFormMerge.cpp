#include "TFormMerge.h"

#include "TParentAppForm.h"

static QList<TFormMerge *> AllWindows;

TFormMerge::TFormMerge(const QString &name) : TPersistForm(name)
{
    AllWindows += this;
}

TFormMerge::~TFormMerge()
{
    AllWindows.removeOne(this);
}

const QList<TFormMerge *> &TFormMerge::All()
{
    return AllWindows;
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
    if (visible && FMerged && TParentAppForm::Instance())
        TParentAppForm::Instance()->SetSidePanelVisible(false);
    if (FSidePanel)
        FSidePanel->setVisible(visible);
}
