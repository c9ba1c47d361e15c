#include "C_EKontrah.h"
#include "C_Kontrahent.h"
#include "C_PlacesKontrahent.h"
#include "E_Kontrahent.h"
#include "F_DBCKontrahent.h"

static TAreaPlaces ContractorPlaces([](TAreaPlaces &places) {
    places.Add<TDBPlacesKontrahent>({.SysId = siKontrahent,
                                     .Caption = "Teczka kontrahentów",
                                     .Icon = "view-pim-contacts",
                                     .Right = "kontrah|poziom",
                                     .Menu = amEwidencja,
                                     .Turn = 10,
                                     .InPane = true,
                                     .List = ListOf<TFDBCKontrahent, TShlKontrah>(),
                                     .Card = CardOf<TEKontrahent, TShlEKontrah>(),
                                     .Names = {"SELECT nazwa FROM kontrah WHERE GUID = ?"},
                                     .SearchFields = "Symbol;nazwa;nip"});
});
