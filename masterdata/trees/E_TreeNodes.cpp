#include "E_TreeNodes.h"

#include "C_TreeNodes.h"
#include "framework/grids/TJDBTreeView.h"
#include "framework/props/JClasses.h"
#include "platform/forms/TFormView.h"

TETreeNodes::TETreeNodes(TShell_Tree_Nodes &tree) : TEEditRecord(tree), FNodes(tree), FTree(new TJDBTreeView)
{
    SetDisplayField("Nazwa");
    HasOwnRows = true;
    FTree->SetDataSource(DS());
    FTree->SetFields(tree.KeyFieldName, TShell_Tree_Nodes::Parent, {Field("Nazwa").Width(36), Field("Symbol")});
    FTree->setMinimumSize(fontMetrics().averageCharWidth() * 54, fontMetrics().height() * 18);

    StandardAction(this, vprNew)->setText("Dodaj pozycję");
    FAddBelow = AddAction({.Caption = "Dodaj podpozycję",
                           .Key = "Ctrl+Shift+N",
                           .Execute = [this] { AddNode(true); },
                           .Icon = "format-indent-more",
                           .Enabled = [this] { return CanModify(); }});
    // What is only marked as deleted has its recycle bin in the list.
    if (tree.DeletedFieldName.isEmpty()) {
        EnablePresent(vptDelete);
        Menu("&Dane")->addAction(StandardAction(this, vptDelete));
    }
}

void TETreeNodes::NameCommands(const QString &beside, const QString &below, const QString &remove)
{
    StandardAction(this, vprNew)->setText(beside);
    FAddBelow->setText(below);
    StandardAction(this, vptDelete)->setText(remove);
}

void TETreeNodes::Describe(TEditorPages &pages)
{
    TFormElement fields = Fields();
    TLookupList parents = FNodes.Nodes();
    parents.TextOf = [](const QVariant &) { return QString(); }; // the root stands below nothing
    fields.Children.push_back(Lookup(TShell_Tree_Nodes::Parent, "Podlega:", parents).Wide());
    pages.Page("  &1 Dane ogólne  ", Row{Control(FTree), fields});
}

void TETreeNodes::AfterFormShow()
{
    TEEditRecord::AfterFormShow();
    FTree->expandAll();
}

void TETreeNodes::AddNode(bool below)
{
    if (!View()->TakeOver())
        return;
    FNodes.PostIfEditing();
    below ? FNodes.Tree().AddChild() : FNodes.Tree().AddSibling();
    GoToSymbol();
}

void TETreeNodes::GoToSymbol()
{
    View()->GoTo("Symbol");
    if (auto *const symbol = qobject_cast<QLineEdit *>(View()->ControlOf("Symbol")))
        symbol->selectAll();
}

void TETreeNodes::DoDelete()
{
    if (const QString reason = FNodes.WhyNotDelete(FNodes.KeyValue()); !reason.isEmpty())
        DBScreenApp->ShowInfo(reason);
    else
        FNodes.ConfirmDelete("Czy usunąć tę pozycję!");
}
