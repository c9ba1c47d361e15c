#pragma once

#include "platform/forms/Form.h"

/// Pieces, masses and areas of an object of that kind, as a part of a form over it: its own beside those that are
/// computed from what it holds.
TFormElement TOB_AggValues(const std::function<int()> &kind);
