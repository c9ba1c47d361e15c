#pragma once

#include <optional>

#include "documents/engine/C_KindRules.h"

/// The user says what of an order is realised now, and makes the document for it. True when that was saved. A
/// production order takes materials from a warehouse and gives products to one, not on the same document: without a
/// direction the user is asked.
bool RealizeOrderPositions(const QString &order, std::optional<TMagTyp> direction = {});
/// Materials for what is open of a customer's order, by the recipes of its goods: for those who make it without a
/// production order. True when the document was saved.
bool IssueMaterialsByRecipes(const QString &order);
