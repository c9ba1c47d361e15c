#pragma once

#include "TPersistentDataSetBrowseShell.h"
#include "platform/data/TClientDataSet.h"

/// For one record of a long list nobody waits until the others have come.
inline bool GoToRecord(TPersistentDataSetBrowseShell &list, const QVariant &key)
{
    if (list.IsActive() && !list.GetDataSet()->IsComplete())
        list.RefreshRowsByKeys({key});
    return list.LocateKey(key);
}
