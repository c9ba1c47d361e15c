#include "C_Turnover.h"

#include "framework/props/IUser.h"
#include "framework/props/TSetting.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/prices/C_SeenPrices.h"
#include "masterdata/registers/C_Register.h"
#include "masterdata/stock/C_StockRights.h"

static const TSetting<bool> CorrectionsAreReversals("OPNGINFOPATH", "Obroty_korekty_to_storno", false);

// Who sees what

bool SeesTurnoverOfPurchases()
{
    return !User || User->HasRight("Kartoteka_obrotow_zakupy_widoczne");
}

/// Goods that have no card any more are anybody's.
static TSqlText GroupsOfUser(const QString &document, const QString &goods)
{
    return "(" + TSqlText::Name(goods + ".GUID") + " IS NULL OR " + GoodsOfUser(goods) + ") AND " +
           DocumentsOfUser(document);
}

TSqlText TurnoverOfUser(const QString &position, const QString &document, const QString &goods)
{
    const TSqlText from = TSqlText::Name(position + ".zmagazynu"), to = TSqlText::Name(position + ".domagazynu");
    const TSqlText warehouses = " IN (" + TSqlText::List(WarehousesOfUser(rlView)) + ")";
    return "(" + from + warehouses + " OR " + to + warehouses + " OR " + from + " = 0 AND " + to + " = 0) AND " +
           GroupsOfUser(document, goods);
}

TSqlText OrdersOfUser(const QString &position, const QString &order, const QString &goods)
{
    return TSqlText::Name(position + ".idnmagazyn") + " IN (0, " + TSqlText::List(WarehousesOfUser(rlView)) + ") AND " +
           GroupsOfUser(order, goods);
}

TSqlText VisibleTurnover(bool withPurchases)
{
    QList<TSqlText> conditions{"NG.deleted = 0", "NOT (PO.ilosc = 0 AND PO.wartbrt = 0 AND PO.wartnet = 0)",
                               "(PO.Tymczasowa = 0 OR PO.Tymczasowa = 1 AND PO.grupa = 0 AND PO.zwrot)"};
    if (!withPurchases)
        conditions += "(NG.grupaoper = 0 OR PO.Side IN (1, 2))";
    conditions += TurnoverOfUser("PO", "NG", "TW");
    return TSqlText::Joined(conditions, " AND ");
}

TSqlText SeenValue(const TSqlText &value)
{
    return SeenAmount(value, "NG", "0");
}

// Issue and receipt

TSqlText TTurnoverSides::IsIn(const char *warehouse) const
{
    return "(" + TSqlText(warehouse) + (Warehouse > 0 ? TSqlText(" = ?)", Warehouse) : TSqlText(" <> 0)"));
}

TSqlText TTurnoverSides::IsOn(TTurnoverSide side) const
{
    return IsIn(side == tsIssue ? "PO.zmagazynu" : "PO.domagazynu");
}

TSqlText TTurnoverSides::CountsOn(TTurnoverSide side) const
{
    return IsIn(side == tsIssue ? "PO.rozchod_z" : "PO.przychod_do");
}

TSqlText TTurnoverSides::Quantity(TTurnoverSide side) const
{
    return IsOn(side) + " * ABS(PO.ilosc)";
}

TSqlText TTurnoverSides::Value(TTurnoverSide side, const char *column) const
{
    return SeenValue(CountsOn(side) + " * PO.znak * PO." + column);
}

TSqlText TTurnoverSides::Price(TTurnoverSide side) const
{
    return SeenValue(CountsOn(side) + " * PO.cenanet");
}

TSqlText TTurnoverSides::StockValue(TTurnoverSide side) const
{
    return SeenValue(CorrectionsAreReversals() ? CountsOn(side) + " * PO.koszt" : IsOn(side) + " * ABS(PO.wartmag)");
}

TSqlText ProfitOfTurnover()
{
    return SeenValue("PO.zysk");
}

// Categories

namespace {

constexpr int CategoriesOfOneType = PositionCategories / 2;

int TypeOfPositionCategory(int column)
{
    return column < CategoriesOfOneType ? cctContractors : cctGoods;
}

QString PositionCategoryField(int column)
{
    return QString("kat%1").arg(column);
}

TSqlText PositionCategoryValues(int column)
{
    return CategoryValuesOf(TypeOfPositionCategory(column), column % CategoriesOfOneType);
}

} // namespace

QString PositionCategoryLabel(int column)
{
    return QString("Kategoria kolumnowa %1").arg(column % CategoriesOfOneType + 1) +
           (column < CategoriesOfOneType ? "" : "T");
}

QString PositionCategoryName(int column)
{
    return DSlownPierw->GetCatColName(TypeOfPositionCategory(column), column % CategoriesOfOneType);
}

TSqlText PositionCategorySQL(int column)
{
    return "(SELECT valuex" + PositionCategoryValues(column) +
           " AND klucz = " + TSqlText::Name("PO." + PositionCategoryField(column)) + " ORDER BY rok DESC LIMIT 1)";
}

void AddPositionCategoryFilters(TFilterCollection &filters)
{
    for (int column = 0; column < PositionCategories; ++column)
        filters.Define({NumberFilter("PO." + PositionCategoryField(column), PositionCategoryLabel(column),
                                     "SELECT klucz AS idn, valuex AS nazwa" + PositionCategoryValues(column) +
                                         " ORDER BY valuex")});
}

void NamePositionCategoryFilters(TFilterCollection &filters)
{
    for (int column = 0; column < PositionCategories; ++column) {
        TFilterItem &filter = *filters.FindByField(PositionCategoryField(column));
        filter.DisplayLabel = PositionCategoryName(column);
        filter.Visible = !filter.DisplayLabel.isEmpty();
        filter.Active = filter.Active && filter.Visible;
    }
}
