#pragma once

#include <QString>

// An event may have an order document of its own key. Events under it then stand for its positions: each has the key of
// one.

/// Makes a stage for each position that has none yet, and answers how many positions there are.
int CreateStagesFromOrder(const QString &event);

/// Writes what has become of the items into their positions: subject, description, date and amount. Without a key it
/// takes all of them.
/// False when the document may not be changed.
bool SyncCRMItems(const QString &event, const QString &item = {});
