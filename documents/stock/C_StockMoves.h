#pragma once

#include <QMap>

#include "documents/kinds/C_DocKinds.h"
#include "platform/data/TDecimal.h"

// What a change of positions does to stock, to the deliveries that they name and to the orders that they realise.

struct TStockKey
{
    QString Goods;
    int Warehouse = 0;

    bool operator==(const TStockKey &) const = default;
    bool operator<(const TStockKey &other) const
    {
        return std::tie(Goods, Warehouse) < std::tie(other.Goods, other.Warehouse);
    }
};

/// Of one goods in one warehouse, or their differences.
struct TStockFigures
{
    TDecimal Quantity;
    TDecimal Ordered; // expected from suppliers
    TDecimal Owed;    // to customers
    TDecimal Reserved;

    bool operator==(const TStockFigures &) const = default;
};
using TStock = QMap<TStockKey, TStockFigures>;

/// A position of a trade or warehouse document.
struct TStockPosition
{
    QString Goods = {};
    TStockDir Direction = sdNone; // of its own kind
    int From = 0, To = 0;
    TDecimal Quantity = {}; // its sign plays no part
    QString Delivery = {}, OrderPosition = {};
    bool Service = false, Provisional = false;

    bool operator==(const TStockPosition &) const = default;
};

/// A position as it is stored and as it is to be saved.
struct TPositionChange
{
    std::optional<TStockPosition> Old, New;
};

struct TOrderPosition
{
    int Kind = 0;
    TStockKey Key = {};            // no goods for a service
    TStockDir Direction = sdIssue; // of what realises it
    TDecimal Quantity = {}, Realised = {};
    bool Reserves = false, Standing = false, Provisional = false;
};
using TOrderPositions = QMap<QString, TOrderPosition>;

/// A quantity that a change puts into a warehouse, or below 0 takes out of it.
struct TStockMove
{
    TStockKey Key;
    TDecimal Quantity;
    int Change = 0;   // its index
    bool New = false; // comes from the new values; otherwise it undoes the old ones
};

struct TStockMoves
{
    QList<TStockMove> Moves;
    TStock Stock;                     // differences
    QMap<QString, TDecimal> Issued;   // differences by delivery
    QMap<QString, TDecimal> Realised; // differences by order position
};

TStockMoves ComputeDocumentMoves(const QList<TPositionChange> &changes, const TOrderPositions &orders,
                                 bool isCorrection);

/// An order position holds what is still open of it as ordered, owed or reserved. Adds what its change makes of that.
void AddOrderMoves(TStock &differences, const TOrderPosition &before, const TOrderPosition &after);

/// A taking that leaves less than nothing.
struct TShortage
{
    TStockMove Move;
    TStockFigures Left;
};
/// What a document gives to a warehouse is there before it takes anything. Stock that was short before and does not
/// fall is no shortage of this document.
QList<TShortage> FindShortages(const TStockMoves &moves, const TStock &stock);

/// The quantity to which an issue shrinks when it has left this much (below 0) in the warehouse.
TDecimal QuantityWithoutShortage(const TDecimal &quantity, const TDecimal &left);
