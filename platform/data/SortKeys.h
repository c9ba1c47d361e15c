#pragma once

#include <QVariant>

#include <functional>
#include <vector>

/// One number for each of the values that stands in their order (that of CompareValues), 0 for nothing. Rows are then
/// sorted by numbers alone, whatever the column holds.
std::vector<quint64> SortKeys(int count, const std::function<QVariant(int)> &value);
