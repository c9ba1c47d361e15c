// What production prints about its goods: strips, lists, plans and recipes.

#include "R_TowrPresentRep.h"

#include "F_DfListProd.h"
#include "framework/data/Columns.h"
#include "framework/data/RowKeys.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/Dates.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/props/Texts.h"
#include "masterdata/kinds/C_DocKinds.h"
#include "masterdata/kinds/C_SeenDocuments.h"
#include "platform/data/Formats.h"

static const TSetting<bool> ProductionListComesFromRoutine("SQLki", "ListaProdukcyjnaPrnZCall", false);

QString PackagingText(const TDecimal &quantity, const TDecimal &packs, const TDecimal &units, const QString &packName,
                      const QString &unitName)
{
    if (packs <= 0 || units <= 0 || (packs == 1 && units == 1))
        return {};
    TDecimal whole = (quantity * packs).DividedBy(units, 0);
    if (whole * units > quantity * packs)
        whole = whole - 1;
    const TDecimal rest = (quantity * packs - whole * units).DividedBy(packs, 6);
    return ConcatWithSeparator(whole == 0 ? QString() : FormatNumber("0", whole) + ' ' + packName,
                               rest == 0 ? QString() : FormatNumber("##0.00", rest) + ' ' + unitName, " + ");
}

/// The keys of categories with commas between them; empty when the user wants none.
static QString AskCategoriesToPrint()
{
    TFlatCDSShell categories("SELECT 1 AS Checked, klucz, IF(klucz = 0, '(bez kategorii)', MAX(valuex)) AS valuex "
                             "FROM katcols WHERE colnr = 1 AND typ = 1 GROUP BY klucz");
    categories.KeyFieldName = "klucz";
    categories.CheckFieldName = "Checked";
    categories.FieldDefs() = {Col("klucz", "Numer"), Col("valuex", "Kategoria", 40)};
    categories.Reopen();
    if (!EDBChoiceExecuteChecked("Wybierz do wydruku kategorie towarów", categories))
        return {};
    return QVariant(CheckedKeysOf(categories)).toStringList().join(", ");
}

static TSqlText AmongCategories(const char *column, const QVariant &keys)
{
    return "FIND_IN_SET(" + TSqlText(column) + TSqlText(", ?)", keys.toString().remove(u' '));
}

bool TRTowrPresentRep::AskForStrips()
{
    const QString categories = AskCategoriesToPrint();
    const bool ofOneOrder = IsScenario("STPRN_PASKI_PROD_GUID");
    QDate day =
        ofOneOrder
            ? SqlWork->GetValue({"SELECT terminrealizacji FROM zmng WHERE GUID = ?", GetObjectKeyText()}).toDate()
            : QDate::currentDate();
    if (categories.isEmpty() || !DBScreenApp->EditDate("Podaj datę realizacji zamówień", day))
        return false;
    if (!OpenStrips({"CALL fr_kelt_ZM('PaskiOld', '', '', ?, ?, ?, ?)", day, categories,
                     ofOneOrder ? GetObjectKeyText() : QString(""), QString(ofOneOrder ? "All" : "")}))
        return false;
    for (int row = 0; row < FStrips->RecordCount(); ++row)
        FPositionsToMark += FStrips->ValueAt(row, (*FStrips)["GUID"]);
    return true;
}

bool TRTowrPresentRep::OpenChosenStrips()
{
    return OpenStrips("CALL fr_kelt_ZM(0, 'ZL_PASKI', '', '', '', '', '')");
}

bool TRTowrPresentRep::OpenStrips(const TSqlText &sql)
{
    FStrips = &OpenReportData("frxDBPaski", sql);
    return HasDataToPrint(*FStrips);
}

static QString DayOfPlan(const TClientDataSet &rows)
{
    return FormatDatePolish(rows["terminrealizacji"]->Value().toDate());
}

bool TRTowrPresentRep::OpenLoadingCards()
{
    const TClientDataSet &cards = OpenReportData(
        "frDBTowrCallValue", {"CALL fr_kelt_ZM(0, 'ZM_KARTY_ZALADUNKOWE', '', ?, '', '', '')", GetObjectKeyText()});
    FValues["V_DataWykonania"] = DayOfPlan(cards);
    return HasPositionsToPrint(cards);
}

/// The options are the warehouse and the categories.
bool TRTowrPresentRep::OpenWarehousePlan()
{
    TClientDataSet &plan = OpenRows(
        TSqlText("SELECT SPACE(80) AS IloscOpakowan, CONCAT(U.Imie1, ' ', U.Nazwisko) AS user_name, ZP.katcol, "
                 "(SELECT MAX(valuex) FROM v_ktw0 WHERE klucz = ZP.katcol) AS Grupa_towaru, M.Opis AS Magazyn, "
                 "ZP.terminrealizacji, Ng.datawystaw, ZP.towrsymb, ZP.towrnazwa, "
                 "CONCAT(ZP.towrsymb, ' ', ZP.towrnazwa) AS Symbol_Nazwa, SUM(ZP.ilosc) AS SUMIlosc, "
                 "SUM(ZP.Drugi_Rzut) AS Drugi_Rzut, SUM(ZP.ilosc_pre) AS ilosc_pre, "
                 "SUM(ZP.ilosc - ZP.ilosc_pre) AS SUMiloscpre, J.Nazwa AS JednostkaStr, JP.Nazwa AS JednostkaPomStr, "
                 "T.przelicznik_l, T.przelicznik_m, "
                 "SUM(ZP.ilosc * T.przelicznik_l / NULLIF(T.przelicznik_m, 0)) AS SumIlosc_Opak, "
                 "SUM(ZP.ilosc * (SELECT kg FROM v_towr_kg WHERE GUID = T.GUID)) AS waga "
                 "FROM planprodng Ng JOIN planprodpo ZP ON ZP.idnNG = Ng.GUID JOIN TowrNg T ON T.GUID = ZP.idnTowr "
                 "LEFT JOIN Jednostki J ON J.idn = ZP.jednostka LEFT JOIN Jednostki JP ON JP.idn = T.jednostka_pom "
                 "LEFT JOIN Magazyny M ON M.IdnMagazynu = ZP.domagazynu LEFT JOIN osoby U ON U.GUID = ZP.osobaguid "
                 "WHERE Ng.GUID = ? AND ZP.domagazynu = ? AND ",
                 GetObjectKeyText(), DialogOptionA.toInt()) +
        AmongCategories("ZP.katcol", DialogOptionB) +
        " GROUP BY ZP.towrsymb, ZP.RecepturaGUID, ZP.katcol, ZP.terminrealizacji HAVING SUMIlosc > 0.0009 "
        "ORDER BY ZP.katcol, Symbol_Nazwa, ZP.terminrealizacji");
    FValues["V_DataWykonania"] = DayOfPlan(plan); // the first
    for (; !plan.Eof(); plan.Next()) {
        plan.Edit();
        plan["IloscOpakowan"]->SetValue(PackagingText(
            plan["ilosc_pre"]->AsDecimal(), plan["przelicznik_l"]->AsDecimal(), plan["przelicznik_m"]->AsDecimal(),
            plan["JednostkaPomStr"]->AsString(), plan["JednostkaStr"]->AsString()));
        plan.Post();
    }
    return HasPositionsToPrint(plan);
}

/// What the customers of one representative have ordered; the options are the day and the categories.
bool TRTowrPresentRep::OpenAgentPlan()
{
    const QDate day = DialogOptionA.toDate();
    FValues["V_DataWykonania"] = FormatDatePolish(day);
    return HasPositionsToPrint(OpenRows(
        TSqlText("SELECT L.kat5, L.kategoria AS Grupa_towaru, K.nazwa AS Akwizytor, K.nazwa AS Magazyn, "
                 "L.terminrealizacji, Ng.datawystaw, K.Symbol, L.towrsymb, L.towrnazwa, "
                 "CONCAT(L.towrsymb, ' ', L.towrnazwa) AS Symbol_Nazwa, SUM(L.ilosc) AS SUMIlosc, "
                 "L.Jednostka AS JednostkaStr, SUM(L.wartnet) / SUM(L.ilosc) AS cenanet, SUM(L.wartnet) AS SUMwartnet, "
                 "SUM(L.waga) AS waga FROM v_print_order_lines L JOIN zmng Ng ON Ng.GUID = L.idnNG "
                 "LEFT JOIN kontrah K ON K.GUID = L.akwizytorGUID "
                 "WHERE Ng.rodzaj = ? AND L.akwizytorGUID = ? AND L.terminrealizacji = ? AND ",
                 int(dkZamowienieOdbiorcy), GetObjectKeyText(), day) +
        AmongCategories("L.kat5", DialogOptionB) + " AND " + VisibleOrders("Ng") +
        " GROUP BY L.towrsymb, L.RecepturaGUID, L.kat5 HAVING SUMIlosc > 0.0009 ORDER BY L.kat5, Symbol_Nazwa"));
}

bool TRTowrPresentRep::OpenProductionList()
{
    const QString order = GetObjectKeyText();
    TClientDataSet &lines =
        OpenRows(ProductionListComesFromRoutine()
                     ? TSqlText("CALL fr_kelt_ZP('MODE01', ?, ?, '', '', '', '')", order, Scenario)
                     : TSqlText("SELECT * FROM v_production_lines WHERE idnNG = ? ORDER BY Kat5, TowrSymb", order));
    return HasPositionsToPrint(lines) && TFDfListProd(lines).Execute();
}

bool TRTowrPresentRep::OpenRecipe()
{
    const auto call = [this](const QString &action) {
        return TSqlText("CALL fr_kelt_zp_rec(?, ?, ?, ?, '')", action, GetObjectKeyText(), Scenario,
                        DialogOptionA.toString());
    };
    OpenReportData("frxDBUniversalTwo", call("REC_P"));
    OpenReportData("frxDBUniversalThree", call("REC_P2"));
    OpenReportData("frxDBUniversalFour", call("REC_P3"));
    return HasDataToPrint(OpenRows(call("REC_N")));
}
