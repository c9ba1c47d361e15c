#include "D_SlownPierw.h"

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/TLookupSql.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/props/JPlaces.h"
#include "masterdata/AccountingYear.h"

TModule<TDSlownPierw> DSlownPierw{ssModules};

QString TDSlownPierw::GetCatColName(int type, int column)
{
    static const TLookupSql names("SELECT CONCAT(Typ, '|', ColNr) AS kolumna, Nazwa "
                                  "FROM slowniki_pierwotne_def "
                                  "WHERE Unvisible = 0 AND IsCatCol = 1",
                                  "kolumna", "Nazwa");
    return LookupText(names, QString("%1|%2").arg(type).arg(column));
}

TLookupList TDSlownPierw::CatColValues(int type, int column)
{
    return TLookupSql(
        {"SELECT klucz, valuex, descr FROM katcols WHERE typ = ? AND colnr = ? AND klucz > 0 ORDER BY rok DESC, valuex",
         type, column + 1},
        "klucz", "valuex;descr", {"nieaktywna = 0 AND rok IN (0, ?)", AccountingYear()});
}

void TDSlownPierw::ApplyCatColCaptions(TFilterConteners &filters, int type, int firstFilter)
{
    constexpr int columnsOfRecords = 5;
    for (int column = 0; column < columnsOfRecords; ++column) {
        TFilterItem *const filter = filters.Filters.FindByField(QString("katcol%1").arg(firstFilter + column));
        if (!filter)
            continue;
        filter->DisplayLabel = GetCatColName(type, column);
        filter->Visible = !filter->DisplayLabel.isEmpty();
        filter->Active = filter->Active && filter->Visible;
    }
}

void TDSlownPierw::NotifyChanged()
{
    RefreshLookups();
    TPlaces::Broadcast(CATCOLCHANGED);
}
