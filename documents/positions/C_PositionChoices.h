#pragma once

#include <QVariant>

#include <optional>

// What somebody chooses for many positions at once. None when he thought better of it.

std::optional<QVariant> ChooseVatRate();
std::optional<QVariant> ChoosePriceClass();
std::optional<int> ChooseRecalcMode(int present);
std::optional<int> ChooseKindOfSymbols(int present);
/// From 0: five categories of contractors, then five of goods. 0 takes the category away.
std::optional<QVariant> ChooseCategory(int column, const QVariant &present);
/// Empty for one that the company does not use.
QString CategoryName(int column);
