#pragma once

#include <QString>

/// The price components of goods, or without them those of a branch and of the branches above it. With neither the user
/// chooses the branch. True when something was saved.
bool ShowPriceComponents(const QString &goods, const QString &path);
