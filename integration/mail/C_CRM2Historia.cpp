#include "C_CRM2Historia.h"

#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"

QString AddContactLogHeader(const QString &source, const QString &event, const QString &subject, int number)
{
    return SqlWork->GetStringValue({"SELECT crm_contact_log_ng_insert(?, ?, ?, ?)", source, event, subject, number});
}

void AddContactLogMail(const QString &header, const QString &person, const QString &text, bool sent,
                       const QString &address)
{
    SqlWork->ExecSQL({"CALL crm_contact_log_po_insert_mail(?, ?, ?, ?, ?)", header, person, text, int(!sent), address});
}

TShell_crm_contact_log::TShell_crm_contact_log()
{
    SetupShell(kmList, {}, "GUID");
    Permissions = {};
    FieldDefs() = {Col("SendTime", "Data", 16),         Col("Name", "Temat", 30),   Col("Nazwisko_Imie", "Osoba", 20),
                   Col("KontrNazwa", "Kontrahent", 24), Col("Adress", "Adres", 26), YesNo("Sent", "Wysłano"),
                   Col("ErrorMsg", "Błąd", 30)};
}

void TShell_crm_contact_log::SetEventGUID(const QString &event)
{
    DefaultSQL = {"CALL crm_contact_log_ShowPrepare(?, '', '', '', 0, TRUE)", event};
    Reopen();
}
