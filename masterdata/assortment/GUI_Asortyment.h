#pragma once

#include <memory>
#include <vector>

class TDBPlaces;

/// The place of the assortment, for the module that holds all of them.
std::vector<std::unique_ptr<TDBPlaces>> AssortmentPlaces();
