#pragma once

#include "C_Kontrahent.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/filters/TFilterConteners.h"
#include "masterdata/persons/C_HR.h"
#include "shell/start/TModule.h"

/// Contractors: the list, and what belongs to its current one.
class TDKontrahent : public QObject
{
    Q_OBJECT
public:
    TDKontrahent();

    TBroxSQLClientDataSet cdsKontrah, cdsKontakty;
    TShlKontrah ShlKontrah{&cdsKontrah};
    TShellKontakty ShellKontakty{&cdsKontakty, &ShlKontrah, QStringLiteral("kontrGUID")};
    TFilterConteners FC{QStringLiteral("cdsKontrah")};
};

extern TModule<TDKontrahent> DKontrahent;
