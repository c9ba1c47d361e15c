#include "C_CRMHome.h"

#include "crm/events/C_Commisions.h"
#include "crm/events/C_OwnGroups.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "platform/data/TSQLDataSet.h"

const QList<TTaskViewDefinition> &TaskViews()
{
    static const QString byTime = "StartTime", byPriority = "Priorytet;StartTime";
    static const QList<TTaskViewDefinition> views = {
        {"Zadania dzisiejsze (chronologicznie)", "Dzisiejsze chronologicznie (%1)", "Dzisiaj = 1", byTime},
        {"Zadania dzisiejsze (wg priorytetów)", "Dzisiejsze wg priorytetów (%1)", "Dzisiaj = 1", byPriority},
        {"Zadania przeterminowane (chronologicznie)", "Przeterminowane chronologicznie (%1)", "OverTime = 1", byTime},
        {"Zadania przeterminowane (wg priorytetów)", "Przeterminowane wg priorytetów (%1)", "OverTime = 1",
         byPriority}};
    return views;
}

// Tasks

TShellTaskToday::TShellTaskToday()
{
    SetupShell(kmList, "C", "GUID");
    FieldDefs() = {Col("Rodzaj", " ", 3).OnGetText([](TField *, QString &text, bool) { text.clear(); }),
                   Col("Progress", "Postęp", 7).Format("##0 %"), Col("Temat", "Temat", 40),
                   Col("Godziny", "Czas", 22).Calculated(ftString).Size(60),
                   Col("TerminAlert", "Ostateczny termin", 20)
                       .Calculated(ftString)
                       .Size(100)
                       .OnGetText([](TField *, QString &text, bool) { text = text.section(": ", 1); })};
}

/// Tasks of his own, and those that one of his groups performs. What is to be done tells the status: a task that came
/// back from the check has its progress still.
TSqlText TShellTaskToday::GetDefaultSQL()
{
    const QString person = User->GetUserGUID();
    return TSqlText("SELECT C.GUID, C.Rodzaj, C.PodRodzaj, C.StartTime, C.EndTime, "
                    "C.Temat, C.Opis, C.DeadLine, C.Priorytet, C.Progress, C.Status, "
                    "MAX(l.poziom = 2) AS CzyMoje, MIN(IF(l.osoba = ?, l.stan, 1)) AS Odczytany, "
                    "CURRENT_DATE BETWEEN DATE(C.StartTime) AND DATE(GREATEST(C.EndTime, "
                    "IFNULL(C.DeadLine, C.EndTime))) AS Dzisiaj, "
                    "IFNULL(C.DeadLine < GREATEST(C.EndTime, NOW()), 0) AS OverTime, "
                    "IFNULL(C.DeadLine < NOW(), 0) AS Minal "
                    "FROM crm_commisions C JOIN crm_usr_links l ON l.commisionGUID = C.GUID "
                    "AND (l.osoba = ? OR l.poziom = 2 AND l.osoba IN (",
                    person, person) +
           OwnGroups() +
           TSqlText(")) WHERE C.Rodzaj = ? AND C.Status NOT IN (?) AND C.deleted = 0 AND ", int(rzTask),
                    QVariantList{int(csDone), int(csFinished), int(csToCheck), int(csRejected), int(csHandedOver),
                                 int(csSettled), int(csContractToCheck)}) +
           NoTemplates() + " GROUP BY C.GUID ORDER BY C.StartTime";
}

void TShellTaskToday::CalcFieldsHook()
{
    const QDateTime start = FieldByName("StartTime")->AsDateTime(), end = FieldByName("EndTime")->AsDateTime();
    QString hours = start.toString("HH:mm") + " - " + end.toString("HH:mm");
    if (FView >= tvOverdueByTime)
        hours.prepend(QLocale().toString(start, "dddd dd MMM yyyy") + ' ');
    FieldByName("Godziny")->SetValue(hours);
    if (FieldByName("OverTime")->AsInteger() > 0) {
        const QString deadline = FieldByName("DeadLine")->AsDateTime().toString("yyyy-MM-dd 'o g.'HH:mm");
        FieldByName("TerminAlert")
            ->SetValue((FieldByName("Minal")->AsInteger() > 0 ? "Ostateczny termin minął: "
                                                              : "Plan przekracza ostateczny termin: ") +
                       deadline);
    }
}

void TShellTaskToday::AfterOpenHook()
{
    TClientDataSetBrowseShell::AfterOpenHook();
    const TDataSet &rows = *GetDataSet();
    FToDo = FOverdue = 0;
    WithAllRows([&] {
        for (int row = 0; row < rows.RecordCount(); ++row)
            if (rows.ValueAt(row, rows["CzyMoje"]).toInt()) {
                ++FToDo;
                FOverdue += rows.ValueAt(row, rows["Minal"]).toInt();
            }
    });
    SetView(FView);
}

void TShellTaskToday::SetView(TTaskView view)
{
    FView = view;
    if (!IsActive())
        return;
    GetDataSet()->SetFilter(TaskViews()[view].Condition);
    GetDataSet()->SetFiltered(true);
    GetDataSet()->SetIndexFieldNames(TaskViews()[view].Order);
    GetDataSet()->First();
}

void TShellTaskToday::RecordsChanged(int place, const QVariantList &)
{
    if (place == AnyCommisionPlace)
        ReopenKeepPosition();
}

// The day

TDayInfo GetDayInfo(QDate day)
{
    const QVariantList row = SqlWork->GetRowValues(
        {"SELECT L.imiona, "
         "IF(IFNULL(K.swieto, L.swieto) = 0, '', IF(L.NazwaSwieta = '', IFNULL(K.opis, ''), L.NazwaSwieta)), L.Info "
         "FROM Kalendarium L LEFT JOIN kalendarz K ON K.data = ? "
         "WHERE L.dzien = ? AND L.miesiac = ?",
         day, day.day(), day.month()});
    if (row.isEmpty())
        return {};
    return {row[0].toString(), row[1].toString(), row[2].toString()};
}
