#pragma once

#include "C_ETowary.h"
#include "C_Towary.h"
#include "framework/data/TJClientDataSet.h"
#include "framework/filters/TFilterConteners.h"
#include "shell/start/TModule.h"

/// Goods and services: the list, and what belongs to its current one.
class TDTowary : public QObject
{
    Q_OBJECT
public:
    TDTowary();

    TBroxSQLClientDataSet cdsTowary, cdsTowrPo;
    TShellTowary ShellTowary{&cdsTowary};
    TTowaryPoBrowse TowaryPo{&cdsTowrPo, &ShellTowary};
    TFilterConteners FCSql{"cdsTowary"};

    TBroxSQLClientDataSet cdsEETowary; // the card
    TShellETowary ShellETowary{&cdsEETowary};
};

extern TModule<TDTowary> DTowary;
