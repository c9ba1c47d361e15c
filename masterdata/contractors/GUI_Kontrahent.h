#pragma once

#include "shell/places/TDBPlaces.h"

/// The place of contractors.
class TDBPlacesKontrahent : public TDBPlaces
{
public:
    TDBPlacesKontrahent();

    /// The name.
    QString GetDisplayText(const QVariant &key, int kind = 0) override;

protected:
    bool EditItem() override;
};
