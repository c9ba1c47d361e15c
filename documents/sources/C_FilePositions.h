#pragma once

#include <QStringList>

#include "platform/data/TDecimal.h"

class TShlOperacje;

/// A position that somebody else has written down: a supplier in a file, a warehouseman with a terminal.
struct TFilePosition
{
    int Line = 0;
    QString Code;
    TDecimal Quantity = 1, Price, Net, Gross; // 0: not said
    QString Goods;                            // their key, once they are found
    bool IsAmbiguous = false;                 // several goods are called so
};

// Both refuse the whole text when a line cannot be read, and name all such lines.

/// "symbol;quantity;net price;net value;gross value"; what is missing at the end is not said.
QList<TFilePosition> ParsePositions(const QString &text);
/// A barcode and a quantity. Without a separator the barcode has 13 characters, and zeros before it do not count.
QList<TFilePosition> ParseReadings(const QString &text, const QString &separator);

/// What the file calls the goods.
enum TFileSymbol { fsOwn, fsSupplier, fsProducer, fsOffer, fsBarcode };
/// Whatever they are called by, the barcode serves too. A part of one is enough for a terminal's reading, as long as no
/// other goods have it. The contractor is the one whose offers are meant.
void FindGoodsOf(QList<TFilePosition> &positions, TFileSymbol symbol, const QString &contractor = {});

/// Positions whose goods are not known for certain are named first: the user says whether the others are wanted. The
/// lines that were added.
QList<int> AddFilePositions(const QList<TFilePosition> &found, TShlOperacje &positions);

/// The commands of the windows for positions.
void ImportPositionsFile(TShlOperacje &positions, const QString &contractor);
void ImportFromTerminal(TShlOperacje &positions);
