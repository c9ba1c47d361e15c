#pragma once

#include "GUI_TreeNodes.h"

class TShlTreeDict;

/// In a small window that shows the tree: begins with the node of that key and gives the one chosen.
bool ChooseNode(TShell_Tree_Nodes &tree, QVariant &key, const QString &caption);

/// The place of a classification. Its nodes are chosen in the tree, and known by their paths.
class TDBPlacesTreeDict : public TDBPlacesTreeNodes
{
public:
    explicit TDBPlacesTreeDict(TShlTreeDict &tree);

    bool Choose(QVariant &key, const QString &caption = {}) override;

protected:
    bool EditItem() override;
};

/// Those of all classifications.
std::vector<std::unique_ptr<TDBPlaces>> TreePlaces();
