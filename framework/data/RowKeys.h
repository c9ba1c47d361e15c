#pragma once

#include <algorithm>
#include <numeric>

#include "TClientDataSetBrowseShell.h"

/// The keys of all rows, in the order shown.
inline QVariantList ShownKeysOf(const TPersistentDataSetShell &list)
{
    QList<int> rows(list.IsActive() ? list.GetDataSet()->RecordCount() : 0);
    std::iota(rows.begin(), rows.end(), 0);
    return list.KeysAt(rows);
}

/// The keys of the ticked rows alone, where ticking is how people answer, in the order in which they did. Commands ask
/// for ChosenKeys.
inline QVariantList CheckedKeysOf(const TClientDataSetBrowseShell &list)
{
    QList<int> rows = list.CheckedRows();
    std::ranges::stable_sort(rows, {}, [&list](int row) { return list.TickAt(row); });
    return list.KeysAt(rows);
}

/// The rows that a command for ticked ones alone is for: the base asks whether those are meant that a filter hides.
inline QVariantList MeantKeysOf(const TClientDataSetBrowseShell &list)
{
    const QList<int> ticked = list.CheckedRows();
    return list.KeysAt(ticked.isEmpty() || !list.MeantRows ? ticked : list.MeantRows(ticked, icNothing));
}

/// The rows of a command for all the others: what a filter hides is none of them.
inline QVariantList UntickedKeysOf(const TClientDataSetBrowseShell &list)
{
    const QVariantList ticked = CheckedKeysOf(list);
    QVariantList keys = ShownKeysOf(list);
    keys.removeIf([&](const QVariant &key) { return ticked.isEmpty() || ticked.contains(key); });
    return keys;
}
