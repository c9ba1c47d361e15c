#pragma once

#include "TClientDataSetBrowseShell.h"

/// The keys of these rows of a list whose key is one field.
inline QVariantList KeysOfRows(const TClientDataSetBrowseShell &list, const QList<int> &rows)
{
    QVariantList keys;
    for (const int row : rows)
        keys += list.GetDataSet()->ValueAt(row, list[list.KeyFieldName]);
    return keys;
}

/// In the order shown.
inline QVariantList CheckedKeysOf(const TClientDataSetBrowseShell &list)
{
    return KeysOfRows(list, list.CheckedRows());
}
