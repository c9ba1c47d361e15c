#include "GUI_Waluty.h"

#include "D_Waluty.h"
#include "F_Waluty.h"
#include "masterdata/dictionaries/E_Simple.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"
#include "shell/places/AppCenter.h"

namespace {

class TDBPlacesWaluty : public TDBPlacesSlowniki
{
public:
    TDBPlacesWaluty() : TDBPlacesSlowniki(DWaluty->ShlWaluty, NewWindow<TLWalutyKursy>) {}

protected:
    bool EditItem() override { return TESimple(DWaluty->ShlWaluty).OpenRecord(DWaluty->ShlWaluty); }
};

} // namespace

std::vector<std::unique_ptr<TDBPlaces>> CurrencyPlaces()
{
    std::vector<std::unique_ptr<TDBPlaces>> places;
    places.push_back(std::make_unique<TDBPlacesWaluty>());
    places.push_back(std::make_unique<TDBPlacesSlowniki>(DWaluty->ShlKursy));
    places.push_back(std::make_unique<TDBPlacesSlowniki>(DWaluty->ShlTabelaKursow));
    return places;
}
