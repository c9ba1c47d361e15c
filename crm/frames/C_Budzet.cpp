#include "C_Budzet.h"

#include "crm/events/C_Commisions.h"
#include "framework/data/Columns.h"
#include "framework/data/SqlWork.h"

const TLookupSql
    TShlBudzet::Categories("SELECT klucz, valuex FROM v_kza4 WHERE rok IN (0, YEAR(CURRENT_DATE)) ORDER BY valuex",
                           "klucz", "valuex");

TShlBudzet::TShlBudzet(TShlComsPersist_ &event, QObject *owner) : TDBAppShellModify(owner)
{
    SetupShell(kmList, "b", "idn");
    Permissions |= spDelete;
    GetDataSet()->SetTempKeys(true, "idn");
    FieldDefs() = {Col("idn", "ID", 6).ReadOnly(), Col("katcol9", "Nazwa", 24), Money("netto", "Netto").Sum(),
                   Money("nettozreal", "Netto zreal.").Sum(), Col("uwagi", "Uwagi", 40)};
    MasterLinkField = "idnoper";
    SetMasterShell(&event);
}

TSqlText TShlBudzet::GetDefaultSQL()
{
    return {"SELECT b.idn, b.idnoper, b.katcol9, b.netto, b.nettozreal, b.uwagi FROM oppo_budzet b WHERE b.idnoper = ? "
            "ORDER BY b.idn",
            GetMasterShell()->KeyValue().toString()};
}

TBudgetSums GetBudgetSums(const QString &event)
{
    const auto sums = SqlWork->OpenClientDataSet({"CALL crm_budowy('SUM', ?, '', '', '', '', '', '')", event});
    return {.Sales = (*sums)["sprzedaz"]->AsDecimal(),
            .Planned = (*sums)["netto"]->AsDecimal(),
            .RealCost = (*sums)["kosztrzeczywisty"]->AsDecimal()};
}
