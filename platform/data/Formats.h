#pragma once

#include <QDateTime>
#include <QLocale>
#include <QVariant>

#include <optional>

#include "TDecimal.h"

// Display formats as fields, columns and printouts declare them, written in the user's locale.

/// "###,##0.00", "0.00#", "#,##0.00;-#,##0.00;-" (positive; negative; zero), "0.## %", "#,##0 szt". Texts stand bare or
/// in quotes. Working time has formats of its own (Durations.h), and so do periods: "*MY*" shows 202403 as "marzec 2024
/// r.", "*QY*" and "*WY*" quarters and weeks, "*DW*" the day of the week from 1 for Sunday. "0.[00]" shows whole
/// amounts as "12,__". An empty format, and one without a place for digits such as a date's, gives the shortest text.
QString FormatNumber(const QString &format, const TDecimal &value);
QString FormatNumber(const QString &format, double value);

/// For numbers that Qt writes itself, on the axes of charts. Polish ones it groups as "1500 000"; Czech ones look as
/// Polish ones should.
inline QLocale ChartLocale()
{
    return QLocale(QLocale::Czech);
}

/// A number format's parts between ";" outside quotes.
QStringList FormatSections(const QString &format);

/// "yyyy-mm-dd", "dd.mm.yyyy hh:nn:ss", "d mmmm yyyy", "ddd", texts in quotes; "c" or an empty format is the locale's.
/// "m" right after an hour means minutes, as "n" does everywhere; "mmmmm" is the month as it stands behind a day. "w"
/// is the week and "i" its year, "e" the day of the week from Monday, "f" the day of the year.
QString FormatDateTime(const QString &format, const QDateTime &value);
QString FormatDateTime(const QString &format, QDate value);
QString FormatDateTime(const QString &format, QTime value);

/// A value by the format that suits its kind; a text in place of "%s", or as it is.
QString FormatVariant(const QString &format, const QVariant &value);

/// A number as people type it: "," or "." as the point, and the thousands apart if they like: "1 234,50", "1.234,50".
/// Nothing when the text is no number.
std::optional<TDecimal> ParseNumber(const QString &text);
/// "0018" is the number of a worker, say, and no quantity, whatever it could be read as.
bool IsCode(const QString &text);
/// The number alone in a text with the unit of another one: "7 %" where "5,00 %" stood.
QString WithoutUnit(const QString &sample, const QString &text);
/// A date, time or both as people type them, in the locale's or ISO order ("2026-12-26", "26.12.2026", "26.12",
/// "14:30"), with the comma of the numeric keypad too. Nothing when the text is no such thing. Without a year the day
/// nearest to another one is meant.
std::optional<QDate> ParseDate(const QString &text, QDate near = QDate::currentDate());
/// A day that is planned: one without a year is in the coming months, and in January anywhere in the new year, but
/// never before what it ends. Whoever types only the day, or only the hour, leaves the other as it is; where none
/// stands yet, an hour is of the day on which it begins.
std::optional<QDateTime> ParsePlanned(const QString &text, const QDateTime &before, QDate beginning = {});
/// The first such hour from there on: what begins in the evening may end in the morning.
QDateTime FirstFrom(const QDateTime &beginning, QTime hour);
std::optional<QTime> ParseTime(const QString &text);
std::optional<QDateTime> ParseDateTime(const QString &text);
/// "12:10", while "12.10" may be a day.
bool IsTimeAlone(const QString &text);

/// What is shown, or sought in it, as people type it: nobody can type the spaces that keep an amount together, and many
/// type none at all.
QString AsTyped(QString text, bool isNumber);

/// The plain text of any value of a field: empty for none, "." as the point, ISO dates. Reads back as it was.
QString PlainText(const QVariant &value);
/// Exact value of any number (TDecimal, integers, floats), or nothing.
std::optional<TDecimal> ToDecimal(const QVariant &value);
/// Reads a number, also one written as people type them.
std::optional<TDecimal> ReadNumber(const QVariant &value);
/// The value of a variant whose type is known already, without a copy.
template <class T>
const T &Held(const QVariant &value)
{
    return *static_cast<const T *>(value.constData());
}
/// Order of two field values: nothing before everything, numbers by value, texts in Polish order without regard to
/// case first. Values of unlike kinds are compared as the left one's kind.
int CompareValues(const QVariant &a, const QVariant &b);
/// Adds bytes that stand in the order of the texts they are made from, for those who sort many. They end with a zero.
void AppendSortKey(QByteArray &keys, const QString &text);
