#include "C_Stan.h"

#include "framework/data/JSql.h"
#include "framework/props/IUser.h"
#include "framework/props/TDRegOvra.h"

TShellAktualnyrStanWyborMag::TShellAktualnyrStanWyborMag(TClientDataSet *dataSet)
{
    SetupShell(dataSet, kmList, "P", "idn");
    RightName = "towrng|poziom";
}

QStringList TShellAktualnyrStanWyborMag::Views()
{
    return {"Wartości z wyzerowanymi", "Wartości bez wyzerowanych"};
}

TSqlText TShellAktualnyrStanWyborMag::GetDefaultSQL()
{
    const TSqlText stock =
        "SELECT P.idn, T.GUID, T.symbol, T.Nazwa AS nazwa, K.Symbol AS symbolDostawcy, M.opis AS MagazynNazwa, "
        "J.Nazwa AS Jednostka, P.ilosc, P.zarezerwowano, P.ilosc - P.zarezerwowano AS dostepne, P.zamowiono, "
        "P.stan_minimalny, T.cenaewid AS cena_ewid, P.wartosc, T.TreeNode AS treenode "
        "FROM TowrPo P INNER JOIN TowrNg T ON T.GUID = P.idntowr LEFT JOIN Magazyny M ON M.IdnMagazynu = P.magazyn "
        "LEFT JOIN Jednostki J ON J.idn = T.jednostka LEFT JOIN kontrah K ON K.GUID = T.DostawcaGUID "
        "WHERE T.deleted = 0 AND T.usluga = 0 AND T.promocja_status <> 2";
    return AddSQLWhere(stock, GetOpenParam() == 1 ? "ABS(P.ilosc) > 0.001" : "");
}

/// Where the company wants it so, goods are seen by the members of their group.
TSqlText TShellAktualnyrStanWyborMag::PrepareFilteredSQL(const TSqlText &sql)
{
    const TSqlText filtered = TClientDataSetBrowseShell::PrepareFilteredSQL(sql);
    if (!User || User->IsAdminModeActive() ||
        !SettingsRegistry->ReadBool("UprawnieniaDoZapisow_w_towarach", false, "OPNGINFOPATH"))
        return filtered;
    return AddSQLWhere(filtered, TSqlText("T.ugrpGUID IN (SELECT grupaGUID FROM grupy_osob WHERE osobaGUID = ?)",
                                          User->GetUserGUID()));
}
