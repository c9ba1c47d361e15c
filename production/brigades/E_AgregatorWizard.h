#pragma once

/// The month of the brigades' reports: sums up its hours and costs, or moves it one step on. True when the user went to
/// the end.
enum TAggregatorMode { amSumUp, amChangeState };
bool ExecuteAggregatorWizard(TAggregatorMode mode);
