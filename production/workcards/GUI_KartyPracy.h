#pragma once

#include "shell/places/TDBPlaces.h"

/// Work cards have no list of their own: they are reached from sub-orders, and by the number that is printed on them.
class TDBPlacesKartyPracy : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    /// Asks for the number, beginning with the one given, and opens that card.
    void FindAndEditWorkCard(int cardNumber);

    // Deletes the cards that were marked before, all or none; their operations are free again.
    /// 0 forgets all marks.
    void PrepareWorkCardDelete(int idn);
    enum TDeletion {
        anyCards = 0, // for those whose right is 5: also what is printed or settled
        fromList = 1,
        fromEditor = 11
    };
    /// False when they were kept, and the user knows why.
    bool RunWorkCardDelete(int type);
    void EndWorkCardDelete(int idn);

protected:
    bool PrepareEdit(TClientDataSetBrowseShell &record, const QVariant &key, TOpenMode mode) override;
};

TDBPlacesKartyPracy *DBPlacesKartyPracy();
