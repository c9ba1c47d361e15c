#include "FR_CrmTreeETab.h"

#include "E_CRMSearch.h"
#include "FR_EventList.h"
#include "crm/links/C_CommisionLinks.h"
#include "crm/model/C_EventCommands.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TActionCore.h"
#include "framework/forms/TEOkCancelDlg.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/JClasses.h"
#include "platform/data/TSQLConnection.h"

TFRCrmTreeETab::TFRCrmTreeETab() : FList(new TFRGridView("FRCrmTreeETab1"))
{
    FEvents.FieldDefs() = {Col("IDN", "ID", 12).Format("000000"),
                           Col("RodzajNazwa", "Zdarzenie", 24),
                           Col("nrwewn", "Nr wewn", 14),
                           Col("Data", "Data", 10).Format("yyyy-mm-dd"),
                           Col("Temat", "Temat", 40),
                           Col("NazwaKontrah", "Nazwa kontrah.", 28),
                           Col("NameStatus", "Status", 14),
                           Col("RodzajOpisZdarzenia", "Grupa zdarzeń", 18).Hidden()};
    FList->SetShell(&FEvents);
    FList->GL()->SetGroups({"RodzajOpisZdarzenia"});
    FList->SetGroupByBox(false);
    FList->GL()->SetOption(dgExpandGroups, true);
    FList->GL()->SetEmptyText("Brak zdarzeń podległych");
    const auto canChange = [this] { return CanChange(); };
    const auto onRow = [this] { return FEvents.HasRecords(); };
    const QList<QAction *> commands = FillEventFrame(*this, *FList,
                                                     {{.Caption = "Dodaj",
                                                       .Key = "Ins",
                                                       .Execute = [this] { AddFromSearch(); },
                                                       .Icon = "list-add",
                                                       .Enabled = canChange},
                                                      {.Caption = "&Usuń",
                                                       .Key = "Ctrl+D",
                                                       .Execute = [this] { RemoveCurrent(); },
                                                       .Icon = "list-remove",
                                                       .Enabled = [=] { return canChange() && onRow(); }},
                                                      {.Caption = "Kreuj...",
                                                       .Execute = [this] { NewEventUnder(FEvent); },
                                                       .Icon = "document-new",
                                                       .Enabled = canChange},
                                                      {.Caption = "Otwórz zdarzenie",
                                                       .Execute = [this] { OpenEvent(FEvents.KeyValueAsString()); },
                                                       .Icon = "document-edit",
                                                       .Enabled = onRow}},
                                                     3);
    connect(FList->GL(), &QAbstractItemView::doubleClicked, commands.last(), &QAction::trigger);
}

TFRCrmTreeETab::~TFRCrmTreeETab()
{
    delete FList; // before its rows
}

void TFRCrmTreeETab::SetEventGUID(const QString &event)
{
    if (std::exchange(FEvent, event) == event)
        return;
    FStale = true;
    if (isVisible())
        showEvent(nullptr);
}

void TFRCrmTreeETab::showEvent(QShowEvent *event)
{
    if (event)
        QWidget::showEvent(event);
    if (std::exchange(FStale, false))
        FEvents.SetEventGUID(FEvent);
}

bool TFRCrmTreeETab::CanChange() const
{
    return !FEvent.isEmpty() && MayChange();
}

void TFRCrmTreeETab::AddFromSearch()
{
    const QString whole = FEvent;
    QStringList chosen;
    if (!ExecuteCRMSearchDialog(chosen))
        return;
    chosen.removeAll(whole);
    TSaveScope save(*SqlWork->GetConnection());
    for (const QString &part : std::as_const(chosen))
        if (!FEvents.GetDataSet()->Lookup("GUID", part, "GUID").isValid())
            MoveCommisionLink(part, whole);
    save.Commit();
}

void TFRCrmTreeETab::RemoveCurrent()
{
    for (const QVariant &part : FList->AskAboutChosen("Czy usunąć to zdarzenie z listy?", {}, true))
        RemoveCommisionLink(part.toString(), FEvent);
}

bool ShowSubordinateEventsDialog(const QString &event)
{
    auto *const events = new TFRCrmTreeETab;
    TEOkCancelDlg dialog("Zdarzenia podległe", Form{Control(events)});
    dialog.setMinimumSize(dialog.fontMetrics().averageCharWidth() * 130, dialog.fontMetrics().lineSpacing() * 26);
    events->SetEventGUID(event);
    return dialog.Execute();
}
