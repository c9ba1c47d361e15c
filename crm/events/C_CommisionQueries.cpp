#include "C_CommisionQueries.h"

#include "framework/data/JSql.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/IUser.h"

TShlComsQuery::TShlComsQuery() : TShlComsPersist(TKindSet())
{
    TimeFieldName.clear();
}

void TShlComsQuery::RecordsChanged(int place, const QVariantList &)
{
    if (place == AnyCommisionPlace)
        ReopenKeepPosition();
}

void TShlComsTree::SetRootGUID(const QString &root)
{
    FRoot = root;
    Reopen();
}

TSqlText TShlComsTree::GetDefaultSQL()
{
    return {"CALL crm_GetComsTree(?, ?, ?, FALSE, ?, 0)", WithDescendants ? 3 : 0, FRoot, User->GetUserGUID(),
            int(WithDescendants)};
}

TSqlText TShlCRMSearch::GetDefaultSQL()
{
    QList<TSqlText> conditions{"TRUE"};
    for (const TSqlText &condition : {GetFilters() ? GetFilters()->GetSQLWhere() : TSqlText(),
                                      IntSetToSQLIn(0, CommisionKindCount - 1, Kinds(), "C.Rodzaj"),
                                      StatusCondition(TCommisionView::Of(GetOpenParam()).StatusView)})
        if (!condition.IsEmpty())
            conditions += "(" + condition + ")";
    return {"CALL crm_Select_Tools('CRM_SEARCH', '', ?, ?, FALSE, ?, '')", TSqlText::Joined(conditions, " AND "),
            User->GetUserGUID(), Phrase};
}

void TShellCRMDetal::SetEventGUID(const QString &event)
{
    FEvent = event;
    Reopen();
}

TSqlText TShellCRMDetal::GetDefaultSQL()
{
    return {"CALL crm_Select_Tools('CRM_SELECT_DETAILS', ?, ?, ?, FALSE, '', '')", FEvent,
            IntSetToSQLIn(0, CommisionKindCount - 1, Kinds(), "C.Rodzaj"), User->GetUserGUID()};
}

void TShellCRMSelectOne::SetEventGUID(const QString &event)
{
    FEvent = event;
    Reopen();
}

TSqlText TShellCRMSelectOne::GetDefaultSQL()
{
    return {"CALL crm_Select_Tools('CRM_SELECT_ONE', ?, '', ?, FALSE, '', '1')", FEvent, User->GetUserGUID()};
}
