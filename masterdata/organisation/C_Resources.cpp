#include "C_Resources.h"

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "shell/places/SysIds.h"

const QList<TResourceSource> ResourceSources{{"HR", "osoby", siHR},
                                             {"M", "TowrNg", siTowary},
                                             {"MD", "TowrNg", siProdRobociznaMedia},
                                             {"W", "TowrNg", siProdRobociznaMedia},
                                             {"PL", "erp_area_nodes", siErp_Area_Nodes}};

void SetReserved(const QString &table, const QVariantList &keys, bool flag, const QString &kind)
{
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL("UPDATE " + TSqlText::Name(table) + TSqlText(" SET isRes = ? WHERE GUID IN (?)", int(flag), keys));
    if (flag && !kind.isEmpty())
        SqlWork->ExecSQL({"UPDATE erp_resources SET Res_Type = ? WHERE GUID IN (?)", kind, keys});
    save.Commit();
    QSet<int> places{siResources};
    for (const TResourceSource &source : ResourceSources)
        if (table == source.Table)
            places += source.Place;
    for (const int place : std::as_const(places))
        TPlaces::Broadcast(RECORDSCHANGED, place, keys);
}
