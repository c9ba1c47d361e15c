#pragma once

#include <numeric>

#include "TClientDataSetBrowseShell.h"

/// The keys of all rows, in the order shown.
inline QVariantList ShownKeysOf(const TClientDataSetBrowseShell &list)
{
    QList<int> rows(list.IsActive() ? list.GetDataSet()->RecordCount() : 0);
    std::iota(rows.begin(), rows.end(), 0);
    return list.KeysAt(rows);
}

/// Of the ticked ones alone, where ticking is how people answer. Commands ask for ChosenKeys.
inline QVariantList CheckedKeysOf(const TClientDataSetBrowseShell &list)
{
    return list.KeysAt(list.CheckedRows());
}
