#include "R_STZTMGPresentRep.h"

#include "C_KpirTax.h"
#include "framework/props/Values.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"

/// The sums of the last month are those of the year.
static void AddTaxOfYear(const TClientDataSet &months, int year, QHash<QString, QVariant> &values)
{
    const int last = months.RecordCount() - 1;
    if (last < 0)
        return;
    const auto sum = [&](const char *column) {
        return ToDecimal(months.ValueAt(last, months.FieldByName(column))).value_or(0);
    };
    const auto tax = ComputeKpirTax(
        TIncomeTaxScale::OfYear(year),
        {.Revenue = sum("col9"), .Purchases = sum("col10"), .IncidentalCosts = sum("col11"), .Expenses = sum("col15")});
    for (auto value = tax.begin(); value != tax.end(); ++value)
        values[value.key()] = FormatNumber("#,##0.00", *value);
}

/// The book of revenue and expenses, of a month or of the year until then.
bool TRSTZTMGPresentRep::OpenBook()
{
    const bool yearly = Scenario.startsWith("STZTMGZM_KPIR_ROCZNE"), byDay = Scenario == "STZTMGZM_KPIR_KR",
               withSums = Scenario == "STZTMGZM_KPIR2016_narast";
    QDate month;
    if (IsNoDialog())
        month = QDate::fromString(Params["dataokres"], Qt::ISODate);
    else if (!DBScreenApp->ChooseYearMonth(month, "Wybierz miesiąc", QDate::currentDate()))
        return false;
    if (!month.isValid())
        month = QDate::currentDate();
    const QDate first(month.year(), yearly ? 1 : month.month(), 1), last(month.year(), month.month(), month.daysInMonth());
    FDocument.Values["V_MiesiacRok"] = month.toString("yyyy-MM");
    FDocument.Values["V_ZaRok"] = month.year();
    FDocument.Values["V_Miesiac"] = month.month();
    const TClientDataSet &rows = OpenReportData(
        "frxDBUniversalOne", {"CALL fr_kelt_zest(?, ?, '', '', '', ?, ?, '', '', '', '', '')",
                              yearly ? "KPIR_ROCZNE" : byDay ? "KR" : "KPIR", withSums ? "NARAST" : "", first, last});
    if (yearly)
        AddTaxOfYear(rows, month.year(), FDocument.Values);
    if (withSums)
        OpenReportData("frxDBUniversalTwo", "SELECT * FROM t_kpir_narast");
    if (rows.IsEmpty())
        DBScreenApp->ShowHelpMessage("Brak danych do wydruku.\nSprawdź pole datawplywu w pozycjach czy pokrywa się z datą "
                                     "okresu wydruku.",
                                     "Help_Prn_KPIR");
    return true;
}
