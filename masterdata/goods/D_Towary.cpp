#include "D_Towary.h"

#include "framework/filters/TFilterItem.h"

TModule<TDTowary> DTowary;

TDTowary::TDTowary()
{
    const TFieldDefsSummaryOptions sum{.FooterKind = jskSum};
    const QString quantity = "#,##0.###", money = "#,##0.00";
    cdsTowary.FieldDefs = {
        {.FieldName = "symbol", .DisplayLabel = "Symbol", .DisplayWidth = 18},
        {.FieldName = "Nazwa", .DisplayLabel = "Nazwa", .DisplayWidth = 46},
        {.FieldName = "JednostkaNazwa", .DisplayLabel = "J.m.", .DisplayWidth = 6},
        {.FieldName = "ilosc", .DisplayLabel = "Stan|Ilość", .DisplayWidth = 10, .DisplayFormat = quantity},
        {.FieldName = "wartosc", .DisplayLabel = "Stan|Wartość", .DisplayFormat = money, .SummaryOptions = sum},
        {.FieldName = "zamowiono", .DisplayLabel = "Stan|Zamówiono", .DisplayWidth = 10, .DisplayFormat = quantity},
        {.FieldName = "cenazkpnet", .DisplayLabel = "Cena|zakupu netto", .DisplayWidth = 12, .DisplayFormat = money},
        {.FieldName = "cenaewid", .DisplayLabel = "Cena|ewidencyjna", .DisplayWidth = 12, .DisplayFormat = money},
        {.FieldName = "NazwaDostawcy", .DisplayLabel = "Dostawca", .DisplayWidth = 16},
        {.FieldName = "pkwiu", .DisplayLabel = "PKWiU", .DisplayWidth = 12},
        {.FieldName = "TreeNode", .DisplayLabel = "Klasyf. towarów", .DisplayWidth = 30},
    };
    cdsTowary.SetIndexFieldNames("symbol");
    cdsTowrPo.FieldDefs = {
        {.FieldName = "MagazynNazwa", .DisplayLabel = "Magazyn", .DisplayWidth = 30},
        {.FieldName = "ilosc", .DisplayLabel = "Ilość", .DisplayFormat = quantity},
        {.FieldName = "zarezerwowano", .DisplayLabel = "Zarezerwowano", .DisplayFormat = quantity},
        {.FieldName = "Dostepne", .DisplayLabel = "Dostępne", .DisplayFormat = quantity},
        {.FieldName = "zamowiono", .DisplayLabel = "Zamówiono", .DisplayFormat = quantity},
        {.FieldName = "stan_minimalny", .DisplayLabel = "Minimalnie", .DisplayFormat = quantity},
        {.FieldName = "wartosc", .DisplayLabel = "Wartość", .DisplayFormat = money, .SummaryOptions = sum},
    };
    FCSql.Filters.Define({
        Filter("T.Nazwa", "Nazwa").Flags({ffEqu, ffLike, ffLikeBegin}, ffLike),
        Filter("T.symbol", "Symbol").Flags({ffEqu, ffLike, ffLikeBegin}, ffLikeBegin),
        Filter("T.DostawcaGUID", "Dostawca")
            .LookUp("GUID", "Symbol", "SELECT GUID, Symbol FROM kontrah WHERE dostawca > 0"),
    });
    ShellTowary.SetFilters(&FCSql);
}
