#pragma once

#include <functional>

/// Asks whether somebody means to lose what he has typed, the same in every window.
inline std::function<bool()> MayLoseWork = [] { return true; };
