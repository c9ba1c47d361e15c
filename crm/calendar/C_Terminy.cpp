#include "C_Terminy.h"

#include "crm/events/C_CommisionLooks.h"
#include "crm/events/C_Commisions.h"
#include "crm/events/C_OwnGroups.h"
#include "crm/log/C_ComsLog.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "masterdata/persons/C_Osoby.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/forms/TDataSetModel.h"
#include "platform/forms/TPlannerSheet.h"

TSqlText StandsInOwnCalendar()
{
    return "C.GUID IN (SELECT l.commisionGUID FROM crm_usr_links l WHERE l.w_terminarzu = 1 AND l.osoba IN (" +
           OwnGroups() +
           TSqlText(") AND (l.osoba = ? OR NOT EXISTS (SELECT 1 FROM crm_usr_links own "
                    "WHERE own.commisionGUID = l.commisionGUID AND own.poziom = l.poziom AND own.osoba = ?)))",
                    User->GetUserGUID(), User->GetUserGUID());
}

int CountOthersInCalendar(const QString &event)
{
    return SqlWork->GetIntegerValue({"SELECT COUNT(DISTINCT osoba) "
                                     "FROM crm_usr_links "
                                     "WHERE commisionGUID = ? AND w_terminarzu = 1 AND osoba <> ?",
                                     event, User->GetUserGUID()});
}

void TakeOutOfOwnCalendar(const QString &event)
{
    const QString user = User->GetUserGUID();
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(TSqlText("INSERT INTO crm_usr_links (commisionGUID, osoba, poziom, KontrGUID, stan) "
                              "SELECT DISTINCT l.commisionGUID, ?, l.poziom, ?, 1 FROM crm_usr_links l "
                              "WHERE l.commisionGUID = ? AND l.w_terminarzu = 1 AND l.osoba IN (",
                              user, GetPersonContractor(user), event) +
                     OwnGroups() +
                     TSqlText(") AND l.poziom NOT IN (SELECT poziom FROM crm_usr_links "
                              "WHERE commisionGUID = ? AND osoba = ?)",
                              event, user));
    SqlWork->ExecSQL({"UPDATE crm_usr_links SET w_terminarzu = 0 WHERE commisionGUID = ? AND osoba = ?", event, user});
    AddLogEntry(event, {"CHANGE_USERS", {}, User->GetFullName() + ": termin usunięty z własnego terminarza"});
    CommisionsChanged({event});
    save.Commit();
}

static TSqlText InCalendar(QDate from, QDate to)
{
    return StandsInOwnCalendar() +
           TSqlText(
               " AND C.StartTime < ? AND (C.StartTime >= ? OR C.EndTime >= ? OR "
               "(C.EndTime > ? AND TIME(C.EndTime) <> TIME(C.StartTime))) AND C.Status <> ? AND C.deleted = 0 AND ",
               to.addDays(1), from, from.addDays(1), from, int(csRejected)) +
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
    return AddSQLWhere("SELECT C.GUID, C.Rodzaj, C.PodRodzaj, C.StartTime, C.EndTime, C.Temat, C.Opis, C.Status, "
                       "C.Progress FROM crm_commisions C WHERE " +
                           InCalendar(From, To) + " ORDER BY C.StartTime",
                       Condition);
}

/// The hours of an event within the days that are shown. What begins before or ends after them tells the day.
void TShellTerminy::CalcFieldsHook()
{
    const QDateTime start = FieldByName("StartTime")->AsDateTime(), end = FieldByName("EndTime")->AsDateTime();
    const bool allTheTime = start < From.startOfDay().addSecs(60) && end >= To.endOfDay().addSecs(-60);
    const QString hour = "HH:mm", dayAndHour = "dd.MM. HH:mm";
    FieldByName("Godziny")->SetValue(allTheTime
                                         ? "cały dzień"
                                         : start.toString(start.date() < From ? dayAndHour : hour) + " - " +
                                               end.toString(end > To.addDays(1).startOfDay() ? dayAndHour : hour));
}

void PaintTermCell(TCellParams &cell)
{
    const TDataSet &term = *cell.Field->DataSet();
    if (cell.Field == term["Rodzaj"])
        cell.Icon =
            CommisionKindIcon(CommisionKindImageIndex(term["Rodzaj"]->AsInteger(), term["PodRodzaj"]->AsInteger()));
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
        const TPlannerEvent term{.When = {(*rows)["StartTime"]->AsDateTime(), (*rows)["EndTime"]->AsDateTime()}};
        for (QDate day = std::max(from, term.FirstDay()); day <= std::min(to, term.LastDay()); day = day.addDays(1))
            ++counts[day];
    }
    return counts;
}
