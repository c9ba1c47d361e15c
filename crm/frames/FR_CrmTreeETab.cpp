#include "FR_CrmTreeETab.h"

#include "E_ChoiceLinkComms.h"
#include "crm/events/C_CommisionLooks.h"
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
    FEvents.FieldDefs() = {Col("IDN", "ID", 7).Format("000000"),
                           Col("RodzajNazwa", "Zdarzenie", 18),
                           Col("nrwewn", "Nr wewn", 14),
                           Col("Data", "Data", 10).Format("yyyy-mm-dd"),
                           Col("Temat", "Temat", 40),
                           Col("NazwaKontrah", "Nazwa kontrah.", 28),
                           Col("NameStatus", "Status", 14),
                           Col("RodzajOpisZdarzenia", "Grupa zdarzeń", 18).Hidden()};
    FList->SetShell(&FEvents);
    FList->GL()->SetGroups({"RodzajOpisZdarzenia"});
    FList->GL()->SetEmptyText("Brak zdarzeń podległych");
    FList->OnGetCellParams = [](TCellParams &cell) {
        const TDataSet &row = *cell.Field->DataSet();
        SetCommisionFont(row, cell);
        if (cell.Field == row["RodzajNazwa"])
            cell.Icon = CommisionKindIcon(
                CommisionKindImageIndex(row["Rodzaj"]->AsInteger(), row["PodRodzaj"]->AsInteger()));
    };
    const auto canChange = [this] { return CanChange(); };
    const auto onRow = [this] { return FEvents.HasRecords(); };
    const auto command = [this](const TCommand &description) {
        auto *const action = new TActionCore(this, description);
        action->setShortcutContext(Qt::WidgetWithChildrenShortcut);
        return action;
    };
    const QList<QAction *> changes{command({.Caption = "Dodaj",
                                            .Key = "Ins",
                                            .Execute = [this] { AddFromSearch(); },
                                            .Icon = "list-add",
                                            .Enabled = canChange}),
                                   command({.Caption = "&Usuń",
                                            .Key = "Ctrl+D",
                                            .Execute = [this] { RemoveCurrent(); },
                                            .Icon = "list-remove",
                                            .Enabled = [=] { return canChange() && onRow(); }}),
                                   command({.Caption = "Kreuj...",
                                            .Execute = [this] { CreateNew(); },
                                            .Icon = "document-new",
                                            .Enabled = canChange})};
    auto *const open = command({.Caption = "Otwórz zdarzenie",
                                .Execute = [this] { OpenEvent(FEvents.KeyValueAsString()); },
                                .Icon = "document-edit",
                                .Enabled = onRow});
    FList->AddToolActions(changes);
    FList->AddMenuActions(changes + QList<QAction *>{open});
    connect(FList->GL(), &QAbstractItemView::doubleClicked, open, &QAction::trigger);

    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->addWidget(FList);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setMinimumHeight(fontMetrics().height() * 9);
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
    return !FEvent.isEmpty() && (!MayChange || MayChange());
}

void TFRCrmTreeETab::AddFromSearch()
{
    const QString whole = FEvent;
    QStringList chosen;
    if (!ExecuteChoiceLinkComms(whole, AllCommisionKinds(), chosen))
        return;
    TSaveScope save(*SqlWork->GetConnection());
    for (const QString &part : std::as_const(chosen))
        if (!FEvents.GetDataSet()->Lookup("GUID", part, "GUID").isValid())
            MoveCommisionLink(part, whole);
    save.Commit();
}

void TFRCrmTreeETab::RemoveCurrent()
{
    const QString part = FEvents.KeyValueAsString();
    if (DBScreenApp->AskYesNo("Czy usunąć to zdarzenie z listy?"))
        RemoveCommisionLink(part, FEvent);
}

void TFRCrmTreeETab::CreateNew()
{
    NewEventUnder(FEvent);
}

bool ShowSubordinateEventsDialog(const QString &event)
{
    auto *const events = new TFRCrmTreeETab;
    TEOkCancelDlg dialog("Zdarzenia podległe", Form{Control(events)});
    dialog.setMinimumSize(dialog.fontMetrics().averageCharWidth() * 130, dialog.fontMetrics().lineSpacing() * 26);
    events->SetEventGUID(event);
    return dialog.Execute();
}
