#pragma once

#include "documents/values/C_PositionValues.h"

class TDataSet;

// The currencies of an open document. A rate is the last one published before the day of sale, or of issue where that
// is earlier, in the header's table of rates; a missing one raises before anything is changed.

/// A position in another currency, worth what it was: the figure that its mode starts from is converted, prices to that
/// many places. The others are left to the calculator.
TPositionValues ConvertedPosition(TRecalcMode mode, TPositionValues position, const TDecimal &newRate, int pricePlaces);

/// Changes the currency of the document, its settlement and all its positions. Without a rate it is looked up. Prices
/// that aren't converted are of that currency now.
void ChangeCurrency(TDataSet &header, TDataSet &positions, int currency, const TDecimal &rate = 0,
                    bool converts = true);
/// The header's rate was changed: prices stay, and home values follow.
void CopyRateToPositions(const TDataSet &header, TDataSet &positions);

/// What somebody types as a rate: raises when nothing can be worth that.
void CheckRate(const QVariant &rate);
/// Asks about one that he can hardly mean. Published ones are right.
bool AcceptsTypedRate(const TDataSet &header);
/// Gives the header the rate of its currency, with the number and day of its table. Positions are not touched.
void TakePublishedRate(TDataSet &header);
/// A rate was typed: unless it is the published one, it is of the document's own day and of no table.
void NameTypedRate(TDataSet &header);
/// The rate of another document in the same currency, with its table and day. A published one follows the
/// header's own day once that changes.
void TakeRateOf(const TDataSet &other, TDataSet &header);
/// The user chooses among the published rates, beginning with the one it has; false when he did not.
bool ChoosePublishedRate(TDataSet &header);
/// The header has another currency: it gets its rate, and is settled in it too.
void HeaderCurrencyChanged(TDataSet &header);
void ChangeSettlementCurrency(TDataSet &header, int currency);
/// For documents without positions.
void ChangeDocumentAndSettlementCurrency(TDataSet &header, int currency);
