#include "C_Commisions.h"

#include "C_ECommision.h"
#include "C_OwnGroups.h"
#include "crm/model/C_EventCommands.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/JClasses.h"
#include "framework/props/Values.h"
#include "platform/data/TSQLDataSet.h"

static QString PersonOrUser(const QString &person)
{
    return person.isEmpty() ? User->GetUserGUID() : person;
}

bool MayAddToEvents()
{
    return User->GetLevel(EventsRight) >= rlCreate;
}

TSqlText VisibleCommisions(const QString &alias, std::optional<int> level)
{
    return NoTemplates(alias) + " AND " + TSqlText::Name(alias + ".GUID") +
           " IN (SELECT commisionGUID FROM crm_usr_links WHERE osoba IN (" + OwnGroups() + ")" +
           (level ? TSqlText(" AND poziom = ?", *level) : TSqlText()) + ")";
}

TSqlText VisibleInCases(const QString &alias)
{
    if (!User->HasRight(ContractsRight))
        return VisibleCommisions(alias);
    const TSqlText kind = TSqlText::Name(alias + ".Rodzaj"), subKind = TSqlText::Name(alias + ".PodRodzaj");
    return "(" + kind + TSqlText(" = ? OR ", int(rzOrder)) + kind + TSqlText(" = ? AND ", ContractKind.Kind) + subKind +
           TSqlText(" = ? OR ", ContractKind.SubKind) + VisibleCommisions(alias) + ") AND " + NoTemplates(alias);
}

TSqlText NoTemplates(const QString &alias)
{
    return TSqlText::Name(alias + ".template_osoba") + " = ''";
}

static bool IsLinkedToCommision(const QString &guid, const QString &person)
{
    // The server does not know that an administrator has lent the user his rights.
    if (PersonOrUser(person) == User->GetUserGUID() && User->IsAdminModeActive())
        return true;
    return SqlWork->GetIntegerValue(
               {"CALL crm_Tools('USER_ACCESS_COMMS', ?, ?, '', '', '', '', '')", guid, PersonOrUser(person)}) != 0;
}

bool CheckCommisionAccess(const QString &guid, const QString &person)
{
    return IsLinkedToCommision(guid, person) ||
           (PersonOrUser(person) == User->GetUserGUID() &&
            SqlWork->GetIntegerValue("SELECT COUNT(*) FROM crm_commisions C WHERE " + VisibleInCases() +
                                     TSqlText(" AND GUID = ?", guid)) != 0);
}

static bool TellIfRefused(bool allowed)
{
    if (!allowed)
        DBScreenApp->ShowWarning("Nie masz uprawnień do tego rekordu.");
    return allowed;
}

bool CheckCommisionAccessWithMessage(const QString &guid, const QString &person)
{
    return TellIfRefused(CheckCommisionAccess(guid, person));
}

bool CheckCommisionPapersWithMessage(const QString &guid)
{
    return TellIfRefused(IsLinkedToCommision(guid, {}));
}

void RefuseShopFloorKinds(const QString &guid)
{
    if (IsShopFloorKind(GetEventKind(guid).value_or(TKindKey())))
        throw EError("Karty pracy, przekazy i spedycje zmienia się w „Przeglądaniu zlecenia”.");
}

void SetReadState(const QString &guid, bool read, const QString &person)
{
    SqlWork->ExecSQL({"UPDATE crm_usr_links l JOIN osoby o ON o.GUID = l.osoba SET l.stan = IF(o.rodzaj = 0, 0, ?) "
                      "WHERE l.commisionGUID = ? AND l.osoba = ?",
                      int(read), guid, PersonOrUser(person)});
}

bool SetCommisionStatus(const QString &guid, int status)
{
    RefuseShopFloorKinds(guid);
    TShlEComsPersist event;
    if (!event.OpenEvent(guid))
        return false;
    event.SetStatus(status);
    return event.ApplyChosenStatus(status);
}

bool SetCommisionDeleted(const QString &guid, bool deleted)
{
    if (deleted)
        return SetCommisionStatus(guid, csRejected);
    RefuseShopFloorKinds(guid);
    TShlEComsPersist event;
    if (!event.OpenEvent(guid))
        return false;
    event.SetStatus(csReported);
    return event.ApplyChanges();
}

QString GetCommisionContractor(const QString &guid)
{
    return SqlWork->GetStringValue({"SELECT KontrGUID FROM v_crm_events WHERE GUID = ?", guid});
}

// Sums

void UpdateCommisionAggregates(const QString &guid, bool down)
{
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL crm_UpdateAggTermsParentGUID(?, ?)", guid, down});
    CommisionsChanged({guid});
    save.Commit();
}

void ReckonEventMoney(const QString &guid)
{
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"CALL crm_budowy('RECKON', ?, '', '', '', '', '', '')", guid});
    CommisionsChanged({guid});
    save.Commit();
}

void LockCommisionTree()
{
    SqlWork->ExecSQL("CALL crm_LockTree()");
}

std::optional<TDecimal> GetTimeSheetHours(const QString &guid)
{
    const QVariant hours = SqlWork->GetValue(
        {"SELECT SUM(Time_Sheet) FROM crm_log WHERE commissionguid = ? AND zmiana_dotyczy = 'TIME_SHEET'", guid});
    return hours.isValid() ? std::optional(hours.value<TDecimal>()) : std::nullopt;
}

bool RecalcWorkDuration(const QString &guid)
{
    TShlEComsPersist event;
    if (!event.OpenEvent(guid))
        return false;
    event.SetTimeSheet();
    CommisionsChanged({guid}); // its log has, even where its hours have not
    return event.ApplyChanges();
}

TDecimal GetPersonalCost(int kind, const QString &guid)
{
    if (!IsPersonalCostKind(kind))
        return 0;
    return SqlWork->GetFloatValue(
        {"WITH noted AS (SELECT osobaguid, SUM(Time_Sheet) AS hours FROM crm_log "
         "WHERE commissionguid = ? AND zmiana_dotyczy = 'TIME_SHEET' GROUP BY osobaguid HAVING hours <> 0), "
         "performers AS (SELECT osoba, Stawka_h * wydajnosc / 100 AS rate FROM crm_usr_links "
         "WHERE commisionGUID = ? AND poziom = ?) "
         "SELECT ROUND(IFNULL((SELECT SUM(n.hours * IFNULL(p.rate, o.stawka_h)) "
         "FROM noted n JOIN osoby o ON o.GUID = n.osobaguid LEFT JOIN performers p ON p.osoba = n.osobaguid), 0) "
         "+ IF(C.Work_Duration IN (0, IFNULL((SELECT SUM(hours) FROM noted), 0)), C.Duration, C.Work_Duration) "
         "* IFNULL((SELECT SUM(rate) FROM performers WHERE osoba NOT IN (SELECT osobaguid FROM noted)), 0), 2) "
         "FROM crm_commisions C WHERE C.GUID = ? AND C.template_osoba = ''",
         guid, guid, int(plPerformer), guid});
}

void StoreOwnCost(int kind, const QString &guid)
{
    if (IsPersonalCostKind(kind))
        SqlWork->ExecSQL(
            {"UPDATE crm_commisions SET koszt_wlasny = ? WHERE GUID = ?", GetPersonalCost(kind, guid), guid});
}

// Templates

bool IsCommisionTemplate(const QString &guid)
{
    return SqlWork->GetIntegerValue("SELECT NOT (" + NoTemplates() +
                                    TSqlText(") FROM crm_commisions C WHERE GUID = ?", guid)) != 0;
}

/// By way of a table of the session, so that no column has to be named.
static qint64 CopyEventRows(const QString &table, const QString &keyField, const QString &guid, const TSqlText &changes)
{
    const TSqlText rows = TSqlText::Name(table), copy = TSqlText::Name(table + "_temp");
    SqlWork->ExecSQL("CREATE OR REPLACE TEMPORARY TABLE " + copy + " SELECT * FROM " + rows + " WHERE " +
                     TSqlText::Name(keyField) + TSqlText(" = ?", guid));
    SqlWork->ExecSQL("UPDATE " + copy + " SET idn = 0, " + changes);
    const qint64 copied = SqlWork->ExecSQL("INSERT INTO " + rows + " SELECT * FROM " + copy);
    SqlWork->ExecSQL("DROP TEMPORARY TABLE " + copy);
    return copied;
}

QString CopyCommisionAsTemplate(const QString &guid)
{
    const QString copy = NewGUIDString();
    TSaveScope save(*SqlWork->GetConnection());
    const bool found =
        CopyEventRows("crm_commisions", "GUID", guid, {"GUID = ?, template_osoba = ?", copy, User->GetUserGUID()}) > 0;
    if (found)
        CopyEventRows("crm_usr_links", "commisionGUID", guid, {"commisionGUID = ?", copy});
    save.Commit();
    return found ? copy : QString();
}

// Lists

void CommisionsChanged(const QStringList &guids)
{
    QStringList changed;
    for (const QString &guid : guids)
        if (!guid.isEmpty() && !changed.contains(guid))
            changed += SqlWork->GetStringValue({"SELECT crm_GetAncestors(?)", guid}).split(u',');
    changed.removeDuplicates();
    if (!changed.isEmpty())
        TSaveScope::AfterCommit(*SqlWork->GetConnection(), [changed] {
            TPlaces::Broadcast(RECORDSCHANGED, AnyCommisionPlace, QVariant(changed).toList());
        });
}

TShlComsPersist_::TShlComsPersist_(TKeyMode keyMode, TKindKey defaultKind) : DefaultKind(defaultKind)
{
    SetupShell(keyMode, "C", "GUID");
}
