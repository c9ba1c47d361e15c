#include "C_StockRows.h"

#include "framework/data/JSql.h"
#include "masterdata/goods/C_Towary.h"
#include "masterdata/stock/C_StockRights.h"
#include "masterdata/stock/C_StockStatement.h"

TShlStockRows::TShlStockRows()
{
    SetupShell(kmList, "P", "idn");
    FieldDefs() = {
        Col("symbol", "Symbol Tow.", 18).Frozen(),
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
    GetDataSet()->SetIndexFieldNames("symbol");
    DefineFilters(
        "cdsStockRows",
        {
            Filter("(P.ilosc < " + QString(MinimumStock) + ")", "Poniżej stanu minimalnego")
                .Named("PonizejMin")
                .Flags({ffLogic}),
            Filter("P.magazyn", "Magazyn")
                .Type(ftInteger)
                .LookUp("IdnMagazynu", "opis", "SELECT IdnMagazynu, opis FROM Magazyny ORDER BY opis"),
            ContractorFilter("T.DostawcaGUID", "Dostawca", "dostawca").Named("dostawcaGUID"),
            Filter("T.symbol", "Symbol towaru").Named("SymbolTowaru").Flags({ffLike, ffLikeBegin}, ffLikeBegin),
            Filter("T.TreeNode", "Klasyf. towarów").Named("treenode").Flags({ffLike}),
            Filter("T.kategoria", "Kategoria").Named("kategoria"),
        });
}

TSqlText TShlStockRows::GetDefaultSQL()
{
    HidePurchasePrices(*this, {"wartosc", "cena_ewid"});
    const TSqlText stock =
        "SELECT P.idn, T.GUID, T.symbol, T.Nazwa AS nazwa, K.Symbol AS symbolDostawcy, M.opis AS MagazynNazwa, "
        "J.Nazwa AS Jednostka, P.ilosc, P.zarezerwowano, P.ilosc - P.zarezerwowano AS dostepne, P.zamowiono, " +
        TSqlText(MinimumStock) +
        " AS stan_minimalny, T.cenaewid AS cena_ewid, P.wartosc, T.TreeNode AS treenode "
        "FROM TowrPo P INNER JOIN TowrNg T ON T.GUID = P.idntowr LEFT JOIN Magazyny M ON M.IdnMagazynu = P.magazyn "
        "LEFT JOIN Jednostki J ON J.idn = T.jednostka LEFT JOIN kontrah K ON K.GUID = T.DostawcaGUID "
        "WHERE " +
        StockedGoods("T") + TSqlText(" AND P.magazyn IN (?)", WarehousesOfUser(rlView));
    return AddSQLWhere(stock, GetOpenParam() == svWithoutZeros ? "ABS(P.ilosc) > 0.001" : "");
}

TSqlText TShlStockRows::GetFirstKeysSQL(const QString &order)
{
    const TSqlText goods = FirstGoods(order);
    return goods.IsEmpty()
               ? goods
               : "SELECT P.idn FROM (" + goods + " LIMIT 200) T STRAIGHT_JOIN TowrPo P ON P.idntowr = T.GUID";
}
