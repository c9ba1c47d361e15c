#include "E_TreeNodes.h"

#include "C_TreeNodes.h"
#include "framework/grids/TJDBTreeView.h"
#include "framework/props/JClasses.h"
#include "platform/forms/TFormView.h"

TETreeNodes::TETreeNodes(const QString &name, TShell_Tree_Nodes &tree, const std::vector<TFormElement> &columns)
    : TEData(name), FNodes(tree), FTree(new TJDBTreeView)
{
    SetSysId(tree.Dictionary().SysId);
    SetDisplayField(QStringLiteral("Nazwa"));
    FTree->SetDataSource(DS());
    FTree->SetFields(tree.KeyFieldName, QStringLiteral("ParentGUID"), columns);
    FTree->setMinimumSize(fontMetrics().averageCharWidth() * 60, fontMetrics().height() * 22);
    const auto mayAdd = [this] { return CanModify(); };
    AddAction({.Caption = "Dodaj pozycję",
               .Execute = [this] { AddNode(false); },
               .Icon = "list-add",
               .Enabled = mayAdd}); // Ctrl+N as everywhere
    AddAction({.Caption = "Dodaj podpozycję",
               .Key = "Ctrl+Shift+N",
               .Execute = [this] { AddNode(true); },
               .Icon = "format-indent-more",
               .Enabled = mayAdd});
}

void TETreeNodes::Describe(TEditorPages &pages)
{
    pages.Page("  &1 Dane ogólne  ", Row{Control(FTree).Wide(), Fields()});
}

TFormElement TETreeNodes::ParentField(const QString &caption)
{
    return Lookup("ParentGUID", caption, FNodes.Nodes("Nazwa;Symbol")).Wide();
}

void TETreeNodes::AfterFormShow()
{
    TEData::AfterFormShow();
    FTree->expandAll();
}

void TETreeNodes::AddNode(bool below)
{
    if (!View()->TakeOver())
        return;
    FNodes.PostIfEditing();
    below ? FNodes.Tree().AddChild() : FNodes.Tree().AddSibling();
    View()->GoTo(QStringLiteral("Symbol"));
    if (auto *const symbol = qobject_cast<QLineEdit *>(View()->ControlOf(QStringLiteral("Symbol"))))
        symbol->selectAll();
}

void TETreeNodes::OfferDelete()
{
    EnablePresent(vptDelete);
    Menu("&Dane")->addAction(StandardAction(this, vptDelete));
}

void TETreeNodes::DoDelete()
{
    if (FNodes.HasChildren(FNodes.KeyValue()))
        DBScreenApp->ShowInfo(QStringLiteral("Pozycja ta ma własne podpozycje i nie można jej usunąć!"));
    else
        FNodes.ConfirmDelete(QStringLiteral("Czy usunąć tę pozycję!"));
}
