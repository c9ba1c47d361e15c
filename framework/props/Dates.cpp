#include "Dates.h"

#include "platform/data/Formats.h"

QString FormatDatePolish(QDate date, bool withWeekday)
{
    return FormatDatePolish(date.startOfDay(), withWeekday, false);
}

QString FormatDatePolish(const QDateTime &moment, bool withWeekday, bool withTime)
{
    QString format = QStringLiteral("d mmmm yyyy");
    if (withWeekday)
        format.prepend(u"dddd ");
    if (withTime)
        format += u" (hh:nn)";
    return FormatDateTime(format, moment);
}

QString FormatDatePolishShort(const QDateTime &moment, bool longWeekday, bool withTime)
{
    QString format = longWeekday ? QStringLiteral("dddd d mmmm yyyy") : QStringLiteral("ddd d mmmm yyyy");
    if (withTime)
        format += u" \"godz.\" hh:nn";
    return FormatDateTime(format, moment);
}

QString FormatDateRange(QDate from, QDate to, bool twoLines)
{
    if (from == to)
        return FormatDatePolish(from);
    const QString format = twoLines ? QStringLiteral("Od %1\r\ndo %2") : QStringLiteral("Od %1 do %2");
    return format.arg(FormatDatePolish(from), FormatDatePolish(to));
}

static TDateRange MonthsRange(int firstMonth, int months, int year)
{
    const QDate from(year, firstMonth, 1);
    return {from, from.addMonths(months).addDays(-1)};
}

TDateRange MonthRange(int month, int year)
{
    if (month == -1)
        month = QDate::currentDate().month();
    return month ? MonthsRange(month, 1, year) : YearRange(year);
}

TDateRange QuarterRange(int quarter, int year)
{
    return quarter >= 1 && quarter <= 4 ? MonthsRange(3 * quarter - 2, 3, year) : YearRange(year);
}

TDateRange YearRange(int year)
{
    return MonthsRange(1, 12, year);
}

int QuarterOf(QDate date)
{
    return (date.month() - 1) / 3 + 1;
}

QList<TNumberedText> FillYearList(int yearsBefore, int yearsAfter, bool withWord, int year)
{
    QList<TNumberedText> list{{QStringLiteral("(Brak)"), 0}};
    const QString format = withWord ? QStringLiteral("rok %1") : QStringLiteral("%1");
    for (int one = year - yearsBefore; one <= year + yearsAfter; ++one)
        list += {format.arg(one), one};
    return list;
}

QList<TNumberedText> FillMonthList()
{
    QList<TNumberedText> list{{QStringLiteral("-"), 0}};
    for (int month = 1; month <= 12; ++month)
        list += {QLocale().standaloneMonthName(month), month};
    return list;
}

QList<TNumberedText> FillQuarterList()
{
    static const QString numerals[] = {"I", "II", "III", "IV"};
    const auto shortName = [](int month) { return QLocale().standaloneMonthName(month, QLocale::ShortFormat); };
    QList<TNumberedText> list;
    for (int quarter = 1; quarter <= 4; ++quarter)
        list += {QStringLiteral("%1     %2 - %3")
                     .arg(numerals[quarter - 1], shortName(3 * quarter - 2), shortName(3 * quarter)),
                 quarter};
    return list;
}

QDate EasterSunday(int year)
{
    // The Gregorian rule, good for every year: the Sunday after the first full moon of spring.
    const int golden = year % 19, century = year / 100;
    const int moon = (century - century / 4 - (8 * century + 13) / 25 + 19 * golden + 15) % 30;
    const int fullMoon = moon - moon / 28 * (1 - 29 / (moon + 1) * ((21 - golden) / 11)); // days after 21 March
    const int weekday = (year + year / 4 + fullMoon + 2 - century + century / 4) % 7;
    return QDate(year, 3, 28).addDays(fullMoon - weekday);
}

QDateTime AddWorkHours(const QDateTime &start, const TDecimal &hours, int hoursPerDay)
{
    const qint64 minutes = (hours * 60).Rounded(0).ToInt64();
    const qint64 minutesPerDay = 60 * (hoursPerDay > 0 ? hoursPerDay : 24);
    return start.addDays(minutes / minutesPerDay).addSecs(minutes % minutesPerDay * 60);
}

TDecimal HoursBetween(const QDateTime &from, const QDateTime &to)
{
    return TDecimal(from.secsTo(to) / 60).DividedBy(60, 4);
}
