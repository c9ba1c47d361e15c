#pragma once

#include <numeric>

#include "TClientDataSetBrowseShell.h"

/// The keys of these rows of a list whose key is one field.
inline QVariantList KeysOfRows(const TClientDataSetBrowseShell &list, const QList<int> &rows)
{
    QVariantList keys;
    for (const int row : rows)
        keys += list.GetDataSet()->ValueAt(row, list[list.KeyFieldName]);
    return keys;
}

/// Of all rows, in the order shown.
inline QVariantList ShownKeysOf(const TClientDataSetBrowseShell &list)
{
    QList<int> rows(list.IsActive() ? list.GetDataSet()->RecordCount() : 0);
    std::iota(rows.begin(), rows.end(), 0);
    return KeysOfRows(list, rows);
}

/// Of the ticked ones.
inline QVariantList CheckedKeysOf(const TClientDataSetBrowseShell &list)
{
    return KeysOfRows(list, list.CheckedRows());
}
