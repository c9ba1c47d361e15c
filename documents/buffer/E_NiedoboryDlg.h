#pragma once

class TClientDataSet;

/// What the buffered document takes and is not there. True when the user wants the quantities corrected, or accepts the
/// shortage where the company allows that. Silent: it only tells.
bool ShowShortagesDialog(TClientDataSet &shortages, bool silent);
