#pragma once

class TDataSet;

/// Open positions of orders become positions of a document in the server's buffer: those of its contractor, or for a
/// transfer those between its two warehouses. The user ticks them. False when none was added.
bool PickOrderPositions(const TDataSet &header);
/// Documents of this kind realise orders.
bool RealisesOrders(int kind);
