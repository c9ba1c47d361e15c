#include "C_Terminy.h"

#include "crm/events/C_Commisions.h"
#include "crm/events/C_OwnGroups.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "platform/data/TSQLDataSet.h"

static TSqlText InCalendar(QDate from, QDate to)
{
    return "C.GUID IN (SELECT commisionGUID FROM crm_usr_links WHERE w_terminarzu = 1 AND osoba IN (" + OwnGroups() +
           TSqlText(
               ")) AND C.StartTime < ? AND (C.EndTime > ? OR C.StartTime >= ?) AND C.Status <> ? AND C.deleted = 0 "
               "AND ",
               to.addDays(1), from, from, int(csRejected)) +
           NoTemplates();
}

TShellTerminy::TShellTerminy()
{
    SetupShell(kmList, "C", "GUID");
    FieldDefs() = {Col("Rodzaj", " ", 3).OnGetText([](TField *, QString &text, bool) { text.clear(); }),
                   Col("Godziny", "Godziny", 14).Calculated(ftString).Size(60), Col("Temat", "Temat", 44)};
}

TSqlText TShellTerminy::GetDefaultSQL()
{
    return "SELECT C.GUID, C.Rodzaj, C.PodRodzaj, C.StartTime, C.EndTime, C.Temat, C.Opis, C.Status, C.Progress FROM "
           "crm_commisions C WHERE " +
           InCalendar(From, To) + " ORDER BY C.StartTime";
}

/// Of what lasts longer than the days that are shown, these are all there is to say.
void TShellTerminy::CalcFieldsHook()
{
    const QDateTime start = FieldByName("StartTime")->AsDateTime(), end = FieldByName("EndTime")->AsDateTime();
    const bool allTheTime = start < From.startOfDay().addSecs(60) && end >= To.endOfDay().addSecs(-60);
    FieldByName("Godziny")->SetValue(allTheTime ? "cały dzień"
                                                : start.toString("HH:mm") + " - " + end.toString("HH:mm"));
}

void TShellTerminy::RecordsChanged(int place, const QVariantList &)
{
    if (place == AnyCommisionPlace)
        ReopenKeepPosition();
}

QHash<QDate, int> CountTerms(QDate from, QDate to)
{
    QHash<QDate, int> counts;
    const auto rows =
        SqlWork->OpenQuery("SELECT C.StartTime, C.EndTime FROM crm_commisions C WHERE " + InCalendar(from, to));
    for (; !rows->Eof(); rows->Next()) {
        const QDateTime start = (*rows)["StartTime"]->AsDateTime(), end = (*rows)["EndTime"]->AsDateTime();
        const QDate last = end > start ? end.addMSecs(-1).date() : start.date();
        for (QDate day = std::max(from, start.date()); day <= std::min(to, last); day = day.addDays(1))
            ++counts[day];
    }
    return counts;
}
