#include "C_StockTurnover.h"

#include "documents/turnover/C_Turnover.h"
#include "framework/filters/TFilterConteners.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "masterdata/stock/C_StockRights.h"

namespace {

/// Sums of the positions "o" as some warehouses see them. A transfer between two of these is a receipt and an issue.
class TFlow
{
public:
    explicit TFlow(const QVariantList &warehouses)
        : FIn(IsIn("o.domagazynu", warehouses)), FOut(IsIn("o.zmagazynu", warehouses)),
          FBought(IsIn("o.przychod_do", warehouses)), FSold(IsIn("o.rozchod_z", warehouses))
    {
    }

    TSqlText Touches() const { return "(" + FIn + " OR " + FOut + ")"; }

    // Of an amount of stock, which services do not move
    TSqlText Received(const TSqlText &amount) const { return Moved(amount, FIn); }
    TSqlText Issued(const TSqlText &amount) const { return Moved(amount, FOut); }
    TSqlText Left(const TSqlText &amount) const { return Moved(amount, "(" + FIn + " - " + FOut + ")"); }

    /// In kilograms. Goods that are counted in them have no weight on their card.
    TSqlText WeightOf(TSqlText (TFlow::*side)(const TSqlText &) const) const
    {
        return "ROUND(" + (this->*side)("ABS(o.waga)") + " + " + (this->*side)("IF(o.waga = 0, ABS(o.ilosc), 0)") +
               " * (SELECT kg FROM v_towr_kg WHERE GUID = o.idntowr), 4)";
    }

    // Net values: what is given back moves goods the other way, but is taken off the side that it comes from
    TSqlText Bought() const { return "SUM(o.znak * o.wartnet * " + FBought + ")"; }
    /// Internal issues leave at cost.
    TSqlText Sold() const { return "SUM(o.znak * " + SeenAmount("o.wartnet", "o", "0") + " * " + FSold + ")"; }
    TSqlText SoldLessBought() const { return Sold() + " - " + Bought(); }

private:
    static TSqlText Moved(const TSqlText &amount, const TSqlText &side)
    {
        return "SUM(" + amount + " * (o.usluga <= 0) * " + side + ")";
    }
    static TSqlText IsIn(const char *warehouse, const QVariantList &warehouses)
    {
        return "(" + TSqlText(warehouse) + " IN (" + TSqlText::List(warehouses) + "))";
    }

    TSqlText FIn, FOut, FBought, FSold;
};

const TSqlText Pieces = "ABS(o.ilosc)", StockValue = "o.wartmag", BookValue = "ROUND(ABS(o.ilosc) * t.cenaewid, 4)";

TSqlText AveragePrice(const char *traded)
{
    const TSqlText counts = "(NOT o.zwrot AND (" + TSqlText(traded) + "))";
    return "ROUND(SUM(o.wartnet * " + counts + ") / NULLIF(SUM(o.ilosc * " + counts + "), 0), 4)";
}

TSqlText WithVat(const TSqlText &net)
{
    return "ROUND(" + net + " * (1 + IFNULL((SELECT Value FROM v_erp_vat WHERE ID = t.vat), 0)), 4)";
}

void AddNameOfGoods(TStatementColumns &columns)
{
    columns.Add(Col("symbol", "Symbol Tow.", 14).Frozen(), "t.symbol");
    columns.Add(Col("nazwa", "Nazwa towaru", 36), "t.Nazwa");
    columns.Add(Col("Jednostka", "J.m.", 5), "(SELECT Nazwa FROM Jednostki WHERE idn = t.jednostka)");
}

void AddCardOfGoods(TStatementColumns &columns)
{
    columns.AddCost(Price("cena_ewid", "Cena ewid."), "t.cenaewid");
    columns.Add(Price("SrCenaSprzedazy", "Śr. cena sprzedaży").Hidden(), AveragePrice("o.Partner = 1"));
    columns.AddCost(Price("SrCenaZakupu", "Śr. cena zakupu").Hidden(), AveragePrice("o.Partner = 2 OR o.rodzaj = 51"));
    columns.Add(Col("treenode", "Klasyf.drzew.", 30).Hidden(), "t.TreeNode");
    columns.Add(Col("symbolDostawcy", "Dostawca symbol", 16).Hidden(),
                "(SELECT Symbol FROM kontrah WHERE GUID = t.DostawcaGUID)");
    columns.Add(Col("dostawcaGUID", "Dostawca").Hidden(), "t.DostawcaGUID");
    columns.Add(Col("wyroznikStr", "Wyróżnik", 14).Hidden(),
                "(SELECT MAX(nazwa) FROM wyrozniki WHERE app <> 'Pl' AND symbol = t.wyroznik)");
    columns.Add(Quantity("waga_jedn", "Waga jedn.").Hidden(), "t.waga");
    columns.Add(Quantity("ilewopakowaniu", "Ile w opakowaniu").Hidden(), "t.ilewopakowaniu");
    columns.Add(Col("pkwiu", "PKWiU", 12).Hidden(), "t.pkwiu");
    columns.Add(Col("kod_fiskalny", "Kod fiskalny", 14).Hidden(), "t.kod_fiskalny");
    columns.Add(Col("vatSTR", "VAT", 6).Hidden(), "(SELECT shortname FROM v_erp_vat WHERE ID = t.vat)");
    columns.Add(Col("TowrIdn", "Id towaru").Hidden(), "t.idn");
    columns.Add(Unseen("idntowr"), "o.idntowr");
    columns.AddCategories(cctGoods, "t");
}

void AddTurnoverOfWarehouse(TStatementColumns &columns, int warehouse)
{
    const TFlow flow({warehouse});
    const auto quantity = [=](const QString &name, const QString &label) {
        return Quantity(name.arg(warehouse), label.arg(warehouse)).Sum();
    };
    const auto money = [=](const QString &name, const QString &label) {
        return Money(name.arg(warehouse), label.arg(warehouse)).Sum();
    };
    columns.Add(quantity("il_przych_%1", "Ilość przychód mag. %1"), flow.Received(Pieces));
    columns.Add(quantity("il_rozch_%1", "Ilość rozchód mag. %1"), flow.Issued(Pieces));
    columns.Add(quantity("ilosc_%1", "Ilość w mag. %1"), flow.Left(Pieces));
    columns.Add(quantity("waga_przych_%1", "Waga przychód mag. %1").Hidden(), flow.WeightOf(&TFlow::Received));
    columns.Add(quantity("waga_rozch_%1", "Waga rozchód mag. %1").Hidden(), flow.WeightOf(&TFlow::Issued));
    columns.Add(quantity("waga_%1", "Waga w mag. %1").Hidden(), flow.WeightOf(&TFlow::Left));
    columns.AddCost(money("w_przych_%1", "Przychód mag. %1"), flow.Received(StockValue));
    columns.AddCost(money("w_rozch_%1", "Rozchód mag. %1"), flow.Issued(StockValue));
    columns.AddCost(money("wartosc_%1", "Wartość mag. %1"), flow.Left(StockValue));
    columns.AddCost(money("wartnet_p%1", "Wartość netto przychód mag. %1").Hidden(), flow.Bought());
    columns.Add(money("wartnet_r%1", "Wartość netto rozchód mag. %1").Hidden(), flow.Sold());
    columns.AddCost(money("wartnet%1", "Wartość netto mag. %1").Hidden(), flow.SoldLessBought());
    columns.AddCost(money("WartoscCenieEwid%1", "Wartość w cenie ewid. mag. %1").Hidden(), flow.Left(BookValue));
}

} // namespace

TStockTurnoverShell::TStockTurnoverShell(const QString &filtersId)
{
    SetupShell(kmList, "o", "idntowr");
    GetDataSet()->SetIndexFieldNames("symbol");
    TFilterItem day = PeriodFilter("o.DataWplywu", "Data wpływu", ffLess).On();
    DefineFilters(filtersId,
                  {day, GoodsFilter("o.idntowr"), DistinguisherFilter(), SupplierFilter(), GoodsClassFilter(),
                   OperationFilter("o.rodzaj", "Rodzaj operacji..."),
                   OperationFilter("IFNULL(N2.rodzaj, N.rodzaj)", "Rodzaj dok. fin.").Named("RodzajFin"),
                   PeriodFilter("o.datasprzed", "Data Sprzedaży"), PeriodFilter("N.datawystaw", "Data wystawienia"),
                   ContractorFilter("N.KontrGUID", "Kontrahent"), ContractorFilter("N.PlatnikGUID", "Płatnik"),
                   WarehouseFilter("o.zmagazynu", "z magazynu"), WarehouseFilter("o.domagazynu", "do magazynu"),
                   CodeFilter("o.usluga", "Typ karty towarowej", "TYP_KART_TOW"),
                   Filter("t.pkwiu", "PKWiU").Flags({ffLike})});
    AddCategoryFilters(cctGoods, "t");
    AddCategoryFilters(cctContractors, "K", "katcol%1_kontr");
    RememberFilters();
    // Today's stock until another day is asked for, whatever it was the last time.
    GetFilters()->Filters.FindByName("DataWplywu")->ValueDown.clear();
}

TSqlText TStockTurnoverShell::MovesOf(const QVariantList &warehouses) const
{
    return " FROM v_obroty o JOIN TowrNg t ON t.GUID = o.idntowr LEFT JOIN opng N ON N.GUID = o.idnoper "
           "LEFT JOIN kontrah K ON K.GUID = N.KontrGUID LEFT JOIN opng N2 ON N2.GUID = o.idnoperfin "
           "WHERE o.Tymczasowa = 0 AND IFNULL(N.deleted, 0) = 0 AND " +
           TFlow(warehouses).Touches() + " AND " + GoodsOfUser("t") + " AND (" + DocumentsOfUser("N") + " OR " +
           DocumentsOfUser("N2") + ") GROUP BY o.idntowr" +
           (GetOpenParam() == svWithoutZeros ? " HAVING ABS(ilosc_r) > 0.001" : "");
}

TSqlText TShellAll::Describe(TStatementColumns &columns)
{
    const QVariantList warehouses = WarehousesOfUser(rlView);
    const TFlow flow(warehouses);
    AddNameOfGoods(columns);
    columns.Add(Quantity("il_przych", "Ilość|Przychód").Sum(), flow.Received(Pieces));
    columns.Add(Quantity("il_rozch", "Ilość|Rozchód").Sum(), flow.Issued(Pieces));
    columns.Add(Quantity("ilosc_r", "Ilość|Stan").Sum(), flow.Left(Pieces));
    columns.AddCost(Money("w_przych", "Wartość|Przychód").Sum(), flow.Received(StockValue));
    columns.AddCost(Money("w_rozch", "Wartość|Rozchód").Sum(), flow.Issued(StockValue));
    columns.AddCost(Money("wartosc", "Wartość|Stan").Sum(), flow.Left(StockValue));
    columns.AddCost(Money("wartosc_brt_r", "Wartość brt."), WithVat(flow.Left(StockValue)));
    columns.AddCost(Money("wartnet_p", "Wartość netto przych.").Sum(), flow.Bought());
    columns.Add(Money("wartnet_r", "Wartość netto rozch.").Sum(), flow.Sold());
    columns.AddCost(Money("wartnet", "Wartość netto").Sum(), flow.SoldLessBought());
    columns.AddCost(Money("WartoscCenieEwid", "Wartość w cenie ewidencyjnej").Hidden(), flow.Left(BookValue));
    columns.Add(Quantity("waga_przych", "Waga przych.").Sum(), flow.WeightOf(&TFlow::Received));
    columns.Add(Quantity("waga_rozch", "Waga rozch").Sum(), flow.WeightOf(&TFlow::Issued));
    columns.Add(Quantity("waga_r", "Różnica wag").Sum(), flow.WeightOf(&TFlow::Left));
    columns.AddCost(Price("cenazkpnet", "Cena zak.tow."), "t.cenazkpnet");
    AddCardOfGoods(columns);
    return MovesOf(warehouses);
}

bool TShellLista::AskQuestions()
{
    return ChooseWarehouses(FWarehouses, rlView);
}

TSqlText TShellLista::Describe(TStatementColumns &columns)
{
    const TFlow flow(FWarehouses);
    AddNameOfGoods(columns);
    columns.Add(Quantity("il_przych", "Il. przych. razem").Sum(), flow.Received(Pieces));
    columns.Add(Quantity("il_rozch", "Il. rozch. razem").Sum(), flow.Issued(Pieces));
    columns.Add(Quantity("ilosc_r", "Il. razem").Sum(), flow.Left(Pieces));
    columns.AddCost(Money("w_przych", "Wart. przych. razem").Sum(), flow.Received(StockValue));
    columns.AddCost(Money("w_rozch", "Wart. rozch. razem").Sum(), flow.Issued(StockValue));
    columns.AddCost(Money("wartosc_r", "Wart. razem").Sum(), flow.Left(StockValue));
    columns.AddCost(Money("wartosc_brt_r", "Wart. brt. razem").Hidden(), WithVat(flow.Left(StockValue)));
    columns.AddCost(Money("wartnet_p", "Wart. net. przych. razem").Sum().Hidden(), flow.Bought());
    columns.Add(Money("wartnet_r", "Wart. net. rozch. razem").Sum().Hidden(), flow.Sold());
    columns.AddCost(Money("wartnet", "Wart. net. razem").Sum().Hidden(), flow.SoldLessBought());
    columns.AddCost(Money("wart_c_ewidenc_przych", "Wart. w c.ewid. przych.").Hidden(), flow.Received(BookValue));
    columns.AddCost(Money("wart_c_ewidenc_rozch", "Wart. w c.ewid. rozch.").Hidden(), flow.Issued(BookValue));
    for (const QVariant &warehouse : std::as_const(FWarehouses))
        AddTurnoverOfWarehouse(columns, warehouse.toInt());
    columns.AddCost(Price("SrCena_r", "Śr. cena ").Hidden(),
                    "ROUND(" + flow.Left(StockValue) + " / NULLIF(" + flow.Left(Pieces) + ", 0), 4)");
    columns.AddCost(Price("cenazkpnet", "Ost. cena zakupu").Hidden(), "t.cenazkpnet");
    columns.Add(Col("symboludost", "Symbol u dost.", 16).Hidden(), "t.symboludost");
    columns.Add(Col("lokalizacje", "Lokalizacje", 20).Hidden(),
                "CONCAT_WS(';', NULLIF(t.lokalizacja1, ''), NULLIF(t.lokalizacja2, ''), NULLIF(t.lokalizacja3, ''), "
                "NULLIF(t.lokalizacja4, ''))");
    AddCardOfGoods(columns);
    return MovesOf(FWarehouses);
}
