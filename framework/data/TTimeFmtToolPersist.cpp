#include "TTimeFmtToolPersist.h"

#include "platform/data/Durations.h"

#include "platform/data/Formats.h"

namespace {

struct TUnitWords
{
    char Letter;
    QString Short, Long;
};

/// From the second to the week.
const TUnitWords UnitWords[] = {
    {'s', "s", " sec"}, {'m', "m", " min"}, {'h', "h", " godz"}, {'d', "d", " dn"}, {'w', "t", " ty"}};

/// The modes with a form of their own, written as custom formats.
const QString PresetUnits[] = {"",
                               "",
                               R"(d","/0;h"_"/0)",
                               R"(h","/0;mm"_"/0)",
                               R"(d"d";hh":"/0;mm":"/0;ss"_"/0)",
                               R"(d"d";hh":"/0;mm"_"/0)",
                               R"(hh":"/0;mm":"/0;ss"_"/0)",
                               R"(hh":"/0;mm"_"/0)"};

/// Items between ";" outside quotes.
QStringList FormatItems(const QString &format)
{
    static const QRegularExpression item(QStringLiteral(R"((?:"[^"]*"|[^";])+)"));
    QStringList items;
    for (auto found = item.globalMatch(format); found.hasNext();)
        items += found.next().captured().trimmed();
    return items;
}

QString UnitText(const TTimeSecCalc &format, const TUnitWords &words, const TDecimal &value)
{
    const QString numberFormat = QString(format.FmtValue).replace(QLatin1Char(words.Letter), '0', Qt::CaseInsensitive);
    const QString number = FormatNumber(numberFormat, value);
    if (format.FmtEmptyInfo.isEmpty() && number == FormatNumber(numberFormat, TDecimal()))
        return {};
    if (format.FmtUnits == u"_")
        return format.FmtPre + number;
    QString unit = !format.FmtUnits.isEmpty() ? format.FmtUnits : format.FmtLongUnits ? words.Long : words.Short;
    const bool isSeparator = unit.size() == 1 && unit.front().isPunct(); // "2,3", "08:30"
    if (!isSeparator && !unit.endsWith(' '))
        unit += ' ';
    return format.FmtPre + number + unit;
}

/// "2,3" as so many larger and smaller units, in smaller ones.
std::optional<TDecimal> ReadPoint(const QString &text, int smallerPerLarger)
{
    static const QRegularExpression pattern(QStringLiteral(R"(^(\d+)[.,]?(\d*)$)"));
    const auto found = pattern.match(text);
    if (!found.hasMatch())
        return std::nullopt;
    return TDecimal(found.capturedView(1).toLongLong() * smallerPerLarger + found.capturedView(2).toLongLong());
}

/// "2d 03:15:20" in its parts.
std::optional<TDurationParts> ReadClock(const QString &text)
{
    static const QRegularExpression pattern(QStringLiteral(R"(^(?:(\d+)\s*d\s*)?(\d+):(\d\d)(?::(\d\d))?$)"));
    const auto found = pattern.match(text);
    if (!found.hasMatch())
        return std::nullopt;
    const auto number = [&](int group) { return TDecimal(found.capturedView(group).toLongLong()); };
    return TDurationParts{.Days = number(1), .Hours = number(2), .Minutes = number(3), .Seconds = number(4)};
}

} // namespace

void TTimeFmtToolPersist::SetDisplayFormatMode(TDisplayFormatTimeMode mode)
{
    FDisplayFormatMode = mode;
    if (mode == dftCustom)
        ApplyCustomFormat();
    else if (mode != dftSettings) {
        FUnits.fill({});
        for (const QString &item : FormatItems(PresetUnits[mode]))
            ApplyUnitItem(item);
    }
}

void TTimeFmtToolPersist::SetCustomFormatText(const QString &text)
{
    FCustomFormatText = text;
    if (FDisplayFormatMode == dftCustom)
        ApplyCustomFormat();
}

void TTimeFmtToolPersist::ApplyCustomFormat()
{
    static const QRegularExpression quoted(QStringLiteral("\"[^\"]*\""));
    static const QStringList stores{"TD", "TH", "TM", "TS"}; // as TTimeUnits has them
    UseIntervalDays = UseIntervalWeeks = false;
    ZeroText.clear();
    FUnits.fill({});
    for (const QString &item : FormatItems(FCustomFormatText)) {
        const QString bare = QString(item).remove(quoted).trimmed();
        const auto store = std::ranges::find_if(stores, [&](const QString &code) { return bare.contains(code); });
        if (bare.isEmpty())
            ZeroText = item.section('"', 1, 1);
        else if (store != stores.end())
            TimeUnitsStore = TTimeUnits(store - stores.begin());
        else if (bare.contains(u"#pd"))
            UseIntervalDays = true;
        else if (bare.contains(u"#pw"))
            UseIntervalWeeks = true;
        else
            ApplyUnitItem(item);
    }
}

void TTimeFmtToolPersist::ApplyUnitItem(const QString &item)
{
    static const QRegularExpression pattern(
        QStringLiteral(R"re(^(?:"([^"]*)")?\s*([^"/]*([dhmsw])[^"/]*)(?:"([^"]*)")?\s*(?:/([01]))?$)re"),
        QRegularExpression::CaseInsensitiveOption);
    const auto found = pattern.match(item);
    if (!found.hasMatch())
        return;
    const QChar letter = found.captured(3).front();
    const auto words = std::ranges::find(UnitWords, letter.toLower().toLatin1(), &TUnitWords::Letter);
    FUnits[words - std::begin(UnitWords)] = {.Visible = true,
                                             .FmtPre = found.captured(1),
                                             .FmtValue = found.captured(2).trimmed(),
                                             .FmtUnits = found.captured(4),
                                             .FmtEmptyInfo = found.captured(5),
                                             .FmtLongUnits = letter.isUpper(),
                                             .FmtNeedFrac = found.captured(2).contains('.')};
}

qint64 TTimeFmtToolPersist::LengthOf(TUnit unit) const
{
    const int hoursPerDay = UseIntervalDays && DefaultHoursPerWorkDay > 0 ? DefaultHoursPerWorkDay : 24;
    const int daysPerWeek = UseIntervalWeeks && DefaultDaysPerWorkWeek > 0 ? DefaultDaysPerWorkWeek : 7;
    const int steps[] = {1, 60, 60, hoursPerDay, daysPerWeek};
    return std::accumulate(steps, steps + unit + 1, qint64(1), std::multiplies<>());
}

/// What is shown with a point is also typed so.
TTimeFmtToolPersist::TEditFormatTimeMode TTimeFmtToolPersist::EditMode() const
{
    if (EditFormatMode != eftDefault)
        return EditFormatMode;
    return FDisplayFormatMode == dftPointDH ? eftPointDH : FDisplayFormatMode == dftPointHM ? eftPointHM : eftDefault;
}

QString TTimeFmtToolPersist::ValueToText(const TDecimal &value, bool display) const
{
    const qint64 seconds = (value * LengthOf(UnitOf(TimeUnitsStore))).Abs().Rounded(0).ToInt64();
    if (display && !seconds)
        return ZeroText.isEmpty() ? QStringLiteral("0") : ZeroText;
    const auto point = [&](TUnit larger, TUnit smaller, int width) {
        const qint64 whole = seconds / LengthOf(larger), rest = seconds % LengthOf(larger) / LengthOf(smaller);
        return QStringLiteral("%1,%2").arg(whole).arg(rest, width, 10, QChar('0'));
    };
    const TEditFormatTimeMode mode = display ? eftDefault : EditMode();
    QString text;
    if (mode == eftOnlyDigit)
        text = FormatNumber({}, TDecimal(seconds).DividedBy(LengthOf(UnitOf(TimeUnitsDefault)), 4));
    else if (mode == eftPointDH)
        text = point(Day, Hour, 1);
    else if (mode == eftPointHM)
        text = point(Hour, Minute, 2);
    else
        text = UnitsText(seconds);
    return value.Sign() < 0 ? '-' + text : text;
}

QString TTimeFmtToolPersist::UnitsText(qint64 seconds) const
{
    const auto isVisible = [](const TTimeSecCalc &unit) { return unit.Visible; };
    const auto smallest = std::ranges::find_if(FUnits, isVisible) - FUnits.begin();
    if (smallest == UnitCount)
        return FormatNumber({}, TDecimal(seconds).DividedBy(LengthOf(UnitOf(TimeUnitsStore)), 4));
    QString text;
    for (int unit = Week; unit >= smallest; --unit) {
        if (!FUnits[unit].Visible)
            continue;
        const qint64 length = LengthOf(TUnit(unit)), rest = seconds % length;
        TDecimal shown = seconds / length;
        seconds = rest;
        if (unit == smallest && unit >= Hour)
            shown += TDecimal(rest).DividedBy(length, 4);
        else if (unit > smallest && unit <= Hour && FUnits[unit].FmtNeedFrac && rest * 2 == length) {
            shown += TDecimal::FromUnits(5, 1);
            seconds = 0;
        }
        text += UnitText(FUnits[unit], UnitWords[unit], shown);
    }
    return text.trimmed();
}

std::optional<TDecimal> TTimeFmtToolPersist::ReadSeconds(const QString &text) const
{
    const auto scaled = [&](const std::optional<TDecimal> &value, TUnit unit) {
        return value ? std::optional(*value * LengthOf(unit)) : std::nullopt;
    };
    switch (EditMode()) {
    case eftOnlyDigit:
        return scaled(ParseNumber(text), UnitOf(TimeUnitsDefault));
    case eftPointDH:
        return scaled(ReadPoint(text, int(LengthOf(Day) / LengthOf(Hour))), Hour);
    case eftPointHM:
        return scaled(ReadPoint(text, 60), Minute);
    case eftDefault:
        break;
    }
    auto parts = ReadClock(text);
    if (!parts)
        parts = ReadDurationParts(text);
    if (!parts)
        return std::nullopt;
    return parts->InSeconds(int(LengthOf(Day) / LengthOf(Hour)), int(LengthOf(Week) / LengthOf(Day))) +
           parts->Bare * LengthOf(UnitOf(TimeUnitsDefault));
}

std::optional<TDecimal> TTimeFmtToolPersist::TextToValue(const QString &text) const
{
    QString typed = text.simplified();
    if (typed.isEmpty() || typed == ZeroText)
        return TDecimal();
    const bool negative = typed.startsWith('-');
    if (negative)
        typed = typed.mid(1).trimmed();
    const auto read = ReadSeconds(typed);
    if (!read)
        return std::nullopt;
    qint64 seconds = read->Rounded(0).ToInt64();
    if (RoundTo != trtNone)
        seconds -= seconds % LengthOf(UnitOf(TTimeUnits(RoundTo - trtDay)));
    const TDecimal value = TDecimal(seconds).DividedBy(LengthOf(UnitOf(TimeUnitsStore)), 4);
    return negative ? -value : value;
}
