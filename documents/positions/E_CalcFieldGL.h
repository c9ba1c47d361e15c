#pragma once

#include <QRect>

#include "platform/data/TDecimal.h"

class TDataSet;

/// The converters of a unit, to be chosen from and filled in above a cell (in the screen's coordinates). The one with
/// that key stands out and begins with the two quantities. True leaves the rows on the one chosen.
bool ShowCalcFieldGL(const QString &caption, const QRect &cell, TDataSet &rows, const TDecimal &quantityM,
                     const TDecimal &quantityL, const QString &guid);
