#pragma once

#include "C_Receptury.h"
#include "framework/editors/TEData.h"

class TFRRecepturyTree;

/// The card of a recipe.
class TEReceptury : public TEData
{
    Q_OBJECT
public:
    explicit TEReceptury(TShellERecepturyNg &recipe);
    ~TEReceptury() override;

    void ApplyRecommendations();

protected:
    void Describe(TEditorPages &pages) override;
    void PrepareRecord(const QVariant &key, TEditMode mode) override;
    void AfterFormShow() override;
    bool ApplyUpdates() override;

private:
    void AddCommands();
    TFormElement GeneralPage();
    TFormElement ItemPanel();
    QString ProductionQuantity() const;
    void Reckon();
    void ShowControlSum();
    void ReadRecommendations();

    TShellERecepturyNg &FRecipe;
    TClientDataSetBrowseShell FRecommendations;
    TFRRecepturyTree *FTree = nullptr;
};
