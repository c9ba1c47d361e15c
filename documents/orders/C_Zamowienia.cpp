#include "C_Zamowienia.h"

#include "documents/engine/C_KindRules.h"
#include "documents/guards/C_DocumentLock.h"
#include "documents/guards/C_DocumentStatus.h"
#include "documents/guards/C_EditGuards.h"
#include "documents/register/C_Operacje.h"
#include "framework/data/JSql.h"
#include "framework/data/Rights.h"
#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/JClasses.h"
#include "framework/props/JPlaces.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/goods/C_SeenStock.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "masterdata/stock/C_StockStatement.h"
#include "shell/places/SysIds.h"

QIcon OrderStatePicture(const TDecimal &realised, const TDecimal &ordered)
{
    return QIcon::fromTheme(ordered <= 0 || realised <= 0 ? ""
                            : realised < ordered          ? "chronometer"
                                                          : "dialog-ok-apply");
}

/// An order names its contractor itself; only cards know the rest.
static std::vector<TRareColumn> RareOrderColumns()
{
    const TSqlText ofContractor = " FROM kontrah K WHERE K.GUID = N.kontrGUID)";
    return {
        {Col("kontrnazwa", "Nazwa kontrahenta", 36)},
        {Col("kontradres", "Adres", 30)},
        {Col("kontrnip", "NIP", 13)},
        {Col("SymbolPlatnika", "Płatnik", 14), "(SELECT Symbol FROM kontrah WHERE GUID = N.platnikGUID)"},
        {Col("AkwizytorSymb", "Akwizytor", 14), "(SELECT Symbol FROM kontrah WHERE GUID = N.akwizytorGUID)"},
        {Col("telefon", "Telefon", 14),
         "(SELECT adres FROM kontakty WHERE kontrGUID = N.kontrGUID AND typ_medium = 0 AND nieaktywny = 0 "
         "ORDER BY osobaGUID <> '', priorytet DESC LIMIT 1)"},
        {Col("odp_za_zam", "Odpowiada za zamówienia", 14), "(SELECT K.odp_za_zam" + ofContractor},
        {Col("zamawiajacy", "Zamawiający", 20)},
        {Col("datawplywu", "Data|wpływu")},
        {Col("terminrealizacji_plan", "Termin|planowany")},
        {Col("TydzTerminRealizacji", "Tydz. termin. realizacji", 8), "WEEK(N.terminrealizacji, 3)"},
        {Col("TydzTerminRealizacjiPlan", "Tydz. termin real. plan", 8), "WEEK(N.terminrealizacji_plan, 3)"},
        {Col("terminrealizacji_gotowosc", "Termin|gotowości")},
        {Col("magazynwysStr", "Magazyn wysyłkowy", 20), "(SELECT Opis FROM Magazyny WHERE IdnMagazynu = N.magazynwys)"},
        {Col("nazwaplatnosci", "Płatność", 16),
         "(SELECT " + PaymentName("P") + " FROM platnosc P WHERE P.idn = N.sposobplatn)"},
        {Col("spedycjaStr", "Spedycja", 16), "(SELECT Opis FROM spedycje WHERE idn = N.spedycja)"},
        {Money("nettowal", "Netto w walucie")},
        {Price("kurs", "Kurs")},
        {Quantity("waga", "Waga").Sum()},
        {IsSet("rezerwacja", "Rezerwacja")},
        {IsSet("zamwpermn", "Zamówienie stałe")},
        {IsSet("Tymczasowa", "Tymczasowe")},
        {Col("status_obiegu", "Status obiegu", 16),
         "(SELECT DisplayValue "
         "FROM slowniki_pierwotne "
         "WHERE Slownik_GUID = 'STATUSY_OBIEGU' AND `Value` = CONCAT(N.status_obieg))"},
        {Col("nr_zlecenia", "Zlecenie", 14), "(SELECT nr_zlecenia FROM zlec WHERE GUID = N.ZlecenieGUID)"},
        {Col("IleDoc", "Załączniki"), "(SELECT COUNT(*) FROM dokumenty WHERE Tabela = 'zmng' AND Klucz = N.GUID)"},
        {Col("idnuser", "Wystawił", 12)},
        {Col("localtime", "Zmieniono")},
        {Col("uwagi", "Uwagi", 30), "LEFT(N.uwagi, 250)"},
        {Col("info1", "Informacje|1", 16)},
        {Col("info2", "Informacje|2", 16)},
        CategoryColumn(cctContractors, "N", 0),
        CategoryColumn(cctContractors, "N", 1),
        CategoryColumn(cctContractors, "N", 2),
        CategoryColumn(cctContractors, "N", 3),
        CategoryColumn(cctContractors, "N", 4)};
}

/// An order waits longer than the documents that realise it.
TShellZamowienia::TShellZamowienia() : TPeriodRegisterShell(siZamowienia, "Zamówienie", "datawystaw", 3)
{
    SetupShell(kmList, "N", "GUID");
    CheckFieldName = "Checked";
    DeletedFieldName = "deleted";
    TimeFieldName = "localtime";
    FieldDefs() = {Col("Dokument", "Zamówienie", 7).Frozen(),
                   Col("nrzamw", "Numer", 16).Frozen(),
                   Col("datawystaw", "Data"),
                   Col("kontrsymbol", "Kontrahent", 14),
                   Col("termin", "Termin realizacji"),
                   Col("pozostalodni", "Pozostało dni", 8),
                   Col("Realizacja", "Zrealizowano", 10),
                   Money("netto", "Netto").Sum(),
                   Money("vat", "VAT", 11).Sum(),
                   Money("brutto", "Brutto").Sum(),
                   Col("SymbolWaluty", "Waluta", 5),
                   Col("Magazyn", "Magazyn", 9),
                   Col("nrzamwkontr", "Nr u kontrahenta", 16),
                   Col("StatusStr", "Status", 13)};
    AddRareColumns(RareOrderColumns());
    GetDataSet()->SetIndexFieldNames("datawystaw;idn");
    DefineConditions();
}

void TShellZamowienia::DefineConditions()
{
    const auto day = [](const QString &field, const QString &label) {
        return Filter(field, label).Type(ftDate).Flags({ffEqu, ffLess, ffGreater, ffBetween}, ffBetween);
    };
    const auto text = [](const QString &field, const QString &label) {
        return Filter(field, label).Flags({ffEqu, ffLike, ffLikeBegin}, ffLike);
    };
    const TSqlText warehouses = "SELECT IdnMagazynu AS idn, Opis AS nazwa FROM Magazyny ORDER BY Opis";
    const TSqlText positions = "zmpo P WHERE P.idnNG = N.GUID AND P.wersja = N.wersja";
    DefineFilters(
        "cdsZamowienia",
        {day("N.datawystaw", "Data wystaw."), DocumentKindFilter("N.rodzaj", {dgOrders}),
         ContractorFilter("N.kontrGUID", "Kontrahent"), text("N.nrzamw", "Nr zamówienia"),
         text("N.nrzamwkontr", "Nr zam.kontrahenta"),
         day("DATE(N.terminrealizacji)", "Termin realizacji").Named("terminrealizacji"),
         Among(day("DATE(P.terminrealizacji)", "Termin realizacji z pozycji").Named("terminrealizacji_poz"), positions),
         day("N.terminrealizacji_plan", "Termin realizacji planowany"),
         NumberFilter("N.idnmagazyn", "Dot.magazynu...", warehouses),
         // They count departments from 0.
         Among(NumberFilter("P.wydzial", "Wydział",
                            "SELECT CAST(Idn AS SIGNED) - 1 AS idn, Nazwa AS nazwa "
                            "FROM wydzialy_produkcyjne ORDER BY Nazwa"),
               positions),
         Among(text("P.towrsymb", "Zawiera towar o symbolu"), positions),
         Among(text("P.towrnazwa", "Zawiera towar o nazwie"), positions),
         ContractorFilter("N.akwizytorGUID", "Akwizytor", "akwizytor"),
         NumberFilter("N.status", "Status",
                      "SELECT CAST(`Value` AS SIGNED) AS idn, DisplayValue AS nazwa FROM slowniki_pierwotne "
                      "WHERE Slownik_GUID = 'zamwstatus' ORDER BY lp"),
         text("N.idnuser", "Wystawił"), CategoryFilter(cctContractors, "N", 0), CategoryFilter(cctContractors, "N", 1),
         CategoryFilter(cctContractors, "N", 2), CategoryFilter(cctContractors, "N", 3),
         CategoryFilter(cctContractors, "N", 4)});
}

static TSqlText SeenOrderAmount(const QString &name, const QString &alias = "N")
{
    return SeenAmount(TSqlText::Name(alias + '.' + name), alias) + " AS " + TSqlText::Name(name);
}

TSqlText AwaitedOrders(const QString &alias)
{
    return TSqlText(QString("NOT (%1.`status` = 4 OR %1.rodzaj = ? AND %1.`status` = 2)").arg(alias), {int(dkOferta)});
}

static const TSqlText OpenOrder = "(N.ilepozzreal < N.ilepoz OR N.ilepoz = 0) AND " + AwaitedOrders("N"),
                      RealisedOrder = "N.`status` <> 4 AND NOT (" + OpenOrder + ")";

TSqlText TShellZamowienia::GetDefaultSQL()
{
    FieldDefs().Protect({"nettowal"}, CostRights);
    const QList<TSqlText> columns{
        "N.GUID, N.idn, 0 AS Checked, N.rodzaj, N.`status`, N.kontrGUID AS KontrGUID, N.idnmagazyn, N.magazynwys, "
        "N.ilepoz, N.ilepozzreal, N.nrzamw, N.nrzamwkontr, N.datawystaw, N.kontrsymbol",
        "(SELECT nazwa FROM operdoc WHERE rodzaj = N.rodzaj) AS Dokument",
        "DATE(N.terminrealizacji) AS termin",
        "IF(" + OpenOrder + ", DATEDIFF(N.terminrealizacji, CURRENT_DATE), NULL) AS pozostalodni",
        "CONCAT(N.ilepozzreal, ' z ', N.ilepoz) AS Realizacja",
        SeenOrderAmount("netto"),
        SeenOrderAmount("vat"),
        SeenOrderAmount("brutto"),
        "IFNULL((SELECT Symbol FROM waluty WHERE IDN = N.waluta AND IDN <> 0), '') AS SymbolWaluty",
        TSqlText("CONCAT_WS(' → ', (SELECT ") + WarehouseSymbolSQL +
            " FROM Magazyny M WHERE M.IdnMagazynu = N.idnmagazyn), "
            "(SELECT " +
            WarehouseSymbolSQL +
            " FROM Magazyny M WHERE M.IdnMagazynu = N.magazynwys AND N.magazynwys <> N.idnmagazyn)) AS Magazyn",
        "(SELECT DisplayValue FROM slowniki_pierwotne WHERE Slownik_GUID = IF(N.rodzaj = 73, 'ZmZPStatus', "
        "'zamwstatus') AND `Value` = CONCAT(N.`status`)) AS StatusStr",
    };
    return "SELECT " + TSqlText::Joined(columns, ", ") + RareColumnsSQL() + " FROM zmng N";
}

/// The headers on which the technology of sub-orders hangs are no orders: they are found among the contracts.
TSqlText TShellZamowienia::PrepareBaseSQL()
{
    static const TSqlText production = "N.rodzaj = 73", views[]{{},
                                                                OpenOrder,
                                                                RealisedOrder,
                                                                production,
                                                                production + " AND " + OpenOrder,
                                                                production + " AND " + RealisedOrder};
    const TSqlText orders = "(N.rodzaj <> 73 OR NOT EXISTS (SELECT 1 FROM crm_commisions C WHERE C.GUID = N.GUID))";
    return AddSQLWhere(AddSQLWhere(AddSQLWhere(TPeriodRegisterShell::PrepareBaseSQL(), VisibleOrders("N")), orders),
                       views[GetOpenParam()]);
}

// Deleting

bool TShellZamowienia::CanMarkDeleted(const QVariant &key, bool deleted)
{
    const QVariant kind = SqlWork->GetValue({"SELECT rodzaj FROM zmng WHERE GUID = ?", key});
    if (kind.isNull())
        return false;
    if (!CheckKindRight(kind.toInt(), roDelete))
        return false;
    if (!deleted || SqlWork->GetIntegerValue({"SELECT EXISTS (SELECT 1 FROM oppo O JOIN zmpo P ON P.GUID = O.GUIDzm "
                                              "WHERE P.idnNG = ? AND O.ilosc <> 0)",
                                              key}) == 0)
        return !deleted || ConfirmWorkInVain({key});
    DBScreenApp->ShowMessage("Nie mogę usunąć tego zamówienia, gdyż jest już realizowane.");
    return false;
}

/// Under the lock, so that nobody changes its positions meanwhile.
bool TShellZamowienia::SetDeletedFlag(const QVariant &key, bool deleted)
{
    const QVariant order = key.isValid() ? key : KeyValue();
    TDocumentLock lock;
    if (!lock.Take("zmng", order.toString())) {
        DBScreenApp->ShowWarning("Nie mogę usunąć tego zamówienia, gdyż ktoś właśnie nad nim pracuje.");
        return false;
    }
    if (!CanMarkDeleted(order, deleted))
        return false;
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL zmng_tools(?, ?, '')", deleted ? "DELETE" : "RESTORE", order});
    const bool marked = TPeriodRegisterShell::SetDeletedFlag(order, deleted);
    if (marked) {
        save.Commit();
        // The offer that it was made of may be ordered again.
        TPlaces::Broadcast(RECORDSCHANGED, int(siZamowienia),
                           SqlWork->GetRowValues({"SELECT commisionGUID FROM crm_obj_links WHERE Tabela = 'zmng' "
                                                  "AND Klucz = ? AND Klucz <> commisionGUID",
                                                  order}));
    }
    return marked;
}

// Below the list

/// What a production order takes is in what it makes, also of that (SharesOfProduction).
static TColumnDef SumOfProducts(TColumnDef column)
{
    column.Item.SummaryOptions.AggExpression = QString("Sum(%1 * LiczySie)").arg(column.Item.FieldName);
    return column;
}

TShlZamowieniaPozycje::TShlZamowieniaPozycje(TClientDataSetBrowseShell *orders)
{
    SetupShell(kmList, "P", "GUID");
    MasterLinkField = "idnNG";
    LinkToMasterInSQL = true;
    SetMasterShell(orders);
    FieldDefs() = {Col("Lp", "Lp.", 4),
                   Col("stan_txt", "Stan", 11),
                   Col("towrsymb", "Symbol towaru", 14),
                   Col("towrnazwa", "Nazwa towaru", 34),
                   Quantity("ilosc", "Ilość", 9),
                   Quantity("zrealizowano", "Zrealizowano", 9).ZeroAs(" "),
                   Quantity("DoRealizacji", "Do realizacji", 9).ZeroAs(" "),
                   Quantity("MogeZrealizowac", "Można zrealiz.", 9).ZeroAs(" "),
                   Quantity("W_Magazynie", "W magazynie", 9),
                   Quantity("zarezerwowano", "Zarezerwowano", 9).ZeroAs(" "),
                   Col("JednostkaStr", "J.m.", 5),
                   Col("termin", "Termin realizacji"),
                   Col("pozostalodni", "Pozostało dni", 8).Hidden(),
                   Price("cenanet", "Cena net.", 10),
                   Percent("rabat", "Rabat", 6).ZeroAs(" "),
                   SumOfProducts(Money("wartnet", "Netto")),
                   SumOfProducts(Money("wartbrt", "Brutto")).Hidden(),
                   Unseen("LiczySie"),
                   IsSet("reserve", "Rezerwacja"),
                   Col("Osoba", "Osoba", 18).Hidden(),
                   Col("uwagi", "Uwagi", 24).Hidden()};
}

void TShlZamowieniaPozycje::RecordsChanged(int place, const QVariantList &)
{
    if (MovesStock(place))
        ReopenKeepPosition();
}

TSqlText TShlZamowieniaPozycje::GetDefaultSQL()
{
    const auto seen = [](const char *name) { return SeenOrderAmount(name, "P"); };
    const TSqlText stock = SeenStock("R.wydaje");
    return "SELECT P.GUID, P.idn, P.idntowr, P.rodzaj, P.MagTyp, P.Lp, P.towrsymb, "
           "P.towrnazwa, P.ilosc, P.zrealizowano, CASE WHEN R.DoRealizacji = 0 THEN 'gotowe' "
           "WHEN (SELECT Side FROM operdoc WHERE rodzaj = P.rodzaj) = 0 THEN 'czeka' "
           "ELSE GetRealizowalnoscInfo(P.GUID) END AS stan_txt, R.DoRealizacji, R.MogeZrealizowac, IF(" +
           stock + ", R.W_Magazynie, NULL) AS W_Magazynie, IF(" + stock +
           ", R.zarezerwowano, NULL) AS zarezerwowano, J.Nazwa AS JednostkaStr, "
           "DATE(P.terminrealizacji) AS termin, DATEDIFF(P.terminrealizacji, CURRENT_DATE) AS pozostalodni, P.rabat, " +
           seen("cenanet") + ", " + seen("wartnet") + ", " + seen("wartbrt") +
           TSqlText(
               ", CASE WHEN P.rodzaj <> ? OR NOT EXISTS (SELECT 1 FROM zmpo M WHERE M.idnNG = P.idnNG "
               "AND M.wersja = P.wersja AND M.TobGUID = '' AND M.MagTyp = ?) THEN 1 "
               "WHEN (SELECT SUM(IF(M.MagTyp = ?, M.ilosc, -(M.RecepturaGUID <> '') * M.ilosc)) FROM zmpo M "
               "WHERE M.idnNG = P.idnNG AND M.wersja = P.wersja AND M.TobGUID = '' AND M.idntowr = P.idntowr) <= 0 "
               "THEN 0 WHEN P.MagTyp = ? THEN 1 ELSE -(P.RecepturaGUID <> '') END AS LiczySie",
               int(dkZlecenieProdukcyjne), int(mtReceipt), int(mtReceipt), int(mtReceipt)) +
           ", P.reserve, (SELECT CONCAT_WS(' ', Nazwisko, Imiona) FROM osoby WHERE GUID = P.osobaGUID) AS Osoba, "
           "P.uwagi FROM zmpo P JOIN zmng N ON N.GUID = P.idnNG AND N.wersja = P.wersja "
           "JOIN v_zmpo_realizacja R ON R.GUID = P.GUID LEFT JOIN Jednostki J ON J.idn = P.jednostka "
           "WHERE P.TobGUID = '' ORDER BY P.Lp, P.idn";
}
