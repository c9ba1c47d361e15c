#include "D_Stan.h"

#include "framework/data/Columns.h"
#include "framework/filters/TFilterItem.h"

TModule<TDStan> DStan;

TDStan::TDStan()
{
    cdsAktualnyrStanWyborMag.FieldDefs = {
        Col("symbol", "Symbol Tow.", 18),
        Col("nazwa", "Nazwa", 42),
        Col("symbolDostawcy", "Dostawca", 16),
        Col("MagazynNazwa", "Magazyn", 24),
        Col("Jednostka", "J.m.", 6),
        Quantity("ilosc", "Stan|Ilość"),
        Quantity("dostepne", "Stan|Dostępne"),
        Quantity("stan_minimalny", "Stan|Min."),
        Money("wartosc", "Stan|Wartość", 14).Sum(),
        Quantity("zamowiono", "Zamówiono"),
        Quantity("zarezerwowano", "Zarezerwowano").Hidden(),
        Money("cena_ewid", "Cena ewid.").Hidden(),
        Col("treenode", "Klasyf. towarów", 30).Hidden(),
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
