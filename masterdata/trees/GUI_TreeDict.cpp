#include "C_TreeDict.h"
#include "E_TreeNodes.h"
#include "framework/grids/TJDBTreeView.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"
#include "platform/forms/TFormDialog.h"

namespace {

class TETreeDict : public TETreeNodes
{
public:
    explicit TETreeDict(TShlTreeDict &tree) : TETreeNodes(tree), FTree(tree)
    {
        tree.GetDataSet()->SetIndexFieldNames(TShlTreeDict::AsTree);
        NameCommands("Nowa pozycja", "Nowa podpozycja", "Usuń pozycję");
    }

protected:
    void DoDelete() override
    {
        const QString path = FTree[FTree.PathField()]->AsString();
        const QString question = QString("Czy usunąć „%1” i wszystko, co jest poniżej?").arg(path);
        if (!FTree.HasChildren(FTree.KeyValue()))
            FTree.ConfirmDelete("Czy chcesz usunąć tę pozycję?\n\n" + path);
        else if (DBScreenApp->AskYesNo(question, false))
            FTree.DeleteBranch();
    }

private:
    TShlTreeDict &FTree;
};

/// The place of a classification. Its nodes are chosen in a small window that shows the tree.
class TDBPlacesTreeDict : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

protected:
    bool ShowChoice(TClientDataSetBrowseShell &nodes, const TRecordChoice &choice,
                    const std::function<QString()> &begin) override
    {
        nodes.GetDataSet()->SetIndexFieldNames(TShlTreeDict::AsTree);
        nodes.Reopen();
        const QString missed = begin();
        TDataSource source(nullptr, nodes.GetDataSet());
        auto *const tree = new TJDBTreeView;
        tree->SetDataSource(&source);
        tree->SetFields(nodes.KeyFieldName, TShell_Tree_Nodes::Parent, {Field("Nazwa").Width(50)});
        tree->setMinimumSize(tree->fontMetrics().averageCharWidth() * 60, tree->fontMetrics().height() * 24);
        tree->expandAll();
        tree->SearchText(missed);
        TFormDialog dialog(choice.Caption.isEmpty() ? "Wybierz" : choice.Caption);
        dialog.setObjectName("ETreeDict");
        // Nodes may be called otherwise than the path under which a record is filed.
        dialog.SetForm(Form{Control(tree),
                            Text([&nodes] { return nodes.HasRecords() ? nodes["Sciezka"]->AsString() : QString(); })});
        QObject::connect(tree->selectionModel(), &QItemSelectionModel::currentChanged, dialog.View(),
                         [&dialog] { dialog.View()->Refresh(); });
        dialog.AddButton("Wybierz", mrOk);
        dialog.AddButton("Anuluj", mrCancel);
        if (GetLevel() >= rlCreate)
            dialog.AddSideButton("&Edytuj pozycję", [&] {
                ModifyItem(nodes.KeyValue(), omEdit);
                nodes.CloseReopenKeepPosition();
                tree->expandAll();
            });
        QObject::connect(tree, &QAbstractItemView::doubleClicked, &dialog, [&dialog] { dialog.Accept(); });
        return dialog.exec() == mrOk;
    }
};

} // namespace

static TAreaPlaces TreePlaces([](TAreaPlaces &places) {
    for (const auto tree : {TShlTreeDict::Goods, TShlTreeDict::Contractors, TShlTreeDict::Industries}) {
        TPlace place = DictionaryPlace<TShlTreeDict, TFDBCSlowniki, TETreeDict>(tree);
        place.ChoiceColumn = "Sciezka"; // records are filed under paths
        places.Add<TDBPlacesTreeDict>(place);
    }
});
