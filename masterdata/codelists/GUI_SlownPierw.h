#pragma once

#include <memory>
#include <vector>

class TDBPlaces;

/// The places of dictionaries and category columns, for the module that holds all of them.
std::vector<std::unique_ptr<TDBPlaces>> CodeListPlaces();
