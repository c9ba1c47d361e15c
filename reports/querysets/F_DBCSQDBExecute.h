#pragma once

#include "TSqdbExecutorPresenter.h"
#include "framework/lists/TFDBChild.h"

class TFRPivot10;

/// The result of a saved query: as a list with everything that lists can, and looked at across when the query says how.
class TFDBCSQDBExecute : public TFDBChild
{
    Q_OBJECT
public:
    explicit TFDBCSQDBExecute(TSqdbExecutorPresenter &query);

private:
    void Save();

    TSqdbExecutorPresenter &FQuery;
    TFRPivot10 *FPivot = nullptr;
};

/// Opens a saved query in a window of its own.
void ExecuteQuerySetWindow(const QString &fileName);
