#pragma once

#include <QString>

#include <optional>

#include "platform/data/TDecimal.h"

enum TGeoFormat {
    gfNumber,            // 52.232222
    gfDegreesSpaced,     // 52° 13' 56'' N
    gfDegrees,           // 52°13'56''N
    gfDegreesAndDecimal, // 52° 13' 56'' N  (52,232222°)
    gfDegreesAndDecimalTight,
    gfDecimal, // 52,232222°
    gfFileName // 52_13_56_N
};

/// A latitude or longitude in degrees, south and west negative.
QString FormatGeoCoordinate(bool longitude, TGeoFormat format, const TDecimal &degrees);
/// Reads every format above, to a millionth of a degree; nothing when the text is no place on Earth.
std::optional<TDecimal> ParseGeoCoordinate(const QString &text, bool longitude);
