// Values of fields: as people type them, as plain texts and in order.

#include "Formats.h"

#include <QLocale>
#include <QRegularExpression>

#include <unicode/ucol.h>

/// Without the blanks, points or commas that keep thousands apart. Each of them has three digits behind it: who types
/// "12 50" may mean 12,50.
static QString WithoutThousands(const QString &number)
{
    static const QRegularExpression grouped(QStringLiteral(
        R"(^([-+]?\d{1,3})((?: \d{3})+|(?:\.\d{3})+(?=,)|(?:,\d{3})+(?=\.)|(?:\.\d{3}){2,}|(?:,\d{3}){2,}))"
        R"(([.,]\d*)?$)"));
    static const QRegularExpression separators(QStringLiteral("[ .,]"));
    const auto found = grouped.match(number);
    return found.hasMatch() ? found.captured(1) + found.captured(2).remove(separators) + found.captured(3) : number;
}

std::optional<TDecimal> ParseNumber(const QString &text)
{
    QString plain = text.trimmed();
    // The program's own stand wherever somebody has left them who corrected a figure.
    plain.remove(QChar::Nbsp).replace(QChar(0x202F), u' ').replace(QChar(0x2212), u'-');
    if (plain.contains(u' ') || plain.count(u'.') + plain.count(u',') > 1)
        plain = WithoutThousands(plain);
    if (plain.startsWith(u'+'))
        plain.remove(0, 1);
    plain.replace(u',', u'.');
    if (const qsizetype first = plain.startsWith(u'-'); plain.mid(first, 1) == u".")
        plain.insert(first, u'0');
    if (plain.endsWith(u'.') && plain.count(u'.') == 1 && text.contains(QRegularExpression(QStringLiteral("\\d"))))
        plain.chop(1); // "5," on the way to "5,50"
    return TDecimal::Parse(plain);
}

bool IsCode(const QString &text)
{
    static const QRegularExpression code(QStringLiteral(R"(^\s*0\d{2,}\s*$)"));
    return code.match(text).hasMatch();
}

QString WithoutUnit(const QString &sample, const QString &text)
{
    static const QRegularExpression figures(QStringLiteral(R"(\d(?:[\d.,\p{Z}]*\d)?)"));
    QString number = text.trimmed();
    const auto found = figures.match(sample);
    if (!found.hasMatch())
        return number;
    const QString before = sample.left(found.capturedStart()).trimmed();
    const QString behind = sample.mid(found.capturedEnd()).trimmed(); // has a digit in "m2"
    if (number.endsWith(behind, Qt::CaseInsensitive))
        number.chop(behind.size());
    if (before != u"-" && number.startsWith(before, Qt::CaseInsensitive))
        number.remove(0, before.size());
    return number.trimmed();
}

/// People leave out the century: the year nearest to today is meant.
static int FullYear(int year)
{
    const int first = QDate::currentDate().year() - 50;
    return first + (year - first % 100 + 100) % 100;
}

/// In January "31.12" is the day that has just gone.
static QDate NearestDay(int month, int day, QDate near)
{
    QDate nearest;
    for (const int year : {near.year() - 1, near.year(), near.year() + 1})
        if (const QDate date(year, month, day);
            date.isValid() && (nearest.isNull() || qAbs(near.daysTo(date)) < qAbs(near.daysTo(nearest))))
            nearest = date;
    return nearest;
}

std::optional<QDate> ParseDate(const QString &text, QDate near)
{
    static const QRegularExpression pattern(
        QStringLiteral(R"(^\s*(?:(\d{4})([-./,])(\d\d?)\2(\d\d?)|(\d\d?)([-./,])(\d\d?)(?:\6(\d{4}|\d\d))?)\s*$)"));
    const auto found = pattern.match(text);
    if (!found.hasMatch())
        return std::nullopt;
    const auto number = [&](int group) { return found.capturedView(group).toInt(); };
    QDate date;
    if (found.hasCaptured(1))
        date = QDate(number(1), number(3), number(4));
    else if (!found.hasCaptured(8))
        date = NearestDay(number(7), number(5), near);
    else
        date = QDate(found.capturedLength(8) == 2 ? FullYear(number(8)) : number(8), number(7), number(5));
    return date.isValid() ? std::optional(date) : std::nullopt;
}

std::optional<QTime> ParseTime(const QString &text)
{
    static const QRegularExpression pattern(
        QStringLiteral(R"(^\s*(\d\d?)([:.,])(\d\d)(?:\2(\d\d)(?:[.,](\d{1,6}))?)?\s*$)"));
    // "1430", "930" and "7" are typed faster than "14:30".
    static const QRegularExpression figuresAlone(QStringLiteral(R"(^\s*(\d\d?)(\d\d)?\s*$)"));
    if (const auto found = figuresAlone.match(text); found.hasMatch()) {
        const QTime time(found.capturedView(1).toInt(), found.capturedView(2).toInt());
        return time.isValid() ? std::optional(time) : std::nullopt;
    }
    const auto found = pattern.match(text);
    if (!found.hasMatch())
        return std::nullopt;
    const QTime time(found.capturedView(1).toInt(), found.capturedView(3).toInt(), found.capturedView(4).toInt(),
                     found.captured(5).leftJustified(3, u'0', true).toInt());
    return time.isValid() ? std::optional(time) : std::nullopt;
}

bool IsTimeAlone(const QString &text)
{
    return text.contains(u':') && ParseTime(text);
}

std::optional<QDateTime> ParseDateTime(const QString &text)
{
    const QString typed = text.trimmed();
    if (const auto time = IsTimeAlone(typed) ? ParseTime(typed) : std::nullopt)
        return QDateTime(QDate::currentDate(), *time);
    static const QRegularExpression between(QStringLiteral("[T\\s]+"));
    const qsizetype end = typed.indexOf(between);
    const auto date = ParseDate(typed.left(end));
    if (!date || end < 0)
        return date ? std::optional(date->startOfDay()) : std::nullopt;
    static const QRegularExpression year(QStringLiteral(R"(^\s*(?:19|20)\d\d$)")); // "28.12 2025" is no 20:25
    const QString rest = typed.mid(end + 1);
    const auto time = rest.contains(year) ? std::nullopt : ParseTime(rest);
    return time ? std::optional(QDateTime(*date, *time)) : std::nullopt;
}

QDateTime FirstFrom(const QDateTime &beginning, QTime hour)
{
    const QDateTime moment(beginning.date(), hour);
    return moment < beginning ? moment.addDays(1) : moment;
}

std::optional<QDateTime> ParsePlanned(const QString &text, const QDateTime &before, QDate beginning)
{
    const QString typed = text.trimmed();
    if (const QDate day = before.isValid() ? before.date() : beginning; IsTimeAlone(typed) && day.isValid())
        return QDateTime(day, *ParseTime(typed));
    const QDate today = QDate::currentDate(), january(today.year(), 1, 1);
    const QDate first = std::max({today.addMonths(-1), january, beginning});
    const qsizetype end = typed.indexOf(u' ');
    const auto date = ParseDate(typed.left(end), first.addDays(first.daysTo(first.addYears(1)) / 2));
    const auto time = end < 0 ? before.time() : ParseTime(typed.mid(end + 1));
    if (!date || !time)
        return std::nullopt;
    return QDateTime(*date, time->isValid() ? *time : QTime(0, 0));
}

QString PlainText(const QVariant &value)
{
    const auto timeFormat = [](QTime time) { return time.msec() ? u"HH:mm:ss.zzz" : u"HH:mm:ss"; };
    switch (value.typeId()) {
    case QMetaType::Bool:
        return value.toBool() ? QStringLiteral("1") : QStringLiteral("0");
    case QMetaType::Double:
    case QMetaType::Float:
        return QString::number(value.toDouble(), 'f', QLocale::FloatingPointShortest);
    case QMetaType::QDate:
        return value.toDate().toString(Qt::ISODate);
    case QMetaType::QTime:
        return value.toTime().toString(timeFormat(value.toTime()));
    case QMetaType::QDateTime: {
        const QDateTime moment = value.toDateTime();
        return moment.date().toString(Qt::ISODate) + u' ' + moment.time().toString(timeFormat(moment.time()));
    }
    default:
        return value.toString();
    }
}

std::optional<TDecimal> ToDecimal(const QVariant &value)
{
    const int type = value.typeId();
    switch (type) {
    case QMetaType::Int:
        return TDecimal(Held<int>(value));
    case QMetaType::LongLong:
        return TDecimal(Held<qint64>(value));
    case QMetaType::ULongLong:
    case QMetaType::ULong:
        return TDecimal(value.toULongLong());
    case QMetaType::Double:
    case QMetaType::Float:
        return TDecimal::FromDouble(value.toDouble());
    case QMetaType::Bool:
    case QMetaType::Short:
    case QMetaType::SChar:
    case QMetaType::Char:
    case QMetaType::UChar:
    case QMetaType::UShort:
    case QMetaType::UInt:
    case QMetaType::Long:
        return TDecimal(value.toLongLong());
    }
    if (type == qMetaTypeId<TDecimal>() || type == qMetaTypeId<TCurrency>())
        return Held<TDecimal>(value);
    return std::nullopt;
}

namespace {

int Order(const auto &a, const auto &b)
{
    return a < b ? -1 : b < a;
}

const UCollator *PolishOrder()
{
    static const UCollator *const order = [] {
        UErrorCode error = U_ZERO_ERROR;
        UCollator *const polish = ucol_open("pl_PL", &error);
        ucol_setAttribute(polish, UCOL_NORMALIZATION_MODE, UCOL_ON, &error); // letters with separate accents
        return polish;
    }();
    return order;
}

int CompareTexts(const QString &a, const QString &b)
{
    const auto characters = [](const QString &text) { return reinterpret_cast<const UChar *>(text.utf16()); };
    return a == b ? 0 : ucol_strcoll(PolishOrder(), characters(a), int(a.size()), characters(b), int(b.size()));
}

bool IsFloat(int type)
{
    return type == QMetaType::Double || type == QMetaType::Float;
}

/// A date with its time: unlike a QDateTime it is compared without a look at time zones.
using TMoment = std::pair<QDate, QTime>;

std::optional<TMoment> ToMoment(const QVariant &value)
{
    const auto split = [](const QDateTime &moment) { return TMoment(moment.date(), moment.time()); };
    switch (value.typeId()) {
    case QMetaType::QDate:
        return TMoment(value.toDate(), QTime(0, 0));
    case QMetaType::QDateTime:
        return split(value.toDateTime());
    case QMetaType::QString:
        if (const auto moment = ParseDateTime(value.toString()))
            return split(*moment);
    }
    return std::nullopt;
}

std::optional<QTime> ToTime(const QVariant &value)
{
    if (value.typeId() == QMetaType::QString)
        return ParseTime(value.toString());
    return value.canConvert<QTime>() ? std::optional(value.toTime()) : std::nullopt;
}

/// Both values as one kind, or nothing when either cannot be read so.
template <class TConvert>
std::optional<int> CompareAs(TConvert convert, const QVariant &a, const QVariant &b)
{
    const auto left = convert(a), right = convert(b);
    return left && right ? std::optional(Order(*left, *right)) : std::nullopt;
}

std::optional<int> CompareByKind(const QVariant &a, const QVariant &b)
{
    switch (a.typeId()) {
    case QMetaType::QString:
        return std::nullopt;
    case QMetaType::QDate:
    case QMetaType::QDateTime:
        return CompareAs(ToMoment, a, b);
    case QMetaType::QTime:
        return CompareAs(ToTime, a, b);
    case QMetaType::QByteArray:
        return Order(a.toByteArray(), b.toByteArray());
    default:
        return CompareAs(ReadNumber, a, b);
    }
}

} // namespace

std::optional<TDecimal> ReadNumber(const QVariant &value)
{
    return value.typeId() == QMetaType::QString ? ParseNumber(value.toString()) : ToDecimal(value);
}

void AppendSortKey(QByteArray &keys, const QString &text)
{
    const auto *const characters = reinterpret_cast<const UChar *>(text.utf16());
    const qsizetype start = keys.size();
    const qsizetype room = 4 * text.size() + 16;
    keys.resize(start + room);
    const auto write = [&](qsizetype size) {
        return ucol_getSortKey(PolishOrder(), characters, int(text.size()),
                               reinterpret_cast<uint8_t *>(keys.data() + start), int(size));
    };
    const qsizetype needed = write(room);
    keys.resize(start + needed);
    if (needed > room)
        write(needed);
}

int CompareValues(const QVariant &a, const QVariant &b)
{
    const int typeA = a.typeId(), typeB = b.typeId();
    if (typeA == QMetaType::UnknownType || typeB == QMetaType::UnknownType)
        return int(typeB == QMetaType::UnknownType) - int(typeA == QMetaType::UnknownType);
    if (typeA == QMetaType::QString && typeB == QMetaType::QString)
        return CompareTexts(Held<QString>(a), Held<QString>(b));
    if (typeA == QMetaType::Int && typeB == QMetaType::Int)
        return Order(a.toInt(), b.toInt());
    if (IsFloat(typeA) && IsFloat(typeB)) // also those too large for any decimal
        return Order(a.toDouble(), b.toDouble());
    if ((IsFloat(typeA) && ToDecimal(b)) || (IsFloat(typeB) && ToDecimal(a)))
        return Order(a.toDouble(), b.toDouble());
    const std::optional<int> order = CompareByKind(a, b);
    return order ? *order : CompareTexts(PlainText(a), PlainText(b));
}
