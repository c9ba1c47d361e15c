#pragma once

#include "C_DocKinds.h"

// Which documents and orders the user may see: those of the kinds that he has a right to, and of his access groups.

/// The groups that the register shows and the sales place makes: trade, warehouse and office documents.
inline const TDocGroups TradeDocGroups{dgSales, dgPurchases, dgWarehouse, dgOtherSales, dgOtherPurchases, dgInternal};

/// The kinds of these groups for which the user has at least that level.
QSet<int> KindsWithRight(const TDocGroups &groups, int level);
/// Such as invoices, where a statement is about them.
bool SeesKind(int kind);

// Each holds for the rows under that alias which the user may see: of "opng", "zmng" and "v_rozrachunki".
TSqlText VisibleDocuments(const QString &alias, const TDocGroups &groups = TradeDocGroups);
TSqlText VisibleOrders(const QString &alias);
TSqlText VisibleSettlements(const QString &alias);

/// The positions P of orders N that somebody still waits for: a FROM and its conditions. The operations of a sub-order
/// are never realised one by one, and wait until it is done.
TSqlText OpenOrderPositions();
