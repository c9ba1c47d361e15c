#include "C_Reminders.h"

#include "C_EventMails.h"
#include "crm/events/C_Commisions.h"
#include "crm/model/D_ModelCRM.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "platform/data/TSQLDataSet.h"

TShellAlarmComs::TShellAlarmComs()
{
    SetupShell(kmList, "CL", "idn");
    CheckFieldName = "Checked";
    const char *const moment = "ddd d-mm-yyyy, hh:nn";
    FieldDefs() = {Col("AlertAt", "Przypomnienie").Format(moment),
                   Col("Rodzaj", "Rodzaj", 16).Align(taLeftJustify).OnGetText([](TField *kind, QString &text, bool) {
                       text = M_CRM->GetKindName({kind->AsInteger()});
                   }),
                   Col("Temat", "Temat", 40),
                   Col("StartTime", "Rozpoczęcie ...").Format(moment),
                   Col("EndTime", "Zakończenie").Format(moment).Hidden(),
                   Col("DeadLine", "Ostateczny termin").Format(moment),
                   Col("NrWewn", "Nr wewn.", 14).Hidden()};
}

/// What comes is ticked; what he has unticked stays so.
TSqlText TShellAlarmComs::GetDefaultSQL()
{
    QVariantList unticked{-1};
    for (int row = 0; IsActive() && row < GetDataSet()->RecordCount(); ++row)
        if (!IsCheckedAt(row))
            unticked += GetDataSet()->ValueAt(row, FieldByName("idn"));
    return TSqlText("SELECT CL.idn NOT IN (?) AS Checked, ", unticked) +
           "C.Rodzaj, C.PodRodzaj, C.GUID, C.Temat, C.Opis, C.Data, C.StartTime, "
           "C.EndTime, C.DeadLine, C.nrwewn AS NrWewn, C.Status, CL.idn, CL.Alert, CL.AlertAt, CL.Alert_Tryb "
           "FROM crm_usr_links CL JOIN crm_commisions C ON C.GUID = CL.commisionGUID "
           "WHERE CL.Alert = " +
           TSqlText("? AND CL.AlertAt <= NOW() AND CL.osoba IN (SELECT grupaGUID FROM grupy_osob WHERE osobaGUID = ?) "
                    "AND C.Status < ? AND C.deleted = 0 AND ",
                    int(alScreen), User->GetUserGUID(), int(csDone)) +
           NoTemplates() + " ORDER BY CL.AlertAt";
}

void PostponeReminder(int link, int minutes)
{
    SqlWork->ExecSQL({"UPDATE crm_usr_links SET AlertAt = NOW() + INTERVAL ? MINUTE WHERE idn = ?", minutes, link});
}

bool SendDueMailAlerts()
{
    struct TDue
    {
        QString Event, Person, Topic;
    };
    QList<TDue> due;
    QSet<QString> mailed;
    bool any = false;
    for (const auto rows = SqlWork->OpenQuery("SELECT * FROM v_crm_mail_alerts ORDER BY AlertAt, idn"); !rows->Eof();
         rows->Next()) {
        any = true;
        const QString address = (*rows)["email"]->AsString().toLower();
        if (address.isEmpty() || mailed.contains(address))
            continue;
        mailed += address;
        due += {(*rows)["commisionGUID"]->AsString(), (*rows)["osoba"]->AsString(), (*rows)["Temat"]->AsString()};
    }
    for (const TDue &one : due) {
        const QString body = BuildCommisionMailBody(one.Event, mrColleague);
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL({"CALL com_mailer('SEND_ALERT', ?, ?, ?, ?, '')", one.Event, body,
                          BuildCommisionMailSubject(one.Topic, "Przypomnienie").left(255), one.Person});
        save.Commit();
    }
    return any;
}
