#pragma once

#include "C_QorvLog.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/filters/TFilterConteners.h"
#include "shell/start/TModule.h"

/// The activity log as people read it.
class TDQorvLog : public QObject
{
    Q_OBJECT
public:
    TDQorvLog();

    TShellLog &Shell() { return FShell; }

private:
    TBroxSQLClientDataSet FLog;
    TFilterConteners FFilters;
    TShellLog FShell;
};

extern TModule<TDQorvLog> DQorvLog;
