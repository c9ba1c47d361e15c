#include "documents/stock/C_StockMoves.h"

namespace {

/// "warehouse: quantity/ordered/owed/reserved", without those that do not change.
QString ToldStock(const TStock &stock)
{
    QStringList told;
    for (const auto &[key, f] : stock.asKeyValueRange())
        if (f != TStockFigures())
            told += QString("%1%2: %3/%4/%5/%6")
                        .arg(key.Goods, QString::number(key.Warehouse), f.Quantity.ToString(), f.Ordered.ToString(),
                             f.Owed.ToString(), f.Reserved.ToString());
    return told.join(", ");
}

TStockPosition Issue(int quantity, const QString &delivery = {}, const QString &order = {})
{
    return {"A", sdIssue, 1, 0, quantity, delivery, order};
}

TStockPosition Receipt(int quantity, const QString &delivery = {}, const QString &order = {})
{
    return {"A", sdReceipt, 0, 1, quantity, delivery, order};
}

TEST(StockMoves, UndoTheOldPositionAndApplyTheNew)
{
    const std::pair<TPositionChange, const char *> cases[]{
        {{{}, Issue(3)}, "A1: -3/0/0/0"},
        {{Issue(3), {}}, "A1: 3/0/0/0"},
        {{Receipt(3), Receipt(0)}, "A1: -3/0/0/0"},
        {{Issue(2), Receipt(-1)}, "A1: 3/0/0/0"}, // a correction that changes its sign
        {{{{"A", sdTransfer, 1, 2, 5}}, {{"A", sdTransfer, 1, 3, 4}}}, "A1: 1/0/0/0, A2: -5/0/0/0, A3: 4/0/0/0"},
        {{Issue(3), {{"B", sdIssue, 1, 0, 3}}}, "A1: 3/0/0/0, B1: -3/0/0/0"},
        {{Issue(3), {{"A", sdIssue, 1, 0, 3, {}, {}, false, true}}}, "A1: 3/0/0/0"}, // made provisional
        {{{}, {{"A", sdIssue, 1, 0, 3, {}, {}, true}}}, ""},                         // a service
        {{{}, {{"A", sdNone, 0, 0, 3}}}, ""}};
    for (const auto &one : cases)
        EXPECT_EQ(ToldStock(ComputeDocumentMoves({one.first}, {}, false).Stock), one.second) << &one - cases;
}

TEST(StockMoves, CountWhatIsIssuedFromADelivery)
{
    const struct
    {
        TPositionChange Change;
        bool IsCorrection;
        int Issued;
    } cases[]{{{Issue(3, "D"), Issue(5, "D")}, false, 2},
              {{{}, {{"A", sdTransfer, 1, 2, 5, "D"}}}, false, 5},
              {{{}, {{"A", sdIssue, 1, 0, 3, "D", {}, false, true}}}, false, 3}, // provisional
              {{{}, Receipt(2, "D")}, false, 2},                                 // returned of an issue
              {{{}, Receipt(-2, "D")}, true, -2},
              {{Receipt(-2, "D"), Receipt(-3, "D")}, true, -1},
              {{Issue(2, "D"), {}}, true, -2}};
    for (const auto &one : cases)
        EXPECT_EQ(ComputeDocumentMoves({one.Change}, {}, one.IsCorrection).Issued["D"], one.Issued) << &one - cases;
}

TEST(StockMoves, ReleaseOfAnOrderNoMoreThanIsOpen)
{
    const auto ofCustomer = [](int realised) {
        return TOrderPosition{dkZamowienieOdbiorcy, {"A", 1}, sdIssue, 6, realised, true};
    };
    const struct
    {
        TOrderPosition Order;
        TPositionChange Change;
        int Realised;
        const char *Stock;
    } cases[]{
        {ofCustomer(0), {{}, Issue(10, {}, "O")}, 10, "A1: -10/0/-6/-6"},
        {ofCustomer(4), {{}, Issue(5, {}, "O")}, 5, "A1: -5/0/-2/-2"},
        {ofCustomer(9), {Issue(5, {}, "O"), {}}, -5, "A1: 5/0/2/2"},
        {{dkZamowienieDoDostawcy, {"A", 2}, sdReceipt, 6}, {{}, Receipt(4, {}, "O")}, 4, "A1: 4/0/0/0, A2: 0/-4/0/0"},
        {{dkZamowienieWewnetrzne, {"A", 2}, sdIssue, 6}, {{}, Issue(4, {}, "O")}, 0, "A1: -4/0/0/0"},
        {{dkZamowienieOdbiorcy, {"A", 1}, sdIssue, 6, 0, true, true}, {{}, Issue(9, {}, "O")}, 0, "A1: -9/0/0/0"}};
    for (const auto &one : cases) {
        const TStockMoves moves = ComputeDocumentMoves({one.Change}, {{"O", one.Order}}, false);
        EXPECT_EQ(moves.Realised["O"], one.Realised) << &one - cases;
        EXPECT_EQ(ToldStock(moves.Stock), one.Stock) << &one - cases;
    }

    TOrderPosition moved = ofCustomer(4);
    moved.Key.Warehouse = 2;
    TStock stock;
    AddOrderMoves(stock, ofCustomer(4), moved);
    EXPECT_EQ(ToldStock(stock), "A1: 0/0/-2/-2, A2: 0/0/2/2");
}

TEST(StockMoves, AreShortOnlyWhereStockFallsBelowNothing)
{
    const auto left = [](const QList<TPositionChange> &changes, int stock) {
        QList<TDecimal> left;
        for (const TShortage &shortage : FindShortages(ComputeDocumentMoves(changes, {}, false), {{{"A", 1}, {stock}}}))
            left += shortage.Left.Quantity;
        return left;
    };
    EXPECT_EQ(left({{{}, Issue(10)}, {{}, Issue(5)}}, 7), QList<TDecimal>({-3, -8}));
    EXPECT_EQ(left({{{}, Issue(10)}, {Issue(3), {}}}, 7), QList<TDecimal>());
    EXPECT_EQ(left({{Issue(5), Issue(4)}}, -3), QList<TDecimal>());
    EXPECT_EQ(left({{Receipt(5), Receipt(2)}}, 1), QList<TDecimal>({-2}));
    EXPECT_EQ(QuantityWithoutShortage(10, -3), 7);
    EXPECT_EQ(QuantityWithoutShortage(10, -12), 0);
}

} // namespace
