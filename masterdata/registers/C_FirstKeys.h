#pragma once

#include "platform/data/TSqlText.h"

/// For GetFirstKeysSQL: the keys of these rows in the order of a list that is sorted by columns of that table, if the
/// server sorts by them quickly; else empty.
TSqlText KeysInOrder(const TSqlText &rows, const QString &alias, const QString &order, const QStringList &columns);
