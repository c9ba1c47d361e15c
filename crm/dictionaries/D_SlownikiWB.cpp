#include "D_SlownikiWB.h"

#include "crm/events/C_CommisionKinds.h"
#include "framework/data/SqlWork.h"

namespace Lookups {

const TLookupSql CommisionStatuses("SELECT statusID, statusName, Img_Idx FROM `status` ORDER BY statusID", "statusID",
                                   "statusName", "isHidden <> 'Y'");
const TLookupSql CommisionPriorities("SELECT sevID, sevName FROM severity ORDER BY sevID", "sevID", "sevName");
const TLookupSql CommisionSources("SELECT foundInID, foundInName FROM foundIn ORDER BY foundInName", "foundInID",
                                  "foundInName");

TLookupSql CommisionTypes(TKindKey kind)
{
    const TSqlText own{"rodzaj = ? AND podrodzaj = ?", kind.Kind, kind.SubKind};
    return {"SELECT typeID, typeName FROM `type` WHERE " + own + " OR NOT EXISTS (SELECT 1 FROM `type` WHERE " + own +
                ") ORDER BY typeName",
            "typeID", "typeName"};
}

} // namespace Lookups

QString CommisionStatusName(int status)
{
    return SqlWork->GetStringValue({"SELECT statusName FROM `status` WHERE statusID = ?", status});
}

QString CommisionPriorityName(int priority)
{
    return SqlWork->GetStringValue({"SELECT sevName FROM severity WHERE sevID = ?", priority});
}
