#include "FR_Asortyment.h"

#include <QVariantList>

#include "C_Asortyment.h"
#include "framework/data/TLookupSql.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "platform/forms/TFormView.h"

/// Folders and items, to be found by symbol, name or the goods' symbol.
static const TLookupSql Catalogue("SELECT GUID, ParentGUID, IS_Folder, Symbol, Nazwa, Towr_Symb FROM erp_asort_types "
                                  "WHERE GUID <> '*' ORDER BY Symbol",
                                  "GUID", "Symbol;Nazwa;Towr_Symb");

TFRAsortyment::TFRAsortyment(TShellAsortymentFolders &folders, QWidget *owner)
    : QWidget(owner), FFolders(folders), FTree(new TJDBTreeView), FItems(new TFGridList)
{
    FFinder = new TFormView(
        Form{Lookup("GUID", "&Szukaj:", Catalogue).Width(60).OnChange([this] { LocateItem(FSearch.value("GUID")); })},
        this, ValuesOf(FSearch));
    FTree->SetDataSource(FFolders.DS());
    FTree->SetFields("GUID", TShell_Tree_Nodes::Parent, {Field("Symbol").Width(28), Field("Nazwa")});
    FItems->SetShell(&FFolders.Items);
    FItems->GL()->SetEmptyText("<Pusty katalog asortymentu>");

    auto *const parts = new QSplitter;
    parts->addWidget(FTree);
    parts->addWidget(FItems);
    parts->setSizes({400, 600}); // shares of the width
    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->addWidget(FFinder);
    column->addWidget(parts, 1);

    // Somebody who walks through the folders is not held up by each.
    constexpr int pause = 300; // milliseconds
    FLater.setInterval(pause);
    FLater.callOnTimeout(this, &TFRAsortyment::ShowItems);
    connect(FFolders.DS(), &TDataSource::DataChange, &FLater, qOverload<>(&QTimer::start));
    // What was sought in vain is no matter of whoever points to a row.
    connect(FTree, &QAbstractItemView::pressed, FFinder, &TFormView::GiveUpTyping);
    connect(FItems->GL(), &QAbstractItemView::pressed, FFinder, &TFormView::GiveUpTyping);
    connect(FTree->Model(), &QAbstractItemModel::modelReset, FTree, [this] { FTree->expandToDepth(1); });
}

void TFRAsortyment::ShowItems()
{
    FLater.stop();
    const QVariant folder = FFolders.KeyValue();
    if (folder == FFolderShown && FFolders.Items.IsActive())
        return;
    FFolderShown = folder;
    if (folder.isValid())
        FFolders.Items.Reopen();
    else
        FFolders.Items.Close();
}

void TFRAsortyment::LocateItem(const QVariant &key)
{
    const TLookupList catalogue = Catalogue;
    catalogue.DataSet->Open();
    const QVariantList found = catalogue.DataSet->Lookup("GUID", key, "ParentGUID;IS_Folder").toList();
    if (found.isEmpty())
        return;
    const bool isFolder = found[1].toInt() == 1;
    FFolders.LocateKey(isFolder ? key : found[0]);
    ShowItems();
    if (isFolder)
        FItems->GL()->setFocus(); // one of them is still to be chosen
    else
        FFolders.Items.LocateKey(key);
}
