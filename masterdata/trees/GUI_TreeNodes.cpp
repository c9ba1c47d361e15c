#include "GUI_TreeNodes.h"

#include "C_TreeNodes.h"
#include "E_TreeNodes.h"
#include "F_DBCTreeNodes.h"

static std::function<TFormMerge *()> Chart(TShell_Tree_Nodes &tree)
{
    return [&tree] { return new TFDBCTreeNodes(tree); };
}

TDBPlacesTreeNodes::TDBPlacesTreeNodes(TShell_Tree_Nodes &tree, std::function<TFormMerge *()> newWindow)
    : TDBPlacesSlowniki(tree, newWindow ? std::move(newWindow) : Chart(tree))
{
}

bool TDBPlacesTreeNodes::EditItem()
{
    return TETreeNodes(static_cast<TShell_Tree_Nodes &>(*GetShell())).OpenRecord(*GetEditShell());
}
