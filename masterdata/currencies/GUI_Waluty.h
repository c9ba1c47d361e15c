#pragma once

#include "shell/places/TDBPlaces.h"

/// Those of currencies, their rates and the tables of rates.
std::vector<std::unique_ptr<TDBPlaces>> CurrencyPlaces();
