#pragma once

class TShellEPlanProdNg;

// A row for each product and recipe, a column for each warehouse that receives them. What the user has changed there is
// written into the positions of the plan. True when he has confirmed it.

bool ShowPlanByWarehouses(TShellEPlanProdNg &plan);
/// For the product of the current position: what has no recipe yet is shared out among its recipes.
bool ShowPlanSplitByRecipes(TShellEPlanProdNg &plan);
