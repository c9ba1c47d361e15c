#include "R_STZTMGStatements.h"

#include "E_ZestDlaKier2.h"
#include "documents/register/C_Operacje.h"
#include "framework/data/Columns.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/data/TPersistentDataSetBrowseShell.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/kinds/C_SeenDocuments.h"
#include "platform/data/EachRow.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"
#include "shell/places/SysIds.h"

static const TSetting<TDecimal> ReliefRatio("Wydruki\\ZFRON", "wskaznik_wynagrodzen_ulga_PFRON", 1),
    ReliefSales("Wydruki\\ZFRON", "Sprzedaz_ogolem_ulga_PFRON", 1);

// What a driver takes along

/// The documents of a day that one driver delivers, and how much of which goods goes to whom. Whoever has marked
/// documents in the list wants no others.
bool TRSTZTMGStatements::OpenDriversStatement()
{
    constexpr int mostDocuments = 10;
    QDate day = QDate::currentDate();
    if (!DBScreenApp->EditDate("Podaj datę", day))
        return false;
    TFlatCDSShell drivers(
        "SELECT klucz, MAX(valuex) AS valuex FROM katcols WHERE valuex <> '' AND typ = 0 AND colnr = 3 "
        "GROUP BY klucz ORDER BY valuex");
    drivers.KeyFieldName = "klucz";
    drivers.FieldDefs() = {Col("valuex", "Kierowca", 40)};
    drivers.Reopen();
    if (!EDBChoiceExecute("Wybierz kierowcę...", drivers) || !drivers.HasRecords())
        return false;
    const QVariant driver = drivers["klucz"]->Value();
    QHash<QString, QVariant> &values = FDocument.Values;
    EditDriversStatement(values, drivers["valuex"]->AsString());
    values["V_Data"] = day.toString(Qt::ISODate);

    const QVariantList marked = SourceShell ? SourceShell->MarkedKeys() : QVariantList();
    TClientDataSet &documents = OpenUniversal(
        TSqlText(
            "SELECT o.rodzaj, o.domagazynu, m.Opis, o.GUID, IF(o.nrdokfin <> '', o.nrdokfin, o.nrdokmag) AS nrdok, "
            "o.kontrsymbol, IFNULL(k.NazwaMiasta, '') AS nazwamiasta, IFNULL(k.nazwa, '') AS kontrahnazwa, "
            "IF(o.rodzaj = 9, m.Opis, COALESCE(_Print_Address_For(o.GUID, 'Dost'), NULLIF(CONCAT_WS(', ', "
            "NULLIF(k.W_ulica, ''), NULLIF(TRIM(CONCAT(k.W_ZipCode, ' ', k.W_NazwaMiasta)), '')), ''), "
            "o.kontradres)) AS adres FROM opng o "
            "LEFT JOIN kontrah k ON k.GUID = o.KontrGUID LEFT JOIN Magazyny m ON m.IdnMagazynu = o.domagazynu "
            "WHERE o.datawystaw = ? AND o.rodzaj IN (?) AND o.deleted = 0 AND EXISTS (SELECT 1 FROM oppo p "
            "WHERE p.idnoper = o.GUID AND p.kat2 = ? AND p.usluga <= 0 AND p.ilosc <> 0) AND ",
            day, QVariantList{dkParagon, dkFaktura, dkMM, dkWZ}, driver) +
        (marked.isEmpty() ? TSqlText() : TSqlText("o.GUID IN (?) AND ", marked)) + VisibleDocuments("o") +
        " ORDER BY o.idn");
    QList<TSqlText> columns;
    QVariantList keys;
    QStringList tooMany;
    ForEachRow(documents, [&] {
        if (keys.size() == mostDocuments) {
            tooMany += documents["nrdok"]->AsString();
            return documents.Delete();
        }
        const QString number = QString::number(keys.size() + 1);
        const bool isTransfer = documents["rodzaj"]->AsInteger() == dkMM;
        values["V_FV" + number] = documents["nrdok"]->AsString() + (isTransfer ? " MM" : "");
        values["V_Symbol" + number] = documents[isTransfer ? "domagazynu" : "kontrahnazwa"]->AsString();
        values["V_Miasto" + number] = documents[isTransfer ? "Opis" : "nazwamiasta"]->AsString();
        keys += documents["GUID"]->Value();
    });
    values["V_PozaZestawieniem"] = tooMany.join(", ");
    if (keys.isEmpty()) {
        DBScreenApp->ShowMessage("Brak danych do wydruku.");
        return false;
    }
    for (int slot = 0; slot < mostDocuments; ++slot) {
        const QVariant key = keys.value(slot, "-1");
        columns +=
            TSqlText("SUM(IF(o.idnoper = ?, ROUND(o.ilosc / IF(t.ilewopakowaniu > 0, t.ilewopakowaniu, 1), 2), 0)) AS ",
                     key) +
            TSqlText::Name("ilosc" + QString::number(slot + 1));
        columns += TSqlText("SUM(IF(o.idnoper = ?, ROUND(o.ilosc, 2), 0)) AS ", key) +
                   TSqlText::Name("ilosc_litry" + QString::number(slot + 1));
    }
    OpenReportData("frxDBUniversalTwo",
                   "SELECT o.idntowr, t.ilewopakowaniu, t.GUID, o.towrsymb, MAX(o.towrnazwa) AS towrnazwa, "
                   "MAX(j.Nazwa) AS Jednostka, " +
                       TSqlText::Joined(columns, ", ") +
                       TSqlText(", SUM(o.ilosc) AS razem_litry, "
                                "SUM(o.ilosc) / IF(t.ilewopakowaniu > 0, t.ilewopakowaniu, 1) AS razem_szt, "
                                "IF(t.ilewopakowaniu > 1, SUM(o.IleOpakowan), 0) AS opakowan "
                                "FROM oppo o JOIN TowrNg t ON t.GUID = o.idntowr "
                                "LEFT JOIN Jednostki j ON j.idn = o.Jednostka "
                                "WHERE o.usluga <= 0 AND o.kat2 = ? AND o.idnoper IN (?) "
                                "GROUP BY o.idntowr, o.towrsymb ORDER BY o.towrsymb",
                                driver, keys));
    return true;
}

/// What a sales agent's customers have ordered for a day.
bool TRSTZTMGStatements::OpenAgentsList()
{
    QDate day = QDate::currentDate();
    QVariant agent;
    if (!DBScreenApp->EditDate("Podaj datę realizacji zamówień", day) ||
        !TPlaces::Place(siKontrahent)->Choose(agent, "Wybierz akwizytora"))
        return false;
    TClientDataSet &rows = OpenUniversal(
        TSqlText("SELECT L.terminrealizacji, MAX(Ng.datawystaw) AS datawystaw, "
                 "K.Symbol AS akwizytorSymbol, K.nazwa AS akwizytorNazwa, L.towrsymb, "
                 "L.kontrsymbol AS KontrSymbol, LEFT(L.kontrsymbol, 6) AS MiniKontrSymbol, "
                 "LEFT(CONCAT(L.towrsymb, ' ', L.towrnazwa), 35) AS Symbol_Nazwa, L.numer_na_trasie, "
                 "L.towrnazwa, SUM(L.ilosc) AS SUMIlosc, L.cenanet, SUM(L.wartnet) AS SUMwartnet, "
                 "SUM(L.wartbrt) AS SUMwartbrt, SUM(L.waga) AS Sumwagatowaru, L.Jednostka AS JednostkaStr "
                 "FROM v_print_order_lines L JOIN zmng Ng ON Ng.GUID = L.idnNG "
                 "JOIN kontrah K ON K.GUID = L.akwizytorGUID "
                 "WHERE L.akwizytorGUID = ? AND L.terminrealizacji = ?",
                 agent, day) +
        " AND " + VisibleOrders("Ng") +
        (Params["Transza"].isEmpty() ? TSqlText() : TSqlText(" AND L.transza_zamow = ?", Params["Transza"].toInt())) +
        " GROUP BY L.towrsymb, L.RecepturaGUID, L.kontrsymbol HAVING SUMIlosc > 0.0009 "
        "ORDER BY L.towrsymb, L.numer_na_trasie, L.kontrsymbol");
    ShowUnder({"frxDBAkwizytorMatrix"}, rows);
    if (rows.IsEmpty())
        DBScreenApp->ShowMessage("Brak danych do wydruku.");
    return !rows.IsEmpty();
}

// The fund for disabled workers

/// Sums the documents that the register's filter lets through.
bool TRSTZTMGStatements::OpenFundGroups()
{
    const TFilterConteners *const filters = SourceShell ? SourceShell->GetFilters() : nullptr;
    const TClientDataSet &rows =
        OpenUniversal(AddSQLWhere("SELECT K.nazwa, SUM(U.kwota) AS kwota, SUM(U.ulga) AS ulga, "
                                  "SUM(U.ulga) / NULLIF(SUM(U.kwota), 0) * 100 AS wskaznik, "
                                  "MIN(MIN(O.datawplywu)) OVER () AS od, MAX(MAX(O.datawplywu)) OVER () AS `do` "
                                  "FROM ulga_pfron U JOIN opng O ON O.GUID = U.operGUID AND O.deleted = 0 "
                                  "JOIN kontrah K ON K.GUID = U.kontrGUID "
                                  "WHERE " +
                                      VisibleDocuments("O") + " GROUP BY U.kontrGUID ORDER BY K.nazwa",
                                  filters ? filters->GetSQLWhere() : TSqlText()));
    if (rows.IsEmpty())
        DBScreenApp->ShowMessage("Brak danych do wydruku.\nZestawienie obejmuje ulgi, dla których sporządzono "
                                 "informację dla nabywcy.");
    return !rows.IsEmpty();
}

/// What the sales of a month give their buyer: his part of the company's sales, times its index of wages. What is still
/// true stays, for he may know of it already.
static void GrantReliefs(const QVariant &buyer, QDate month)
{
    const QDate first(month.year(), month.month(), 1);
    const TSqlText sales("o.KontrGUID = ? AND o.deleted = 0 AND o.Tymczasowa = 0 AND o.nrdokfin <> '' "
                         "AND o.rodzaj IN (0, 1, 2, 3, 4, 29, 30, 31, 32, 50, 61) AND o.datawplywu >= ? "
                         "AND o.datawplywu < ?",
                         buyer, first, first.addMonths(1)),
        relief("ROUND(ROUND(o.netto / ?, 4) * ?, 2)", ReliefSales(), ReliefRatio());
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL("DELETE u FROM ulga_pfron u JOIN opng o ON o.GUID = u.operGUID WHERE " + sales +
                     " AND (u.kontrGUID, u.kwota, u.znizka) <> (o.KontrGUID, o.netto, " + relief + ")");
    SqlWork->ExecSQL("INSERT INTO ulga_pfron (operGUID, kontrGUID, kwota, ulga, znizka) SELECT GUID, KontrGUID, netto, "
                     "relief, relief FROM (SELECT o.GUID, o.KontrGUID, o.netto, " +
                     relief + " AS relief FROM opng o LEFT JOIN ulga_pfron u ON u.operGUID = o.GUID WHERE " + sales +
                     " AND u.idn IS NULL) granted");
    save.Commit();
}

/// By how much a customer may lower what he owes the fund: for one document, for all that he was not told of yet, or
/// for those of a month.
bool TRSTZTMGStatements::OpenFundInformation()
{
    if (!SeesKind(dkFaktura)) {
        DBScreenApp->ShowWarning("Nie masz uprawnień do oglądania faktur, których dotyczy ta informacja.");
        return false;
    }
    const QString key = GetObjectKeyText();
    TSqlText which;
    if (DialogOptionB == QVariant("GUIDoper")) {
        which = {"u.operGUID = ?", key};
    } else if (DialogOptionA == QVariant("GUID")) {
        const TField *const contractor =
            SourceShell && SourceShell->HasRecords() ? SourceShell->FindField("KontrGUID") : nullptr;
        which = {"u.kontrGUID = ? AND u.PrintSend = '0'", contractor ? contractor->Value() : QVariant(key)};
    } else if (ReliefSales() <= 1) {
        DBScreenApp->ShowWarning(
            "Ulgi nie można obliczyć, bo w ustawieniach \"Wydruki\\ZFRON\" nie ma sprzedaży ogółem "
            "(Sprzedaz_ogolem_ulga_PFRON)\ni wskaźnika wynagrodzeń "
            "(wskaznik_wynagrodzen_ulga_PFRON).");
        return false;
    } else {
        // From the register it is the buyer of the current document, and the month in which that was sold.
        const QVariantList document =
            SqlWork->GetRowValues({"SELECT KontrGUID, datawplywu FROM opng WHERE GUID = ?", key});
        const QDate month = DialogOptionA.toDate().isValid() ? DialogOptionA.toDate() : document.value(1).toDate();
        const QVariant buyer = document.value(0, key);
        GrantReliefs(buyer, month);
        which = {"u.kontrGUID = ? AND YEAR(o.datawplywu) = ? AND MONTH(o.datawplywu) = ?", buyer, month.year(),
                 month.month()};
    }
    // The share is rounded: only what it is multiplied by lets the buyer reckon the amount.
    TClientDataSet &rows = OpenUniversal(
        TSqlText("SELECT ROUND(u.znizka / NULLIF(?, 0), 4) AS udzial, ? AS wskaznik, ", ReliefRatio(), ReliefRatio()) +
        "k.nazwa AS NazwaNabywcy, "
        "CONCAT_WS(', ', NULLIF(k.ulica, ''), CONCAT(k.zipcode, ' ', k.NazwaMiasta)) AS AdresNabywcy, "
        "YEAR(o.datawplywu) AS rok, MONTH(o.datawplywu) AS X, o.GUID, "
        "COALESCE(NULLIF(o.nrdokfin, ''), o.nrdokmag) AS nrdokfin, o.datawystaw, o.netto, "
        "GREATEST(o.dataplatnosci, IFNULL((SELECT MAX(p.dataplatnosci) FROM rozrach r "
        "JOIN opng p ON p.GUID = r.idnoper2 WHERE r.idnoper = o.GUID), o.dataplatnosci)) AS dataplatnosciX, "
        "0 AS U, u.idn AS ulga_idn, u.znizka, u.kwota, u.ulga, u.znizka / NULLIF(o.netto, 0) * 100 AS proc_znizki "
        "FROM ulga_pfron u JOIN opng o ON o.GUID = u.operGUID AND o.KontrGUID = u.kontrGUID AND o.deleted = 0 "
        "JOIN kontrah k ON k.GUID = u.kontrGUID "
        "WHERE " +
        which + " AND " + VisibleDocuments("o") + " ORDER BY o.datawystaw, o.idn");
    ShowUnder({"frxDBUniversalTwo", "frxDBUniversalTwo_STZTMG"}, rows);
    TDecimal total;
    ReadEachRow(rows, [&] {
        total += rows["znizka"]->AsDecimal();
        FReliefs += rows["ulga_idn"]->Value();
    });
    FDocument.Values["V_Ulga"] = QVariant::fromValue(total);
    if (rows.IsEmpty())
        DBScreenApp->ShowMessage("Brak danych do wydruku.");
    return !rows.IsEmpty();
}
