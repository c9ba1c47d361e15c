#include "C_Towary.h"

#include "C_SeenStock.h"
#include "framework/data/JSql.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/IUser.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "masterdata/kinds/C_SeenDocuments.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "masterdata/registers/C_FirstKeys.h"
#include "masterdata/stock/C_StockStatement.h"
#include "platform/data/Formats.h"
#include "platform/data/TSQLDataSet.h"
#include "shell/places/SysIds.h"

static const TSetting<bool> FixedAssetsAreListed("OPNGINFOPATH", "ST_Widoczne_w_Kart_Towarow", false);
static const TSetting<bool> ListsLabour("OPNGINFOPATH", "Robocizna_Widoczne_w_Kart_Towr", false);

bool ListsFixedAssets()
{
    return FixedAssetsAreListed();
}

bool HasPurchasePriceRight()
{
    return HasRights(PurchasePriceRights);
}

void HidePurchasePrices(TClientDataSetBrowseShell &shell, const QStringList &columns)
{
    shell.FieldDefs().Protect(columns, PurchasePriceRights);
}

TSqlText SeenStock(const QString &warehouse)
{
    const bool all = !User || User->HasRight("Towary_dolny_panel_widoczne_wszystkie_magazyny");
    return all ? "TRUE" : DSlowniki->ShlMagazyny.Condition(warehouse);
}

TDecimal CalcOrderQuantity(const TDecimal &available, const TDecimal &minimum, const TDecimal &pack)
{
    const TDecimal missing = minimum - available;
    if (missing <= 0 || pack <= 0)
        return {};
    const TDecimal nearest = missing.DividedBy(pack, 0) * pack;
    return nearest < missing ? nearest + pack : nearest;
}

QString FormatWeightText(const TDecimal &weight)
{
    if (weight == 0)
        return {};
    const bool inGrams = weight.Abs() * 2 < 1;
    return FormatNumber("###,##0.##", inGrams ? weight * 1000 : weight) + (inGrams ? " g" : " kg");
}

/// The rate of the price row C, by the last rate of the main table; NULL while its currency has none.
static const char *const RateOfPrice =
    "IF(C.waluta = 0, 1, "
    "(SELECT R.kurs FROM kursy R WHERE R.idnwaluty = C.waluta AND R.idn_tab_kurs = 0 ORDER BY R.data DESC LIMIT 1))";

TSqlText SalePrice(const QString &goods, int priceClass)
{
    return "(SELECT ROUND(C.cena * " + TSqlText(RateOfPrice) +
           ", 4) FROM cennik C WHERE C.goods_bytes = " + TSqlText::Name(goods) +
           TSqlText(".GUID AND C.czyzakup = 0 AND C.klasa = ? ORDER BY C.waluta LIMIT 1)", priceClass);
}

TSqlText CostOfGoods(const QString &goods)
{
    const TSqlText name = TSqlText::Name(goods);
    return "IF(" + name + ".cenazkpnet <> 0, " + name + ".cenazkpnet, NULLIF(_Cost_Of_Goods(" + name + ".GUID, 0), 0))";
}

TSqlText FirstGoods(const QString &order)
{
    return KeysInOrder("SELECT * FROM TowrNg T", "T", order, {"symbol", "Nazwa"}); // which have an index
}

namespace {

const char *const StockOfGoods = "TowrPo P WHERE P.goods_bytes = T.GUID";

TSqlText StockSum(const char *column)
{
    return "(SELECT SUM(" + TSqlText(column) + ") FROM " + StockOfGoods + " AND " + SeenStock() + ")";
}

/// Without the VAT that it may hold.
TSqlText NetSalePrice(int priceClass)
{
    return "(SELECT C.net * " + TSqlText(RateOfPrice) +
           TSqlText(" FROM v_prices C WHERE C.goods_bytes = T.GUID AND C.czyzakup = 0 AND C.klasa = ? "
                    "ORDER BY C.waluta LIMIT 1)",
                    priceClass);
}

TSqlText DictionaryText(const char *dictionary, const char *column)
{
    return TSqlText("(SELECT DisplayValue FROM slowniki_pierwotne WHERE Slownik_GUID = ? AND Value = CONCAT(",
                    dictionary) +
           column + "))";
}

/// What a warehouse that the user sees must hold of goods in that view; empty for the views that do not ask.
TSqlText StockWanted(int view)
{
    if (view != gvInStock && view != gvInStockOrOrdered)
        return {};
    return (view == gvInStock ? "P.ilosc > 0 AND " : "(P.ilosc > 0 OR P.zamowiono > 0) AND ") + SeenStock();
}

TSqlText GoodsOfView(int view)
{
    const TSqlText active = "IFNULL(SZ.niewidoczny, 0) <> 1";
    const TSqlText stocked = "EXISTS (SELECT 1 FROM " + TSqlText(StockOfGoods);
    switch (view) {
    case gvActive:
        return active;
    case gvInStock:
    case gvInStockOrOrdered:
        return "(T.usluga = 1 OR " + stocked + " AND " + StockWanted(view) + "))";
    case gvMoved:
        return active + " AND " + stocked + ")";
    case gvWithdrawn:
        return "SZ.niewidoczny = 1";
    case gvOutOfStock:
        return "T.usluga <> 1 AND IFNULL(" + StockSum("P.ilosc") + ", 0) = 0";
    case gvNeverMoved:
        return active + " AND NOT " + stocked + ")";
    default:
        return {};
    }
}

/// Fixed assets and labour have cards too, and lists of their own.
TSqlText ListedCardKinds()
{
    QVariantList kinds{0, 1, 2, 3, 4, 8, 9};
    if (ListsFixedAssets())
        kinds += 5;
    if (ListsLabour())
        kinds += QVariantList{6, 7};
    return "T.usluga IN (" + TSqlText::List(kinds) + ")";
}

TColumnDef DashForNone(const QString &name, const QString &label)
{
    return Quantity(name, label).ZeroAs("-");
}

TColumnDef YesOrNo(const QString &name, const QString &label)
{
    return IsSet(name, label).OnGetText([](TField *field, QString &text, bool) {
        text = field->AsInteger() != 0 ? "TAK" : "NIE";
    });
}

std::vector<TRareColumn> RareGoodsColumns()
{
    const TSqlText firstPrice = NetSalePrice(1);
    return {
        {Col("JednostkaPomNazwa", "Jednostka pom.", 8),
         "(SELECT J.Nazwa FROM Jednostki J WHERE J.idn = T.jednostka_pom)"},
        {Col("UslugaStr", "Typ karty", 16), DictionaryText("TYP_KART_TOW", "T.usluga")},
        {Col("promocja_statusTEXT", "Status", 12), "SZ.nazwa"},
        {Col("status_www", "Status WWW", 14), DictionaryText("STATUS_WWW", "T.status_www")},
        {IsSet("czygrupa", "Czy jest to grupa?")},
        {IsSet("isRes", "Zasób")},
        {Col("GrupaDostep", "Grupa dostępu", 18), "(SELECT Nazwisko FROM osoby WHERE GUID = T.ugrpGUID)"},
        {Col("idnuser", "Założył", 12)},
        {Col("uzytkownikNazwa", "Użytkownik", 20)},
        {Col("localtime", "Zmieniono")},
        {Col("kategoria", "Kategoria", 20)},
        {Col("wyroznik", "Wyróżnik", 10)},
        CategoryColumn(cctGoods, "T", 0),
        CategoryColumn(cctGoods, "T", 1),
        CategoryColumn(cctGoods, "T", 2),
        CategoryColumn(cctGoods, "T", 3),
        CategoryColumn(cctGoods, "T", 4),
        {Col("ParamA", "Parametr|A", 14)},
        {Col("ParamB", "Parametr|B", 14)},
        {Col("nazwa_segment1", "Segment nazwy|1", 14)},
        {Col("nazwa_segment2", "Segment nazwy|2", 14)},
        {Col("nazwa_segment3", "Segment nazwy|3", 14)},
        {Col("nazwa_segment4", "Segment nazwy|4", 14)},
        {Col("nazwa_segment5", "Segment nazwy|5", 14)},
        {Col("nazwa_segment6", "Segment nazwy|6", 14)},
        {Col("IleDoc", "Załączniki"), "(SELECT COUNT(*) FROM dokumenty WHERE Tabela = 'TowrNg' AND Klucz = T.GUID)"},
        {Col("ile_rcpt", "Receptury"), "(SELECT COUNT(DISTINCT N.GUID) FROM rcpo R JOIN rcng N ON N.GUID = R.idnNG "
                                       "WHERE R.IdnTowr = T.GUID AND R.przychod <> 0)"},

        {Price("cenaewid", "Cena ewidencyjna"), "T.cenaewid"},
        {Price("sr_cena_zakupu", "Średnia cena zakupu"), "T.sr_cena_zakupu"},
        {Money("cenazkpnet_pom", "Cena zakupu w jedn. pom."),
         "ROUND(T.przelicznik_m * T.cenazkpnet / NULLIF(T.przelicznik_l, 0), 2)"},
        {Percent("marza", "Marża"),
         "IFNULL(ROUND(100 - 100 * " + CostOfGoods("T") + " / NULLIF(" + firstPrice + ", 0), 2), 0)"},
        {Price("cena_minimalna", "Cena minimalna")},
        {Col("vatStr", "VAT", 6), "IFNULL((SELECT shortname FROM v_erp_vat WHERE ID = T.vat), '-')"},
        {Col("klasarabatowaLK", "Klasa rabatowa", 16),
         "(SELECT nazwa FROM klasyrabatowe WHERE idn = T.klasarabatowa AND idn <> 0)"},
        {Col("pkwiu", "PKWiU", 12)},
        {Col("sww", "SWW", 12)},
        {Col("PCN", "PCN", 12)},
        {Col("jpkgtu", "JPK Grupy transakcji", 12)},
        {Percent("stawkacla", "Stawka cła")},
        {IsSet("podlega_akcyzie", "Podlega akcyzie")},
        {Money("akcyza", "Akcyza")},
        {Col("kod_fiskalny", "Kod fiskalny", 14)},
        {Col("kasafiskalnanazwa", "Nazwa w kasie fiskalnej", 18)},

        {Money("wartosc", "Wartość stanu"), StockSum("P.wartosc")},
        {Quantity("zamowiono", "Zamówiono"), StockSum("P.zamowiono")},
        {DashForNone("min_stan_alert", "Stan minimal.")},
        {DashForNone("default_na_zam", "Stand. na zamów.")},
        {Quantity("min_ord_quant", "Minimalne zamówienie")},
        {Col("CzasOczekiwania", "Czas oczekiwania").OnGetText([](TField *field, QString &text, bool) {
            text = field->AsDecimal() == 0 ? "" : FormatNumber(QuantityFormat, field->AsDecimal()) + " dni";
        })},
        {Col("iloscDniWyprzTerminRealZlec", "Wyprzedzenie zlecenia (dni)")},
        {Col("DefaultMag", "Magazyn domyślny")},
        {Col("lokalizacja1", "Lokalizacja|1", 10)},
        {Col("lokalizacja2", "Lokalizacja|2", 10)},
        {Col("lokalizacja3", "Lokalizacja|3", 10)},
        {Col("lokalizacja4", "Lokalizacja|4", 10)},

        {Col("kod_kreskowy", "Kod kreskowy", 15)},
        {Col("kod_kreskowy1", "Kod kreskowy dostawcy", 15)},
        {Col("kod_kreskowy2", "Kod kreskowy zbiorczy", 15)},
        {Col("symboludost", "Symbol u dostawcy", 16)},
        {Col("producent", "Producent", 20)},
        {Col("SymbolProducenta", "Symbol producenta", 16)},
        {Col("NazwaUProducenta", "Nazwa u producenta", 30)},
        {Col("nrkatalogowylist", "Numery katalogowe", 20)},
        {Col("obcyGUID", "Symbol zewn.", 14)},
        {Col("url", "Adres WWW", 30)},

        {Col("waga", "Waga", 10).OnGetText([](TField *field, QString &text, bool display) {
            if (display)
                text = FormatWeightText(field->AsDecimal());
        })},
        {Quantity("objetosc", "Objętność")},
        {Quantity("ilewopakowaniu", "Ile w opakowaniu")},
        {Quantity("opakowanie_d", "Opakowanie")},
        {Quantity("opakowanie_zbiorcze_d", "Opak. zbiorcze")},
        {Quantity("ilewopakowaniu_zbiorczym_d", "Ile w opak.zbiorcz.")},
        {Quantity("opak_waga_papier", "Waga papier.")},
        {Quantity("opak_waga_drewno", "Waga drewno")},
        {Quantity("opak_waga_tw_sztuczne", "Waga tw. sztucz.")},
        {Quantity("opak_waga_metal", "Waga metal.")},
        {Col("klasyfikacja_ADRstr", "Klasyfikacja ADR", 20),
         "IFNULL((SELECT opis FROM klasyfikacja_adr WHERE idn = T.klasyfikacja_ADR), '-')"},

        {Col("dataprodukcji", "Data produkcji")},
        {Col("dni_waznosci", "Dni ważności")},
        {Col("Sklad", "Skład", 40)},
        {YesOrNo("param1Int", "Alergen")},
        {YesOrNo("param2Int", "Alergen w produkcie")},
        {YesOrNo("param3Int", "Specyfikacja")},
        {Col("dataSpec1", "Data specyfikacji|1")},
        {Col("dataSpec2", "Data specyfikacji|2")},
        {Col("dataSpec3", "Data akt. skł.")},
        {Col("NazwaNaEtykiecie", "Nazwa na etykiecie", 30)},
        {Col("NazwaNaEtykiecieSprzed", "Nazwa etykieta sklep", 30)},
        {Col("OpisNaEtykiecieSprzed", "Opis etykieta sklep", 30)},
        {Col("uwagi_dla_sprzedajacego", "Uwagi dla sprzedającego", 30)},
        {Col("info_dla_zmdd", "Informacja dla zamawiającego", 30)},
        {Col("info", "Informacje|1", 20)},
        {Col("info2", "Informacje|2", 20)},
        {Col("info3", "Informacje|3", 20)},
        {Col("info4", "Informacje|4", 20)},
    };
}

} // namespace

// The register

/// Stock and prices change while the card does not, so a refresh reads all rows.
TShellTowary::TShellTowary() : TRegisterShell(siTowary, "Towar")
{
    SetupShell(kmList, "T", "GUID");
    CheckFieldName = "Checked";
    DeletedFieldName = "deleted";
    FieldDefs() = {
        Col("symbol", "Symbol", 14).Frozen(),
        Col("Nazwa", "Nazwa towaru", 44),
        Col("JednostkaNazwa", "J.m.", 6),
        Quantity("ilosc", "Stan"),
        Price("cena_sprzed", "Cena|sprzedaży"),
        Price("cenazkpnet", "Cena|zakupu netto"),
        Col("NazwaDostawcy", "Dostawca", 16),
        Col("TreeNode", "Klasyf. towarów", 30),
        Col("idn", "ID").Hidden(), // the key of rows that are ticked for a printout
    };
    ReadsOwnOnDemand = true;
    AddRareColumns(RareGoodsColumns());
    GetDataSet()->SetIndexFieldNames("symbol");
    DefineConditions();
    FClass.SetShell(this);
    connect(&FClass, &TLocalFilterPersist::Cleared, this, [this] { SetTreeNodeFilter({}); });
}

void TShellTowary::DefineConditions()
{
    const auto text = [](const QString &field, const QString &label) {
        return Filter(field, label).Flags({ffEqu, ffLike, ffLikeBegin}, ffLike);
    };
    // The view says what that warehouse must hold.
    TFilterItem warehouse =
        NumberFilter("P.magazyn", "Magazyn", "SELECT IdnMagazynu AS idn, Opis AS nazwa FROM Magazyny ORDER BY Opis");
    warehouse.OnCustomSQLStatement = [this](const TFilterItem &, TSqlText &condition) {
        const TSqlText wanted = StockWanted(GetOpenParam());
        if (wanted.IsEmpty() || condition.IsEmpty())
            condition = {};
        else
            condition = "(T.usluga = 1 OR EXISTS (SELECT 1 FROM " + TSqlText(StockOfGoods) + " AND " + wanted +
                        " AND (" + condition + ")))";
    };
    DefineFilters(
        "cdsTowary",
        {
            text("T.Nazwa", "Nazwa"),
            Filter("T.symbol", "Symbol").Flags({ffEqu, ffBetween, ffLike, ffLikeBegin}, ffLikeBegin),
            InTree(Filter("T.treenode", "Klasyf. towarów").Flags({ffEqu, ffLike, ffLikeBegin}, ffLikeBegin),
                   siKlasyTowarow),
            Filter("T.DostawcaGUID", "Dostawca ID")
                .Flags({ffEqu, ffIN})
                .LookUp("GUID", "nazwa",
                        "SELECT K.GUID, K.nazwa "
                        "FROM kontrah K "
                        "WHERE K.dostawca > 0 AND K.deleted = 0 AND _Sees_Group(K.ugrpGUID) ORDER BY K.nazwa"),
            warehouse,
            NumberFilter("T.klasarabatowa", "Klasa rabatowa",
                         "SELECT idn, nazwa FROM klasyrabatowe WHERE typ <> 'K' ORDER BY nazwa"),
            NumberFilter("T.promocja_status", "Promocja - status",
                         "SELECT idn, nazwa FROM status_zapisu WHERE rodzaj = 0 ORDER BY idn")
                .Named("Promocja"),
            CodeFilter("T.Usluga", "Typ karty towarowej", "TYP_KART_TOW"),
            Filter("T.wyroznik", "Wyróżnik towaru/usługi ...")
                .Flags({ffEqu, ffIN})
                .LookUp("symbol", "symbol;nazwa", "SELECT symbol, nazwa FROM wyrozniki ORDER BY symbol"),
            CategoryFilter(cctGoods, "T", 0),
            CategoryFilter(cctGoods, "T", 1),
            CategoryFilter(cctGoods, "T", 2),
            CategoryFilter(cctGoods, "T", 3),
            CategoryFilter(cctGoods, "T", 4),
            CodeFilter("T.status_www", "Status WWW", "STATUS_WWW"),
            text("T.kategoria", "Kategoria"),
            text("T.NazwaUProducenta", "Nazwa u producenta"),
            // Hundreds count the ingredients that are not accepted, the rest the allergens.
            Filter("(T.sklad_Alert DIV 100 > 0)", "Występują skłądniki nieakceptowane")
                .Named("nieakceptowane")
                .Flags({ffLogic}),
            Filter("(T.sklad_Alert MOD 100 > 0)", "Występują alergeny").Named("alergeny").Flags({ffLogic}),
            text("T.sklad", "Skład"),
            text("T.lokalizacja1", "Lokalizacja 1"),
            text("T.lokalizacja2", "Lokalizacja 2"),
            text("T.lokalizacja3", "Lokalizacja 3"),
            text("T.lokalizacja4", "Lokalizacja 4"),
        });
}

QStringList TShellTowary::Views()
{
    return {"Aktywne",
            "Towary istniejące na stanie",
            "Towary na których był obrót",
            "Na stanie lub zamówione u dost",
            "Wycofane",
            "Wszystkie towary"};
}

void TShellTowary::ApplyRights()
{
    TRegisterShell::ApplyRights();
    if (IsActive())
        ReopenKeepPosition();
}

TSqlText TShellTowary::GetDefaultSQL()
{
    HidePurchasePrices(*this, {"cenazkpnet", "cenaewid", "sr_cena_zakupu", "cenazkpnet_pom", "marza", "wartosc"});
    SetRareExpression("wartosc", StockSum("P.wartosc"));
    SetRareExpression("zamowiono", StockSum("P.zamowiono"));
    return "SELECT T.GUID, T.idn, 0 AS Checked, T.symbol, T.Nazwa, "
           "(SELECT J.Nazwa FROM Jednostki J WHERE J.idn = T.jednostka) AS JednostkaNazwa, " +
           StockSum("P.ilosc") + " AS ilosc, " + SalePrice("T", DefaultPriceClass()) + " AS cena_sprzed, " +
           ColumnSQL("cenazkpnet", "T.cenazkpnet") +
           ", (SELECT K.Symbol FROM kontrah K WHERE K.GUID = T.DostawcaGUID) AS NazwaDostawcy, T.TreeNode, "
           "T.DostawcaGUID, T.AsortymentGUID, T.usluga, T.vat, T.jednostka, T.jednostka_pom, T.klasarabatowa, "
           "T.promocja_status, SZ.kolor, SZ.styl" +
           RareColumnsSQL() +
           " FROM TowrNg T LEFT JOIN TowrNg Unread ON Unread.idn IS NULL "
           "LEFT JOIN status_zapisu SZ ON SZ.idn = T.promocja_status AND SZ.rodzaj = 0";
}

void TShellTowary::PrepareFilterHook()
{
    DSlownPierw->ApplyCatColCaptions(*GetFilters(), cctGoods);
    GetFilters()->Filters.FindByField("magazyn")->Visible = !StockWanted(GetOpenParam()).IsEmpty();
}

TSqlText TShellTowary::PrepareFilteredSQL(const TSqlText &sql)
{
    const TSqlText listed = ListedCardKinds() + " AND " + InUsersGroups("T");
    return AddSQLWhere(AddSQLWhere(TRegisterShell::PrepareFilteredSQL(sql), listed), GoodsOfView(GetOpenParam()));
}

void TShellTowary::PrepareViewHook()
{
    if (IsActive())
        NameCategoryColumns(cctGoods);
}

void TShellTowary::RecordsChanged(int place, const QVariantList &keys)
{
    if (!MovesStock(place) && place != siCeny)
        return TRegisterShell::RecordsChanged(place, keys);
    // Also goods that no longer stand on the document.
    const auto rows = SqlWork->OpenQuery(
        place == siCeny ? "SELECT DISTINCT idntowr FROM cennik WHERE `localtime` > NOW(6) - INTERVAL 1 MINUTE"
                        : "SELECT DISTINCT idntowr FROM TowrPo WHERE alocaltime > NOW(6) - INTERVAL 1 MINUTE");
    QVariantList changed;
    for (; !rows->Eof(); rows->Next())
        changed += (*rows)["idntowr"]->Value();
    RefreshRowsByKeys(changed);
}

void TShellTowary::SetTreeNodeFilter(const QString &path)
{
    const TSqlText condition =
        path.isEmpty() ? TSqlText() : TSqlText("TreeNode = ? OR TreeNode LIKE ?", path, StartsWith(path + '|'));
    if (condition == FClass.FilterText())
        return;
    FClass.SetFilterText(condition);
    FClass.Caption = path.isEmpty() ? QString() : "Klasa: " + path.section('|', 1).replace('|', " / ");
    FClass.SetActive(true);
    FClass.ApplyToShell();
    if (path.isEmpty())
        Q_EMIT TreeNodeFilterCleared();
}

/// Nobody could issue, deliver or make it any more.
bool TShellTowary::MayBeDeleted(const QVariantList &keys)
{
    const std::pair<QString, TSqlText> uses[]{
        {"Towar jest na stanie!", StockOfGoods + TSqlText(" AND P.ilosc <> 0")},
        {"Towar jest w otwartych zamówieniach!", OpenOrderPositions() + " AND P.idntowr = T.GUID"},
        {"Towar jest w recepturach!",
         "rcpo P JOIN rcng R ON R.GUID = P.idnNG WHERE P.IdnTowr = T.GUID AND P.deleted = 0 AND R.nieaktywna = 0"}};
    for (const auto &[refusal, rows] : uses) {
        const QString goods = SqlWork->GetStringValue(
            "SELECT GROUP_CONCAT(T.symbol ORDER BY T.symbol SEPARATOR '\\n' LIMIT 8) FROM TowrNg T WHERE T.GUID IN (" +
            TSqlText::List(keys) + ") AND EXISTS (SELECT 1 FROM " + rows + ")");
        if (!goods.isEmpty()) {
            DBScreenApp->ShowError(refusal + "\n\n" + goods);
            return false;
        }
    }
    return true;
}

// Below the register

TTowaryPoBrowse::TTowaryPoBrowse(TClientDataSetBrowseShell *goods)
{
    SetupShell(kmList, "P", "idn");
    MasterLinkField = "idntowr";
    SetMasterShell(goods);
    FieldDefs() = {
        Col("Opis", "Magazyn", 20),
        Quantity("ilosc", "Ilość", 9),
        Quantity("Dostepne", "Dostępne", 9),
        Quantity("Braki", "Braki ...", 9).Format(QString("%1;\"OK\";\"Minimum\"").arg(QuantityFormat)),
        Quantity("zamowiono", "Zamówiono"),
        Quantity("zarezerwowano", "Zarezerwowano"),
        Quantity("zamowiono_OO", "Zam. odbiorców"),
        Quantity("Potencjalnie", "Potencjalnie"),
        Quantity("Minimalnie", "Minimalnie"),
        Quantity("Zamowic", "Zamówic"),
        Money("wartosc", "Wartość").Sum(),
        Quantity("DefaultZam", "Na Zam.").Hidden(),
        Quantity("stan_minimalny", "Minimum magazynu").Hidden(),
        Quantity("bo", "Bilans otwarcia").Hidden(),
        Col("Jednostka", "J.m.", 6).Hidden(),
        IsSet("niedobor", "Niedobór").Hidden(),
    };
}

void TTowaryPoBrowse::RecordsChanged(int place, const QVariantList &)
{
    if (MovesStock(place))
        ReopenKeepPosition();
}

TSqlText TTowaryPoBrowse::GetDefaultSQL()
{
    HidePurchasePrices(*this, {"wartosc"});
    const TSqlText stock =
        "SELECT P.idn, M.Opis, P.ilosc, " + StockOutlook() +
        TSqlText(", IF(?, P.wartosc, NULL) AS wartosc, ", int(HasPurchasePriceRight())) +
        "T.default_na_zam AS DefaultZam, P.stan_minimalny, P.bo, J.Nazwa AS Jednostka, P.niedobor, P.magazyn "
        "FROM TowrPo P JOIN Magazyny M ON M.IdnMagazynu = P.magazyn JOIN TowrNg T ON T.GUID = P.idntowr "
        "LEFT JOIN Jednostki J ON J.idn = T.jednostka ORDER BY P.magazyn";
    return AddSQLWhere(stock, SeenStock());
}

TShlPriceOverview::TShlPriceOverview(TClientDataSetBrowseShell *goods)
{
    SetupShell(kmList, "C", "idn");
    MasterLinkField = "idntowr";
    SetMasterShell(goods);
    FieldDefs() = {
        Col("KlasaStr", "Klasa cenowa", 16),
        Price("cena", "Cena", 10),
        Col("WalutaStr", "Waluta", 6),
        Money("CenaPLN", "Netto PLN", 10),
        Money("CenaBrtPLN", "Brutto PLN", 10),
        Price("cena_promocyjna", "Promocja", 10).ZeroAs(" "),
        Col("waznoscod", "Ważna od"),
        Col("waznoscdo", "Ważna do"),
        Money("Cena_PromocyjnaPLN", "Promocja PLN").Hidden(),
        Price("Kurs", "Kurs").Hidden(),
        Col("localtime", "Zmieniona").Hidden(),
    };
}

TSqlText TShlPriceOverview::GetDefaultSQL()
{
    const TSqlText rate = RateOfPrice, home = "C.cena * " + rate, withVat = "(1 + V.Value)";
    const TSqlText gross = "(C.czyzakup = 0 AND _Class_Is_Gross(C.klasa))";
    const TSqlText prices =
        "SELECT C.idn, IF(C.czyzakup <> 0, 'Cena zakupu', KC.nazwa) AS KlasaStr, C.cena, "
        "IFNULL(W.Symbol, 'PLN') AS WalutaStr, ROUND(" +
        home + " / IF(" + gross + ", " + withVat + ", 1), 2) AS CenaPLN, ROUND(" + home + " * IF(" + gross + ", 1, " +
        withVat + "), 2) AS CenaBrtPLN, C.cena_promocyjna, C.waznoscod, C.waznoscdo, ROUND(C.cena_promocyjna * " +
        rate + ", 2) AS Cena_PromocyjnaPLN, " + rate +
        " AS Kurs, C.`localtime`, C.klasa, C.czyzakup FROM cennik C JOIN TowrNg T ON T.GUID = C.idntowr "
        "LEFT JOIN v_erp_vat V ON V.ID = T.vat LEFT JOIN klasycen KC ON KC.idn = C.klasa "
        "LEFT JOIN waluty W ON W.IDN = C.waluta WHERE (C.klasa = 0 OR " +
        InUsersGroups("KC") + ") ORDER BY C.klasa, C.waluta";
    return AddSQLWhere(prices, HasPurchasePriceRight() ? "" : "C.czyzakup = 0");
}

void TShlPriceOverview::RecordsChanged(int place, const QVariantList &)
{
    if (place == siCeny)
        ReopenKeepPosition();
}

// Shortages

TShlBraki::TShlBraki(int warehouse)
{
    SetupShell(kmList, "T", "GUID");
    const int prices = HasPurchasePriceRight();
    const TSqlText minimum = MinimumStock, potential = "IFNULL(P.ilosc + P.zamowiono - P.zamowiono_OO, 0)";
    // Goods that no warehouse has ever held are missing everywhere.
    DefaultSQL = "SELECT T.GUID, T.symbol AS SybolTowaru, T.Nazwa AS NazwaTowaru, K.nazwa AS DostawcaStr, P.ilosc, "
                 "P.zarezerwowano, P.zamowiono_OO, P.ilosc - P.zamowiono_OO AS Dostepne, P.zamowiono, " +
                 potential + " AS Potencjalnie, " + minimum +
                 TSqlText(" AS Minimalnie, T.default_na_zam, T.DostawcaGUID, IF(?, T.cenazkpnet, NULL) AS cenazkpnet, "
                          "IF(?, ROUND(T.cenazkpnet * P.ilosc, 2), NULL) AS wartosc "
                          "FROM TowrNg T LEFT JOIN TowrPo P ON P.idntowr = T.GUID "
                          "LEFT JOIN kontrah K ON K.GUID = T.DostawcaGUID "
                          "WHERE IFNULL(P.magazyn, -1) IN (-1, ?) AND ",
                          prices, prices, warehouse) +
                 StockedGoods("T") + " AND " + potential + " < " + minimum + " ORDER BY K.nazwa, T.symbol";
    FieldDefs() = {
        Col("SybolTowaru", "Symbol", 14),
        Col("NazwaTowaru", "Nazwa towaru", 36),
        DashForNone("ilosc", "Ilość"),
        DashForNone("Potencjalnie", "Potencjalnie"),
        DashForNone("Minimalnie", "Minimalnie"),
        DashForNone("Zamowic", "Zamówic").Calculated(ftCurrency),
        Col("DostawcaStr", "Dostawca", 28),
        DashForNone("Dostepne", "Dostępne"),
        DashForNone("zamowiono", "Zamówiono"),
        DashForNone("zamowiono_OO", "Zam. odbiorców"),
        DashForNone("zarezerwowano", "Zarezerwowano"),
        DashForNone("default_na_zam", "Na Zam."),
        Price("cenazkpnet", "Cena zakupu netto"),
        Money("wartosc", "Wartość"),
    };
    HidePurchasePrices(*this, {"cenazkpnet", "wartosc"});
}

void TShlBraki::CalcFieldsHook()
{
    const auto amount = [this](const char *name) { return FieldByName(name)->AsDecimal(); };
    FieldByName("Zamowic")->SetValue(
        QVariant::fromValue(CalcOrderQuantity(amount("Potencjalnie"), amount("Minimalnie"), amount("default_na_zam"))));
}
