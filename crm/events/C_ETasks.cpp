#include "C_ETasks.h"

#include "C_CommisionList.h"
#include "crm/calendar/C_Terminy.h"
#include "crm/links/C_CommisionLinks.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "masterdata/persons/C_Osoby.h"

/// A column of the event's first link on a level, which goes by "l", or of its person, "o".
static TSqlText OfFirstLink(int level, const char *column)
{
    return "(SELECT " + TSqlText(column) +
           TSqlText(" FROM crm_usr_links l LEFT JOIN osoby o ON o.GUID = l.osoba WHERE l.commisionGUID = C.GUID "
                    "AND l.poziom = ? ORDER BY l.typ DESC, l.idn LIMIT 1)",
                    level);
}

TShlETaskPersist::TShlETaskPersist(TKindKey defaultKind) : TShlEComsTaskPersist(kmRecord, defaultKind) {}

void TShlETaskPersist::SetMasterGUID(const QString &master)
{
    FMaster = master;
    KeyMode = master.isEmpty() ? kmRecord : kmList;
}

TSqlText TShlETaskPersist::PrepareBaseSQL()
{
    const TSqlText sql = TShlEComsTaskPersist::PrepareBaseSQL();
    if (FMaster.isEmpty())
        return sql;
    return AddSQLWhere(sql,
                       TSqlText("C.Rodzaj = ? AND ", DefaultKind.Kind) + VisibleCommisions() + " AND " + UnderMaster());
}

void TShlETaskPersist::InitNewCommision()
{
    TShlEComsTaskPersist::InitNewCommision();
    FieldByName("ParentGUID")->SetValue(FMaster);
    FieldByName("DeadLine")->SetValue(FieldByName("Data")->AsDateTime().addMonths(2).addDays(30));
}

TShlEZadania::TShlEZadania(TKindKey defaultKind) : TShlETaskPersist(defaultKind)
{
    constexpr int taskPerformerLink = 1;
    Persons.LinkType = taskPerformerLink;
    DefaultSQL = RecordSQL(", " + OfFirstLink(plPerformer, "l.osoba") + " AS OsobaGUID, " +
                           OfFirstLink(plPerformer, "TRIM(CONCAT(o.Nazwisko, ' ', o.Imiona))") + " AS NazwiskoImie");
}

TSqlText TShlEZadania::UnderMaster() const
{
    return {"C.GUID IN (SELECT Link_From FROM crm_commision_link WHERE Link_To = ? AND Link_Typ = ?)", MasterGUID(),
            PartLinkType};
}

TShlEItems::TShlEItems(TKindKey defaultKind) : TShlEZadania(defaultKind)
{
    Permissions |= spDelete;
}

/// Whoever has to do with the whole sees its new parts, unless others are named there; a customer's people only ask for
/// them. He stands for the same contractor in both, wherever he works by now.
void TShlEItems::AddPersonsTo(const QString &event)
{
    TShlEZadania::AddPersonsTo(event);
    const auto links = SqlWork->OpenClientDataSet(
        {"SELECT w.osoba, w.poziom FROM crm_usr_links w "
         "WHERE w.commisionGUID = ? AND w.poziom BETWEEN ? AND ? AND (w.poziom = ? OR w.KontrGUID IN ('', ?)) "
         "AND NOT EXISTS (SELECT 1 FROM crm_usr_links p WHERE p.commisionGUID = ? AND p.poziom = w.poziom) "
         "ORDER BY w.idn",
         MasterGUID(), int(plResponsible), int(plClient), int(plClient), GetPersonContractor(User->GetUserGUID()),
         event});
    for (; !links->Eof(); links->Next())
        AddCommisionUserLink(event, (*links)["osoba"]->AsString(), (*links)["poziom"]->AsInteger());
    SqlWork->ExecSQL({"UPDATE crm_usr_links p JOIN crm_usr_links w ON w.osoba = p.osoba AND w.poziom = p.poziom "
                      "SET p.KontrGUID = w.KontrGUID WHERE p.commisionGUID = ? AND w.commisionGUID = ?",
                      event, MasterGUID()});
}

TShlEZadaniaShort::TShlEZadaniaShort() : TShlETaskPersist({rzTask})
{
    DefaultSQL = RecordSQL(", " + OfFirstLink(plClient, "l.idn") + " AS cul_4_idn, " +
                           OfFirstLink(plClient, "l.osoba") + " AS cul_4_osoba");
}

void TShlEZadaniaShort::AfterEditEvents()
{
    TShlETaskPersist::AfterEditEvents();
    if (!FromTemplate || Cancelled || ReadOnly() || OpenMode() != omEdit || !HasRecords())
        return;
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL(
        {"CALL crm_INSERT('z.szablonu', ?, 'CRM_GUID_SZABLONU_ZAD', 8, 0, '', '', 0, '', NULL, NULL, NULL, "
         "'', 'EMPTY', NULL, 1, 4, '', '')",
         GetKeyValue()});
    CommisionsChanged({GetKeyValue()});
    save.Commit();
    RefreshRecord();
}

TShlETerminy::TShlETerminy() : TShlETaskPersist({rzTerm})
{
    KeyMode = kmList;
    ReadForKey = false;
    TimeFieldName = "alocaltime";
    DefaultSQL = RecordSQL(", '1' AS ResourceID, (SELECT Nazwa FROM crm_rodzaje WHERE Rodzaj = C.Rodzaj "
                           "AND PodRodzaj = C.PodRodzaj) AS RodzajNazwa, "
                           "(SELECT KontrGUID FROM v_crm_events WHERE GUID = C.GUID) AS KontrGUID");
}

TSqlText TShlETerminy::PrepareBaseSQL()
{
    const TCommisionView view = TCommisionView::Of(GetOpenParam());
    TSqlText sql = AddSQLWhere(TShlETaskPersist::PrepareBaseSQL(), NoTemplates() + " AND " + StandsInOwnCalendar());
    // The calendar's views know nothing of the second states of reporting, work and settlement.
    if (const TSqlText statuses = StatusViewCondition(view.StatusView); !statuses.IsEmpty())
        sql = AddSQLWhere(sql, statuses + TSqlText(" AND C.Status NOT IN (?, ?, ?)", int(csReportedAgain),
                                                   int(csSettled), int(csAtCustomer)));
    return AddSQLWhere(sql, view.TypeCondition());
}

void TShlETerminy::RecordsChanged(int place, const QVariantList &keys)
{
    if (place == AnyCommisionPlace)
        RefreshRowsByKeys(keys);
}
