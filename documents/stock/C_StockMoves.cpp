#include "C_StockMoves.h"

namespace {

/// Adds up the sides of positions: each is what leaves one warehouse or enters one.
struct TMoveCollector
{
    const TOrderPositions &Orders;
    bool IsCorrection;
    TStockMoves Result = {};

    void Add(const TStockPosition &position, int change, bool isNew)
    {
        const TDecimal quantity = isNew ? position.Quantity.Abs() : -position.Quantity.Abs();
        if (quantity.IsZero() || position.Direction > sdIssue)
            return;
        // A receipt names the issue that it returns, but a correction still names the delivery of what it corrects.
        if (!position.Delivery.isEmpty())
            Result.Issued[position.Delivery] += IsCorrection && position.Direction == sdReceipt ? -quantity : quantity;
        if (position.Provisional)
            return;
        if (position.Direction != sdReceipt)
            AddSide(position, {{position.Goods, position.From}, -quantity, change, isNew});
        if (position.Direction != sdIssue)
            AddSide(position, {{position.Goods, position.To}, quantity, change, isNew});
    }

    void AddSide(const TStockPosition &position, const TStockMove &move)
    {
        if (!position.Service && !move.Key.Goods.isEmpty() && move.Key.Warehouse != 0) {
            Result.Moves += move;
            Result.Stock[move.Key].Quantity += move.Quantity;
        }
        const auto order = Orders.constFind(position.OrderPosition);
        if (order == Orders.cend() ||
            (order->Kind == dkZamowienieWewnetrzne && order->Key.Warehouse != move.Key.Warehouse))
            return;
        // All of it, also what goes beyond the order: its quantity may change before this position does.
        if (!order->Standing)
            Result.Realised[order.key()] += order->Direction == sdIssue ? -move.Quantity : move.Quantity;
    }
};

void HoldOpenPart(TStock &differences, const TOrderPosition &order, int sign)
{
    if (order.Provisional || order.Key.Goods.isEmpty() || order.Key.Warehouse < 1)
        return;
    const TDecimal open = std::max(order.Quantity - order.Realised, TDecimal()) * sign;
    TStockFigures &figures = differences[order.Key];
    (order.Direction == sdIssue ? figures.Owed : figures.Ordered) += open;
    if (order.Reserves)
        figures.Reserved += open;
}

} // namespace

TStockMoves ComputeDocumentMoves(const QList<TPositionChange> &changes, const TOrderPositions &orders,
                                 bool isCorrection)
{
    TMoveCollector collector{orders, isCorrection};
    for (int i = 0; i < changes.size(); ++i) {
        const auto &[before, after] = changes[i];
        if (before == after)
            continue;
        if (before)
            collector.Add(*before, i, false);
        if (after)
            collector.Add(*after, i, true);
    }
    TStockMoves &moves = collector.Result;
    for (const auto &[guid, realised] : moves.Realised.asKeyValueRange()) {
        TOrderPosition after = orders[guid];
        after.Realised += realised;
        AddOrderMoves(moves.Stock, orders[guid], after);
    }
    return moves;
}

void AddOrderMoves(TStock &differences, const TOrderPosition &before, const TOrderPosition &after)
{
    HoldOpenPart(differences, before, -1);
    HoldOpenPart(differences, after, 1);
}

QList<TShortage> FindShortages(const TStockMoves &moves, const TStock &stock)
{
    TStock left = stock;
    for (const TStockMove &move : moves.Moves)
        if (move.Quantity > 0)
            left[move.Key].Quantity += move.Quantity;
    QList<TShortage> shortages;
    for (const TStockMove &move : moves.Moves) {
        const TStockFigures difference = moves.Stock[move.Key];
        if (move.Quantity > 0 || difference.Quantity >= 0)
            continue;
        TStockFigures &figures = left[move.Key];
        figures.Quantity += move.Quantity;
        figures.Reserved = stock[move.Key].Reserved + difference.Reserved;
        if (figures.Quantity < 0)
            shortages += {move, figures};
    }
    return shortages;
}

TDecimal QuantityWithoutShortage(const TDecimal &quantity, const TDecimal &left)
{
    return std::max(quantity.Abs() + left, TDecimal()) * quantity.Sign();
}
