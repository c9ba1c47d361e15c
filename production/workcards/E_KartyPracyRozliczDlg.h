#pragma once

/// What the settlement window is for: hours of work cards, or transfers that have arrived.
enum TSettlementMode { rmTransfer = 0, rmWorkCard = 1 };

/// A foreman types or scans the number of a card and books hours on it, one card after another; or confirms transfers.
/// With a number the window is about that one alone, unless it was the first of several.
void ShowKartyPracyRozlicz(TSettlementMode mode, int idn = 0, bool goesOn = false);
