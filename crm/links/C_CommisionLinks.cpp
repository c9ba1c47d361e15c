#include "C_CommisionLinks.h"

#include "crm/events/C_Commisions.h"
#include "crm/log/C_ComsLog.h"
#include "framework/data/SqlWork.h"
#include "platform/data/EError.h"
#include "platform/data/TSQLDataSet.h"

const char *ConditionOfParents(const TKindKey &kind)
{
    return kind == SubOrderKind ? "Rodzaj = 12 AND PodRodzaj = 0" : IsCostOrderKind(kind) ? "Rodzaj <> 12" : "";
}

static const QString OrderOfTheTree = "Kontrakt składa się ze zleceń, a zlecenie ze zleceń do produkcji.\n";

static bool MayBeUnder(const TKindKey &kind, const QString &parent)
{
    const TSqlText condition = ConditionOfParents(kind);
    return condition.IsEmpty() || SqlWork->GetIntegerValue("SELECT COUNT(*) FROM crm_commisions WHERE NOT (" +
                                                           condition + TSqlText(") AND GUID = ?", parent)) == 0;
}

static void CheckParent(const QString &event, const QString &parent)
{
    const QVariantList row =
        SqlWork->GetRowValues({"SELECT Rodzaj, PodRodzaj FROM crm_commisions WHERE GUID = ?", event});
    const TKindKey kind = row.isEmpty() ? TKindKey() : TKindKey{row[0].toInt(), row[1].toInt()};
    if (kind == SubOrderKind && parent.isEmpty())
        throw EError("Zlecenie do produkcji jest częścią zlecenia.\nMożna je przenieść do innego, ale nie odłączyć.");
    if (!MayBeUnder(kind, parent))
        throw EError(OrderOfTheTree + "Tego zdarzenia nie można tam umieścić.");
}

void CheckPlaceInTree(const QString &event)
{
    if (const QString parent = SqlWork->GetStringValue({"SELECT ParentGUID FROM crm_commisions WHERE GUID = ?", event});
        !parent.isEmpty())
        CheckParent(event, parent);
    const auto parts = SqlWork->OpenQuery({"SELECT Rodzaj, PodRodzaj, MIN(nrwewn) AS number FROM crm_commisions "
                                           "WHERE ParentGUID = ? AND deleted = 0 GROUP BY Rodzaj, PodRodzaj",
                                           event});
    for (TDataSet &part = *parts; !part.Eof(); part.Next())
        if (!MayBeUnder({part["Rodzaj"]->AsInteger(), part["PodRodzaj"]->AsInteger()}, event))
            throw EError(OrderOfTheTree + "Najpierw przenieś gdzie indziej to, co jest częścią tego zdarzenia, np. \"" +
                         part["number"]->AsString() + "\".");
}

/// For the log. Not everybody who sees an event may read of what it is a part.
static QString NumberOf(const QString &event)
{
    return SqlWork->GetStringValue(
        {"SELECT TRIM(CONCAT(nrwewn, ' (Id: ', idn, ')')) FROM crm_commisions WHERE GUID = ?", event});
}

/// The lists hear of both events, and of the former parent.
static void ChangePlaceInTree(const QString &event, const QString &whole, const TSqlText &call)
{
    TSaveScope save(*SqlWork->GetConnection());
    LockCommisionTree();
    const TSqlText parent{"SELECT ParentGUID FROM crm_commisions WHERE GUID = ? FOR UPDATE", event};
    const QString former = SqlWork->GetStringValue(parent);
    SqlWork->ExecSQL(call);
    if (const QString now = SqlWork->GetStringValue(parent); now != former) {
        CheckParent(event, now);
        AddLogEntry(event, {"CHANGE_PARENT", NumberOf(former), NumberOf(now)});
    }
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
