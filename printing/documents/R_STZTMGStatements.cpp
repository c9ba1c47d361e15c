#include "R_STZTMGStatements.h"

#include "C_DocumentVariables.h"
#include "C_KpirTax.h"
#include "E_KpirYear.h"
#include "documents/register/C_Operacje.h"
#include "framework/data/CheckedRows.h"
#include "framework/data/SqlWork.h"
#include "framework/data/TPersistentDataSetBrowseShell.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"
#include "framework/props/Values.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "platform/data/EachRow.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TField.h"

static const TSetting<bool> YearlyBookAsksForFirstMonth("OPNGINFOPATH", "Zest_roczne_narast_KPiR_Od_Msc", false);

bool TRSTZTMGStatements::Execute()
{
    FReliefs.clear();
    const bool done = TRPresentRepPersist::Execute();
    if (done && GetPresentState() != psPrepared && !FReliefs.isEmpty())
        SqlWork->ExecSQL({"UPDATE ulga_pfron SET PrintSend = '1' WHERE idn IN (?)", FReliefs});
    return done;
}

void TRSTZTMGStatements::GetVariable(const QString &name, QVariant &value)
{
    TRPresentRepPersist::GetVariable(name, value);
    GetDocumentVariable(FDocument, name, value);
}

void TRSTZTMGStatements::ShowUnder(const QStringList &names, TClientDataSet &rows)
{
    for (const QString &name : names)
        AddReportData(name, &rows);
}

bool TRSTZTMGStatements::OpenHeader(const TSqlText &sql)
{
    TClientDataSet &header = OpenReportData("frDBNg", sql);
    ShowUnder({"frDBNgold", "frDBNgCall"}, header);
    FDocument.Header = &header;
    return !header.IsEmpty();
}

/// Paper tells nobody what the screen keeps from him.
void TRSTZTMGStatements::HideCosts(TClientDataSet &positions)
{
    if (SeesCosts())
        return;
    ForEachRow(positions, [&] {
        positions.Edit();
        for (const char *const cost : {"cenamag", "wartmag", "wartosc", "cena_spisu", "wartosc_spisu"})
            if (TField *const field = positions.FindField(cost))
                field->Clear();
    });
}

/// The rows of a printout that is about no single document, and of the few that need others than its positions.
TClientDataSet &TRSTZTMGStatements::OpenUniversal(const TSqlText &sql)
{
    TClientDataSet &rows = OpenReportData("frxDBUniversalOne", sql);
    ShowUnder({"frxDBUniversalOne_STZTMG", "frxDBUniversalOne_OP"}, rows);
    FDocument.Universal = &rows;
    return rows;
}

TClientDataSet &TRSTZTMGStatements::OpenCallValue(int number, const TSqlText &sql)
{
    return OpenReportData("frDBSTZTMGCallValue" + (number > 1 ? QString::number(number) : QString()), sql);
}

static bool HasRowsToPrint(const TClientDataSet &rows)
{
    if (rows.IsEmpty())
        DBScreenApp->ShowMessage("Brak danych do wydruku.");
    return !rows.IsEmpty();
}

/// The key is that of a trip, or of a document that goes with it.
static QString TripOf(const QString &key)
{
    const QString trip = SqlWork->GetStringValue({"SELECT wyjazdGUID FROM opng WHERE GUID = ?", key});
    return trip.isEmpty() ? key : trip;
}

/// Nothing for documents and orders, whose rows are opened otherwise.
std::optional<bool> TRSTZTMGStatements::OpenStatement()
{
    using Self = TRSTZTMGStatements;
    static const QHash<QString, bool (Self::*)()> openers{
        {"STZTMGZM_KPIR", &Self::OpenBook},
        {"STZTMGZM_KPIR2", &Self::OpenBook},
        {"STZTMGZM_KPIR2016_narast", &Self::OpenBook},
        {"STZTMGZM_KPIR_KR", &Self::OpenBook},
        {"STZTMGZM_KPIR_ROCZNE", &Self::OpenYearlyBook},
        {"STZTMGZM_KPIR_ROCZNE2", &Self::OpenYearlyBook},
        {"JPK_V7", &Self::OpenDeclaration},
        {"OP_ZEST_DLA_KIEROWCOW", &Self::OpenDriversStatement},
        {"ROZPISKA_AKWIZYTORA", &Self::OpenAgentsList},
        {"STZTMGZM_ZFRON", &Self::OpenFundInformation},
        {"STZTMGZM_ZFRONGRP", &Self::OpenFundGroups},
        {"TW_ETYKIETYTOWAROWE", &Self::OpenShownRows},
        {"TW_ETYKIETYTOWAROWE_ST", &Self::OpenShownRows},
        {"TW_ETYKIETYTOWAROWEOLD", &Self::OpenShownRows},
        {"PR_ETYKIETYPALET", &Self::OpenOrdersList},
        {"CALL_ZESTPROD", &Self::OpenOrdersList},
        {"CALL_ZESTPROD_SPEC", &Self::OpenOrdersList},
        {"CALL_ZESTPROD_SPECAKWIZ", &Self::OpenOrdersList},
        {"CALL_PAKOWACZ", &Self::OpenOrdersList},
        {"CALL_PAKOWACZ2", &Self::OpenOrdersList},
        {"CALL_PAKOWACZ3", &Self::OpenOrdersList},
        {"CALL_PAKOWACZ4", &Self::OpenOrdersList},
        {"CALL_KROJCZY", &Self::OpenOrdersList},
        {"CALL_KROJCZY2", &Self::OpenOrdersList},
    };
    // Their statement is all there is to them.
    static const QHash<QString, QString> calls{
        {"R_OP_ROZBIEZNOSCI",
         "CALL C_Dunel_Mag_Inwentaryzacja('WWW.Inwent.SELECT.okno.rozbieznosci', %s, '', '', '', '', '', '')"},
        {"STZTMGZM_UMOWY", "CALL fr_kelt_zmng([Scenario], %s, [Scenario], '', '0', '', '', '', '')"},
        {"KELT_KANCELARIA_NALEPKI", "CALL fr_kelt_fv_spec('SPEC15', %s, '', '', '')"},
        {"KELT_KANCELARIA_NALEPKI_KS_POD", "CALL fr_kelt_fv_spec('SPEC30', %s, '', '', '')"},
    };
    // A company's own variant of a printout has the data of the one that it stands for.
    const QString scenario = openers.contains(Scenario) || calls.contains(Scenario) ? Scenario : GroupKey;
    if (const auto open = openers.value(scenario)) {
        for (const auto &[name, ofCurrentRow] : FOnDemand) // a statement is about no single document
            AddReportData(name, nullptr);
        return (this->*open)();
    }
    if (scenario == "STZTMGZM_ZESTZBIORSPISZNAT") { // its section brings them, with their values
        if (!SeesCosts())
            DBScreenApp->ShowWarning("Nie masz uprawnień do oglądania wartości spisów z natury.");
        return SeesCosts();
    }
    const bool isOfTrip = scenario.startsWith("R_KELT_");
    if (!isOfTrip && !calls.contains(scenario))
        return {};
    const QString trip = isOfTrip ? TripOf(GetObjectKeyText()) : QString();
    TClientDataSet &rows = OpenUniversal(isOfTrip ? TSqlText("CALL fr_kelt_wyjazdy(?, ?, '', '', '')", scenario, trip)
                                                  : SectionStatement(calls[scenario]));
    HideCosts(rows);
    ShowUnder({"frDBSTZTMGCallValue"}, rows);
    if (scenario == "STZTMGZM_UMOWY") // in the customer's language
        OpenHeader({"SELECT * FROM v_print_zmng WHERE GUID = ?", GetObjectKeyText()});
    if (isOfTrip)
        OpenReportData("frxDBUniversalTwo", {"SELECT * FROM v_print_trip_vehicle WHERE GUID = ?", trip});
    return HasRowsToPrint(rows);
}

/// What stands in the list that was asked to be printed: a label for each of its rows.
bool TRSTZTMGStatements::OpenShownRows()
{
    if (!SourceShell || !SourceShell->HasRecords())
        return false;
    for (const char *const name : {"frxDBUniversalOne", "frxUniversalOnePozycje"})
        AddReportData(name, SourceShell->GetDataSet());
    return true;
}

/// The VAT declaration, as it was sent.
bool TRSTZTMGStatements::OpenDeclaration()
{
    const auto open = [this](int set, const char *action) -> TClientDataSet & {
        return OpenCallValue(
            set, {"CALL e_dekl_jpk(?, ?, '', '', '', '', '', '', '', '', '', '', '')", action, GetObjectKeyText()});
    };
    open(2, "PRINT2");
    open(3, "PRINT3");
    return HasRowsToPrint(open(1, "PRINT"));
}

// Books of revenue and expenses

void TRSTZTMGStatements::TellMonth(QDate month)
{
    FDocument.Values.insert(
        {{"V_MiesiacRok", month.toString("yyyy-MM")}, {"V_ZaRok", month.year()}, {"V_Miesiac", month.month()}});
}

/// The book has all sales and purchases with their amounts.
static bool MaySeeBook()
{
    const bool may = SeesCosts() && SeesKind(dkFaktura) && SeesKind(dkFakturaZakupu);
    if (!may)
        DBScreenApp->ShowWarning("Nie masz uprawnień do oglądania księgi przychodów i rozchodów.");
    return may;
}

static void WarnOfEmptyBook(const TClientDataSet &rows)
{
    if (rows.IsEmpty())
        DBScreenApp->ShowHelpMessage(
            "Brak danych do wydruku.\nSprawdź pole datawplywu w pozycjach czy pokrywa się z datą "
            "okresu wydruku.",
            "Help_Prn_KPIR");
}

/// The book of a month.
bool TRSTZTMGStatements::OpenBook()
{
    if (!MaySeeBook())
        return false;
    const bool byDay = Scenario == "STZTMGZM_KPIR_KR", withSums = Scenario == "STZTMGZM_KPIR2016_narast";
    QDate month;
    if (IsNoDialog())
        month = QDate::fromString(Params["dataokres"], Qt::ISODate);
    else if (!DBScreenApp->ChooseYearMonth(month, "Wybierz miesiąc", QDate::currentDate()))
        return false;
    if (!month.isValid())
        month = QDate::currentDate();
    TellMonth(month);
    const TClientDataSet &rows =
        OpenUniversal({"CALL fr_kelt_zest(?, ?, '', '', '', ?, ?, '', '', '', '', '')", byDay ? "KR" : "KPIR",
                       withSums ? "NARAST" : "", QDate(month.year(), month.month(), 1),
                       QDate(month.year(), month.month(), month.daysInMonth())});
    if (withSums)
        OpenReportData("frxDBUniversalTwo", "SELECT * FROM t_kpir_narast");
    WarnOfEmptyBook(rows);
    return true;
}

/// The sums of the last month are those of the year.
static void AddTaxOfYear(const TClientDataSet &months, int year, TKpirYear sums, QHash<QString, QVariant> &values)
{
    const int last = months.RecordCount() - 1;
    if (last < 0)
        return;
    const auto sum = [&](const char *column) {
        return ToDecimal(months.ValueAt(last, months.FieldByName(column))).value_or(0);
    };
    sums.Revenue = sum("col9");
    sums.Purchases = sum("col10");
    sums.IncidentalCosts = sum("col11");
    sums.Expenses = sum("col15");
    const TIncomeTaxScale scale = TIncomeTaxScale::OfYear(year);
    values["SkalaPodatkowa"] = scale.Text();
    const auto tax = ComputeKpirTax(scale, sums);
    for (auto value = tax.begin(); value != tax.end(); ++value)
        values[value.key()] = FormatNumber("#,##0.00", *value);
}

/// The book of the year until a month.
bool TRSTZTMGStatements::OpenYearlyBook()
{
    if (!MaySeeBook())
        return false;
    constexpr int quarter = 3;
    QDate month = QDate::currentDate();
    int from = 1;
    if (!IsNoDialog()) {
        if (YearlyBookAsksForFirstMonth()) {
            from = qMax(month.month() - quarter, 1);
            if (!DBScreenApp->EditMonth(from, "Od miesiąca"))
                return false;
        }
        if (!DBScreenApp->ChooseYearMonth(month, "Do miesiąca i roku", month))
            return false;
        if (month.year() != QDate::currentDate().year())
            DBScreenApp->ShowMessage("Wykonanie zestawienia dla nieaktywnego okresu - sprawdź dane w grupach:\n"
                                     "Zestawienie roczne kosztów oraz Obliczenie podatku");
    } else if (const QDate wanted = QDate::fromString(Params["dataokres"], Qt::ISODate); wanted.isValid()) {
        month = wanted;
    }
    TKpirYear year = TKpirYear::Read(month.year());
    if (!IsNoDialog() && !EditKpirYear(month.year(), year))
        return false;
    TellMonth(month);
    const TClientDataSet &rows = OpenUniversal(
        {"CALL fr_kelt_zest('KPIR_ROCZNE', '', '', '', '', ?, ?, '', '', '', '', '')",
         QDate(month.year(), qMin(from, month.month()), 1), QDate(month.year(), month.month(), month.daysInMonth())});
    AddTaxOfYear(rows, month.year(), year, FDocument.Values);
    WarnOfEmptyBook(rows);
    return true;
}

// Lists made from many orders

/// The orders ticked in the list, else its current one, as the server's routines read them. Without a list they are the
/// one whose key was given, or what the session has prepared. Their agents, their goods and the categories of these are
/// all chosen.
void TRSTZTMGStatements::ListOrders()
{
    const QString key = GetObjectKeyText(), keys = "t_prn_keys";
    if (SourceShell) {
        CopyCheckedRowsToTempTable(*SourceShell, keys, icCurrentRow);
        SqlWork->ExecSQL(
            "CREATE OR REPLACE TEMPORARY TABLE t_prn_zmng (PRIMARY KEY (GUID)) AS SELECT N.GUID, 1 AS Checked, "
            "N.terminrealizacji, N.akwizytorGUID FROM t_prn_keys k JOIN zmng N ON N.GUID = k.GUID");
        DropTempKeyTable(*SourceShell, keys);
    } else if (!key.isEmpty()) {
        SqlWork->ExecSQL(
            {"CREATE OR REPLACE TEMPORARY TABLE t_prn_zmng (PRIMARY KEY (GUID)) AS SELECT GUID, 1 AS Checked, "
             "terminrealizacji, akwizytorGUID FROM zmng WHERE GUID = ?",
             key});
    } else {
        return;
    }
    SqlWork->ExecSQL(
        "CREATE OR REPLACE TEMPORARY TABLE t_prn_zlec_katcols AS SELECT L.kat5 AS klucz, 1 AS Checked, "
        "MAX(L.kategoria) AS valuex FROM t_prn_zmng o JOIN v_print_order_goods L ON L.idnNG = o.GUID GROUP BY L.kat5");
    SqlWork->ExecSQL(
        "CREATE OR REPLACE TEMPORARY TABLE t_prn_zmng_akwizytor AS SELECT DISTINCT k.GUID, 1 AS Checked, k.Symbol, "
        "k.nazwa AS Nazwa FROM t_prn_zmng o JOIN kontrah k ON k.GUID = o.akwizytorGUID");
    SqlWork->ExecSQL("CREATE OR REPLACE TEMPORARY TABLE t_prn_towr AS SELECT DISTINCT L.idntowr AS GUID, 1 AS Checked "
                     "FROM t_prn_zmng o JOIN v_print_order_goods L ON L.idnNG = o.GUID");
}

/// Matrices of what is to be made, lists for packers and cutters, labels of pallets.
bool TRSTZTMGStatements::OpenOrdersList()
{
    static const QHash<QString, QString> actions{{"CALL_ZESTPROD", "ZL_MATRYCA"},
                                                 {"CALL_ZESTPROD_SPEC", "ZL_MATRYCASPEC"},
                                                 {"CALL_ZESTPROD_SPECAKWIZ", "ZL_MATRYCASPECAKWIZYTOR"},
                                                 {"CALL_PAKOWACZ", "ZM_PAKOWACZ"},
                                                 {"CALL_PAKOWACZ2", "ZM_PAKOWACZ2"},
                                                 {"CALL_PAKOWACZ3", "ZM_PAKOWACZ3"},
                                                 {"CALL_PAKOWACZ4", "ZM_PAKOWACZ4"},
                                                 {"CALL_KROJCZY", "ZM_KROJCZY"},
                                                 {"CALL_KROJCZY2", "ZM_KROJCZY2"}};
    ListOrders();
    const QString scenario = actions.contains(Scenario) ? Scenario : GroupKey, chosen = DialogOptionB.toString();
    if (IsScenario("PR_ETYKIETYPALET"))
        return HasRowsToPrint(
            OpenUniversal({"CALL fr_kelt_OP('ZM_NG_SERYJNE', '', ?, '', 0, '', '', '', '')", Scenario}));
    const QString condition = chosen == "NoDialog" ? QString() : chosen;
    TClientDataSet &rows = OpenUniversal({"CALL fr_kelt_ZM('0', ?, '', '', ?, '', '')", actions[scenario], condition});
    ShowUnder({"frDBSTZTMGCallValue"}, rows);
    const bool ofChosenGoods = scenario == "CALL_PAKOWACZ2" || scenario == "CALL_PAKOWACZ4"; // of whatever category
    OpenCallValue(2, "SELECT " +
                         TSqlText(ofChosenGoods ? "''"
                                                : "(SELECT GROUP_CONCAT(NULLIF(valuex, "
                                                  "'') ORDER BY klucz SEPARATOR ', ') "
                                                  "FROM t_prn_zlec_katcols "
                                                  "WHERE Checked)") +
                         TSqlText(" AS kategorie, MIN(DATE(o.terminrealizacji)) AS OdDaty, "
                                  "MAX(DATE(o.terminrealizacji)) AS DoDaty, "
                                  "IFNULL(MAX(k.Symbol), '') AS akwizytorSymbol, "
                                  "IFNULL(MAX(k.nazwa), '') AS akwizytorNazwa "
                                  "FROM t_prn_zmng o LEFT JOIN kontrah k ON k.GUID = ? "
                                  "WHERE o.Checked",
                                  condition));
    return HasRowsToPrint(rows);
}
