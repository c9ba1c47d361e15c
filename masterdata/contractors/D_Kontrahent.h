#pragma once

#include "C_EKontrah.h"
#include "C_Kontrahent.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/filters/TFilterConteners.h"
#include "masterdata/persons/C_EHR.h"
#include "platform/data/TDataSource.h"
#include "shell/start/TModule.h"

/// Contractors: the list, and what belongs to its current one.
class TDKontrahent : public QObject
{
    Q_OBJECT
public:
    TDKontrahent();

    TBroxSQLClientDataSet cdsKontrah, cdsKontakty;
    TShlKontrah ShlKontrah{&cdsKontrah};
    TShellKontakty ShellKontakty{&cdsKontakty, &ShlKontrah, "kontrGUID"};
    TFilterConteners FC{"cdsKontrah"};

    // The card
    TBroxSQLClientDataSet cdsEKontrah, cdsEKontakty;
    TShlEKontrah ShlEKontrah{&cdsEKontrah};
    TShellEKontakty ShellEKontakty{&cdsEKontakty, &ShlEKontrah, "kontrGUID"};
    TDataSource DSEKontakty{nullptr, &cdsEKontakty};
};

extern TModule<TDKontrahent> DKontrahent;
