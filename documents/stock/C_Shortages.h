#pragma once

#include "C_StockMoves.h"

// What the clerk is told when a document takes more than there is.

enum TShortageReaction { srByHand, srRevert, srReduce };

/// What a position is called, as it is stored or as it is to be saved.
struct TPositionLabel
{
    QString Symbol, Name;
    TDecimal Quantity;
};

struct TShortageRow
{
    QString Guid; // of the position
    int Lp = 0;
    TPositionLabel Old, New;
    bool OfNewValues = false;
    QString Description;
    TShortageReaction Reaction = srByHand;
    TStockFigures Left;

    const TPositionLabel &Faulty() const { return OfNewValues ? New : Old; }
};

/// One goods in one warehouse, for companies that keep to reservations.
struct TNotebookRow
{
    TPositionLabel Goods;
    int Warehouse = 0;
    TDecimal Gives, Takes;
    TStockFigures Stock;
    TDecimal MyReserve;

    /// Who realises a reservation is not held back by those of others.
    TDecimal Available() const { return MyReserve > 0 ? Stock.Quantity : Stock.Quantity - Stock.Reserved; }
    TDecimal Finally() const { return Available() + Gives - Takes; }
    bool IsShort() const { return Takes > Gives && Finally() < 0; }
};

/// "Braki lub niezgodności ilościowe towarów". True accepts the shortage where the company allows that, and otherwise
/// the reactions proposed.
bool ShowShortageDialog(const QList<TShortageRow> &report, const QList<TNotebookRow> &stock, bool mayAccept);
bool ShowNotebookDialog(const QList<TNotebookRow> &notebook);
