#include "FR_ComsLink.h"

#include "E_ChoiceLinkComms.h"
#include "FR_CrmTreeETab.h"
#include "FR_EventList.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/JClasses.h"

TFRComsLink::TFRComsLink(TEcrm_commision_linkShell &links) : FLinks(links), FList(new TFRGridView("FRComsLink"))
{
    FList->SetShell(&links);
    FList->GL()->SetEmptyText("Brak powiązanych zdarzeń");
    const auto canChange = [this] { return !FLinks.Event().isEmpty() && MayChange(); };
    const auto remove = [this] { FLinks.ConfirmDelete("Czy usunąć to zdarzenie z listy?"); };
    FillEventFrame(*this, *FList,
                   {{.Caption = "Dodaj",
                     .Key = "Ins",
                     .Execute = [this] { AddChosen(); },
                     .Icon = "list-add",
                     .Enabled = canChange},
                    {.Caption = "&Usuń",
                     .Key = "Ctrl+D",
                     .Execute = remove,
                     .Icon = "list-remove",
                     .Enabled = [=, this] { return canChange() && FLinks.HasRecords(); }}},
                   2);
}

TFRComsLink::~TFRComsLink()
{
    delete FList; // before its rows
}

void TFRComsLink::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    if (!FLinks.Event().isEmpty())
        FLinks.OpenIfClosed();
}

void TFRComsLink::AddChosen()
{
    QStringList chosen;
    if (ExecuteChoiceLinkComms(FLinks.Event(), LinkCategoryKinds(FLinks.KindCategory), chosen))
        for (const QString &other : std::as_const(chosen))
            FLinks.AddLink(other);
}

bool ExecuteLinkDialog(TEcrm_commision_linkShell::TDirection direction, const QString &event)
{
    if (direction == TEcrm_commision_linkShell::FromParts)
        return ShowSubordinateEventsDialog(event);
    TEcrm_commision_linkShell links(direction);
    links.EventGUID = event;
    links.KindCategory = lcAllKinds;
    TEOkCancelDlg dialog("Podłączne do...", Form{Control(new TFRComsLink(links))});
    dialog.setMinimumSize(dialog.fontMetrics().averageCharWidth() * 130, dialog.fontMetrics().lineSpacing() * 26);
    return dialog.Execute() && links.ApplyChanges();
}
