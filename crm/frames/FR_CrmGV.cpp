#include "FR_CrmGV.h"

#include "C_EventRow.h"
#include "FR_DetalCrmAll.h"
#include "crm/events/C_CommisionList.h"
#include "crm/events/C_CommisionLooks.h"
#include "crm/model/C_EventCommands.h"
#include "framework/data/Columns.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFRGridView.h"
#include "framework/props/IUser.h"

void TFRCrmGV::DescribeColumns(TShlComsPersist &events)
{
    const auto firstWords = [](TField *words, QString &text, bool) { text = words->AsString().left(200).simplified(); };
    events.FieldDefs() = {Col("idn", "ID / nr wew.|ID", 14),
                          Col("nrwewn", "ID / nr wew.|nr wew.").Under("idn"),
                          Col("Data", "Termin|Data", 16).Format("ddd yyyy-mm-dd"),
                          Col("Duration", "Termin|Trwa przez").Format("TH\"\"").Under("Data"),
                          Col("Temat", "Opis|Temat", 70),
                          Col("Opis", "Opis|Treść").OnGetText(firstWords).Under("Temat"),
                          Col("NameStatus", "Status / Postęp|Status", 18),
                          Col("Progress", "Status / Postęp|Postęp").Format(ProgressFormat).Under("NameStatus")};
}

void OpenByEnter(TFRGridView &list, const std::function<void()> &open)
{
    for (const Qt::Key enter : {Qt::Key_Return, Qt::Key_Enter})
        QObject::connect(new QShortcut(enter, list.GL(), nullptr, nullptr, Qt::WidgetShortcut), &QShortcut::activated,
                         &list, [&list, open] {
                             if (!list.GL()->Search().IsLost())
                                 open();
                         });
}

TFRCrmGV::TFRCrmGV(const QString &storedId, TShlComsPersist &events)
    : QSplitter(Qt::Vertical), FList(new TFRGridView(storedId)), FDetails(nullptr)
{
    FList->SetShell(&events);
    FList->OnGetCellParams = [](TCellParams &cell) { PaintCommisionCell(cell); };
    FList->GL()->SetEmptyText("<brak zdarzeń>");
    const TEventRow row = [&events]() -> TShlComsPersist & { return events; };
    const auto open = [&events] {
        if (events.HasRecords())
            OpenEvent(events.GetKeyValue());
    };
    connect(FList->GL(), &QAbstractItemView::doubleClicked, this, open);
    QList<QAction *> actions;
    for (const TCommand &command :
         {ForEvent(row,
                   {.Caption = "Edytuj zdarzenie", .Key = "Ctrl+Return", .Execute = open, .Icon = "document-edit"}),
          EventPersonsCommand(row, {EventsRight, rlCreate})})
        actions += new TActionCore(this, command);
    FList->AddMenuActions(actions);
    addWidget(FList);
    setStretchFactor(0, 2);
    setChildrenCollapsible(false);
}

void TFRCrmGV::SetCheckColumnVisible(bool visible)
{
    FList->SetCheckMarks(visible);
}

void TFRCrmGV::SetDetailPanelVisible(bool visible)
{
    if (visible && !FDetails) {
        FDetails = new TFRDetalCrmAll("FFRDetalCrmAll1", *FList->DS());
        FDetails->SetDetailsVisible(false);
        addWidget(FDetails);
        setStretchFactor(1, 1);
    }
    if (FDetails)
        FDetails->setVisible(visible);
}
