#pragma once

#include "C_Stan.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/filters/TFilterConteners.h"
#include "shell/start/TModule.h"

/// What is in stock.
class TDStan : public QObject
{
    Q_OBJECT
public:
    TDStan();

    TBroxSQLClientDataSet cdsAktualnyrStanWyborMag;
    TShellAktualnyrStanWyborMag ShellAktualnyrStanWyborMag{&cdsAktualnyrStanWyborMag};
    TFilterConteners FCAktualnyrStanWyborMag{"cdsShellAktualnyrStanWyborMag"};
};

extern TModule<TDStan> DStan;
