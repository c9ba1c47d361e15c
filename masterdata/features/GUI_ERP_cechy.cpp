#include "C_ERP_cechy.h"
#include "E_ERP_cechy.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"

static TAreaPlaces FeaturePlaces([](TAreaPlaces &places) {
    places.Add(PlaceOf(TShellERP_cechy_def().Dictionary(), ListOf<TFDBCSlowniki, TShellERP_cechy_def>(),
                       CardOf<TEERP_cechy_def, TShellEERP_cechy_def>()));
});
