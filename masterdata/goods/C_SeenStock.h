#pragma once

#include "platform/data/TSqlText.h"
#include "shell/places/SysIds.h"

/// The rows of stock "P" that the panel below the register of goods shows, and every sum of stock adds up. Others name
/// the column that holds their warehouse.
TSqlText SeenStock(const QString &warehouse = "P.magazyn");

/// Lists that show stock are read again when one of these places has saved something.
constexpr bool MovesStock(int place)
{
    return place == siSprzedaz || place == siZamowienia;
}
