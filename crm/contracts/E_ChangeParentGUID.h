#pragma once

class TClientDataSetBrowseShell;

// For the current row of a list of contracts and orders; true when it was changed.

/// Puts it under another row of that list.
bool ChangeParent(TClientDataSetBrowseShell &events);
/// Makes it a contract, an order or a sub-order.
bool ChangeKind(TClientDataSetBrowseShell &events);
