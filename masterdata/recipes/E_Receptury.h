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

    bool HasChanges() const override;

protected:
    void Describe(TEditorPages &pages) override;
    bool LocateKey(const QVariant &key) override;
    void PrepareRecord(const QVariant &key, TEditMode mode) override;
    void AfterFormShow() override;
    bool ApplyUpdates() override;

private:
    void AddCommands();
    TFormElement GeneralPage();
    TFormElement ItemPanel();
    void EndMaterials(TGridList &table) const;
    QString ProductionQuantity() const;
    /// With a warning when there are changes: the server reckons with what is saved.
    bool IsSaved();
    void Reckon();
    void ExportContents();
    void ShowControlSum();
    /// What is shown beside the record: its recommendations and its structure.
    void ReadRest();
    void ReadRecommendations();
    void ApplyRecommendations();

    TShellERecepturyNg &FRecipe;
    TClientDataSetBrowseShell FRecommendations;
    TClientDataSetBrowseShell FContents; // what 100 g of the product contain, where the company measures it
    const bool FHasContents;
    TFRRecepturyTree *FTree = nullptr;
};
