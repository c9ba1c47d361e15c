#pragma once

#include "shell/places/SysIds.h"

/// Places of the stock statements, beside siStany and siStanyMagazynow.
enum TStockPlace {
    siStanyMinimalne = 9990,
    siStanAll = 9991,
    siStanLista = 9992,
    siStanWgDrzewa = 9993,
    siMinusyNaDzien = 9994,
    siZestawienieCennikow = 9995
};
