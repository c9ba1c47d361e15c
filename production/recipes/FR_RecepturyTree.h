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

    void ShowRecipe(const QString &recipe);
    void Reload();

private:
    void OpenComponent();

    TClientDataSetBrowseShell FRows;
    TFRGridView *FList;
    TFormView *FQuantityBox;
    QString FRecipe;
    TDecimal FQuantity = 1;
};

/// In a window of its own.
void ShowRecipeStructure(const QString &recipe, const QString &name);
