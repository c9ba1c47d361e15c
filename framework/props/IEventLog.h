#pragma once

#include "JClasses.h"

class TClientDataSet;

/// The company's record of what users did: place, action and record go by number and key.
class IEventLog
{
public:
    virtual ~IEventLog() = default;

    virtual void WriteText(int place, int action, const QString &info, const QString &table = {},
                           const QString &guid = {}) = 0;
    /// The changes that the dataset has not saved yet; none write nothing.
    virtual void WriteDelta(int place, int action, TClientDataSet &dataSet, const QString &table,
                            const QString &guid) = 0;
    /// The changes as a text, to be written once they are saved and new records have their numbers; empty for none.
    virtual QString DescribeChanges(TClientDataSet &dataSet) = 0;
    /// Shows what was done with a record of a place; everything without a key.
    virtual void ShowLog(int place, const QString &guid = {}) = 0;
};
