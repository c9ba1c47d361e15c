#include "TNumericEditCalculator.h"

#include "platform/data/Formats.h"

using TCalculator = TNumericEditCalculator;

namespace {

/// How many of a unit make one of the kind's own unit, which stands first.
struct TMeasureUnit
{
    TCalculator::TMultiplyFormat Kind;
    QString Name;
    TDecimal PerOwn;
};

const std::vector<TMeasureUnit> &MeasureUnits()
{
    static const std::vector<TMeasureUnit> units = [] {
        static const struct
        {
            TCalculator::TMultiplyFormat Kind;
            const char *Units;
        } table[] = {
            {TCalculator::mfMetr, "m 1|km 0.001|dm 10|cm 100|mm 1000|mim 1000000|nm 1000000000|cal 39.37007874015748|"
                                  "in 39.37007874015748|ft 3.280839895013123"},
            {TCalculator::mfMetr2, "m2 1|ar 0.01|har 0.0001|km2 0.000001|dm2 100|cm2 10000|mm2 1000000"},
            {TCalculator::mfMetr3, "m3 1|km3 0.000000001|dm3 1000|l 1000|cm3 1000000|mm3 1000000000"},
            {TCalculator::mfWeight, "kg 1|t 0.001|dag 100|g 1000|mg 1000000"},
            {TCalculator::mfVolume, "l 1|km3 0.000000000001|m3 0.001|cub 0.001|hl 0.01|dm3 1|cl 100|ml 1000"},
            {TCalculator::mfSpeed, "m/s 1|m/h 3600|km/h 3.6|kmph 3.6|km/s 0.001|mph 2.236936292054402|"
                                   "mmph 2.236936292054402|"
                                   "fps 3.280839895013123|c 0.000000003335640952"},
        };
        std::vector<TMeasureUnit> result;
        for (const auto &kind : table)
            for (const QString &unit : QString(kind.Units).split('|'))
                result.push_back({kind.Kind, unit.section(' ', 0, 0), *TDecimal::Parse(unit.section(' ', 1))});
        return result;
    }();
    return units;
}

const TMeasureUnit *FindUnit(TCalculator::TMultiplyFormat kind, const QString &name)
{
    const auto &units = MeasureUnits();
    const auto found = std::ranges::find_if(units, [&](const TMeasureUnit &unit) {
        return unit.Kind == kind && unit.Name.compare(name, Qt::CaseInsensitive) == 0;
    });
    return found == units.end() ? nullptr : &*found;
}

QString OwnUnit(TCalculator::TMultiplyFormat kind)
{
    return std::ranges::find(MeasureUnits(), kind, &TMeasureUnit::Kind)->Name;
}

bool IsWhole(const TDecimal &value)
{
    return value == value.Truncated(0);
}

/// Which other units suit large and small quantities counted in the kind's own unit.
struct TShrinkRule
{
    TCalculator::TMultiplyFormat Kind;
    const char *Large; // above LargeFrom, when hundreds (or anything) are whole
    int LargeFrom;
    bool WholeHundreds;
    int OwnFrom;           // above, the own unit is kept
    const char *Hundredth; // below 1, when it is whole
    const char *Small;     // below 1
};

constexpr TShrinkRule ShrinkRules[] = {
    {TCalculator::mfMetr, "km", 1000, true, 5, "cm", "mm"},
    {TCalculator::mfMetr2, "km2", 1'000'000, false, 1'000'000, "dm2", "cm2"},
    {TCalculator::mfMetr3, nullptr, 0, false, 5, nullptr, "dm3"},
    {TCalculator::mfWeight, "t", 1000, true, 5, "dag", "g"},
    {TCalculator::mfVolume, "m3", 5000, true, 5, "cl", "ml"},
};

QString WithUnit(const TDecimal &value, const QString &format, const QString &unit)
{
    return value.IsZero() ? QString() : FormatNumber(format, value) + ' ' + unit;
}

} // namespace

std::optional<TDecimal> TNumericEditCalculator::Convert(TMultiplyFormat kind, const TDecimal &value,
                                                        const QString &from, const QString &to)
{
    const auto *source = FindUnit(kind, from), *target = FindUnit(kind, to);
    if (!source || !target)
        return std::nullopt;
    constexpr int places = 10;
    return (value * target->PerOwn).DividedBy(source->PerOwn, places).Trimmed();
}

/// Hours in days of work, unless somebody has said how.
static TTimeFmtToolPersist Completed(TTimeFmtToolPersist durations)
{
    if (durations == TTimeFmtToolPersist())
        durations.SetCustomFormatText(QStringLiteral("#TH;#pd;d;H.#;MM;\"(brak)\""));
    return durations;
}

/// The unit a value in the kind's own unit is shown in; the given one when no other suits better.
QString TNumericEditCalculator::ShownUnit(const TDecimal &value, const QString &unit) const
{
    const auto rule = std::ranges::find(ShrinkRules, MultiplyFormat, &TShrinkRule::Kind);
    if (rule == std::end(ShrinkRules))
        return unit;
    const TDecimal size = value.Abs();
    if (rule->Large && size > rule->LargeFrom && (!rule->WholeHundreds || IsWhole(size * TDecimal::FromUnits(1, 2))))
        return rule->Large;
    if (size > rule->OwnFrom)
        return OwnUnit(MultiplyFormat);
    if (size >= 1)
        return unit;
    return rule->Hundredth && IsWhole(size * 100) ? rule->Hundredth : rule->Small;
}

QString TNumericEditCalculator::ValueToText(const TDecimal &value, bool display) const
{
    if (MultiplyFormat == mfDuration)
        return Completed(DurationTool).ValueToText(value, display);
    if (MultiplyFormat == mfNone)
        return FormatNumber({}, value);
    const QString own = OwnUnit(MultiplyFormat);
    const QString stored = FindUnit(MultiplyFormat, DefaultCalcUnit) ? DefaultCalcUnit : own;
    QString shown = FindUnit(MultiplyFormat, DefaultCalcOutUnit) ? DefaultCalcOutUnit : stored;
    if (CalcShrink && DisplayFormatWithUnits && stored == own)
        shown = ShownUnit(value, shown);
    const TDecimal number = *Convert(MultiplyFormat, value, stored, shown);
    if (!display)
        return FormatNumber("0.##########", number) + ' ' + shown;
    const QString format = shown == u"mm" ? "#,##0.#" : "#,##0.####";
    return DisplayFormatWithUnits ? WithUnit(number, format, shown) : FormatNumber(format + ";;\"\"", number);
}

std::optional<TDecimal> TNumericEditCalculator::TextToValue(const QString &text) const
{
    if (MultiplyFormat == mfDuration)
        return Completed(DurationTool).TextToValue(text);
    const QString typed = text.simplified();
    if (typed.isEmpty())
        return TDecimal();
    if (MultiplyFormat == mfNone)
        return ParseNumber(typed);
    static const QRegularExpression pattern(QStringLiteral(R"(^([^\p{L}]+?)\s*(\p{L}[\p{L}\d/]*)?$)"));
    const auto found = pattern.match(typed);
    const auto number = ParseNumber(found.captured(1));
    if (!number)
        return std::nullopt;
    const QString stored = FindUnit(MultiplyFormat, DefaultCalcUnit) ? DefaultCalcUnit : OwnUnit(MultiplyFormat);
    if (found.hasCaptured(2))
        return Convert(MultiplyFormat, *number, found.captured(2), stored);
    return Convert(MultiplyFormat, *number, FindUnit(MultiplyFormat, DefaultCalcInUnit) ? DefaultCalcInUnit : stored,
                   stored);
}

QString FormatLengthWithUnit(const QString &unit, const TDecimal &metres)
{
    QString shown = unit;
    const TDecimal size = metres.Abs();
    if (unit.isEmpty() || unit == u"m")
        shown = size > 1000 ? "km" : size >= 3 ? "m" : IsWhole(size * 100) ? "cm" : "mm";
    else if (unit != u"km" && unit != u"cm" && unit != u"mm")
        shown = "m";
    const TDecimal value = *TCalculator::Convert(TCalculator::mfMetr, metres, "m", shown);
    return WithUnit(value, shown == u"mm" ? "#,##0.#" : "#,##0.####", shown);
}

QString FormatAreaM2(const TDecimal &squareMetres)
{
    return WithUnit(squareMetres, "#,##0.###", "m2");
}

QString FormatVolume(const TDecimal &cubicMetres)
{
    if (cubicMetres.Abs() >= 1)
        return WithUnit(cubicMetres, "#,##0.###", "m3");
    if (IsWhole(cubicMetres * 1000))
        return WithUnit(cubicMetres * 1000, "#,##0", "dm3");
    return WithUnit(cubicMetres * 1'000'000, "#,##0", "cm3");
}

std::optional<TDecimal> ParseLengthText(const QString &text, const QString &unit)
{
    TCalculator lengths;
    lengths.MultiplyFormat = TCalculator::mfMetr;
    lengths.DefaultCalcInUnit = unit;
    return lengths.TextToValue(text);
}
