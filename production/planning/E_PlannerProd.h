#pragma once

#include "C_PlannerProd.h"
#include "framework/editors/TEData.h"

/// What a plan is filled with.
enum TPlanSource { psOrders, psOrdersByWarehouse, psFile, psGoods };

/// A new plan: its name and days, and its positions. Its key; empty when it was given up.
QString ExecutePlanProdWizard(TPlanSource source = psOrders);

/// The card of a plan.
class TEPlannerProd : public TEData
{
    Q_OBJECT
public:
    explicit TEPlannerProd(TShellEPlanProdNg &plan);

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;

private:
    void AddCommands();
    void AddRecipeCommands();
    TClientDataSet &Rows() const { return *FPlan.Positions.GetDataSet(); }
    void AddFromOrders();
    void ClearRecipes();
    void AssignRecipes();
    void JoinWarehouses();
    void MarkAsNotOrdered();
    void ShowOrder();

    TShellEPlanProdNg &FPlan;
    TCardTable *FList = nullptr;
    TFormView *FGrouping = nullptr;
    QString FGroups;
};
