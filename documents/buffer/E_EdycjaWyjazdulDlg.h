#pragma once

class TShellOpngE;

/// The dispatch trip that a stored document belongs to: vehicle, driver, times, and the weighing of its goods. A
/// document without one gets it when the dialog ends with OK.
bool EditDispatchTrip(TShellOpngE &document);
