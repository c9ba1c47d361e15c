#pragma once

#include "C_TreeDict.h"
#include "shell/start/TModule.h"

/// The classifications of the company.
class TDTreeDict : public QObject
{
    Q_OBJECT
public:
    TShlTreeDict Goods{TShlTreeDict::Goods}, Contractors{TShlTreeDict::Contractors},
        Industries{TShlTreeDict::Industries};
};

extern TModule<TDTreeDict> DTreeDict;
