#pragma once

#include "masterdata/dictionaries/E_EditRecord.h"

class TJDBTreeView;
class TShell_Tree_Nodes;

/// The editor of every tree: all of it on the left, the fields of the current node on the right. Nodes are added beside
/// and below each other, and saved together.
class TETreeNodes : public TEEditRecord
{
    Q_OBJECT
public:
    explicit TETreeNodes(TShell_Tree_Nodes &tree);

protected:
    /// What its commands for the tree are called where people know them by other names.
    void NameCommands(const QString &beside, const QString &below, const QString &remove);
    void GoToSymbol();
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;
    void DoNew() override { AddNode(false); }
    void DoDelete() override;

private:
    void AddNode(bool below);

    TShell_Tree_Nodes &FNodes;
    TJDBTreeView *FTree;
    QAction *FAddBelow;
};
