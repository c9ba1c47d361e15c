#include "C_Waluty.h"
#include "F_Waluty.h"
#include "framework/data/Columns.h"
#include "masterdata/dictionaries/E_Simple.h"
#include "masterdata/dictionaries/GUI_Slowniki.h"

static TAreaPlaces CurrencyPlaces([](TAreaPlaces &places) {
    places.Add(DictionaryPlace<TShlWaluty, TLWalutyKursy, TESimple>());
    places.Add(DictionaryPlace<TShlKursy>());
    places.Add(DictionaryPlace(TDictionary{.SysId = siTabelaKursow,
                                           .Caption = "Definicje tabelek kursowych",
                                           .Group = "Finanse",
                                           .Icon = "view-currency-list",
                                           .Right = "SL_FINANSE",
                                           .Select = "SELECT * FROM tabele_kursowe",
                                           .Order = "nazwa",
                                           .Columns = {Col("nazwa", "Nazwa", 50).Required()}}));
});
