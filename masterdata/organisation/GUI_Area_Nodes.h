#pragma once

#include <memory>
#include <vector>

class TDBPlaces;

/// The places of how the company is organised, for the module that holds all of them.
std::vector<std::unique_ptr<TDBPlaces>> OrganisationPlaces();
