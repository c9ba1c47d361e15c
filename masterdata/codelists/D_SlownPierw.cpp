#include "D_SlownPierw.h"

#include <QVariantList>

#include "framework/data/TLookupSql.h"
#include "framework/filters/TFilterConteners.h"
#include "masterdata/AccountingYear.h"

TModule<TDSlownPierw> DSlownPierw{ssModules};

TDSlownPierw::TDSlownPierw()
{
    KatColsName.SetupShell(kmList, {}, "GUID");
    KatColsName.DefaultSQL =
        "SELECT GUID, Typ, ColNr, Nazwa FROM slowniki_pierwotne_def WHERE Unvisible = 0 AND IsCatCol = 1";
    CatCol.SetupShell(kmList, {}, {});
    CatCol.DefaultSQL = TSqlText("SELECT typ, colnr, klucz, valuex, descr, nieaktywna FROM katcols WHERE rok IN (0, ?)",
                                 AccountingYear());
}

QString TDSlownPierw::GetCatColName(int type, int column)
{
    KatColsName.OpenIfClosed();
    return KatColsName.GetDataSet()->Lookup("Typ;ColNr", QVariantList{type, column}, "Nazwa").toString();
}

TLookupList TDSlownPierw::CatColValues(int type, int column)
{
    CatCol.OpenIfClosed();
    TClientDataSetBrowseShell *&values = FColumns[{type, column}];
    if (!values) {
        auto *const rows = new TClientDataSet(this);
        rows->SetFilter(TSqlText("typ = ? AND colnr = ? AND nieaktywna = 0", type, column + 1).ToString());
        rows->SetFiltered(true);
        rows->SetIndexFieldNames("valuex");
        values = new TClientDataSetBrowseShell(this);
        values->SetupShell(rows);
        values->SetCloneSource(&CatCol);
    }
    TLookupList list{values->GetDataSet(), "klucz", "valuex;descr"};
    list.TextOf = [this, type, column](const QVariant &key) { // one no longer offered, or none
        return key.toInt() <= 0
                   ? QString()
                   : CatCol.GetDataSet()->Lookup("typ;colnr;klucz", QVariantList{type, column + 1, key}, "valuex").toString();
    };
    return list;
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
    if (KatColsName.IsActive())
        KatColsName.CloseReopenKeepPosition();
    if (CatCol.IsActive())
        CatCol.CloseReopenKeepPosition();
    RefreshLookups();
    TPlaces::Broadcast(CATCOLCHANGED);
}
