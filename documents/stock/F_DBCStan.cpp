#include "F_DBCStan.h"

#include "C_StockRows.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "masterdata/stock/C_StockStatement.h"
#include "shell/places/SysIds.h"

TFDBCAboutGoods::TFDBCAboutGoods(const QString &name, int sysId, TPersistentDataSetBrowseShell &list,
                                 const QString &goodsField, const QStringList &views)
    : TFDBChild(name, sysId, &list), FGoodsField(goodsField)
{
    if (!views.isEmpty())
        SetViews(views);
    EnablePresent(vptEdit, !goodsField.isEmpty());
}

void TFDBCAboutGoods::DoEdit()
{
    if (TPlaces::Place(siTowary)->ModifyItem(Shell()->FieldByName(FGoodsField)->Value(), omEdit))
        Shell()->ReopenKeepPosition();
}

TFDBCStockRows::TFDBCStockRows(TShlStockRows &list)
    : TFDBCAboutGoods("FDBCStockRows", siStanyMinimalne, list, "GUID", StockViews())
{
}

TFDBCStockStatement::TFDBCStockStatement(const QString &name, int sysId, TStatementShell &statement,
                                         const QString &goodsField, const QStringList &views)
    : TFDBCAboutGoods(name, sysId, statement, goodsField, views), FStatement(statement)
{
    if (!statement.Context.isNull()) // it is about one goods item
        SetCaptionSuffix(TPlaces::Place(siTowary)->GetDisplayText(statement.Context));
    QAction *const again =
        AddAction({"Nowe zestawienie...", "F6", {}, [this] { FStatement.AskAndReopen(); }, "document-new"});
    ToolBar()->addAction(again);
    Tasks()->AddTaskButtons({again});
    FGL()->GL()->SetInactiveText("Zestawienie nie zostało sporządzone. Klawisz F6 zaczyna od nowa.");
    FStatement.FollowColumnsOf(*FGL());
}

/// Who has cancelled a question is not asked again, as the lists' own opening would do.
void TFDBCStockStatement::InitView()
{
    TFChild::InitView();
    FStatement.IsActive() ? ComeBack() : FStatement.OpenIfClosed(true);
}
