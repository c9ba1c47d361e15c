#include "LocateObject.h"

bool LocateObjectOrEdge(TDataSet &dataSet, const QString &fieldName, const QVariant &value, bool goLast,
                        TLocateOptions options)
{
    if (!dataSet.Active())
        return false;
    if (dataSet.Locate(fieldName, value, options))
        return true;
    if (goLast)
        dataSet.Last();
    else
        dataSet.First();
    return false;
}
