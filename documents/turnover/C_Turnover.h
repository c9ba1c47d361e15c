#pragma once

#include "framework/filters/TFilterItem.h"

// What statements of turnover have in common. Their SELECTs know a position as PO, the document that it was written in
// as NG and its goods as TW. An invoice that takes a position over has none of its own, so it counts once. Which side
// of turnover it belongs to, and what it earns, says the server's view v_obroty; what was sold, and in which document
// the customer pays it, v_sprzedaz_pozycje.

inline constexpr char TurnoverTables[] =
    "v_obroty PO JOIN opng NG ON NG.GUID = PO.idnoper LEFT JOIN TowrNg TW ON TW.GUID = PO.idntowr";

/// What the user's rights leave: positions in his warehouses, or in none, and goods and documents of his groups. By the
/// aliases of position, document and goods.
TSqlText TurnoverOfUser(const QString &position, const QString &document, const QString &goods);
/// What the user's rights leave of the positions of orders.
TSqlText OrdersOfUser(const QString &position, const QString &order, const QString &goods);
/// Holds for the positions that have something to say, and that the user may see. Of provisional ones only the
/// corrections of sales are among them; they count in no sum but their own.
bool SeesTurnoverOfPurchases();
TSqlText VisibleTurnover(bool withPurchases = SeesTurnoverOfPurchases());
/// Who may not know what goods cost gets 0 on all but documents for customers.
TSqlText SeenValue(const TSqlText &value);

enum TTurnoverSide { tsIssue, tsReceipt };

/// The figures of a position as issue and as receipt, for one warehouse or, with 0, for all.
struct TTurnoverSides
{
    int Warehouse = 0;

    /// 1 or 0. A transfer is on both.
    TSqlText IsOn(TTurnoverSide side) const;
    TSqlText Quantity(TTurnoverSide side) const;
    /// What is given back moves goods the other way, but is taken off the side that it comes from.
    TSqlText Value(TTurnoverSide side, const char *column) const;
    TSqlText Price(TTurnoverSide side) const;
    TSqlText StockValue(TTurnoverSide side) const;

private:
    TSqlText CountsOn(TTurnoverSide side) const;
    TSqlText IsIn(const char *warehouse) const;
};

TSqlText ProfitOfTurnover();

/// Positions have ten category columns: five of the contractor, then five of the goods.
constexpr int PositionCategories = 10;
QString PositionCategoryLabel(int column);
/// What the company calls it; empty when it does not use it.
QString PositionCategoryName(int column);
/// The name of the value that the position has there.
TSqlText PositionCategorySQL(int column);
void AddPositionCategoryFilters(TFilterCollection &filters);
/// Filters by categories get their names. Those that the company does not use are not offered.
void NamePositionCategoryFilters(TFilterCollection &filters);
