#include "C_ZObrotyZamowien.h"

#include "TurnoverColumns.h"
#include "documents/orders/C_Zamowienia.h"
#include "documents/register/C_Operacje.h"
#include "framework/data/JSql.h"
#include "framework/filters/TFilterConteners.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "masterdata/stock/C_StockStatement.h"
#include "shell/places/SysIds.h"

namespace {

/// By MagTyp of a position.
enum TOrderSide { osSupplier = 0, osCustomer = 2, osOffer = 3 };

TSqlText OnSide(TOrderSide side, const TSqlText &amount)
{
    return TSqlText("IF(PO.MagTyp = ?, ", int(side)) + amount + ", 0)";
}

TSqlText SeenOrderPrice(const TSqlText &price)
{
    return SeenAmount(price, "PO", "0");
}

std::vector<TRareColumn> MainOrderColumns()
{
    const TSqlText left = "GREATEST(PO.ilosc - PO.zrealizowano, 0)";
    const auto amounts = [&](TOrderSide side, const char *suffix, const QString &title) {
        const auto name = [suffix](const char *stem) { return QString(stem) + suffix; };
        return std::vector<TRareColumn>{
            {Quantity(name("ilosc_"), title + "|Zamówiono").ZeroAs(" ").Sum(), OnSide(side, "PO.ilosc")},
            {Quantity(name("Zilosc_"), title + "|Zrealizowano").ZeroAs(" ").Sum(), OnSide(side, "PO.zrealizowano")},
            {Quantity(name("Zpozostalo_"), title + "|Pozostało").ZeroAs(" ").Sum(), OnSide(side, left)},
            {Money(name("wartnet_"), title + "|Netto").ZeroAs(" ").Sum(), SeenOrderPrice(OnSide(side, "PO.wartnet"))}};
    };
    std::vector<TRareColumn> columns{
        {Col("datawystaw", "Data"), "NG.datawystaw"},
        {KindColumn("rodzaj", "Rodzaj"), "PO.rodzaj"},
        {Col("nrzamw", "Numer", 15).Frozen(), "NG.nrzamw"},
        {Col("kontrsymbol", "Kontrahent", 12), "NG.kontrsymbol"},
        {Col("towrsymb", "Symbol towaru", 13), "PO.towrsymb"},
        {Col("towrnazwa", "Nazwa", 26), "PO.towrnazwa"},
        {Col("terminrealizacji", "Termin"), "DATE(PO.terminrealizacji)"},
    };
    for (const auto &[side, suffix, title] :
         {std::tuple(osCustomer, "oo", "Od odbiorców"), {osSupplier, "dd", "Do dostawców"}}) {
        const auto more = amounts(side, suffix, title);
        columns.insert(columns.end(), more.begin(), more.end());
    }
    columns.push_back({Quantity("ilosc_OF", "Oferty").ZeroAs(" ").Hidden(), OnSide(osOffer, "PO.ilosc")});
    return columns;
}

std::vector<TRareColumn> RareOrderPositionColumns()
{
    const auto contractor = [](const char *key) {
        return "(SELECT nazwa FROM kontrah WHERE GUID = NG." + TSqlText(key) + ")";
    };
    const auto receipt = [](const char *column) { // the latest PZ for it
        return "(SELECT " + TSqlText(column) +
               " FROM oppo D JOIN opng H ON H.GUID = D.idnoper "
               "WHERE D.GUIDzm = PO.GUID AND D.rodzaj = 12 AND H.deleted = 0 "
               "ORDER BY D.datawplywu DESC, D.idn DESC LIMIT 1)";
    };
    const auto ownOrOfGoods = [](const char *column) {
        return "IF(PO." + TSqlText(column) + " <> '', PO." + column + ", TW." + column + ")";
    };
    std::vector<TRareColumn> columns{
        {Price("cenanet", "Cena netto"), SeenOrderPrice("PO.cenanet")},
        {Price("cenanetzrbt", "Cena z rabatem w walucie"),
         SeenOrderPrice("IFNULL(ROUND(PO.WartnetWal / NULLIF(PO.ilosc, 0), 4), 0)")},
        {Percent("rabat", "Rabat")},
        {Quantity("waga", "Waga").Sum()},
        {Quantity("WagaPozost", "Waga pozostała").Sum(), "ROUND(PO.waga * (PO.ilosc - PO.zrealizowano) / PO.ilosc, 4)"},
        {Quantity("objetosc", "Objętość").Sum(), OnSide(osCustomer, "PO.ilosc") + " * TW.objetosc"},
        {Quantity("Ilosc_Zmiana", "Zmiana ilości").Sum()},
        {Quantity("Ilosc_ZmianaWydano", "Zmiana wydana").Sum()},
        {Quantity("Zwrot", "Zwrot").Sum()},
        {Price("cena_dod_1", "Cena dod 1")},
        {Price("cena_dod_2", "Cena dod 2")},
        {IsSet("reserve", "Zarezerwowane")},
        {Col("JednostkaNazwa", "J.m.", 5), "(SELECT Nazwa FROM Jednostki WHERE idn = PO.jednostka)"},
        {Col("MagazynNazwa", "Magazyn", 18), "(SELECT Opis FROM Magazyny WHERE IdnMagazynu = PO.idnmagazyn)"},
        {Col("status_po", "Status poz."), "PO.`status`"},
        {Col("status_ng", "Status zamówienia", 16),
         "(SELECT DisplayValue "
         "FROM slowniki_pierwotne "
         "WHERE Slownik_GUID = 'zamwstatus' AND `Value` = CONCAT(NG.`status`))"},
        {Col("nrzamwkontr", "Nr zamówienia kontrahenta", 15), "NG.nrzamwkontr"},
        {Col("kontrnazwa", "Nazwa kontrahenta", 30), contractor("kontrGUID")},
        {Col("SymbolPlatnika", "Płatnik", 20), contractor("platnikGUID")},
        {Col("Akwizytor", "Akwizytor", 20), contractor("akwizytorGUID")},
        {Col("WalutaStr", "Waluta", 6), "(SELECT Symbol FROM waluty WHERE IDN = NG.waluta)"},
        {Col("transza_zamowStr", "Transza", 14),
         "(SELECT DisplayValue "
         "FROM slowniki_pierwotne "
         "WHERE Slownik_GUID = 'ZM_TRANSZE' AND `Value` = CONCAT(NG.transza_zamow))"},
        {Col("idnuser", "Wystawił", 20), "IFNULL((SELECT MIN(user_name) FROM userlist WHERE loginname = NG.idnuser), "
                                         "NG.idnuser)"},
        {Col("nr_zleceniakoszt", "Nr zlecenia w dokumencie", 15),
         "(SELECT nr_zlecenia FROM zlec WHERE GUID = NG.ZlecenieGUID)"},
        {Col("terminrealizacji_plan", "Termin planowany"), "NG.terminrealizacji_plan"},
        {Col("TydzTerminRealizacji", "Tydzień realizacji"), "YEARWEEK(NG.terminrealizacji, 3)"},
        {Col("TydzTerminRealizacjiPlan", "Tydzień planowany"), "YEARWEEK(NG.terminrealizacji_plan, 3)"},
        {Col("DataWplywuPZ", "Data wpływu PZ"), receipt("D.datawplywu")},
        {Col("nrdokmagPZ", "Nr PZ", 15), receipt("H.nrdokmag")},
        {Col("UwagiZNaglowka", "Uwagi z nagłówka", 30),
         "IF(" + VisibleOrders("NG") + ", CAST(NG.uwagi AS CHAR(2000)), '')"},
        {Col("UwagiZPozycji", "Uwagi z pozycji", 30), "CAST(PO.uwagi AS CHAR(2000))"},
        {Col("komentarz", "Komentarz", 30), "CAST(PO.komentarz AS CHAR(2000))"},
    };
    for (const char *const text : {"info", "info2", "info3", "info4"})
        columns.push_back({Col(text, text, 16), ownOrOfGoods(text)});
    for (int column = 0; column < PositionCategories; ++column)
        columns.push_back(
            {Col(QString("katcol%1").arg(column), PositionCategoryLabel(column), 16), PositionCategorySQL(column)});
    return columns;
}

} // namespace

TShellZObrotyZamowien::TShellZObrotyZamowien(const QString &filtersId) : TRegisterShell(siObrotyZamowien, "Pozycja")
{
    SetupShell(kmList, "PO", "GUID");
    for (const TRareColumn &one : MainOrderColumns())
        FieldDefs()[one.Column.Item.FieldName] = one.Column;
    AddRareColumns(RareOrderPositionColumns());
    GetDataSet()->SetIndexFieldNames("datawystaw;nrzamw");
    DefineConditions(filtersId);
}

QStringList TShellZObrotyZamowien::Views()
{
    return {"Wszystkie", "Niezrealizowane", "Niezrealizowane DD", "Niezrealizowane OO"};
}

void TShellZObrotyZamowien::DefineConditions(const QString &filtersId)
{
    const auto text = [](const QString &field, const QString &label) {
        return Filter(field, label).Flags({ffEqu, ffLike, ffLikeBegin}, ffLike);
    };
    TFilterItem kind = DocumentKindFilter("PO.rodzaj", {dgOrders});
    kind.DisplayLabel = "Rodzaj operacji";
    DefineFilters(filtersId,
                  {PeriodFilter("NG.datawystaw", "Data wystawienia"),
                   PeriodFilter("DATE(PO.terminrealizacji)", "Termin realizacji").Named("terminrealizacji"),
                   GoodsFilter("PO.idntowr"),
                   ContractorFilter("NG.KontrGUID", "Kontrahent"),
                   kind,
                   WarehouseFilter("PO.idnmagazyn", "Magazyn"),
                   InTree(Filter("TW.treenode", "Klasyf. towarów").Flags({ffLike}), siKlasyTowarow),
                   ContractorFilter("TW.dostawcaGUID", "Dostawca", "dostawca"),
                   ContractorFilter("NG.AkwizytorGUID", "Akwizytor", "akwizytor"),
                   DistinguisherFilter("TW.wyroznik"),
                   CodeFilter("TW.usluga", "Rodzaj karty towarowej", "TYP_KART_TOW"),
                   CodeFilter("NG.transza_zamow", "Transze zam.", "ZM_TRANSZE"),
                   InTree(Filter("K.TreeNode", "Kategoria hier. kontrah.").Flags({ffLike}), siKlasyKontrahentow)
                       .Named("TreeNodeK"),
                   LabourFilter("PO.idntowr"),
                   Filter("NG.areaGUID", "Lokalizacja")
                       .Flags({ffEqu, ffIN})
                       .LookUp("GUID", "Nazwa", "SELECT GUID, Nazwa FROM erp_area_nodes ORDER BY Nazwa"),
                   PeriodFilter("NG.DataZakonczUmowy", "Data zakończ. umowy"),
                   Filter("TW.objetosc", "Objętość").Type(ftFMTBcd).Flags({ffEqu, ffLess, ffGreater, ffBetween}),
                   Filter("(PO.reserve = 1)", "Tylko zarezerwowane").Named("reserve").Flags({ffLogic}),
                   Filter("PO.status", "Status poz.").Type(ftInteger),
                   text("TW.kategoria", "Kategoria")});
    AddPositionCategoryFilters(GetFilters()->Filters);
}

void TShellZObrotyZamowien::ApplyRights()
{
    TRegisterShell::ApplyRights();
    if (IsActive())
        ReopenKeepPosition();
}

/// Production orders and the operations of a technology stand in the same table.
TSqlText TShellZObrotyZamowien::GetDefaultSQL()
{
    for (const TRareColumn &one : RareOrderPositionColumns()) // as the user may see them now
        SetRareExpression(one.Column.Item.FieldName, one.Expression);
    TSqlText select = "SELECT PO.GUID, PO.idnNG, PO.idntowr, NG.kontrGUID";
    for (const TRareColumn &one : MainOrderColumns())
        select += ", " + ColumnSQL(one.Column.Item.FieldName, one.Expression);
    QList<TSqlText> conditions{
        "PO.ilosc <> 0",
        "NG.deleted = 0",
        "PO.Tymczasowa = 0",
        "PO.TobGUID = ''",
        TSqlText("PO.rodzaj NOT IN (?, ?)", int(dkZlecenieProdukcyjne), int(dkPrzekazWydzialowy)),
        OrdersOfUser("PO", "NG", "TW")};
    if (GetOpenParam() != otAll)
        conditions += "ABS(PO.ilosc - PO.zrealizowano) > 0.00001 AND " + AwaitedOrders("NG");
    if (GetOpenParam() == otOpenFromSuppliers)
        conditions += AreOrdersOf(dpSupplier, "NG");
    else if (GetOpenParam() == otOpenForCustomers)
        conditions += AreOrdersOf(dpCustomer, "NG");
    return select + RareColumnsSQL() +
           " FROM zmpo PO JOIN zmng NG ON NG.GUID = PO.idnNG AND NG.wersja = PO.wersja "
           "LEFT JOIN TowrNg TW ON TW.GUID = PO.idntowr LEFT JOIN kontrah K ON K.GUID = NG.kontrGUID WHERE " +
           TSqlText::Joined(conditions, " AND ");
}

void TShellZObrotyZamowien::PrepareFilterHook()
{
    NamePositionCategoryFilters(GetFilters()->Filters);
    if (std::exchange(FProposesPeriod, false)) {
        TFilterItem &period = *GetFilters()->Filters.FindByField("datawystaw");
        period.TakeState(PeriodFilter("NG.datawystaw", {}).On());
        period.Flag = ffGreater;
    }
}

void TShellZObrotyZamowien::ShowFor(const QString &contractor, const QString &goods, int view)
{
    FProposesPeriod = false;
    SetOpenParam(view, false);
    TFilterCollection &filters = GetFilters()->Filters;
    filters.SetAllActive(false);
    for (const auto &[field, key] : {std::pair("KontrGUID", contractor), {"idntowr", goods}})
        if (!key.isEmpty()) {
            filters.SetEqualFilter(field, key);
            filters.SetFilterNeg(field, false);
        }
    Reopen();
}

// Below the list

TShlRealizacjeZamowienia::TShlRealizacjeZamowienia(TClientDataSetBrowseShell *orders)
{
    SetupShell(kmList, {}, "GUID");
    SetMasterShell(orders);
    FieldDefs() = {Col("datawystaw", "Data"),        KindColumn("rodzaj", "Rodzaj"), Col("numer", "Numer", 16),
                   Quantity("ilosc", "Ilość").Sum(), Price("cenanet", "Cena netto"), Percent("rabat", "Rabat"),
                   Money("wartnet", "Netto").Sum(),  Money("wartvat", "VAT").Sum(),  Money("wartbrt", "Brutto").Sum()};
}

TSqlText TShlRealizacjeZamowienia::GetDefaultSQL()
{
    const auto seen = [](const char *column) {
        return ", " + SeenValue("PO." + TSqlText(column)) + " AS " + TSqlText::Name(column);
    };
    return "SELECT PO.GUID, PO.datawystaw, PO.rodzaj, IF(NG.grupaoper = 2, NG.nrdokmag, NG.nrdokfin) AS numer, "
           "PO.ilosc, PO.rabat" +
           seen("cenanet") + seen("wartnet") + seen("wartvat") + seen("wartbrt") + " FROM " + TurnoverTables +
           " WHERE PO.GUIDzm <> '' AND " + VisibleTurnover() +
           TSqlText(" AND PO.GUIDzm = ? ORDER BY PO.datawystaw, PO.idn", GetMasterShell()->KeyValueAsString());
}
