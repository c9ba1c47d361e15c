#pragma once

#include <QString>

#include <optional>

class TDataSet;

// Small rules of positions. "position" is the current row, which is edited and not posted; "positions" are all rows.

/// The goods leave the country with this document, or with the one that it will become.
bool GoesAbroad(const TDataSet &header);
/// The rate that a document forces on goods of another one: exports and imports carry no VAT, bills are not taxed.
std::optional<int> VatForcedByDocument(int kind, int becomesKind, int vatRegister, int idnVat);
/// The position has got its goods, and their rate.
void AdjustPositionVat(const TDataSet &header, TDataSet &position);
/// What the document becomes was changed, or it has got positions of others: whoever exports pays no VAT, and at home
/// the goods have their own rate again.
void SetZeroVatForExport(const TDataSet &header, TDataSet &positions);
/// What was to go abroad stays: goods without VAT have their own rate.
void SetHomeVat(TDataSet &positions);

/// What the clerk is warned of: the position has grown by more than its warehouse holds. Only the save refuses.
QString CheckStockAvailability(const TDataSet &position, int defaultWarehouse);
/// From its rate of duty.
void CalcDutyValue(TDataSet &position);
