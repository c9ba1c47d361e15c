#include "C_Stan.h"

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/goods/C_Towary.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/kinds/C_SeenDocuments.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "masterdata/stock/C_StockRights.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"
#include "shell/places/SysIds.h"

/// The sum of an amount over the stock rows "P".
static TSqlText SumInWarehouse(const QVariant &warehouse, const TSqlText &amount, const TSqlText &ofOthers = "0")
{
    return TSqlText("SUM(IF(P.magazyn = ?, ", warehouse) + amount + ", " + ofOthers + "))";
}

// Today's stock

TShellAktualnyrStanWyborMag::TShellAktualnyrStanWyborMag()
{
    SetupShell(kmList, "t", "GUID");
    GetDataSet()->SetIndexFieldNames("symbol");
    DefineFilters("cdsShellAktualnyrStanWyborMag",
                  {GoodsFilter("P.idntowr"), SupplierFilter(), GoodsClassFilter(), DistinguisherFilter(),
                   Filter("t.symbol", "Symbol towaru").Named("SymbolTowaru").Flags({ffLike, ffLikeBegin}, ffLikeBegin),
                   Filter("t.kategoria", "Kategoria")});
    AddCategoryFilters(cctGoods, "t");
    AddCategoryFilters(cctContractors, "K", "katcol%1", 5);
    RememberFilters();
}

bool TShellAktualnyrStanWyborMag::AskQuestions()
{
    return ChooseWarehouses(FWarehouses, rlView);
}

TSqlText TShellAktualnyrStanWyborMag::Describe(TStatementColumns &columns)
{
    columns.Add(Col("symbol", "Symbol Tow.", 14).Frozen(), "t.symbol");
    columns.Add(Col("nazwa", "Nazwa", 36), "t.Nazwa");
    columns.Add(Col("Jednostka", "J.m.", 5), "(SELECT Nazwa FROM Jednostki WHERE idn = t.jednostka)");
    columns.Add(Quantity("min_stan_alert", "Stan min."), "t.min_stan_alert");
    columns.Add(Quantity("IloscAll", "Ilosc na mag.").Sum().Hidden(), "P.ilosc");
    TSqlText sums = "SUM(P.ilosc) AS ilosc";
    for (const QVariant &warehouse : std::as_const(FWarehouses)) {
        const auto add = [&](const QString &name, const QString &label, const char *amount) {
            const QString sum = name.arg(warehouse.toInt());
            sums += ", " + SumInWarehouse(warehouse, amount) + " AS " + TSqlText::Name(sum);
            columns.Add(Quantity(sum, label.arg(warehouse.toInt()), 12).Sum(), TSqlText::Name("P." + sum));
        };
        add("ilosc_%1", "Ilość w mag. %1", "P.ilosc");
        add("zamowiono_%1", "Zamówiono w mag. %1", "P.zamowiono");
        add("zamowiono_oo_%1", "Zamówiono oo w mag. %1", "P.zamowiono_OO");
        add("dostepne_%1", "Dostępne w mag. %1", "P.ilosc - P.zarezerwowano");
    }
    const auto dayOrNone = [](TField *field, QString &text, bool) {
        if (field->IsNull())
            text = "(brak)";
    };
    columns.Add(Col("czas_dostawy", "Data realizacji"), "K.czas_dostawy");
    columns.Add(Col("terminrealizacji", "Data dostawy"), "O.dzien");
    columns.Add(Col("datadostawy", "Data najbl. dostawy").OnGetText(dayOrNone),
                "O.dzien + INTERVAL IFNULL(K.czas_dostawy, 0) DAY");
    columns.Add(Price("cena_sprzed", "Cena sprzed."), SalePrice("t", DefaultPriceClass()));
    columns.AddCost(Price("cena_ewid", "Cena ewid."), "t.cenaewid");
    columns.AddCost(Price("cenazkpnet", "Cena ost. zakupu"), "t.cenazkpnet");
    columns.Add(Quantity("ilewopakowaniu", "Ile w opakowaniu"), "t.ilewopakowaniu");
    columns.Add(Col("kod_fiskalny", "Kod fiskalny", 14), "t.kod_fiskalny");
    columns.Add(Col("kod_kreskowy", "Kod kreskowy", 15).Hidden(), "t.kod_kreskowy");
    columns.Add(Col("symbolDostawcy", "Dostawca symbol", 16).Hidden(), "K.Symbol");
    columns.Add(Col("dostawcaNazwa", "Dostawca", 28).Hidden(), "K.nazwa");
    columns.Add(Col("GUID", "GUID Towr.").Hidden(), "t.GUID");
    columns.Add(Col("TowrIdn", "Id towaru").Hidden(), "t.idn");
    columns.AddCategories(cctGoods, "t");
    columns.AddCategories(cctContractors, "K", 5);
    const TSqlText only = FOnly.isEmpty() ? TSqlText() : TSqlText(" AND P.idntowr IN (?)", FOnly);
    // Found once: few goods are on their way. The kinds come first, since most orders are others or old.
    const TSqlText nextOrders =
        "SELECT P.idntowr, DATE(MIN(P.terminrealizacji)) AS dzien FROM operdoc D STRAIGHT_JOIN " +
        OpenOrderPositions() + " AND P.rodzaj = D.rodzaj AND " + AreOrdersOf(dpSupplier, "D") +
        " AND P.Tymczasowa = 0" + only + " GROUP BY P.idntowr";
    // Summed up before the names come to it: those are long.
    return " FROM TowrNg t STRAIGHT_JOIN (SELECT P.idntowr, " + sums + " FROM TowrPo P WHERE P.magazyn IN (" +
           TSqlText::List(FWarehouses) + ")" + only +
           " GROUP BY P.idntowr) P ON P.idntowr = t.GUID LEFT JOIN kontrah K ON K.GUID = t.DostawcaGUID LEFT JOIN (" +
           nextOrders + ") O ON O.idntowr = t.GUID WHERE " + StockedGoods("t") +
           (GetOpenParam() == svWithoutZeros ? " AND ABS(P.ilosc) > 0.001" : "");
}

TSqlText TShellAktualnyrStanWyborMag::GetFirstKeysSQL(const QString &order)
{
    return FirstGoods(order);
}

// By classes

bool TShellAktualnyrStanWyborMagWgDrzewa::AskQuestions()
{
    constexpr int deepest = 50;
    int depth = FDepth;
    if (!DBScreenApp->EditInteger(depth, "Wybierz ...", "Liczba poziomów drzewa:") ||
        !ChooseWarehouses(FWarehouses, rlCreate))
        return false;
    FDepth = std::clamp(depth, 1, deepest);
    return true;
}

TSqlText TShellAktualnyrStanWyborMagWgDrzewa::Describe(TStatementColumns &columns)
{
    // Below the list only the topmost classes are added up: they include the others.
    const auto summed = [](TColumnDef column) {
        column.Item.SummaryOptions.AggExpression = QString("Sum(%1 * najwyzszy)").arg(column.Item.FieldName);
        return column;
    };
    columns.Add(Col("TN", "Drzewo", 44).Frozen(), "SUBSTRING_INDEX(P.TreeNode, '|', L.seq + 1)");
    columns.Add(Unseen("najwyzszy"), "L.seq = 1");
    columns.Add(summed(Quantity("IloscAll", "Ilość razem", 12)), "SUM(P.ilosc)");
    columns.AddCost(summed(Money("wartoscAll", "Wartość razem", 14)), "SUM(P.wartosc)");
    for (const QVariant &warehouse : std::as_const(FWarehouses)) {
        const QString number = warehouse.toString();
        columns.Add(summed(Quantity("ilosc_" + number, number + " - ilość w mag.")),
                    SumInWarehouse(warehouse, "P.ilosc", "P.nic"));
        columns.AddCost(summed(Money("wartosc_" + number, number + " - wartość w mag.")),
                        SumInWarehouse(warehouse, "P.wartosc", "P.nic"));
    }
    // There are few classes, and each is added up once, however many stand above it.
    const TSqlText sums =
        TSqlText("SELECT t.TreeNode, P.magazyn, IFNULL(SUM(P.ilosc), 0) AS ilosc, "
                 "IFNULL(SUM(ROUND(P.ilosc * t.cenazkpnet, 2)), 0) AS wartosc, 0 AS nic FROM TowrNg t "
                 "LEFT JOIN TowrPo P ON P.goods_bytes = t.GUID AND P.magazyn IN (?) WHERE ",
                 WarehousesOfUser(rlView)) +
        StockedGoods("t") + " GROUP BY t.TreeNode, P.magazyn";
    const TSqlText names = "SELECT t.TreeNode, 0 AS magazyn, CAST(NULL AS decimal(18,6)) AS ilosc, "
                           "CAST(NULL AS decimal(18,4)) AS wartosc, CAST(NULL AS SIGNED) AS nic "
                           "FROM (SELECT DISTINCT TreeNode FROM TowrNg) t "
                           "WHERE (SELECT 1 FROM TowrNg g WHERE g.TreeNode = t.TreeNode AND " +
                           StockedGoods("g") + " LIMIT 1)";
    return " FROM (" + (FOnlyNames ? names : sums) +
           TSqlText(") P JOIN seq_1_to_1000000 L ON L.seq <= ? AND (L.seq = 1 OR L.seq <= "
                    "CHAR_LENGTH(P.TreeNode) - CHAR_LENGTH(REPLACE(P.TreeNode, '|', ''))) "
                    "GROUP BY TN, L.seq ORDER BY REPLACE(TN, '|', '\\t')",
                    FDepth);
}

/// The classes are there at once. All stock has to be added up for what stands beside them.
void TShellAktualnyrStanWyborMagWgDrzewa::BeforeOpenHook()
{
    TStatementShell::BeforeOpenHook();
    const QScopedValueRollback names(FOnlyNames, true);
    GetDataSet()->SetFirstRows(CurrentSQL(), KeyFieldName);
}

// Below zero

bool TMinusyNaDzienShell::AskQuestions()
{
    const QDate today = QDate::currentDate();
    const QDate opening =
        SqlWork->GetValue({"SELECT MAX(datawplywu) FROM opng WHERE rodzaj = ?", int(dkBilansMagazynu)}).toDate();
    QDate from = IsActive() ? FFrom : today.addDays(-30), to = IsActive() ? FTo : today;
    if (opening > from && opening <= today)
        from = opening;
    QVariant warehouse = FWarehouse;
    if (!DBScreenApp->EditDate("Podaj datę początkową", from))
        return false;
    if (opening.isValid() && opening > from) {
        DBScreenApp->ShowMessage("Data początkowa jest mniejsza od ostatniego BO (" + opening.toString(Qt::ISODate) +
                                 ")");
        return false;
    }
    if (!DBScreenApp->EditDate("Podaj datę końcową", to) ||
        !ChooseWarehouse(warehouse, "Wybierz magazyn stanów...", rlView))
        return false;
    FFrom = from;
    FTo = to;
    FWarehouse = warehouse;
    return true;
}

/// Goods that may have been below nothing in the period. Whatever has not moved since it began has the stock of today.
TSqlText TMinusyNaDzienShell::GoodsInQuestion() const
{
    const auto found = SqlWork->GetConnection()->Select(
        {"SELECT idntowr FROM oppo WHERE datawplywu >= ? UNION SELECT idntowr FROM TowrPo WHERE ilosc < 0", FFrom});
    QVariantList keys{""};
    for (const TSqlResult::TRow row : found->Rows())
        keys += found->Value(row, 0);
    return "idntowr IN (" + TSqlText::List(keys) + ")";
}

/// All that happened before the period is one row without a day, which comes first.
TSqlText TMinusyNaDzienShell::Describe(TStatementColumns &columns)
{
    columns.Add(Col("symbol", "Symbol Tow.", 14), "t.symbol");
    columns.Add(Unseen("idntowr"), "D.idntowr");
    columns.Add(Col("nazwa", "Nazwa", 44), "t.Nazwa");
    columns.Add(Col("datawplywu", "Data wpływu", 12).OnGetText([](TField *day, QString &text, bool) {
        if (day->IsNull())
            text = "-";
    }),
                "D.dzien");
    columns.Add(Quantity("il_przych", "Przychód"), "D.przychod");
    columns.Add(Quantity("il_rozch", "Rozchód"), "D.rozchod");
    columns.Add(Quantity("stan", "Stan"), "D.stan");
    const TSqlText moves("SELECT idntowr, IF(datawplywu < ?, NULL, datawplywu) AS dzien, ilosc FROM oppo_mag "
                         "WHERE magazyn = ? AND datawplywu <= ? AND ",
                         FFrom, FWarehouse, FTo);
    return " FROM (SELECT idntowr, dzien, SUM(GREATEST(ilosc, 0)) AS przychod, SUM(GREATEST(-ilosc, 0)) AS rozchod, "
           "SUM(SUM(ilosc)) OVER (PARTITION BY idntowr ORDER BY dzien) AS stan FROM (" +
           moves + (GetOpenParam() == OnlyNegative ? GoodsInQuestion() : "TRUE") +
           ") M GROUP BY idntowr, dzien) D STRAIGHT_JOIN TowrNg t ON t.GUID = D.idntowr WHERE " + GoodsOfUser("t") +
           (GetOpenParam() == OnlyNegative ? " AND D.stan < 0" : "") + " ORDER BY t.symbol, D.idntowr, D.dzien";
}

// Day by day

TShlZestStan_mag_towaru::TShlZestStan_mag_towaru()
{
    SetupShell(kmList, {}, "magazyn;data");
    TFilterItem to = PeriodFilter("DataDo", "Data do").Flags({ffEqu}, ffEqu).On();
    to.ValueDown.clear();
    DefineFilters("cdsZestStan_mag_towaru",
                  {WarehouseFilter("magazyn", "Magazyn"), PeriodFilter("DataOd", "Data od").Flags({ffEqu}, ffEqu).On(),
                   to, ContractorFilter("akwizytorGUID", "Akwizytor", "akwizytor").Flags({ffEqu}),
                   ContractorFilter("kontrGUID", "Kontrahent").Flags({ffEqu}),
                   OperationFilter("rodzaj", "Rodzaj operacji...").Flags({ffEqu})});
    RememberFilters();
}

TSqlText TShlZestStan_mag_towaru::Describe(TStatementColumns &columns)
{
    columns.Add(Col("magazyn", "Nr", 4), "magazyn");
    columns.Add(Col("magazyn_opis", "Magazyn", 30), "magazyn_opis");
    columns.Add(Col("data", "Data"), "data");
    columns.Add(Quantity("przychod", "Przychód", 12).Sum(), "przychod");
    columns.Add(Quantity("rozchod", "Rozchód", 12).Sum(), "rozchod");
    columns.Add(Quantity("stan", "Stan", 12), "stan");
    return " FROM t_stany_magazyny WHERE magazyn IN (" + TSqlText::List(WarehousesOfUser(rlView)) +
           ") ORDER BY magazyn, data";
}

/// The server's routine takes a filter's value, or an empty text for any.
QString TShlZestStan_mag_towaru::Argument(const QString &filter) const
{
    const TFilterItem &item = *GetFilters()->Filters.FindByField(filter);
    if (!item.Narrows())
        return {};
    if (item.Neg)
        throw EError(QString("W tym zestawieniu warunku \"%1\" nie można zanegować.").arg(item.DisplayLabel));
    return item.Typed(item.ValueDown).toString();
}

TSqlText TShlZestStan_mag_towaru::PrepareFilteredSQL(const TSqlText &sql)
{
    const TFilterItem &warehouses = *GetFilters()->Filters.FindByField("magazyn");
    if (warehouses.Active && warehouses.Flag == ffIN && warehouses.ValueArrayIN.Count() == 0) {
        DBScreenApp->ShowMessage("Wybierz magazyn");
        Cancelled = true;
        return sql;
    }
    for (const char *const action : {"CREATE_TABLE_FOR_MAGAZYNY", "0", "PRZEPISZ_REKORDY"})
        SqlWork->ExecSQL({"CALL kelt_stan_mag_towaru(?, ?, 0, ?, ?, ?, ?, ?, '', '')", action, Context.toString(),
                          Argument("DataOd"), Argument("DataDo"), Argument("kontrGUID"), Argument("akwizytorGUID"),
                          Argument("rodzaj")});
    return warehouses.Narrows() ? AddSQLWhere(sql, warehouses.GetSQLCondition()) : sql;
}

// Prices

TShellZestawienieCennikow::TShellZestawienieCennikow()
{
    SetupShell(kmList, {}, "idntowr;waluta");
    GetDataSet()->SetIndexFieldNames("symbol");
    DefineFilters("cdsZestawienieCennikow", {GoodsClassFilter(), GoodsFilter("t.GUID"), SupplierFilter()});
    AddCategoryFilters(cctGoods, "t");
}

bool TShellZestawienieCennikow::AskQuestions()
{
    QVariant priceClass = FPriceClass;
    if (HasPurchasePriceRight() && DBScreenApp->AskYesNo("Czy pokazać ceny zakupu ?", false))
        priceClass = 0;
    else if (!TPlaces::Place(siKlasyCen)->Choose(priceClass))
        return false;
    FPriceClass = priceClass.toInt();
    return true;
}

TSqlText TShellZestawienieCennikow::Describe(TStatementColumns &columns)
{
    const TSqlText gross = "(c.czyzakup = 0 AND _Class_Is_Gross(c.klasa))";
    const TSqlText rate = "IF(c.waluta = 0, 1, (SELECT kurs FROM kursy "
                          "WHERE idnwaluty = c.waluta AND idn_tab_kurs = 0 ORDER BY data DESC LIMIT 1))";
    columns.Add(Col("symbol", "Symbol Tow.", 14).Frozen(), "t.symbol");
    columns.Add(Col("nazwa", "Nazwa towaru", 36), "t.Nazwa");
    columns.Add(Col("jednostka", "J.m.", 5), "(SELECT Nazwa FROM Jednostki WHERE idn = t.jednostka)");
    columns.Add(Col("nazwaklasy", "Klasa cenowa", 14), "IF(c.czyzakup, 'Cena zakupu', k.nazwa)");
    columns.Add(Price("cena", "Cena"), "c.cena");
    columns.Add(Col("waluta", "Waluta", 6), "(SELECT Symbol FROM waluty WHERE IDN = c.waluta)");
    columns.Add(Money("cenapln", "Cena PLN"), "ROUND(c.cena * " + rate + ", 2)");
    columns.Add(Price("cenaNET", "Cena netto"), "IF(" + gross + ", ROUND(c.cena / (1 + v.Value), 2), c.cena)");
    columns.Add(Price("cenaBRT", "Cena brutto"), "IF(" + gross + ", c.cena, ROUND(c.cena * (1 + v.Value), 2))");
    columns.Add(Col("vatSTR", "VAT", 6), "v.shortname");
    columns.Add(Col("czy_ceny_brt", "Ceny brutto", 6).Hidden(), "IF(" + gross + ", 'Tak', 'Nie')");
    columns.Add(Money("cena_za_kg", "Cena za kg"),
                "ROUND(c.cena / NULLIF((SELECT kg FROM v_towr_kg WHERE GUID = t.GUID), 0), 4)");
    columns.Add(Col("DostawcaNazwa", "Dostawca", 28), "(SELECT nazwa FROM kontrah WHERE GUID = t.DostawcaGUID)");
    columns.Add(Col("SymbolUDost", "Symbol u dost.", 16).Hidden(), "t.symboludost");
    columns.Add(Col("SymbolProducenta", "Symbol producenta", 16).Hidden(), "t.SymbolProducenta");
    columns.Add(Col("NazwaUProducenta", "Nazwa u producenta", 30).Hidden(), "t.NazwaUProducenta");
    columns.Add(Col("treenode", "Klasyf. towarów", 30).Hidden(), "t.TreeNode");
    columns.Add(Unseen("idntowr"), "t.GUID");
    columns.AddCategories(cctGoods, "t");
    return TSqlText(" FROM TowrNg t LEFT JOIN cennik c ON c.idntowr = t.GUID AND c.klasa = ? AND (c.czyzakup = 0 OR ?) "
                    "LEFT JOIN klasycen k ON k.idn = ? LEFT JOIN v_erp_vat v ON v.ID = t.vat "
                    "WHERE t.deleted = 0 AND t.promocja_status <> 2 AND ",
                    FPriceClass, int(HasPurchasePriceRight()), FPriceClass) +
           GoodsOfUser("t");
}
