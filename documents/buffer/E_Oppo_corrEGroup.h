#pragma once

class TShellOppo_corr;

/// "Korekta pozycji grupującej": name, symbol, quantity and unit of the group that the current row of a correction
/// stands for. True when the user has changed them; the row is edited, and not posted.
bool EditCorrectedGroup(TShellOppo_corr &changes);
