#include "C_Turnover.h"

#include "documents/guards/C_SeenPrices.h"
#include "framework/props/IUser.h"
#include "masterdata/codelists/D_SlownPierw.h"
#include "masterdata/registers/C_Register.h"
#include "masterdata/stock/C_StockRights.h"

static const TSetting<bool> CorrectionsAreReversals("OPNGINFOPATH", "Obroty_korekty_to_storno", false);

// Who sees what

bool SeesTurnoverOfPurchases()
{
    return !User || User->HasRight("Kartoteka_obrotow_zakupy_widoczne");
}

bool SeesProfitOfTurnover()
{
    return HasRights(TurnoverProfitRights);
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
                               "(PO.Tymczasowa = 0 OR PO.Tymczasowa = 1 AND PO.rodzaj IN (3, 4, 85, 90))"};
    if (!withPurchases)
        conditions += "(NG.grupaoper = 0 OR PO.rodzaj IN (9, 10, 11, 70))";
    conditions += TurnoverOfUser("PO", "NG", "TW");
    return TSqlText::Joined(conditions, " AND ");
}

TSqlText SeenValue(const TSqlText &value)
{
    return SeenAmount(value, "NG", "0");
}

// Issue and receipt

static TTurnoverSide OtherSide(TTurnoverSide side)
{
    return side == tsIssue ? tsReceipt : tsIssue;
}

TSqlText TTurnoverSides::IsOn(TTurnoverSide side) const
{
    return (side == tsIssue ? "(PO.zmagazynu" : "(PO.domagazynu") +
           (Warehouse > 0 ? TSqlText(" = ?)", Warehouse) : TSqlText(" <> 0)"));
}

TSqlText TTurnoverSides::Quantity(TTurnoverSide side) const
{
    return IsOn(side) + " * ABS(PO.ilosc)";
}

/// A correction or a typed return.
static const char *const TakesBack = "(PO.guidkorpo <> '' OR PO.rodzaj IN (16, 17, 70))";

TSqlText TTurnoverSides::Value(TTurnoverSide side, const char *column) const
{
    return SeenValue("IF(" + TSqlText(TakesBack) + " AND PO.wartnet < 0, " + IsOn(OtherSide(side)) + ", " + IsOn(side) +
                     ") * (PO.Tymczasowa = 0) * PO." + column + (side == tsReceipt ? " * (PO.rodzaj <> 70)" : ""));
}

TSqlText TTurnoverSides::Price(TTurnoverSide side) const
{
    return SeenValue("IF(" + TSqlText(TakesBack) + ", " + IsOn(OtherSide(side)) + ", " + IsOn(side) + ") * PO.cenanet");
}

TSqlText TTurnoverSides::StockValue(TTurnoverSide side) const
{
    if (!CorrectionsAreReversals())
        return SeenValue(IsOn(side) + " * ABS(PO.wartmag)");
    return SeenValue("IF(" + TSqlText(TakesBack) + ", -" + IsOn(OtherSide(side)) + ", " + IsOn(side) +
                     ") * PO.wartmag");
}

TSqlText TTurnoverSides::Profit() const
{
    return SeenValue("(PO.Tymczasowa = 0) * (IF(" + IsOn(tsIssue) +
                     ", IF(PO.rodzaj IN (7, 8, 17, 65, 86) OR PO.rodzaj = 15 AND PO.wartnet < 0, -PO.wartnet, "
                     "PO.wartnet) - PO.wartmag, 0) + IF(" +
                     IsOn(tsReceipt) +
                     " AND (PO.wartnet < 0 OR PO.wartnet = 0 AND PO.rodzaj IN (3, 4, 85, 90)), "
                     "ROUND(PO.wartnet + PO.wartmag, 2), 0))");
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
