#pragma once

#include <QString>

/// The user sets the minimum of that goods item in each of his warehouses. True when it was saved.
bool EditMinimumStock(const QString &goodsGUID);
