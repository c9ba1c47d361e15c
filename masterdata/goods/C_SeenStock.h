#pragma once

#include "platform/data/TSqlText.h"

/// The rows of stock "P" that the panel below the register of goods shows, and every sum of stock adds up. Others name
/// the column that holds their warehouse.
TSqlText SeenStock(const QString &warehouse = "P.magazyn");
