#pragma once

#include "TJClientDataSet.h"
#include "TShellHooks.h"

/// A shell that reads some columns only for those who want them.
class IColumnsOnDemand
{
public:
    virtual ~IColumnsOnDemand() = default;
    /// In the rows of these bookmarks or, without any, in all.
    virtual void ReadColumns(const QStringList &names, const QStringList &rows) = 0;
};

/// For whoever sorts by columns, sums or copies them, whether the user sees them or not.
inline void ReadColumns(TDataSet *dataSet, const QStringList &names, const QStringList &rows = {})
{
    const auto *const list = qobject_cast<TJClientDataSet *>(dataSet);
    if (auto *const shell = dynamic_cast<IColumnsOnDemand *>(list ? list->Shell() : nullptr);
        shell && list->Active() && !names.isEmpty())
        shell->ReadColumns(names, rows);
}
