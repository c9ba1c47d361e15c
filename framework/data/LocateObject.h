#pragma once

#include <QVariant>

#include "platform/data/TDataSet.h"

/// Goes to the row with that value, or to the last or first one when there is none.
bool LocateObjectOrEdge(TDataSet &dataSet, const QString &fieldName, const QVariant &value, bool goLast,
                        TLocateOptions options = {});
