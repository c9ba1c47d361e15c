#include "C_SzablonyCRM.h"

#include "crm/events/C_Commisions.h"
#include "crm/model/C_EventCommands.h"
#include "crm/wizards/C_NewCommision.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"

static TSqlText TemplatesOfUser(const TSqlText &condition)
{
    return TSqlText("SELECT C.idn, C.GUID, C.Temat, C.Opis, C.Duration, C.Rodzaj, C.PodRodzaj FROM crm_commisions C "
                    "JOIN grupy_osob g ON g.grupaGUID = C.template_osoba WHERE g.osobaGUID = ? AND C.deleted = 0 AND ",
                    User->GetUserGUID()) +
           condition + " ORDER BY C.Rodzaj, C.PodRodzaj, C.Temat";
}

TShellSzablonyCRM::TShellSzablonyCRM(std::optional<TKindKey> kind)
{
    SetupShell(kmList, "C", "GUID");
    FieldDefs() = {Col("Temat", "Nazwa", 40), Col("Opis", "Opis", 50)};
    DefaultSQL = TemplatesOfUser("TRUE");
    if (kind)
        OpenKind(*kind);
}

void TShellSzablonyCRM::OpenKind(TKindKey kind)
{
    DefaultSQL = TemplatesOfUser({"C.Rodzaj = ? AND C.PodRodzaj = ?", kind.Kind, kind.SubKind});
    Reopen();
}

QString CreateTemplateOfKind(TKindKey kind)
{
    const TSqlText ofKind{
        "SELECT C.GUID FROM crm_commisions C WHERE C.deleted = 0 AND C.Rodzaj = ? AND C.PodRodzaj = ? AND ", kind.Kind,
        kind.SubKind};
    const QString event = SqlWork->GetStringValue(ofKind + VisibleCommisions() + " ORDER BY C.idn DESC LIMIT 1");
    return event.isEmpty() ? QString() : CopyCommisionAsTemplate(event);
}

void DeleteTemplate(const QString &guid)
{
    if (!IsCommisionTemplate(guid))
        return;
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL({"DELETE FROM crm_usr_links WHERE commisionGUID = ? AND typ <> 1001", guid});
    SqlWork->ExecSQL({"DELETE FROM crm_log WHERE commissionguid = ?", guid});
    SqlWork->ExecSQL({"DELETE FROM crm_commision_link WHERE ? IN (Link_From, Link_To)", guid});
    SqlWork->ExecSQL({"DELETE FROM crm_commisions WHERE GUID = ? AND template_osoba <> ''", guid});
    save.Commit();
}

QString NewEventFromTemplate(const QString &guid)
{
    return NewEvent({.SzablonGUID = guid});
}
