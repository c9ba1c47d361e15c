#pragma once

#include <QDateTime>
#include <QList>
#include <QString>

class TDecimal;

// Polish date texts

/// "5 maja 2010", "poniedziałek 5 maja 2010 (14:30)".
QString FormatDatePolish(QDate date, bool withWeekday = false);
QString FormatDatePolish(const QDateTime &moment, bool withWeekday, bool withTime);
/// "pon. 5 maja 2010 godz. 14:30", or with the whole name of the day.
QString FormatDatePolishShort(const QDateTime &moment, bool longWeekday, bool withTime);
/// "5 maja 2010" for one day, else "Od 5 maja 2010 do 8 maja 2010", on two lines when asked.
QString FormatDateRange(QDate from, QDate to, bool twoLines = false);

// Periods

struct TDateRange
{
    QDate From, To;
    bool operator==(const TDateRange &) const = default;
};

/// Month 0 is the whole year, -1 the current month.
TDateRange MonthRange(int month, int year);
/// Quarters 1 to 4; any other is the whole year.
TDateRange QuarterRange(int quarter, int year);
TDateRange YearRange(int year);
int QuarterOf(QDate date);

/// A line of a list to choose from, with the number it stands for.
struct TNumberedText
{
    QString Text;
    int Number;
};

/// "(Brak)" with 0, then the years around the given one as "rok 2010" or "2010".
QList<TNumberedText> FillYearList(int yearsBefore, int yearsAfter, bool withWord, int year);
/// "-" with 0, then "styczeń" to "grudzień".
QList<TNumberedText> FillMonthList();
/// "I     sty - mar" and so on.
QList<TNumberedText> FillQuarterList();

// Calendar and working time

QDate EasterSunday(int year);
/// The end of work that begins at start and goes on for so many hours, done in days of hoursPerDay hours: every full
/// day of work takes a calendar day, the rest is added to the hour.
QDateTime AddWorkHours(const QDateTime &start, const TDecimal &hours, int hoursPerDay);
/// Hours between two moments, exact to the minute.
TDecimal HoursBetween(const QDateTime &from, const QDateTime &to);
