#pragma once

#include "shell/places/TDBPlaces.h"

/// The place of goods and services.
class TDBPlacesTowary : public TDBPlaces
{
public:
    TDBPlacesTowary();

    /// The name; kind 1: the symbol.
    QString GetDisplayText(const QVariant &key, int kind = 0) override;

protected:
    bool EditItem() override;
};
