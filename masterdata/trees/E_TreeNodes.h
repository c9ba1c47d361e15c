#pragma once

#include "framework/editors/TEData.h"

class TJDBTreeView;
class TShell_Tree_Nodes;

/// The editor of every tree: all of it on the left, the fields of the current node on the right. Nodes are added beside
/// and below each other and saved together.
class TETreeNodes : public TEData
{
    Q_OBJECT
public:
    TETreeNodes(const QString &name, TShell_Tree_Nodes &tree, const std::vector<TFormElement> &columns);

protected:
    void Describe(TEditorPages &pages) override;
    /// Of a node.
    virtual TFormElement Fields() = 0;
    /// Nodes without others below them can be deleted here.
    void OfferDelete();
    /// "Podlega:" chosen from the tree itself.
    TFormElement ParentField(const QString &caption = QStringLiteral("Podlega:"));
    void DoNew() override { AddNode(false); }
    void DoDelete() override;
    void AfterFormShow() override;

private:
    void AddNode(bool below);

    TShell_Tree_Nodes &FNodes;
    TJDBTreeView *FTree;
};
