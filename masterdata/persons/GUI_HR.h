#pragma once

#include "shell/places/TDBPlaces.h"

/// The place of persons.
class TDBPlacesHR : public TDBPlaces
{
public:
    TDBPlacesHR();

    /// Surname and first names.
    QString GetDisplayText(const QVariant &key, int kind = 0) override;

protected:
    /// Groups belong to the program's settings.
    bool EditItem() override;
};
