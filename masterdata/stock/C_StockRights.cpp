#include "C_StockRights.h"

#include "framework/data/Columns.h"
#include "framework/data/JDB.h"
#include "framework/data/RowKeys.h"
#include "framework/data/TFlatCDSShell.h"
#include "framework/lists/TEDBChoice.h"
#include "framework/props/TSetting.h"
#include "masterdata/dictionaries/C_Lookups.h"
#include "masterdata/dictionaries/D_Slowniki.h"
#include "platform/data/EachRow.h"
#include "shell/places/TDBPlaces.h"

static const TSetting<bool> GoodsHaveAccessGroups("OPNGINFOPATH", "UprawnieniaDoZapisow_w_towarach", true);
static const TSetting<bool> TurnoverHasAccessGroups("OPNGINFOPATH", "UprawnieniaDoZapisow_w_Obrotach", true);

TSqlText GoodsOfUser(const QString &alias)
{
    return GoodsHaveAccessGroups() ? InUsersGroups(alias) : "TRUE";
}

TSqlText DocumentsOfUser(const QString &alias)
{
    return TurnoverHasAccessGroups() ? InUsersGroups(alias) : "TRUE";
}

QVariantList WarehousesOfUser(int level)
{
    TShlMagazyny all;
    all.Reopen();
    QVariantList numbers;
    ReadEachRow(*all.GetDataSet(), [&] {
        if (std::max(all["upr_prz"]->AsInteger(), all["upr_roz"]->AsInteger()) >= level)
            numbers += all["IdnMagazynu"]->AsInteger();
    });
    return numbers;
}

bool ChooseWarehouses(QVariantList &chosen, int level)
{
    TFlatCDSShell offered({"SELECT IdnMagazynu, symbol, Opis FROM Magazyny WHERE IdnMagazynu IN (?) ORDER BY 1",
                           QVariantList{QVariant(WarehousesOfUser(level))}});
    offered.KeyFieldName = "IdnMagazynu";
    offered.FieldDefs() = {Col("IdnMagazynu", "Nr", 4), Col("symbol", "Symbol", 10), Col("Opis", "Magazyn", 34)};
    offered.Reopen();
    if (chosen.isEmpty())
        offered.CheckAll();
    for (const QVariant &warehouse : std::as_const(chosen))
        if (offered.LocateKey(warehouse))
            offered.CheckCurrent();
    offered.First();
    if (!EDBChoiceExecuteChecked("Wybierz magazyny", offered))
        return false;
    const QVariantList ticked = CheckedKeysOf(offered);
    if (ticked.isEmpty())
        DBScreenApp->ShowMessage("Nie wybrano magazynu!");
    else
        chosen = ticked;
    return !ticked.isEmpty();
}

bool ChooseWarehouse(QVariant &warehouse, const QString &caption, int level)
{
    if (!TPlaces::Place(siMagazyny)->Choose(warehouse, caption))
        return false;
    if (WarehousesOfUser(level).contains(warehouse.toInt()))
        return true;
    DBScreenApp->ShowError(
        QString("Brak uprawnienia do magazynu \"%1\"").arg(DSlowniki->ShlMagazyny.GetWarehouseName(warehouse.toInt())));
    return false;
}
