#include "D_Towary.h"

#include "framework/data/Columns.h"
#include "framework/filters/TFilterItem.h"

TModule<TDTowary> DTowary;

TDTowary::TDTowary()
{
    cdsTowary.FieldDefs = {
        Col("symbol", "Symbol", 18),
        Col("Nazwa", "Nazwa", 46),
        Col("JednostkaNazwa", "J.m.", 6),
        Quantity("ilosc", "Stan|Ilość"),
        Money("wartosc", "Stan|Wartość").Sum(),
        Quantity("zamowiono", "Stan|Zamówiono"),
        Money("cenazkpnet", "Cena|zakupu netto"),
        Money("cenaewid", "Cena|ewidencyjna"),
        Col("NazwaDostawcy", "Dostawca", 16),
        Col("pkwiu", "PKWiU", 12),
        Col("TreeNode", "Klasyf. towarów", 30),
    };
    cdsTowary.SetIndexFieldNames("symbol");
    cdsTowrPo.FieldDefs = {
        Col("MagazynNazwa", "Magazyn", 30),         Quantity("ilosc", "Ilość"),
        Quantity("zarezerwowano", "Zarezerwowano"), Quantity("Dostepne", "Dostępne"),
        Quantity("zamowiono", "Zamówiono"),         Quantity("stan_minimalny", "Minimalnie"),
        Money("wartosc", "Wartość").Sum(),
    };
    FCSql.Filters.Define({
        Filter("T.Nazwa", "Nazwa").Flags({ffEqu, ffLike, ffLikeBegin}, ffLike),
        Filter("T.symbol", "Symbol").Flags({ffEqu, ffLike, ffLikeBegin}, ffLikeBegin),
        Filter("T.DostawcaGUID", "Dostawca")
            .LookUp("GUID", "Symbol", "SELECT GUID, Symbol FROM kontrah WHERE dostawca > 0"),
    });
    ShellTowary.SetFilters(&FCSql);
}
