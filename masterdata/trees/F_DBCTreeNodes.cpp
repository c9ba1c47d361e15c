#include "F_DBCTreeNodes.h"

#include "C_TreeNodes.h"
#include "framework/grids/TDBOrgChart.h"
#include "framework/lists/TFGridList.h"
#include "framework/props/JClasses.h"

TFDBCTreeNodes::TFDBCTreeNodes(TShell_Tree_Nodes &tree) : TFDBCSlowniki(tree), FTree(tree), FChart(new TDBOrgChart)
{
    FChart->SetDataSource(FGL()->DS());
    FChart->SetFields(tree.KeyFieldName, TShell_Tree_Nodes::Parent, "Nazwa", "Symbol");
    FChart->OnMove = [this](const QVariant &parent) { MoveBelow(parent); };
    FChart->OnRefresh = [this] { FGL()->ExecuteGUI(gtRefreshF5); };
    SetClient(FChart);
    FGL()->hide(); // prints the rows
    FChart->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(FChart, &QWidget::customContextMenuRequested, this,
            [this](const QPoint &place) { Menu("&Dane")->popup(FChart->viewport()->mapToGlobal(place)); });
    connect(FChart, &QAbstractItemView::activated, this, [this] { Activate(); });
}

IDBGUIViewer *TFDBCTreeNodes::MainViewer()
{
    return FChart;
}

void TFDBCTreeNodes::FocusView()
{
    FChart->setFocus();
}

void TFDBCTreeNodes::MoveBelow(const QVariant &parent)
{
    if (FTree.ReadOnly() || !GetPresentVisible(vprNew))
        return;
    const QString name = FTree["Nazwa"]->AsString();
    const QVariant above = FTree.GetDataSet()->Lookup(FTree.KeyFieldName, parent, "Nazwa");
    if (!DBScreenApp->AskYesNo(QString("Czy \"%1\" ma podlegać pod \"%2\"?").arg(name, above.toString())))
        return;
    auto undo = qScopeGuard([this] { FTree.CancelChanges(); });
    FTree.EditIfNeeded();
    FTree[TShell_Tree_Nodes::Parent]->SetValue(parent);
    if (FTree.ApplyChanges())
        undo.dismiss();
}
