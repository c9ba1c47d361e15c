#pragma once

#include <memory>
#include <vector>

class TDBPlaces;

/// The place of classes of features, for the module that holds all of them.
std::vector<std::unique_ptr<TDBPlaces>> FeaturePlaces();
