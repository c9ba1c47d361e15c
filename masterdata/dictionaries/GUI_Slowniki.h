#pragma once

#include "C_Slowniki.h"
#include "shell/places/TDBPlaces.h"

class TFormMerge;

/// The place of a dictionary. Making it puts the dictionary into the program: from then on it stands in the menu
/// "Słowniki", and others have its rows chosen by its number.
class TDBPlacesSlowniki : public TDBPlaces
{
public:
    /// With a window of its own, or the one that all dictionaries have.
    explicit TDBPlacesSlowniki(TShlSlownik &dictionary, std::function<TFormMerge *()> newWindow = {});

protected:
    bool PrepareEdit(const QVariant &key, TOpenMode mode, const QVariant &extra) override;
    bool CanDelete() const override { return true; }
    bool EditItem() override;
};
