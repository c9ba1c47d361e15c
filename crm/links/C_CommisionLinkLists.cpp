#include "C_CommisionLinkLists.h"

#include "framework/data/Columns.h"
#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "platform/data/EError.h"

static const TSqlText LinkColumns =
    "CONCAT(IF(CL.Nr, CONCAT(CL.Nr, '.'), ' '), IF(CL.Pozycja, CL.Pozycja, ' ')) AS NRE, CL.IDN, CL.Nr, CL.Pozycja, "
    "CL.typ, CL.Link_From, CL.Link_To, CL.Link_Typ, C.GUID, C.idn AS ID, C.nrwewn, C.Rodzaj, C.PodRodzaj, C.Status, "
    "C.Data, C.DeadLine, C.Temat, C.Progress, C.AGG_Progress, C.AGG_Duration, C.AGG_StartTime, C.AGG_EndTime, "
    "C.work_time_def, C.work_time_total";

static TFieldDefsCollection LinkFieldDefs()
{
    const auto kindName = [](TField *kind, QString &text, bool) {
        text = kind->AsInteger() < 0 ? QString() : KindDefinition(kind->AsInteger()).Nazwa;
    };
    return {Col("NRE", "Nr", 5).ReadOnly(),
            Col("ID", "Id", 7).ReadOnly(),
            Col("Rodzaj", "Zdarzenie", 14).ReadOnly().OnGetText(kindName),
            Col("nrwewn", "Nr wewn.", 14).ReadOnly(),
            Col("Data", "Data").ReadOnly(),
            Col("Temat", "Temat", 40).ReadOnly(),
            Col("Nr", "Etap nr", 6).Format("0;-0;\"\"").ReadOnly(),
            Col("Pozycja", "Nr w etapie", 6).Format("0;-0;\"\"").ReadOnly(),
            Col("DeadLine", "Ostateczny termin").ReadOnly(),
            Col("AGG_Progress", "Postęp całk.").Format(ProgressFormat).ReadOnly(),
            Col("AGG_Duration", "Szac.czas całk.").Format(HoursFormat).ReadOnly()};
}

static TSqlText OfKinds(const TKindSet &kinds)
{
    return IntSetToSQLIn(0, CommisionKindCount - 1, kinds, "C.Rodzaj");
}

TKindSet LinkCategoryKinds(int category)
{
    switch (category) {
    case lcStages:
        return {rzStage};
    case lcRequests:
        return {rzRequest, rzConclusion, rzNote, rzLetter, rzTask};
    case lcMeetings:
        return {rzMeeting, rzVisit};
    case lcAllKinds:
        return AllCommisionKinds();
    default:
        return {};
    }
}

/// Orders are shown among the stages, although none is made there.
static TSqlText OfLinkCategory(int category)
{
    return OfKinds(category == lcStages ? TKindSet{rzStage, rzOrder} : LinkCategoryKinds(category));
}

// The list

TEcrm_commision_linkShell::TEcrm_commision_linkShell(TDirection direction, QObject *owner)
    : TDBAppShellModify(owner), FDirection(direction)
{
    SetupShell(kmList, "CL", "IDN");
    Permissions |= spDelete;
    FieldDefs() = LinkFieldDefs();
}

QString TEcrm_commision_linkShell::Event() const
{
    return GetMasterShell() ? GetMasterShell()->KeyValue().toString() : EventGUID;
}

TSqlText TEcrm_commision_linkShell::GetDefaultSQL()
{
    const QString event = Event();
    TSqlText sql = "SELECT " + LinkColumns + " FROM crm_commision_link CL ";
    if (FDirection == ToWholes)
        sql +=
            {"JOIN crm_commisions C ON C.GUID = CL.Link_To WHERE CL.Link_From = ? AND CL.Link_Typ = ? AND CL.typ = ?",
             event, LinkType, Category};
    else
        sql += {"RIGHT JOIN crm_commisions C ON C.GUID = CL.Link_From AND CL.Link_To = ? AND CL.Link_Typ = ? "
                "JOIN (SELECT Link_From AS GUID FROM crm_commision_link WHERE Link_To = ? AND Link_Typ = ? AND typ = ? "
                "UNION SELECT GUID FROM crm_commisions WHERE ParentGUID = NULLIF(?, '')) P ON P.GUID = C.GUID",
                event,
                LinkType,
                event,
                LinkType,
                Category,
                event};
    if (FDirection == FromParts && Kind)
        sql = AddSQLWhere(sql, OfKinds(KindDefinition(*Kind).LinkKinds));
    return AddSQLWhere(AddSQLWhere(sql, VisibleCommisions()), OfLinkCategory(KindCategory)) +
           " ORDER BY CL.Nr, CL.Pozycja, C.idn";
}

void TEcrm_commision_linkShell::NewRecordHook()
{
    TDBAppShellModify::NewRecordHook();
    GetDataSet()->SetFieldValues("typ;Link_Typ;Nr;Pozycja", QVariantList{Category, LinkType, 0, 0});
    FieldByName(FDirection == ToWholes ? "Link_From" : "Link_To")->SetValue(Event());
}

void TEcrm_commision_linkShell::AddLink(const QString &other)
{
    OpenIfClosed();
    if (Locate("GUID", other))
        return;
    const QVariantList shown = SqlWork->GetRowValues(
        {"SELECT idn, nrwewn, Rodzaj, PodRodzaj, Data, Temat FROM crm_commisions WHERE GUID = ?", other});
    if (shown.isEmpty())
        throw EError("Tego zdarzenia już nie ma.");
    Append();
    GetDataSet()->SetFieldValues(FDirection == ToWholes ? "GUID;Link_To" : "GUID;Link_From",
                                 QVariantList{other, other});
    GetDataSet()->SetFieldValues("ID;nrwewn;Rodzaj;PodRodzaj;Data;Temat", shown);
    Post();
}

/// A new whole becomes the parent of an event that has none, and one that goes is its parent no more.
void TEcrm_commision_linkShell::ApplyRecord()
{
    QList<std::pair<QString, QString>> added, removed;
    GetDataSet()->ForEachChange([&](TUpdateStatus status) {
        const QString other = FieldByName("GUID")->AsString();
        if (status != usModified && LinkType == PartLinkType)
            (status == usInserted ? added : removed) +=
                FDirection == ToWholes ? std::pair(Event(), other) : std::pair(other, Event());
    });
    LockCommisionTree();
    TDBAppShellModify::ApplyRecord();
    for (const auto &[part, whole] : std::as_const(removed))
        if (!added.contains(std::pair(part, whole)))
            RemoveCommisionLink(part, whole);
    for (const auto &[part, whole] : std::as_const(added))
        SetParentGUID(part, whole, true);
}

void TEcrm_commision_linkShell::AfterApplyChanges()
{
    TDBAppShellModify::AfterApplyChanges();
    if (LastApplyOK())
        CloseReopenKeepPosition();
}
