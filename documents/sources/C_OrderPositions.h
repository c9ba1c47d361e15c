#pragma once

#include <QDate>

class TDataSet;
class TINgPoCOM;

/// The prices that a document takes from the order that it realises.
enum TOrderPrices {
    opOrdered,            // and the order's rate of exchange
    opOrderedAtRateOfDay, // the price in currency, at the rate published before the document's date
    opAnew                // none: those that the goods have now
};

/// A name for goods sold by the month: "Abonament %w %RRRR". The first of each mark gives way to that date's month
/// (%w in words, %WW) or year (%RRRR, %RR).
QString FillDateMacros(QString text, QDate date);

/// Adds what is still to be realised of these order positions to an open document: "MogeZrealizowac", or "DoRealizacji"
/// where the company accepts shortages; without these columns all that is open. One that the document has already is
/// left out. An error is raised, and none of them stays then.
void CopyOrderPositions(const TDataSet &ordered, TINgPoCOM &document, TOrderPrices prices);
