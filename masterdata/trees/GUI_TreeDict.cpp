#include "GUI_TreeDict.h"

#include "D_TreeDict.h"
#include "E_TreeNodes.h"
#include "framework/grids/TJDBTreeView.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/F_DBCSlowniki.h"
#include "platform/forms/TFormDialog.h"

namespace {

class TETreeDict : public TETreeNodes
{
public:
    explicit TETreeDict(TShlTreeDict &tree) : TETreeNodes(tree), FTree(tree) {}

protected:
    void DoDelete() override
    {
        const QString path = FTree[FTree.PathField()]->AsString();
        const QString question = QString("Czy usunąć „%1” i wszystko, co jest poniżej?").arg(path);
        if (!FTree.HasChildren(FTree.KeyValue()))
            FTree.ConfirmDelete();
        else if (DBScreenApp->AskYesNo(question, false))
            FTree.DeleteBranch();
    }

private:
    TShlTreeDict &FTree;
};

} // namespace

TDBPlacesTreeDict::TDBPlacesTreeDict(TShlTreeDict &tree)
    : TDBPlacesTreeNodes(tree, [&tree] { return new TFDBCSlowniki(tree); })
{
}

bool TDBPlacesTreeDict::EditItem()
{
    return TETreeDict(static_cast<TShlTreeDict &>(*GetShell())).OpenRecord(*GetEditShell());
}

bool TDBPlacesTreeDict::Choose(QVariant &key, const QString &caption)
{
    return ChooseNode(static_cast<TShell_Tree_Nodes &>(*GetShell()), key, caption);
}

bool ChooseNode(TShell_Tree_Nodes &nodes, QVariant &key, const QString &caption)
{
    nodes.OpenIfClosed();
    if (!key.isNull())
        nodes.LocateKey(key);
    TDataSource source(nullptr, nodes.GetDataSet());
    auto *const tree = new TJDBTreeView;
    tree->SetDataSource(&source);
    tree->SetFields(nodes.KeyFieldName, TShell_Tree_Nodes::Parent, {Field("Nazwa").Width(50)});
    tree->setMinimumSize(tree->fontMetrics().averageCharWidth() * 60, tree->fontMetrics().height() * 24);
    tree->expandAll();
    TFormDialog dialog(caption.isEmpty() ? "Wybierz" : caption);
    dialog.setObjectName("ETreeDict");
    dialog.SetForm(Form{Control(tree)});
    dialog.AddButton("Wybierz", mrOk);
    dialog.AddButton("Anuluj", mrCancel);
    QObject::connect(tree, &QAbstractItemView::doubleClicked, &dialog, [&dialog] { dialog.Accept(); });
    if (dialog.exec() != mrOk || !nodes.HasRecords())
        return false;
    key = nodes.KeyValue();
    return true;
}

std::vector<std::unique_ptr<TDBPlaces>> TreePlaces()
{
    std::vector<std::unique_ptr<TDBPlaces>> places;
    for (TShlTreeDict *const tree : {&DTreeDict->Goods, &DTreeDict->Contractors, &DTreeDict->Industries})
        places.push_back(std::make_unique<TDBPlacesTreeDict>(*tree));
    return places;
}
