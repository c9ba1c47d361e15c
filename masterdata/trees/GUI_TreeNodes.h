#pragma once

#include "masterdata/dictionaries/GUI_Slowniki.h"

class TShell_Tree_Nodes;

/// The place of a tree.
class TDBPlacesTreeNodes : public TDBPlacesSlowniki
{
public:
    /// With a window of its own, or the chart that all trees have.
    explicit TDBPlacesTreeNodes(TShell_Tree_Nodes &tree, std::function<TFormMerge *()> newWindow = {});

protected:
    bool EditItem() override;
};
