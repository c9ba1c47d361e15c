#include "F_Konta.h"

#include "framework/data/TClientDataSetBrowseShell.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TESearchIncr.h"
#include "framework/grids/TJDBTreeView.h"
#include "platform/forms/TFormView.h"

TFKonta::TFKonta(TClientDataSetBrowseShell &chart)
    : TFormDialog("Plan kont"), FChart(chart), FSource(nullptr, chart.GetDataSet()), FTree(new TJDBTreeView)
{
    setObjectName("FKonta");
    FTree->SetDataSource(&FSource);
    FTree->SetFields("symbol", "ParentGUID",
                     {Field("symbol_fmt", "Konto").Width(22), Field("nazwa", "Nazwa").Width(50)});
    FTree->setMinimumSize(fontMetrics().averageCharWidth() * 80, fontMetrics().height() * 22);
    FTree->expandAll();
    SetForm(
        Form{Control(FTree), Text([this] { return "Wybrane konto: " + FChart["nazwa_full"]->AsString(); }).Heading()});
    AddSideButton(
        "&Znajdź... ", [this] { Find(); }, "edit-find");
    new TActionCore(this, {.Caption = "&Znajdź... ", .Key = "Ctrl+F", .Execute = [this] { Find(); }});
    QPushButton *const ok = AddButton("OK", mrOk);
    AddButton("Anuluj", mrCancel);
    ok->setEnabled(CanChoose());
    connect(&FSource, &TDataSource::DataChange, ok, [this, ok] {
        ok->setEnabled(CanChoose());
        View()->Refresh();
    });
    connect(FTree, &QAbstractItemView::doubleClicked, ok, &QPushButton::click);
}

bool TFKonta::CanChoose() const
{
    return FChart.HasRecords() && FChart["dl_potomka"]->AsInteger() == 0;
}

void TFKonta::Find()
{
    ExecuteSearchIncr(FChart.GetDataSet(), "symbol_fmt", {});
    FTree->setFocus();
}
