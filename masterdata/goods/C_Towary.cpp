#include "C_Towary.h"

#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/filters/TFilterItem.h"

static const std::pair<const char *, const char *> GoodsViews[] = {
    {"Aktywne", "IFNULL(SZ.niewidoczny, 0) = 0"},
    {"Towary istniejące na stanie", "(P.ilosc > 0 OR T.usluga = 1)"},
    {"Towary na których był obrót", "IFNULL(SZ.niewidoczny, 0) = 0 AND P.idntowr IS NOT NULL"},
    {"Na stanie lub zamówione u dost", "(P.ilosc > 0 OR P.zamowiono > 0 OR T.usluga = 1)"},
    {"Wycofane", "SZ.niewidoczny = 1"},
    {"Wszystkie towary", ""},
};

TShellTowary::TShellTowary()
{
    SetupShell(kmList, "T", "GUID");
    CheckFieldName = "Checked";
    DeletedFieldName = "deleted";
    TimeFieldName = "localtime";
    FieldDefs() = {
        Col("symbol", "Symbol", 18).Frozen(),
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
    GetDataSet()->SetIndexFieldNames("symbol");
    DefineFilters("cdsTowary", {
                                   Filter("T.Nazwa", "Nazwa").Flags({ffEqu, ffLike, ffLikeBegin}, ffLike),
                                   Filter("T.symbol", "Symbol").Flags({ffEqu, ffLike, ffLikeBegin}, ffLikeBegin),
                                   Filter("T.DostawcaGUID", "Dostawca")
                                       .LookUp("GUID", "Symbol", "SELECT GUID, Symbol FROM kontrah WHERE dostawca > 0"),
                               });
}

QStringList TShellTowary::Views()
{
    QStringList names;
    for (const auto &[name, condition] : GoodsViews)
        names += QString::fromUtf8(name);
    return names;
}

TSqlText TShellTowary::GetDefaultSQL()
{
    const TSqlText goods =
        "SELECT T.idn, T.GUID, 0 AS Checked, T.symbol, T.Nazwa, J.Nazwa AS JednostkaNazwa, P.ilosc, P.wartosc, "
        "P.zamowiono, T.min_stan_alert, T.cenazkpnet, T.cenaewid, K.Symbol AS NazwaDostawcy, T.pkwiu, T.TreeNode, "
        "SZ.kolor, SZ.styl, T.`localtime` FROM TowrNg T "
        "LEFT JOIN (SELECT idntowr, SUM(ilosc) AS ilosc, SUM(wartosc) AS wartosc, SUM(zamowiono) AS zamowiono "
        "FROM TowrPo GROUP BY idntowr) P ON P.idntowr = T.GUID "
        "LEFT JOIN Jednostki J ON J.idn = T.jednostka LEFT JOIN kontrah K ON K.GUID = T.DostawcaGUID "
        "LEFT JOIN status_zapisu SZ ON SZ.idn = T.promocja_status AND SZ.rodzaj = 0";
    return AddSQLWhere(goods, GoodsViews[GetOpenParam()].second);
}

TTowaryPoBrowse::TTowaryPoBrowse(TClientDataSetBrowseShell *goods)
{
    SetupShell(kmList, "P", "idn");
    MasterLinkField = "idntowr";
    SetMasterShell(goods);
    FieldDefs() = {
        Col("MagazynNazwa", "Magazyn", 30),         Quantity("ilosc", "Ilość"),
        Quantity("zarezerwowano", "Zarezerwowano"), Quantity("Dostepne", "Dostępne"),
        Quantity("zamowiono", "Zamówiono"),         Quantity("stan_minimalny", "Minimalnie"),
        Money("wartosc", "Wartość").Sum(),
    };
}

TSqlText TTowaryPoBrowse::GetDefaultSQL()
{
    return "SELECT P.idn, M.opis AS MagazynNazwa, P.ilosc, P.zarezerwowano, P.ilosc - P.zarezerwowano AS Dostepne, "
           "P.zamowiono, P.stan_minimalny, P.wartosc FROM TowrPo P LEFT JOIN magazyny M ON M.idnmagazynu = P.magazyn";
}
