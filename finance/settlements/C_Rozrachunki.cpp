#include "C_Rozrachunki.h"

#include "documents/register/C_Operacje.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/filters/TFilterConteners.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "masterdata/stock/C_StockStatement.h"
#include "shell/places/SysIds.h"

// Below a list

TShlRozliczenia::TShlRozliczenia(TClientDataSetBrowseShell *documents)
{
    SetupShell(kmList, "S", "GUID");
    MasterLinkField = "idnoper";
    LinkToMasterInSQL = true;
    SetMasterShell(documents);
    DefaultSQL =
        "SELECT O.GUID, S.idnoper, D.nazwa AS Dokument, O.Numer, O.datawystaw, S.data, ABS(S.kwotawal) AS kwotawal, "
        "IFNULL(W.Symbol, '') AS WalutaSymbol, ABS(S.kwota) AS kwota, "
        "(SELECT CONCAT_WS(' ', Nazwisko, Imiona) FROM osoby WHERE GUID = S.osobaGUID) AS osoba "
        "FROM rozrach S JOIN v_rozrachunki O ON O.GUID = S.idnoper2 JOIN operdoc D ON D.rodzaj = O.rodzaj "
        "LEFT JOIN waluty W ON W.IDN = O.Waluta_rozliczen ORDER BY S.idn";
    FieldDefs() = {Col("Dokument", "Rozliczono z", 10), Col("Numer", "Numer", 18),
                   Col("datawystaw", "Z dnia", 10),     Money("kwotawal", "Kwota").Sum(),
                   Col("WalutaSymbol", "Waluta", 6),    Money("kwota", "Kwota w PLN").Sum(),
                   Col("data", "Data rozliczenia"),     Col("osoba", "Rozliczył", 20)};
}

TSqlText TShlRozliczenia::GetMasterCondition()
{
    return {"S.idnoper = ?", GetMasterShell()->KeyValue()};
}

// The register

/// L is what was settled after the day that is shown: nothing for today. A draft leaves nothing to pay.
static constexpr char OpenAmount[] = "IF(O.Tymczasowa = 0, O.CPozostalo + IFNULL(L.kwota, 0), 0)";

TShellRozrachunki::TShellRozrachunki()
{
    SetupShell(kmList, "O", "GUID");
    PlaceId = LogId = siRozrachunki;
    CheckFieldName = "Checked";
    TimeFieldName = "localtime";
    TColumnDef amount = Money("CKwota", "Kwota");
    amount.Item.SummaryOptions.AggExpression = "Sum(CRozliczone + CPozostalo)"; // without drafts
    FieldDefs() = {
        Col("Dokument", "Dokument", 9).Frozen(),
        Col("Numer", "Numer", 16).Frozen(),
        Col("PlatnikSymbol", "Płatnik", 13),
        Col("datawystaw", "Wystawiony"),
        Col("dataplatnosci", "Termin"),
        Col("Dni", "Opóźn. dni", 7),
        amount,
        Money("CRozliczone", "Rozliczono").ZeroAs(" ").Sum(),
        Money("CPozostalo", "Pozostało").ZeroAs(" ").Sum(),
        Col("WalutaSymbol", "Waluta", 5),
        Money("CPozostaloWal", "Pozostało w walucie").ZeroAs(" "),
        Col("opis", "Opis", 26),
        Col("PlatnikNazwa", "Nazwa płatnika", 30).Hidden(),
        Money("CKwotaWal", "Kwota w walucie").Hidden(),
        Col("NazwaPlatnosci", "Nazwa płatności", 16).Hidden(),
        YesNo("Tymczasowa", "Tymczasowa").Hidden(),
        Col("datarozliczenia", "Data rozliczenia").Hidden(),
        Col("nrraportu", "Raport", 12).Hidden(),
    };
    GetDataSet()->SetIndexFieldNames("dataplatnosci;GUID");
    const auto day = [](const QString &field, const QString &label) {
        return Filter(field, label).Type(ftDate).Flags({ffEqu, ffLess, ffGreater, ffBetween}, ffBetween);
    };
    DefineFilters(
        "cdsRozrachunki",
        {ContractorFilter("O.platnikGUID", "Płatnik"), day("O.dataplatnosci", "Termin płatności"),
         day("O.datawystaw", "Data wystawienia"),
         DocumentKindFilter("O.rodzaj", TradeDocGroups + TDocGroups{dgCash, dgBank, dgSettlements}),
         Filter("O.Numer", "Numer").Flags({ffEqu, ffLike, ffLikeBegin}, ffLike),
         Filter(QString("(%1 > 0)").arg(OpenAmount), "Tylko należności").Named("naleznosci").Flags({ffLogic}),
         Filter(QString("(%1 < 0)").arg(OpenAmount), "Tylko zobowiązania").Named("zobowiazania").Flags({ffLogic})});
}

QStringList TShellRozrachunki::Views()
{
    return {"Nierozliczone", "Przeterminowane", "Wszystkie"};
}

TDocGroup TShellRozrachunki::GroupOfCurrent() const
{
    return KindGroup(FieldByName("rodzaj")->AsInteger());
}

TSqlText TShellRozrachunki::GetDefaultSQL()
{
    return TSqlText(
               "SELECT O.GUID, O.`localtime`, 0 AS Checked, O.rodzaj, O.platnikGUID, O.KontrGUID, O.Waluta_rozliczen, "
               "O.nierozliczony, O.Tymczasowa, O.nrkasy, O.nrraportu, O.Is_RO, D.nazwa AS Dokument, O.Numer, "
               "O.datawystaw, "
               "O.dataplatnosci, IF(O.nierozliczony <> 0 OR L.kwota <> 0, O.Dni - ?, NULL) AS Dni, "
               "K.Symbol AS PlatnikSymbol, K.nazwa AS PlatnikNazwa, O.CKwota, "
               "O.CRozliczone - IFNULL(L.kwota, 0) AS CRozliczone, ",
               DaysSince()) +
           OpenAmount +
           TSqlText(
               " AS CPozostalo, IFNULL(W.Symbol, '') AS WalutaSymbol, "
               "IF(W.IDN IS NULL, NULL, O.CKwotaWal) AS CKwotaWal, "
               "IF(W.IDN IS NULL OR O.Tymczasowa <> 0, NULL, "
               "O.CPozostaloWal + IFNULL(L.kwotawal, 0)) AS CPozostaloWal, "
               "IF(L.kwota <> 0, NULL, O.datarozliczenia) AS datarozliczenia, "
               "REPLACE(P.nazwa, '%d', P.dni) AS NazwaPlatnosci, LEFT(O.opis, 250) AS opis "
               "FROM v_rozrachunki O JOIN operdoc D ON D.rodzaj = O.rodzaj "
               "LEFT JOIN kontrah K ON K.GUID = O.platnikGUID "
               "LEFT JOIN waluty W ON W.IDN = O.Waluta_rozliczen AND W.IDN <> 0 "
               "LEFT JOIN platnosc P ON P.idn = O.sposobplatn "
               "LEFT JOIN (SELECT idnoper, SUM(kwota) AS kwota, SUM(kwotawal) AS kwotawal FROM rozrach WHERE data > ? "
               "GROUP BY idnoper) L ON L.idnoper = O.GUID",
               FDay.isValid() ? FDay : QDate(9999, 12, 31));
}

int TShellRozrachunki::DaysSince() const
{
    return FDay.isValid() ? int(FDay.daysTo(QDate::currentDate())) : 0;
}

TSqlText TShellRozrachunki::PrepareBaseSQL()
{
    TSqlText sql =
        AddSQLWhere(TClientDataSetBrowseShell::PrepareBaseSQL(), "O.deleted = 0 AND " + VisibleSettlements("O"));
    if (!Context.toString().isEmpty())
        sql = AddSQLWhere(sql, {"O.platnikGUID IN (?, _Payer_Of(?))", Context, Context});
    if (FDay.isValid())
        sql = AddSQLWhere(sql, {"O.datawystaw <= ?", FDay});
    if (GetOpenParam() != rvAll)
        sql = AddSQLWhere(sql, FDay.isValid() ? TSqlText(QString("%1 <> 0").arg(OpenAmount))
                                              : TSqlText("O.nierozliczony <> 0"));
    return GetOpenParam() == rvOverdue ? AddSQLWhere(sql, {"O.Dni > ?", DaysSince()}) : sql;
}

void TShellRozrachunki::ShowDay(QDate day)
{
    FDay = day;
    Reopen();
}

/// Settlements are documents of other places.
void TShellRozrachunki::RecordsChanged(int place, const QVariantList &keys)
{
    const bool mine = place == siSprzedaz || place == siKasa || place == siBank;
    TClientDataSetBrowseShell::RecordsChanged(mine ? int(siRozrachunki) : place, keys);
}
