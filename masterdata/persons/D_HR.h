#pragma once

#include "C_HR.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/filters/TFilterConteners.h"
#include "shell/start/TModule.h"

/// Persons: the list, and what belongs to its current one.
class TDHR : public QObject
{
    Q_OBJECT
public:
    TDHR();

    TBroxSQLClientDataSet cdsHR, cdsKontakty;
    TShellHR ShellHR{&cdsHR};
    TShellKontakty ShellKontakty{&cdsKontakty, &ShellHR, QStringLiteral("osobaGUID")};
    TFilterConteners FCHR{QStringLiteral("cdsHR")};
};

extern TModule<TDHR> DHR;

/// How contacts are shown everywhere.
TFieldDefsCollection ContactColumns();
