#pragma once

#include "framework/props/IEventLog.h"

/// Writes into the table of what users did, as the logged-in user. Inside a save it is part of the save.
class TVerolanLog : public IEventLog
{
public:
    TVerolanLog() { EventLog = this; }
    ~TVerolanLog() override { EventLog = nullptr; }

    void WriteText(int place, int action, const QString &info, const QString &table, const QString &guid) override;
    void WriteDelta(int place, int action, TClientDataSet &dataSet, const QString &table, const QString &guid) override;
    QString DescribeChanges(TClientDataSet &dataSet) override;
    void ShowLog(int place, const QString &guid) override;
};
