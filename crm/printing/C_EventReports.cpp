#include "C_EventReports.h"

#include "R_CRMPresentRep.h"
#include "crm/events/C_CommisionList.h"
#include "framework/props/JClasses.h"
#include "framework/props/TSetting.h"

static const TSetting<bool> PrintedComplaintsAreInProgress("CRM", "Reklamacje status na w realizacji po wydruku",
                                                           false);

namespace {

struct TEventReport
{
    int Number;
    const char *Caption, *Scenario;
    bool OfCurrent;      // else of all that the list shows
    TKindSet Kinds = {}; // only where there are such events
    bool BeginsWork = false;
    const char *LogKinds = "", *Params = "", *OptionA = "";
};

const char *const WholeLog =
                      "CREATE;CHANGE_PRIORITY;CHANGE_STATUS;CHANGE_PROGRESS;ADD_COMMENT;CHANGE_TITLE;CHANGE_DESCR;"
                      "CHANGE_DATE",
                  *const WithLog = "plik=R_CRMZadanieLog.fr3";
const TKindSet Complained{rzRequest, rzLetter};
constexpr int OfferReport = 16;

const std::vector<TEventReport> EventReports{
    {3, "Wydruk konkretnego zdarzenia", "CRM_PRN_SINGLEORDER", true, {}, true, WholeLog},
    {33,
     "Wydruk konkretnego zdarzenia (bez logu)",
     "CRM_PRN_SINGLEORDER",
     true,
     {},
     true,
     "CREATE;ADD_COMMENT;CHANGE_TITLE;CHANGE_DATE"},
    {21, "Wydruk karty zadania", "CRM_KARTZA_ZADANIA", true},
    {OfferReport, "Wydruk oferty", "CRM_PRN_OFERTA_NEW", true, {rzAgreement}},
    {4, "Wydruk reklamacji", "CRM_PRN_REKLAMACJA", true, Complained, true},
    {14, "Wydruk reklamacji (2)", "CRM_REKLAMACJA", true, Complained, true},
    {18, "Wydruk reklamacji do dostawcy", "CRM_REKLAMACJADOST", true, Complained, true},
    {20, "Wydruk planu tygodnia", "CRM_RAP_PLAN_TYG", true, {rzPlan}},
    {11, "Wydruk listy zdarzeń", "CRM_PRN_MULTIORDER", false},
    {10, "Wydruk listy zdarzeń z logiem", "CRM_PRN_MULTIORDER", false, {}, false, WholeLog, WithLog},
    {12,
     "Wydruk listy zdarzeń z komentarzami",
     "CRM_PRN_MULTIORDER",
     false,
     {},
     false,
     "ADD_COMMENT;CHANGE_TITLE;CHANGE_DESCR",
     WithLog},
    {17,
     "Wydruk listy zdarzeń z komentarzami publicznymi i czasem pracy",
     "CRM_PRN_MULTIORDER",
     false,
     {},
     false,
     "ADD_COMMENT;CHANGE_TITLE;CHANGE_DESCR;TIME_SHEET",
     WithLog,
     "PUBLICONLY"},
    {111, "Wydruk listy ofert", "CRM_LISTAOFERT", false, {rzAgreement}},
    {22, "Wniosek o polecenie wyjazdu służbowego", "CRMWniosWystPolWyjSluzb", false, {rzVisit}},
};

} // namespace

void AddEventReports(TPopupPresenterItems &reports, const TShlComsPersist &list)
{
    for (const TEventReport &report : EventReports)
        if (report.Kinds.empty() || std::ranges::any_of(report.Kinds, [&](int kind) { return list.HandlesKind(kind); }))
            reports.AddReport({.Caption = report.Caption, .Number = report.Number});
}

bool PresentEventReport(int number, TPrintKind kind, TShlComsPersist &list)
{
    const auto report = std::ranges::find(EventReports, number, &TEventReport::Number);
    if (report == EventReports.end())
        return false;
    if (!list.HasRecords())
        return true;
    const auto mode = TPresentMode(PrintKindToReportMode(kind));
    const QString event = list.GetKeyValue();
    // An offer is printed by what was agreed for it.
    const QString scenario = number == OfferReport ? TRCRMPresentRep::UsualScenario(event) : QString(report->Scenario);
    const bool printed =
        report->OfCurrent
            ? RCRMPresentRep->PresentObject(scenario, event, report->Params, report->OptionA, report->LogKinds, mode)
            : RCRMPresentRep->PresentShell(scenario, &list, report->Params, report->OptionA, report->LogKinds, mode);
    if (printed && report->BeginsWork && PrintedComplaintsAreInProgress() && MayAddToEvents() &&
        list["Status"]->AsInteger() == csReported)
        SetCommisionStatus(event, csInProgress);
    return true;
}
