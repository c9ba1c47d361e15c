#include "C_ComsLog.h"

#include "crm/events/C_Commisions.h"
#include "crm/model/C_EventCommands.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "framework/props/Values.h"
#include "platform/data/Durations.h"
#include "platform/data/EError.h"

void AddLogEntry(const QString &event, const TLogEntry &entry)
{
    SqlWork->ExecSQL({"INSERT INTO crm_log (guid, commissionguid, modify_date, osobaguid, zmiana_dotyczy, bylo, jest, "
                      "publiczny, log_urgent, log_private) VALUES (?, ?, NOW(6), ?, ?, ?, ?, ?, ?, ?)",
                      NewGUIDString(), event, User->GetUserGUID(), entry.Action, entry.Before, entry.After,
                      entry.Flags.testFlag(lfPublic), entry.Flags.testFlag(lfUrgent), entry.Flags.testFlag(lfPrivate)});
}

void AddTimeSheet(const QString &event, const QString &person, const QDateTime &when, const TDecimal &hours,
                  const QString &text)
{
    TSaveScope save(*SqlWork->GetConnection());
    LockCommisionTree();
    if (hours < 0) {
        const TDecimal noted = SqlWork->GetFloatValue(
            {"SELECT SUM(Time_Sheet) FROM crm_log WHERE commissionguid = ? AND osobaguid = ?", event, person});
        if (noted + hours < 0)
            throw EError(QString("Odjąć można najwyżej %1, bo tyle zapisano tu tej osobie.")
                             .arg(FormatDurationText(HoursFormat, noted)));
    }
    SqlWork->ExecSQL(
        {"CALL crm_Tools('CRM_LOG_ADD_TIME_SHEET', '', ?, ?, ?, ?, ?, '')", event, person, when, text, hours});
    // Whoever worked is paid, whether or not the event takes over the hours.
    if (const auto kind = GetEventKind(event))
        StoreOwnCost(kind->Kind, event);
    UpdateCommisionAggregates(event);
    save.Commit();
}

QString GetLogActionCaption(const QString &action)
{
    static const QHash<QString, QString> captions = {{"CREATE", "Utworzono zdarzenie "},
                                                     {"ADD_COMMENT", "Dodano komentarz "},
                                                     {"CHANGE_USERS", "Zmieniono osoby "},
                                                     {"CHANGE_STATUS", "Zmieniono status "},
                                                     {"CHANGE_PROGRESS", "Zmieniono postęp "},
                                                     {"CHANGE_TITLE", "Zmieniono temat "},
                                                     {"CHANGE_DESCR", "Zmieniono opis "},
                                                     {"CHANGE_DATE", "Zmieniono datę/czas "},
                                                     {"CHANGE_PRIORITY", "Zmieniono priorytet "},
                                                     {"CHANGE_PARENT", "Zmieniono nadrzędne "},
                                                     {"CHANGE_KIND", "Zmieniono rodzaj "},
                                                     {"DOC_VER_PRINTED", "Drukowano wersję: "},
                                                     {"TIME_SHEET", "Czas pracy: "},
                                                     {"ADD_DOC", "Dodano załącznik "},
                                                     {"DEL_DOC", "Usunięto załącznik  "}};
    return captions.value(action);
}

TShellCRMLog::TShellCRMLog()
{
    SetupShell(kmList, {}, "guid");
    Permissions = {};
    FieldDefs() = {Col("modify_date", "Data", 16).Format("yyyy-mm-dd hh:nn"),
                   Col("NazwiskoImie", "Osoba", 20),
                   Col("zmiana_dotyczy", "Dotyczy", 20).OnGetText([](TField *action, QString &text, bool) {
                       text = GetLogActionCaption(action->AsString());
                   }),
                   Col("bylo", "Było", 30),
                   Col("jest", "Jest", 30),
                   Col("Time_Sheet", "Czas pracy").Format("TH\"\"")};
}

void TShellCRMLog::SetLogEvent(const QString &event)
{
    FEvent = event;
    Reopen();
}

TSqlText TShellCRMLog::GetDefaultSQL()
{
    return {"CALL crm_Tools('CRM_LOG_DETAL', ?, ?, '', '', '', '', '')", FEvent, User->GetUserGUID()};
}

void TShellCRMLog::RecordsChanged(int place, const QVariantList &keys)
{
    if (place == AnyCommisionPlace && keys.contains(FEvent))
        Reopen();
}
