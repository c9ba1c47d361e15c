#include "D_Stan.h"

#include "framework/filters/TFilterItem.h"

TModule<TDStan> DStan;

TDStan::TDStan()
{
    const QString quantity = "#,##0.###", money = "#,##0.00";
    cdsAktualnyrStanWyborMag.FieldDefs = {
        {.FieldName = "symbol", .DisplayLabel = "Symbol Tow.", .DisplayWidth = 18},
        {.FieldName = "nazwa", .DisplayLabel = "Nazwa", .DisplayWidth = 42},
        {.FieldName = "symbolDostawcy", .DisplayLabel = "Dostawca", .DisplayWidth = 16},
        {.FieldName = "MagazynNazwa", .DisplayLabel = "Magazyn", .DisplayWidth = 24},
        {.FieldName = "Jednostka", .DisplayLabel = "J.m.", .DisplayWidth = 6},
        {.FieldName = "ilosc", .DisplayLabel = "Stan|Ilość", .DisplayWidth = 10, .DisplayFormat = quantity},
        {.FieldName = "dostepne", .DisplayLabel = "Stan|Dostępne", .DisplayWidth = 10, .DisplayFormat = quantity},
        {.FieldName = "stan_minimalny", .DisplayLabel = "Stan|Min.", .DisplayWidth = 10, .DisplayFormat = quantity},
        {.FieldName = "wartosc",
         .DisplayLabel = "Stan|Wartość",
         .DisplayWidth = 14,
         .DisplayFormat = money,
         .SummaryOptions = {.FooterKind = jskSum}},
        {.FieldName = "zamowiono", .DisplayLabel = "Zamówiono", .DisplayWidth = 10, .DisplayFormat = quantity},
        {.FieldName = "zarezerwowano", .DisplayLabel = "Zarezerwowano", .DisplayFormat = quantity, .Visible = false},
        {.FieldName = "cena_ewid", .DisplayLabel = "Cena ewid.", .DisplayFormat = money, .Visible = false},
        {.FieldName = "treenode", .DisplayLabel = "Klasyf. towarów", .DisplayWidth = 30, .Visible = false},
    };
    cdsAktualnyrStanWyborMag.SetIndexFieldNames("symbol");
    FCAktualnyrStanWyborMag.Filters.Define({
        Filter("(P.ilosc < P.stan_minimalny)", "Poniżej stanu minimalnego").Named("PonizejMin").Flags({ffLogic}),
        Filter("P.magazyn", "Magazyn")
            .Type(ftInteger)
            .LookUp("IdnMagazynu", "opis", "SELECT IdnMagazynu, opis FROM Magazyny ORDER BY opis"),
        Filter("T.DostawcaGUID", "Dostawca")
            .Named("dostawcaGUID")
            .LookUp("GUID", "Symbol", "SELECT GUID, Symbol FROM kontrah WHERE dostawca > 0"),
        Filter("T.symbol", "Symbol towaru").Named("SymbolTowaru").Flags({ffLike, ffLikeBegin}, ffLikeBegin),
        Filter("T.TreeNode", "Klasyf. towarów").Named("treenode").Flags({ffLike}),
        Filter("T.kategoria", "Kategoria").Named("kategoria"),
    });
    ShellAktualnyrStanWyborMag.SetFilters(&FCAktualnyrStanWyborMag);
}
