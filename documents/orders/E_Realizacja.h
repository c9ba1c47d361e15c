#pragma once

#include <optional>

#include "documents/engine/C_KindRules.h"

/// The user says what of an order is realised now, and makes the document for it. True when that was saved. A production
/// order takes materials from a warehouse and gives products to one, not on the same document: without a direction the
/// user is asked.
bool RealizeOrderPositions(const QString &order, std::optional<TMagTyp> direction = {});
