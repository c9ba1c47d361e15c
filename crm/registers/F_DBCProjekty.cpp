#include "F_DBCProjekty.h"

#include "crm/frames/FR_TreeComs.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/props/IUser.h"
#include "shell/places/SysIds.h"

TFDBCProjekty::TFDBCProjekty(TShlPlany &list)
    : TFDBCCommisions("FDBCPlany", siPlany, list, {.Views = "Oglądasz plany ...", .List = "Lista planów i projektów"}),
      FTree(new TFRTreeComs("FFRTreeComs"))
{
    Tasks()->setToolTip("Plany i projekty.");
    AddPresentation("Podsumowanie planu", FTree, &FTree->Rows());
    FTree->PrintEnabled = false; // the window does it
    connect(FTree->GL(), &QAbstractItemView::doubleClicked, this, [this] { ExecutePresent(vptEdit); });
    ToolBar()->addAction(AddAction({.Caption = "Nalicz postęp realizacji planu",
                                    .Needs = {EventsRight, rlCreate},
                                    .Execute = [this] { UpdateCommisionAggregates(FTree->RootGUID(), true); },
                                    .Icon = "accessories-calculator",
                                    .Visible = [this] { return IsTree(); }}));
    AddAction({.Caption = "Odśwież widok drzewa",
               .Execute = [this] { FTree->Rows().ReopenKeepPosition(); },
               .Visible = [this] { return IsTree(); }});
    FTree->AddMenuActions(Menu("&Dane")->actions());
    FollowStatusOf(*FTree);
}

TFDBCProjekty::~TFDBCProjekty()
{
    delete FTree; // while its rows are there
}

IDBGUIViewer *TFDBCProjekty::MainViewer()
{
    return IsTree() ? FTree : TFDBCCommisions::MainViewer();
}

void TFDBCProjekty::PresentationChanged()
{
    if (IsTree())
        FTree->SetRootGUID(List().HasRecords() ? List().GetKeyValue() : QString());
}

void TFDBCProjekty::DoDelete()
{
    DBScreenApp->ShowInfo("Brak możliwości usuwania rekordów,\nsugerujemy zmianę statusu");
}

void TFDBCProjekty::PresentReport(int number, TPrintKind kind)
{
    if (IsTree() && number == 0)
        FTree->PrintDataSet(List().GetCaption(), kind);
    else
        TFDBCCommisions::PresentReport(number, kind);
}
