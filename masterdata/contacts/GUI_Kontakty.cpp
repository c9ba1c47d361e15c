#include "FR_PimAdr.h"
#include "shell/places/TDBPlaces.h"

namespace {

/// Contacts have no list of their own: they are reached through their contractor.
class TDBPlacesKontakty : public TDBPlaces
{
public:
    using TDBPlaces::TDBPlaces;

    bool Browse(const QVariant &contractor) override { return EditContacts(okKontrahent, contractor.toString()); }
};

} // namespace

static TAreaPlaces ContactPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesKontakty>({.SysId = siKontakty,
                                   .Caption = "Kontakty i adresy",
                                   .Icon = "call-start",
                                   .Right = "kontrah|poziom",
                                   .Names = {"SELECT CONCAT(opis, ': ', adres) FROM kontakty WHERE GUID = ?"}});
});
