#include "C_StockTurnover.h"

#include "documents/turnover/C_Turnover.h"
#include "framework/filters/TFilterConteners.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/goods/C_Towary.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "masterdata/stock/C_StockRights.h"

static const QString NameOfSum = "IFNULL(o.s%1, 0)";

TSqlText TGoodsSums::Sum(const TSqlText &amount, const TSqlText &condition)
{
    // Adding nothing costs the server less than adding 0.
    const TSqlText sum = "SUM(IF(" + condition + ", " + amount + ", NULL))";
    if (!FSums.contains(sum))
        FSums += sum;
    return TSqlText(NameOfSum.arg(FSums.indexOf(sum)));
}

TSqlText TGoodsSums::Columns(const TSqlText &expressions) const
{
    TSqlText columns;
    for (int i = 0; i < FSums.size(); ++i)
        if (expressions.Text().contains(NameOfSum.arg(i)))
            columns += ", " + FSums[i] + TSqlText(QString(" AS s%1").arg(i));
    return columns;
}

TSqlText TGoodsSums::Names(const TSqlText &expressions, bool less) const
{
    const QString read = less ? ", b.s%1 - IFNULL(c.s%1, 0) AS s%1" : ", b.s%1";
    TSqlText columns;
    for (int i = 0; i < FSums.size(); ++i)
        columns += TSqlText((expressions.Text().contains(NameOfSum.arg(i)) ? read : ", 0.0000 AS s%1").arg(i));
    return columns;
}

namespace {

/// What the positions of some warehouses add up to for the goods "t". A transfer between two of these is a receipt and
/// an issue.
class TFlow
{
public:
    TFlow(TGoodsSums &sums, const QVariantList &warehouses)
        : FSums(sums), FIn(IsIn("o.domagazynu", warehouses)), FOut(IsIn("o.zmagazynu", warehouses)),
          FBought(IsIn("o.przychod_do", warehouses)), FSold(IsIn("o.rozchod_z", warehouses))
    {
    }

    // Of an amount of stock, which services do not move
    TSqlText Received(const TSqlText &amount) const { return FSums.Sum(amount, "o.usluga <= 0 AND " + FIn); }
    TSqlText Issued(const TSqlText &amount) const { return FSums.Sum(amount, "o.usluga <= 0 AND " + FOut); }
    TSqlText Left(const TSqlText &amount) const { return "(" + Received(amount) + " - " + Issued(amount) + ")"; }

    /// In kilograms. Goods that are counted in them have no weight on their card.
    TSqlText WeightOf(TSqlText (TFlow::*side)(const TSqlText &) const) const
    {
        return "ROUND(" + (this->*side)("ABS(o.waga)") + " + " + (this->*side)("IF(o.waga = 0, ABS(o.ilosc), 0)") +
               " * t.kg, 4)";
    }

    // Net values: what is given back moves goods the other way, but is taken off the side that it comes from
    TSqlText Bought() const { return FSums.Sum("o.znak * o.wartnet", FBought); }
    /// Internal issues leave at cost.
    TSqlText Sold() const { return FSums.Sum("o.znak * " + SeenAmount("o.wartnet", "o", "0"), FSold); }
    TSqlText SoldLessBought() const { return "(" + Sold() + " - " + Bought() + ")"; }

private:
    static TSqlText IsIn(const char *warehouse, const QVariantList &warehouses)
    {
        return TSqlText(warehouse) + " IN (" + TSqlText::List(warehouses) + ")";
    }

    TGoodsSums &FSums;
    TSqlText FIn, FOut, FBought, FSold;
};

const TSqlText Pieces = "ABS(o.ilosc)", StockValue = "o.wartmag";

TSqlText AveragePrice(TGoodsSums &sums, const char *traded)
{
    const TSqlText counts = "NOT o.zwrot AND (" + TSqlText(traded) + ")";
    return "ROUND(" + sums.Sum("o.wartnet", counts) + " / NULLIF(" + sums.Sum("o.ilosc", counts) + ", 0), 4)";
}

TSqlText AtBookPrice(const TSqlText &pieces)
{
    return "ROUND(" + pieces + " * t.cenaewid, 4)";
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

void AddCardOfGoods(TStatementColumns &columns, TGoodsSums &sums)
{
    columns.AddCost(Price("cena_ewid", "Cena ewid."), "t.cenaewid");
    columns.Add(Price("SrCenaSprzedazy", "Śr. cena sprzedaży").Hidden(), AveragePrice(sums, "o.Partner = 1"));
    columns.AddCost(Price("SrCenaZakupu", "Śr. cena zakupu").Hidden(),
                    AveragePrice(sums, "o.Partner = 2 OR o.rodzaj = 51"));
    columns.Add(Col("treenode", "Klasyf.drzew.", 30).Hidden(), "t.TreeNode");
    columns.Add(Col("symbolDostawcy", "Dostawca symbol", 16).Hidden(),
                "(SELECT Symbol FROM kontrah WHERE GUID = t.DostawcaGUID)");
    columns.Add(Col("dostawcaNazwa", "Dostawca", 28).Hidden(),
                "(SELECT nazwa FROM kontrah WHERE GUID = t.DostawcaGUID)");
    columns.Add(Col("wyroznikStr", "Wyróżnik", 14).Hidden(),
                "(SELECT MAX(nazwa) FROM wyrozniki WHERE app <> 'Pl' AND symbol = t.wyroznik)");
    columns.Add(Quantity("waga_jedn", "Waga jedn.").Hidden(), "t.waga");
    columns.Add(Quantity("ilewopakowaniu", "Ile w opakowaniu").Hidden(), "t.ilewopakowaniu");
    columns.Add(Col("pkwiu", "PKWiU", 12).Hidden(), "t.pkwiu");
    columns.Add(Col("kod_fiskalny", "Kod fiskalny", 14).Hidden(), "t.kod_fiskalny");
    columns.Add(Col("vatSTR", "VAT", 6).Hidden(), "(SELECT shortname FROM v_erp_vat WHERE ID = t.vat)");
    columns.Add(Col("TowrIdn", "Id towaru").Hidden(), "t.idn");
    columns.Add(Unseen("idntowr"), "t.GUID");
    columns.AddCategories(cctGoods, "t");
}

void AddTurnoverOfWarehouse(TStatementColumns &columns, TGoodsSums &sums, int warehouse)
{
    const TFlow flow(sums, {warehouse});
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
    columns.AddCost(money("WartoscCenieEwid%1", "Wartość w cenie ewid. mag. %1").Hidden(),
                    AtBookPrice(flow.Left(Pieces)));
}

} // namespace

TStockTurnoverShell::TStockTurnoverShell(const QString &filtersId)
{
    // An index of the positions holds all that is summed, so filters look up what is not their own.
    const TSqlText goods = "TowrNg t WHERE t.GUID = o.idntowr", document = "opng N WHERE N.GUID = o.idnoper",
                   contractor = "opng N JOIN kontrah K ON K.GUID = N.KontrGUID WHERE N.GUID = o.idnoper",
                   paid = "opng N LEFT JOIN opng N2 ON N2.GUID = o.idnoperfin WHERE N.GUID = o.idnoper";
    SetupShell(kmList, {}, "idntowr");
    GetDataSet()->SetIndexFieldNames("symbol");
    TFilterItem day = PeriodFilter("o.DataWplywu", "Data wpływu", ffLess).On();
    DefineFilters(filtersId,
                  {day, GoodsFilter("o.idntowr"), Among(DistinguisherFilter(), goods), Among(SupplierFilter(), goods),
                   Among(GoodsClassFilter(), goods), OperationFilter("o.rodzaj", "Rodzaj operacji..."),
                   Among(OperationFilter("IFNULL(N2.rodzaj, N.rodzaj)", "Rodzaj dok. fin.").Named("RodzajFin"), paid),
                   PeriodFilter("o.datasprzed", "Data Sprzedaży"),
                   Among(PeriodFilter("N.datawystaw", "Data wystawienia"), document),
                   Among(ContractorFilter("N.KontrGUID", "Kontrahent"), document),
                   Among(ContractorFilter("N.PlatnikGUID", "Płatnik"), document),
                   WarehouseFilter("o.zmagazynu", "z magazynu"), WarehouseFilter("o.domagazynu", "do magazynu"),
                   CodeFilter("o.usluga", "Typ karty towarowej", "TYP_KART_TOW"),
                   Among(Filter("t.pkwiu", "PKWiU").Flags({ffLike}), goods)});
    AddCategoryFilters(cctGoods, "t", "katcol%1", 0, goods);
    AddCategoryFilters(cctContractors, "K", "katcol%1_kontr", 0, contractor);
    RememberFilters();
    // Today's stock until another day is asked for, whatever it was the last time.
    GetFilters()->Filters.FindByName("DataWplywu")->ValueDown.clear();
}

TSqlText TStockTurnoverShell::Describe(TStatementColumns &columns)
{
    FSums = {};
    FWarehouses = AddTurnover(columns);
    return {};
}

/// Documents that he may not see are few. Their positions are left out, so that those of all others need no document.
static TSqlText HiddenPositions()
{
    const auto isHidden = [](const char *document) {
        return "(N.deleted <> 0 OR NOT IFNULL(" + DocumentsOfUser(document) + ", FALSE))";
    };
    // DISTINCT has the server find them once, and not for each position.
    return "SELECT idn FROM (SELECT DISTINCT P.idn FROM opng N "
           "STRAIGHT_JOIN oppo P FORCE INDEX (idnoper) ON P.idnoper = N.GUID "
           "LEFT JOIN opng F ON F.GUID = P.idnoperfin WHERE " +
           isHidden("N") + " AND " + isHidden("F") + ") H";
}

/// Up to which the user wants to know the stock, when he wants to know nothing else.
std::optional<QDate> TStockTurnoverShell::LastDay() const
{
    std::optional<QDate> day;
    for (const auto &filter : GetFilters()->Filters)
        if (filter->Name == "DataWplywu" && filter->Narrows() && filter->Flag == ffLess && !filter->Neg)
            day = filter->Typed(filter->ValueDown).toDate();
        else if (filter->Narrows())
            return {};
    return day;
}

/// The filters are about single positions. Only what these add up to gets a name: goods are fewer than positions.
TSqlText TStockTurnoverShell::PrepareFilteredSQL(const TSqlText &sql)
{
    const TSqlText read = ReadExpressions(), columns = FSums.Columns(read);
    const TSqlText warehouses = " IN (" + TSqlText::List(FWarehouses) + ")";
    const auto day = LastDay();
    const TSqlText seen = "(o.domagazynu" + warehouses + " OR o.zmagazynu" + warehouses + ")";
    TSqlText ofUser = seen;
    if (!FOnly.isEmpty())
        ofUser += day ? TSqlText(" AND o.towar IN (SELECT idn FROM TowrNg WHERE GUID IN (?))", FOnly)
                      : TSqlText(" AND o.idntowr IN (?)", FOnly);
    TSqlText sums;
    if (day) {
        // The sums of whole years, less what came later in the last one and what he may not see.
        const QDate nextYear(day->year() + 1, 1, 1);
        const TSqlText later("SELECT idn FROM oppo WHERE datawplywu > ? AND datawplywu < ?", *day, nextYear);
        sums = "(SELECT o.towar, SUM(o.pozycje) AS pozycje" + columns +
               TSqlText(" FROM oppo_roczne o WHERE o.rok BETWEEN 1 AND ? AND ", day->year()) + ofUser +
               " GROUP BY o.towar) b LEFT JOIN (SELECT g.idn AS towar, COUNT(*) AS pozycje" + columns + " FROM (" +
               later + " UNION " + HiddenPositions() +
               ") h STRAIGHT_JOIN v_obroty o ON o.idn = h.idn STRAIGHT_JOIN TowrNg g ON g.GUID = o.idntowr WHERE " +
               TSqlText("o.datawplywu < ? AND o.Tymczasowa = 0 AND ", nextYear) + seen +
               " GROUP BY g.idn) c ON c.towar = b.towar WHERE b.pozycje > IFNULL(c.pozycje, 0)";
    } else {
        // Joined by the group's own column, the server would add up the positions of one goods item after the other.
        sums = "(" +
               TStatementShell::PrepareFilteredSQL("SELECT o.idntowr, MIN(o.idntowr) AS towar" + columns +
                                                   " FROM v_obroty o WHERE o.Tymczasowa = 0 AND " + ofUser +
                                                   " AND o.idn NOT IN (" + HiddenPositions() + ") GROUP BY o.idntowr") +
               ") b";
    }
    return sql + " FROM (SELECT b.towar" + FSums.Names(read, day.has_value()) + " FROM " + sums +
           ") o STRAIGHT_JOIN v_towr_kg t ON " + (day ? "t.idn" : "t.GUID") + " = o.towar WHERE " + GoodsOfUser("t") +
           (GetOpenParam() == svWithoutZeros ? " HAVING ABS(ilosc_r) > 0.001" : "");
}

TSqlText TStockTurnoverShell::GetFirstKeysSQL(const QString &order)
{
    return FirstGoods(order);
}

QVariantList TShellAll::AddTurnover(TStatementColumns &columns)
{
    const QVariantList warehouses = WarehousesOfUser(rlView);
    const TFlow flow(FSums, warehouses);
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
    columns.AddCost(Money("WartoscCenieEwid", "Wartość w cenie ewidencyjnej").Hidden(), AtBookPrice(flow.Left(Pieces)));
    columns.Add(Quantity("waga_przych", "Waga przych.").Sum(), flow.WeightOf(&TFlow::Received));
    columns.Add(Quantity("waga_rozch", "Waga rozch").Sum(), flow.WeightOf(&TFlow::Issued));
    columns.Add(Quantity("waga_r", "Różnica wag").Sum(), flow.WeightOf(&TFlow::Left));
    columns.AddCost(Price("cenazkpnet", "Cena zak.tow."), "t.cenazkpnet");
    AddCardOfGoods(columns, FSums);
    return warehouses;
}

bool TShellLista::AskQuestions()
{
    return ChooseWarehouses(FChosen, rlView);
}

QVariantList TShellLista::AddTurnover(TStatementColumns &columns)
{
    const TFlow flow(FSums, FChosen);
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
    columns.AddCost(Money("wart_c_ewidenc_przych", "Wart. w c.ewid. przych.").Hidden(),
                    AtBookPrice(flow.Received(Pieces)));
    columns.AddCost(Money("wart_c_ewidenc_rozch", "Wart. w c.ewid. rozch.").Hidden(), AtBookPrice(flow.Issued(Pieces)));
    for (const QVariant &warehouse : std::as_const(FChosen))
        AddTurnoverOfWarehouse(columns, FSums, warehouse.toInt());
    columns.AddCost(Price("SrCena_r", "Śr. cena ").Hidden(),
                    "ROUND(" + flow.Left(StockValue) + " / NULLIF(" + flow.Left(Pieces) + ", 0), 4)");
    columns.AddCost(Price("cenazkpnet", "Ost. cena zakupu").Hidden(), "t.cenazkpnet");
    columns.Add(Col("symboludost", "Symbol u dost.", 16).Hidden(), "t.symboludost");
    columns.Add(Col("lokalizacje", "Lokalizacje", 20).Hidden(),
                "CONCAT_WS(';', NULLIF(t.lokalizacja1, ''), NULLIF(t.lokalizacja2, ''), NULLIF(t.lokalizacja3, ''), "
                "NULLIF(t.lokalizacja4, ''))");
    AddCardOfGoods(columns, FSums);
    return FChosen;
}
