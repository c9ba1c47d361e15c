#include "C_ChoiceLinkComms.h"

#include "crm/events/C_CommisionQueries.h"
#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/filters/TFilterCollection.h"
#include "framework/filters/TFilterItem.h"

TShellChoiceLinkComms::TShellChoiceLinkComms(const QString &excluded, const std::set<int> &kinds)
    : FExcluded(excluded), FKinds(kinds)
{
    SetupShell(kmList, "C", "GUID");
    FieldDefs() = {Col("idn", "ID", 7).Format("000000"),
                   Col("RodzajNazwa", "Rodzaj", 18),
                   Col("Temat", "Temat", 36),
                   Col("Data", "Data", 10).Format("yyyy-mm-dd"),
                   Col("NameStatus", "Status", 14),
                   Col("OpisStr", "Opis", 36),
                   Col("nrwewn", "Nr wewn.", 12),
                   Col("NameSource", "Sposób zgłoszenia", 14).Hidden()};
}

TSqlText TShellChoiceLinkComms::GetDefaultSQL()
{
    TSqlText sql = "SELECT C.GUID, C.idn, C.nrwewn, C.Data, C.Temat, SubString(C.Opis, 1, 150) As OpisStr, "
                   "cr.Nazwa AS RodzajNazwa, S.statusName as NameStatus, F.foundInName as NameSource "
                   "FROM crm_commisions C LEFT JOIN status S ON C.status = S.statusID "
                   "LEFT JOIN crm_rodzaje cr ON cr.Rodzaj = C.Rodzaj AND cr.PodRodzaj = C.PodRodzaj "
                   "LEFT JOIN foundIn F ON C.source = F.foundInID WHERE C.deleted = 0 ORDER BY C.StartTime, C.Idn";
    const auto narrow = [&sql](const TSqlText &condition) { sql = AddSQLWhere(sql, condition); };
    narrow(VisibleCommisions("C"));
    narrow({"(C.GUID <> ?)", FExcluded});
    narrow(IntSetToSQLIn(0, 15, FKinds, "C.Rodzaj"));
    narrow(EventsThatSay(Words));
    if (ByDate)
        narrow({"C.Data >= ? AND C.Data < ?", From, To.addDays(1)});
    if (!Contractor.isEmpty())
        narrow(IsForContractor(Contractor));
    if (!Number.trimmed().isEmpty())
        narrow({"C.IDN = ?", Number.trimmed()});
    return sql;
}
