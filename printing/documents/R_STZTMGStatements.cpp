#include "R_STZTMGPresentRep.h"

#include "platform/data/TClientDataSet.h"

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
    if (withSums)
        OpenReportData("frxDBUniversalTwo", "SELECT * FROM t_kpir_narast");
    if (rows.IsEmpty())
        DBScreenApp->ShowHelpMessage("Brak danych do wydruku.\nSprawdź pole datawplywu w pozycjach czy pokrywa się z datą "
                                     "okresu wydruku.",
                                     "Help_Prn_KPIR");
    return true;
}
