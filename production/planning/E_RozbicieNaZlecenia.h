#pragma once

class TShellEPlanProdPo;

/// The quantity of the current position, shared out among several with days, comments and order markers of their own:
/// each marker becomes a production order. True when the user has confirmed it.
bool SplitIntoOrders(TShellEPlanProdPo &positions);
