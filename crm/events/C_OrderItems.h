#pragma once

#include <QString>

// An event may have an order document of its own key. The events under it are its items: each has the key of the
// position that it stands for.

bool HasOrderDocument(const QString &event);

/// Writes what has become of the items into the positions: date and description. Without a key it takes all of them.
/// False when the document may not be changed.
bool SyncCRMItems(const QString &event, const QString &item = {});
