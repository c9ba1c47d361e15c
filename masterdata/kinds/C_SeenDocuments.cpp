#include "C_SeenDocuments.h"

#include "framework/props/IUser.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "shell/start/TDVerolan.h"

QSet<int> KindsWithRight(const TDocGroups &groups, int level)
{
    QSet<int> kinds;
    for (const int kind : KindsOfGroups(groups))
        if (!User || DVerolan->DocumentKindLevel(kind).Level >= level)
            kinds += kind;
    return kinds;
}

bool SeesKind(int kind)
{
    return KindsWithRight(TradeDocGroups, rlView).contains(kind);
}

TSqlText VisibleDocuments(const QString &alias, const TDocGroups &groups)
{
    const QSet<int> allowed = KindsWithRight(groups, rlView);
    QVariantList kinds;
    for (const int kind : KindsOfGroups(groups))
        if (allowed.contains(kind))
            kinds += kind;
    return TSqlText::Name(alias + ".rodzaj") + " IN (" + TSqlText::List(kinds) + ") AND " +
           TSqlText::Name(alias + ".Tymczasowa") + " < 2 AND " + InUsersGroups(alias);
}

TSqlText VisibleOrders(const QString &alias)
{
    return VisibleDocuments(alias, {dgOrders});
}

TSqlText VisibleSettlements(const QString &alias)
{
    return VisibleDocuments(alias, GroupsWithSeenTotals(TradeDocGroups + TDocGroups{dgCash, dgBank, dgSettlements}));
}

TSqlText OpenOrderPositions()
{
    return "zmpo P JOIN zmng N ON N.GUID = P.idnNG AND N.wersja = P.wersja "
           "WHERE (SELECT Side FROM operdoc WHERE rodzaj = P.rodzaj) < 4 AND P.ilosc > P.zrealizowano "
           "AND N.deleted = 0 AND N.`status` <> 4 AND NOT IFNULL((SELECT C.deleted = 1 OR C.`Status` IN (3, 4, 8, 11) "
           "FROM crm_commisions C WHERE C.GUID = N.GUID AND C.Rodzaj = 12), FALSE)"; // asked for the few that are left
}
