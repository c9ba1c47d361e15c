#pragma once

#include <functional>

class QWidget;

/// Asks whether somebody means to lose what he has typed, the same in every window. Only after a command that says so
/// does Enter mean yes: who pressed Escape may have meant a list or a field.
inline std::function<bool(bool isSaid)> MayLoseWork = [](bool) { return true; };

/// Something was typed there that goes with it: a long text, or cells that wait to be saved. Single lines count where
/// there are many; the few of a question are quickly typed again.
bool HoldsWork(const QWidget &window, bool alsoLines);
