#include "FR_Asortyment.h"

#include <QVariantList>

#include "D_Asortyment.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFGridList.h"
#include "platform/forms/TFormView.h"

TFRAsortyment::TFRAsortyment(QWidget *owner)
    : QWidget(owner), FFolders(nullptr, DAsortyment->Folders.GetDataSet()), FTree(new TJDBTreeView),
      FItems(new TFGridList)
{
    FFinder = new TFormView(Form{Lookup("GUID", "&Szukaj:", DAsortyment->Catalogue()).Width(60).OnChange([this] {
                                LocateItem(FSearch.value("GUID"));
                            })},
                            this, ValuesOf(FSearch));
    FTree->SetDataSource(&FFolders);
    FTree->SetFields("GUID", TShell_Tree_Nodes::Parent, {Field("Symbol").Width(28), Field("Nazwa")});
    FItems->SetShell(&DAsortyment->Items);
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
    FLater.setSingleShot(true);
    FLater.setInterval(pause);
    FLater.callOnTimeout(this, &TFRAsortyment::ShowItems);
    connect(&FFolders, &TDataSource::DataChange, &FLater, qOverload<>(&QTimer::start));
    connect(FTree->Model(), &QAbstractItemModel::modelReset, FTree, [this] { FTree->expandToDepth(1); });
}

void TFRAsortyment::ShowItems()
{
    FLater.stop();
    const QVariant folder = DAsortyment->Folders.KeyValue();
    if (folder == FFolderShown && DAsortyment->Items.IsActive())
        return;
    FFolderShown = folder;
    if (folder.isValid())
        DAsortyment->Items.Reopen();
    else
        DAsortyment->Items.Close();
}

void TFRAsortyment::LocateItem(const QVariant &key)
{
    const TLookupList catalogue = DAsortyment->Catalogue();
    catalogue.DataSet->Open();
    const QVariantList found = catalogue.DataSet->Lookup("GUID", key, "ParentGUID;IS_Folder").toList();
    if (found.isEmpty())
        return;
    const bool isFolder = found[1].toInt() == 1;
    DAsortyment->Folders.LocateKey(isFolder ? key : found[0]);
    ShowItems();
    if (!isFolder)
        DAsortyment->Items.LocateKey(key);
}
