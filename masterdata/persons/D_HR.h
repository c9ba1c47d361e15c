#pragma once

#include "C_EHR.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/filters/TFilterConteners.h"
#include "platform/data/TDataSource.h"
#include "shell/start/TModule.h"

/// Persons: the list, and what belongs to its current one.
class TDHR : public QObject
{
    Q_OBJECT
public:
    TDHR();

    TBroxSQLClientDataSet cdsHR, cdsKontakty;
    TShellHR ShellHR{&cdsHR};
    TShellKontakty ShellKontakty{&cdsKontakty, &ShellHR, "osobaGUID"};
    TFilterConteners FCHR{"cdsHR"};

    // The card
    TBroxSQLClientDataSet cdsEHR, cdsEKontakty;
    TShellEHR ShellEHR{&cdsEHR};
    TShellEKontakty ShellEKontakty{&cdsEKontakty, &ShellEHR, "osobaGUID"};
    TDataSource DSEKontakty{nullptr, &cdsEKontakty};
};

extern TModule<TDHR> DHR;

/// How contacts are shown everywhere.
TFieldDefsCollection ContactColumns();
