#pragma once

#include "TTimeFmtToolPersist.h"

/// Shows a measured quantity in the unit that suits its size and reads typed ones by their units: a field in metres
/// shows 1500 as "1,5 km" and takes "15 cm" as 0.15. Durations go through their own tool.
class TNumericEditCalculator
{
    Q_GADGET
    Q_PROPERTY(TMultiplyFormat MultiplyFormat MEMBER MultiplyFormat)
    Q_PROPERTY(QString DefaultCalcUnit MEMBER DefaultCalcUnit)
    Q_PROPERTY(QString DefaultCalcOutUnit MEMBER DefaultCalcOutUnit)
    Q_PROPERTY(QString DefaultCalcInUnit MEMBER DefaultCalcInUnit)
    Q_PROPERTY(bool CalcShrink MEMBER CalcShrink)
    Q_PROPERTY(bool DisplayFormatWithUnits MEMBER DisplayFormatWithUnits)
    Q_PROPERTY(TTimeFmtToolPersist DurationTool MEMBER DurationTool)
public:
    enum TMultiplyFormat { mfNone, mfDuration, mfMetr, mfMetr2, mfMetr3, mfWeight, mfVolume, mfSpeed };
    Q_ENUM(TMultiplyFormat)

    TMultiplyFormat MultiplyFormat = mfNone; // what is measured
    // Names of units. An empty or unknown one means the one before, the first the kind's own (m, m2, m3, kg, l, m/s).
    QString DefaultCalcUnit;    // what the value counts
    QString DefaultCalcOutUnit; // in which it is shown
    QString DefaultCalcInUnit;  // what a typed number without a unit counts
    bool CalcShrink = true;     // small and large quantities are shown in other units than DefaultCalcOutUnit
    bool DisplayFormatWithUnits = true;
    TTimeFmtToolPersist DurationTool;

    /// As shown (nothing for 0), or as the editor begins with it: ungrouped and with all places.
    QString ValueToText(const TDecimal &value, bool display = true) const;
    /// Nothing when the text is no quantity of this kind; an empty one is 0.
    std::optional<TDecimal> TextToValue(const QString &text) const;

    /// From one unit of a kind to another; nothing when either is unknown.
    static std::optional<TDecimal> Convert(TMultiplyFormat kind, const TDecimal &value, const QString &from,
                                           const QString &to);

    bool operator==(const TNumericEditCalculator &) const = default;

private:
    QString ShownUnit(const TDecimal &value, const QString &unit) const;
};

// Quantities on drawings and cards, given in metres, square and cubic metres; 0 is an empty text.

/// In the unit that suits: "1,5 km", "2,5 m" or "250 cm". A unit other than "m" or none is kept.
QString FormatLengthWithUnit(const QString &unit, const TDecimal &metres);
QString FormatAreaM2(const TDecimal &squareMetres);
/// In m3, dm3 or cm3.
QString FormatVolume(const TDecimal &cubicMetres);
/// A typed length in metres, the given unit standing for a missing one. Nothing when the text is no length.
std::optional<TDecimal> ParseLengthText(const QString &text, const QString &unit);
