#pragma once

#include "framework/data/TClientDataSetBrowseShell.h"
#include "platform/data/TDecimal.h"

class TFRGridView;
class TFormView;

/// All that a quantity of the product needs, with what its half-products are made of.
class TFRRecepturyTree : public QWidget
{
    Q_OBJECT
public:
    TFRRecepturyTree();
    ~TFRRecepturyTree() override;

    /// Read as soon as somebody sees it.
    void ShowRecipe(const QString &recipe);

protected:
    void showEvent(QShowEvent *event) override;

private:
    void Reload();
    void OpenComponent();

    TClientDataSetBrowseShell FRows;
    TFRGridView *FList;
    TFormView *FBar;
    QString FRecipe, FName;
    bool FIsStale = false;
    TDecimal FWorth;
    int FView = 1; // 0 is a plain list, 1 the tree
    TDecimal FQuantity = 1;
};

/// In a window of its own.
void ShowRecipeStructure(const QString &recipe);
