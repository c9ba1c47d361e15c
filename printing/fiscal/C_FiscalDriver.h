#pragma once

#include <QString>

#include <memory>

#include "IDrukFiskalny.h"

// The fiscal printer of this workstation and the library that drives it.

struct TFiscalDriverRelease
{
    void operator()(IDrukFiskalny *driver) const { driver->Release(); }
};
using TFiscalDriver = std::unique_ptr<IDrukFiskalny, TFiscalDriverRelease>;

/// What the workstation itself says (a line "DrukFisk=" in DrukFisk.ini among its settings), else the company.
QString GetDrukFiskalnyDllName();
/// A new driver, never null. The library stays loaded until the program ends.
TFiscalDriver GetDrukFiskalny();

/// Kept among the user's settings on this workstation, in the group "Kelt2000/Fiskalny".
struct TFiscalStation
{
    QString Port;
};
/// False when the workstation has no fiscal printer or doesn't use it ("Drukowany" is 1 if it does), and the user
/// knows.
bool ReadFiscalPrinterRegistry(TFiscalStation &station);
