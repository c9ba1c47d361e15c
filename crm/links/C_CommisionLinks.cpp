#include "C_CommisionLinks.h"

#include "crm/events/C_Commisions.h"
#include "framework/data/SqlWork.h"

/// The lists hear of both events, and of the former parent.
static void ChangePlaceInTree(const QString &event, const QString &whole, const TSqlText &call)
{
    TSaveScope save(*SqlWork->GetConnection());
    LockCommisionTree();
    const QString former =
        SqlWork->GetStringValue({"SELECT ParentGUID FROM crm_commisions WHERE GUID = ? FOR UPDATE", event});
    SqlWork->ExecSQL(call);
    CommisionsChanged({event, whole, former});
    save.Commit();
}

void AddCommisionLink(const QString &part, const QString &whole, int linkType, int number, int position)
{
    TSaveScope save(*SqlWork->GetConnection());
    if (linkType == PartLinkType)
        SetParentGUID(part, whole);
    SqlWork->ExecSQL(
        {"INSERT INTO crm_commision_link (Link_From, Link_To, Link_Typ, Nr, Pozycja) VALUES (?, ?, ?, ?, ?) "
         "ON DUPLICATE KEY UPDATE Nr = IF(VALUES(Nr) = 0, Nr, VALUES(Nr)), "
         "Pozycja = IF(VALUES(Nr) = 0, Pozycja, VALUES(Pozycja))",
         part, whole, linkType, number, position});
    save.Commit();
}

void MoveCommisionLink(const QString &event, const QString &parent)
{
    ChangePlaceInTree(event, parent, {"CALL crm_LinkToParentGUID(?, ?)", event, parent});
}

void RemoveCommisionLink(const QString &part, const QString &whole)
{
    ChangePlaceInTree(part, whole, {"CALL crm_Link_Tools('Unlink_From', ?, ?, '', '')", part, whole});
}

void SetParentGUID(const QString &event, const QString &parent, bool onlyWhenEmpty)
{
    ChangePlaceInTree(event, parent,
                      {"CALL crm_Link_Tools('Set_Parent', ?, ?, ?, '')", event, parent, int(onlyWhenEmpty)});
}
