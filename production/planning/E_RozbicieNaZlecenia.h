#pragma once

class TDecimal;
class TShellEPlanProdPo;

/// The quantity of the current position, shared out among several with days, comments and order markers of their own:
/// each marker becomes a production order. True when the user has confirmed it.
bool SplitIntoOrders(TShellEPlanProdPo &positions);
/// Asks about what was shared out, and tells when it is more than there was.
bool AcceptsShares(const TDecimal &shared, const TDecimal &before);
