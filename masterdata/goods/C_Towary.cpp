#include "C_Towary.h"

#include "framework/data/JSql.h"

static const std::pair<const char *, const char *> GoodsViews[] = {
    {"Aktywne", "IFNULL(SZ.niewidoczny, 0) = 0"},
    {"Towary istniejące na stanie", "(P.ilosc > 0 OR T.usluga = 1)"},
    {"Towary na których był obrót", "IFNULL(SZ.niewidoczny, 0) = 0 AND P.idntowr IS NOT NULL"},
    {"Na stanie lub zamówione u dost", "(P.ilosc > 0 OR P.zamowiono > 0 OR T.usluga = 1)"},
    {"Wycofane", "SZ.niewidoczny = 1"},
    {"Wszystkie towary", ""},
};

TShellTowary::TShellTowary(TClientDataSet *dataSet)
{
    SetupShell(dataSet, kmList, "T", "GUID");
    RightName = "towrng|poziom";
    CheckFieldName = "Checked";
    DeletedFieldName = "deleted";
    TimeFieldName = "localtime";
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

TTowaryPoBrowse::TTowaryPoBrowse(TClientDataSet *dataSet, TShellTowary *goods)
{
    SetupShell(dataSet, kmList, "P", "idn");
    MasterLinkField = "idntowr";
    SetMasterShell(goods);
}

TSqlText TTowaryPoBrowse::GetDefaultSQL()
{
    return "SELECT P.idn, M.opis AS MagazynNazwa, P.ilosc, P.zarezerwowano, P.ilosc - P.zarezerwowano AS Dostepne, "
           "P.zamowiono, P.stan_minimalny, P.wartosc FROM TowrPo P LEFT JOIN magazyny M ON M.idnmagazynu = P.magazyn";
}
