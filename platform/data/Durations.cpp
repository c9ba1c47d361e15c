#include "Durations.h"

#include "Formats.h"

namespace {

struct TDurationFormat
{
    enum TStyle { Words, Letters, Dotted };

    explicit TDurationFormat(const QString &format)
        : InMinutes(format.startsWith(u"TM")), InDays(format.startsWith(u"TD")), BareNumber(format.contains(u"#v")),
          IsNumber(format.contains(u"#n")), ZeroText(format.section(u'"', 1, 1)),
          Style(format.contains(u"#Fmt2")   ? Dotted
                : format.contains(u"#Fmt1") ? Letters
                                            : Words),
          HoursPerDay(LengthIn(format, u"#pd", 24, 8)), DaysPerWeek(LengthIn(format, u"#pw", 7, 5)),
          MinutesPerUnit(InMinutes ? 1
                         : InDays  ? HoursPerDay * 60
                                   : 60),
          MinutesAlone(InDays && !BareNumber && !IsNumber ? 60 : MinutesPerUnit)
    {
    }

    /// The length of a day or a week, which the marker makes one of work.
    static int LengthIn(QStringView format, QStringView marker, int whole, int ofWork)
    {
        const qsizetype place = format.indexOf(marker);
        if (place < 0)
            return whole;
        const QStringView said = format.mid(place + marker.size());
        const auto end = std::ranges::find_if_not(said, [](QChar figure) { return figure.isDigit(); });
        const int length = said.first(end - said.begin()).toInt();
        return length > 0 ? length : ofWork;
    }

    bool InMinutes, InDays, BareNumber, IsNumber;
    QString ZeroText;
    TStyle Style;
    int HoursPerDay, DaysPerWeek, MinutesPerUnit, MinutesAlone;
};

QString HoursText(const TDurationFormat &format, qint64 hours, int minutes)
{
    const bool letters = format.Style == TDurationFormat::Letters;
    if (const qint64 days = format.InDays ? hours / format.HoursPerDay : 0) {
        const QString text = QString::number(days) + (letters ? " d" : days == 1 ? " dzień" : " dni");
        const qint64 rest = hours % format.HoursPerDay;
        return rest || minutes ? text + ' ' + HoursText(format, rest, minutes) : text;
    }
    const QString hourWord = letters ? " h" : " godz.", minuteWord = letters ? " m" : " min.";
    if (minutes == 30 && hours)
        return QString::number(hours) + QLocale().decimalPoint() + '5' + hourWord;
    QStringList parts;
    if (hours)
        parts += QString::number(hours) + hourWord;
    if (minutes)
        parts += QString::number(minutes) + minuteWord;
    return parts.join(' ');
}

QString DottedText(const TDurationFormat &format, qint64 hours, int minutes)
{
    const QString text = QStringLiteral("%1.%2").arg(hours / format.HoursPerDay).arg(hours % format.HoursPerDay);
    return minutes ? text + QStringLiteral(":%1").arg(minutes, 2, 10, QChar('0')) : text;
}

/// "2.3" or "2.3:15" in minutes.
std::optional<TDecimal> ParseDotted(const QString &text, int hoursPerDay)
{
    static const QRegularExpression pattern(QStringLiteral(R"(^(\d+)\.(\d+)(?::(\d\d))?$)"));
    const auto found = pattern.match(text);
    if (!found.hasMatch())
        return std::nullopt;
    const qint64 hours = found.capturedView(1).toLongLong() * hoursPerDay + found.capturedView(2).toLongLong();
    return TDecimal(hours * 60 + found.capturedView(3).toInt());
}

/// "1:30" or, where the separator is asked for, "1,30" in minutes.
std::optional<TDecimal> ParseClock(const QString &text, QChar separator)
{
    static const QRegularExpression pattern(QStringLiteral(R"(^(\d[\d\s]*)([:,.])(\d*)$)"));
    const auto found = pattern.match(text);
    if (!found.hasMatch() || found.capturedView(2) != separator)
        return std::nullopt;
    const auto hours = ParseNumber(found.captured(1));
    if (separator == u':' && found.capturedView(3).toInt() > 59) // 3,75 or 3:45
        return std::nullopt;
    return hours ? std::optional(*hours * 60 + found.capturedView(3).toInt()) : std::nullopt;
}

std::optional<TDecimal> ParseMinutes(const QString &text, const TDurationFormat &format)
{
    if (format.Style == TDurationFormat::Dotted)
        if (const auto minutes = ParseDotted(text, format.HoursPerDay))
            return minutes;
    if (const auto minutes = ParseClock(text, ':'))
        return minutes;
    if (format.InMinutes)
        if (const auto minutes = ParseClock(text, ','))
            return minutes;
    const auto parts = ReadDurationParts(text);
    if (!parts)
        return std::nullopt;
    const TDecimal minutes = parts->InSeconds(format.HoursPerDay, format.DaysPerWeek).DividedBy(60, 6);
    return minutes + parts->Bare * format.MinutesAlone;
}

} // namespace

bool IsDurationFormat(QStringView format)
{
    return format.startsWith(u"TH") || format.startsWith(u"TM") || format.startsWith(u"TD") ||
           format.startsWith(u"#Fmt");
}

QString FormatDurationText(const QString &format, const TDecimal &value, bool display)
{
    const TDurationFormat how(format);
    if (how.IsNumber)
        return FormatNumber(QStringLiteral("#,##0.##"), value);
    if (!display && how.BareNumber)
        return FormatNumber({}, value);
    const qint64 minutes = (value * how.MinutesPerUnit).Abs().Rounded(0).ToInt64();
    if (!minutes)
        return how.ZeroText.isEmpty() ? QStringLiteral("0") : how.ZeroText;
    const auto write = how.Style == TDurationFormat::Dotted ? DottedText : HoursText;
    const QString text = write(how, minutes / 60, int(minutes % 60));
    return value.Sign() < 0 ? '-' + text : text;
}

std::optional<TDecimal> ParseDurationText(const QString &text, const QString &format)
{
    const TDurationFormat how(format);
    QString typed = text.simplified();
    if (typed.isEmpty() || typed == how.ZeroText)
        return TDecimal();
    const bool negative = typed.startsWith('-');
    if (negative)
        typed = typed.mid(1).trimmed();
    const auto minutes = IsCode(typed) ? std::nullopt : ParseMinutes(typed, how);
    if (!minutes)
        return std::nullopt;
    const TDecimal value = minutes->DividedBy(how.MinutesPerUnit, how.InDays ? 6 : 4);
    return negative ? -value : value;
}

std::optional<TDurationParts> ReadDurationParts(const QString &text)
{
    static const QString number = QStringLiteral(R"(\s*+(\d[\d\s]*+(?:[.,]\d++)?+|[.,]\d++)\s*+)");
    static const QString unit = QStringLiteral(R"((?:([wtdhgms])\p{L}*+\.?+)?+)");
    static const QRegularExpression part(number + unit, QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression whole("^(?:" + number + unit + ")+\\s*$",
                                          QRegularExpression::CaseInsensitiveOption);
    static const QString units = QStringLiteral("wdhms");
    if (!whole.match(text).hasMatch())
        return std::nullopt;
    TDurationParts parts;
    TDecimal *const values[] = {&parts.Weeks, &parts.Days, &parts.Hours, &parts.Minutes, &parts.Seconds};
    qsizetype last = -1;
    for (auto found = part.globalMatch(text); found.hasNext();) {
        const auto one = found.next();
        const auto value = ParseNumber(one.captured(1));
        const QString letter = one.captured(2).toLower().replace('g', 'h').replace('t', 'w');
        const bool isAlone = letter.isEmpty() && last < 0;
        last = letter.isEmpty() ? last + 1 : units.indexOf(letter);
        if (!value || last >= units.size() || (isAlone && found.hasNext()))
            return std::nullopt;
        (isAlone ? parts.Bare : *values[last]) += *value;
    }
    return parts;
}

QString FormatHoursMinutes(const TDecimal &minutes)
{
    const qint64 whole = minutes.Rounded(0).ToInt64();
    return FormatNumber("#,##0.00", TDecimal(whole / 60) + TDecimal::FromUnits(whole % 60, 2));
}

std::optional<TDecimal> ParseHoursMinutes(const QString &text)
{
    const QString typed = text.simplified();
    if (typed.startsWith('-')) {
        const auto minutes = ParseHoursMinutes(typed.mid(1));
        return minutes ? std::optional(-*minutes) : std::nullopt;
    }
    if (const auto minutes = ParseClock(typed, ','))
        return minutes;
    const auto hours = ParseNumber(typed);
    return hours && hours->Scale() == 0 ? std::optional(*hours * 60) : std::nullopt;
}

QStringList DurationPickList()
{
    static const QString format = QStringLiteral("TM");
    QStringList list;
    for (const int minutes : {10, 15, 20, 30, 40, 45, 50})
        list += FormatDurationText(format, minutes);
    for (int halfHours = 2; halfHours <= 16; ++halfHours)
        list += FormatDurationText(format, halfHours * 30);
    for (int days = 2; days <= 30; ++days)
        list += FormatDurationText(format, days * 8 * 60);
    return list;
}
