#include "Formats.h"

#include <QCollator>
#include <QLocale>
#include <QRegularExpression>

#include <cmath>

namespace {

/// Walks over a format: quoted texts are handed over as texts, everything else character by character.
template <class TText, class TSign>
void ScanFormat(QStringView format, TText text, TSign sign)
{
    for (qsizetype i = 0; i < format.size();) {
        const QChar c = format[i];
        if (c == u'"' || c == u'\'') {
            qsizetype end = format.indexOf(c, i + 1);
            if (end < 0)
                end = format.size();
            text(format.mid(i + 1, end - i - 1));
            i = end + 1;
        } else
            i += sign(i);
    }
}

/// What one section of a number format asks for.
struct TNumberSection
{
    explicit TNumberSection(QStringView text) : Text(text)
    {
        ScanFormat(
            text, [](QStringView) {},
            [this](qsizetype i) {
                const QChar c = Text[i];
                if (c == u'.')
                    Point = true;
                else if (c == u',')
                    Grouped = true;
                else if (c == u'0' || c == u'#')
                    CountPlace(c == u'0');
                else
                    Letters |= c.isLetter();
                return 1;
            });
    }

    void CountPlace(bool always)
    {
        if (Point) {
            ++Places;
            if (always)
                LeastPlaces = Places;
        } else {
            ++Digits;
            // Zeros reach from the first "0" to the point.
            LeastDigits += always || LeastDigits;
        }
    }

    bool TakesNumber() const { return Digits || Places; }

    QStringView Text;
    int Digits = 0, LeastDigits = 0;
    int Places = 0, LeastPlaces = 0;
    bool Point = false, Grouped = false, Letters = false;
};

/// Puts the digits of a number that is not negative into the places of a section.
class TNumberWriter
{
public:
    TNumberWriter(const TNumberSection &section, const TDecimal &value)
        : FSection(section), FText(value.Rounded(section.Places).ToString()), FUnwritten(section.Digits)
    {
        const qsizetype point = FText.indexOf(u'.');
        FWhole = point < 0 ? FText : FText.left(point);
        FPlaces = point < 0 ? QString() : FText.mid(point + 1);
        if (FWhole == u"0")
            FWhole.clear();
        FWhole = FWhole.rightJustified(section.LeastDigits, u'0');
        while (FPlaces.size() > section.LeastPlaces && FPlaces.endsWith(u'0'))
            FPlaces.chop(1);
    }

    QString Write()
    {
        ScanFormat(
            FSection.Text, [this](QStringView text) { FResult += text; },
            [this](qsizetype i) {
                WriteSign(FSection.Text[i]);
                return 1;
            });
        return FResult;
    }

private:
    void WriteSign(QChar c)
    {
        if (c == u'.') {
            WriteWhole(FWhole.size()); // ".00" has no place for them
            if (!FPlaces.isEmpty() && !FPointWritten)
                FResult += FLocale.decimalPoint();
            FPointWritten = true;
        } else if (c == u'0' || c == u'#') {
            if (FPointWritten) {
                FResult += QStringView(FPlaces).left(1);
                FPlaces.remove(0, 1);
            } else
                // The first place takes all the digits that the format has no places for.
                WriteWhole(FWhole.size() - --FUnwritten);
        } else if (c != u',')
            FResult += c;
    }

    void WriteWhole(qsizetype upTo)
    {
        for (; FWritten < upTo; ++FWritten) {
            if (FSection.Grouped && FWritten && (FWhole.size() - FWritten) % 3 == 0)
                FResult += FLocale.groupSeparator();
            FResult += FWhole[FWritten];
        }
    }

    const TNumberSection &FSection;
    const QLocale FLocale;
    QString FText, FWhole, FPlaces, FResult;
    qsizetype FUnwritten, FWritten = 0;
    bool FPointWritten = false;
};

QList<QStringView> Sections(QStringView format)
{
    QList<QStringView> result;
    qsizetype start = 0;
    ScanFormat(
        format, [](QStringView) {},
        [&](qsizetype i) {
            if (format[i] == u';') {
                result += format.mid(start, i - start);
                start = i + 1;
            }
            return 1;
        });
    return result << format.mid(start);
}

/// Puts a date and a time into a format, token by token.
class TDateTimeWriter
{
public:
    TDateTimeWriter(QDate date, QTime time) : FDate(date), FTime(time) {}

    QString Write(const QString &format)
    {
        FFormat = format;
        ScanFormat(
            FFormat, [this](QStringView text) { FResult += text; }, [this](qsizetype i) { return WriteToken(i); });
        return FResult;
    }

private:
    qsizetype WriteToken(qsizetype i)
    {
        const QChar c = FFormat[i].toLower();
        qsizetype length = 1;
        while (i + length < FFormat.size() && FFormat[i + length].toLower() == c)
            ++length;
        const bool afterHour = std::exchange(FAfterHour, c == u'h' || (FAfterHour && !c.isLetter()));
        switch (c.unicode()) {
        case 'y':
            WriteNumber(length > 2 ? FDate.year() : FDate.year() % 100, length > 2 ? 4 : 2);
            break;
        case 'm':
            if (afterHour)
                WriteNumber(FTime.minute(), length);
            else
                WriteMonth(length);
            break;
        case 'd':
            if (length <= 2)
                WriteNumber(FDate.day(), length);
            else
                FResult += FLocale.dayName(FDate.dayOfWeek(), length == 3 ? QLocale::ShortFormat : QLocale::LongFormat);
            break;
        case 'h':
            WriteNumber(FTime.hour(), length);
            break;
        case 'n':
            WriteNumber(FTime.minute(), length);
            break;
        case 's':
            WriteNumber(FTime.second(), length);
            break;
        case 'z':
            WriteNumber(FTime.msec(), length);
            break;
        case 'e':
            WriteNumber(FDate.dayOfWeek(), length);
            break;
        case 'f':
            WriteNumber(FDate.dayOfYear(), length);
            break;
        case 'w':
            WriteNumber(FDate.weekNumber(), length);
            break;
        case 'i': {
            int year = 0;
            FDate.weekNumber(&year);
            WriteNumber(length == 2 ? year % 100 : year, length);
            break;
        }
        default:
            FResult += QStringView(FFormat).mid(i, length);
        }
        return length;
    }

    void WriteNumber(int number, qsizetype width) { FResult += QString::number(number).rightJustified(width, u'0'); }

    void WriteMonth(qsizetype length)
    {
        const int month = FDate.month();
        if (length <= 2)
            WriteNumber(month, length);
        else if (length == 3)
            FResult += FLocale.monthName(month, QLocale::ShortFormat);
        else // "5 marca 2026", but "marzec 2026"
            FResult += length > 4 || HasDay() ? FLocale.monthName(month) : FLocale.standaloneMonthName(month);
    }

    bool HasDay() const
    {
        static const QRegularExpression day(QStringLiteral("(?<!d)dd?(?!d)"),
                                            QRegularExpression::CaseInsensitiveOption);
        return FFormat.contains(day);
    }

    const QLocale FLocale;
    const QDate FDate;
    const QTime FTime;
    QString FFormat, FResult;
    bool FAfterHour = false;
};

bool IsLocaleFormat(const QString &format)
{
    return format.isEmpty() || format.compare(u"c", Qt::CaseInsensitive) == 0;
}

/// The locale's short date with two digits for the day, so that dates stand below each other.
QString LocaleDateFormat()
{
    QString format = QLocale().dateFormat(QLocale::ShortFormat);
    return format.contains(u"dd") ? format : format.replace(u'd', QStringLiteral("dd"));
}

QString LocaleTimeFormat(QTime time)
{
    return time.second() ? QStringLiteral("hh:nn:ss") : QStringLiteral("hh:nn");
}

/// People leave out the century: the year nearest to today is meant.
int FullYear(int year)
{
    const int first = QDate::currentDate().year() - 50;
    return first + (year - first % 100 + 100) % 100;
}

QString ShortestText(const TDecimal &value)
{
    return value.Trimmed().ToString().replace(u'.', QLocale().decimalPoint());
}

} // namespace

QString FormatNumber(const QString &format, const TDecimal &value)
{
    static const QString blankHundredths = QStringLiteral("[00]");
    if (format.contains(blankHundredths)) {
        const QString point = QLocale().decimalPoint();
        return FormatNumber(QString(format).replace(blankHundredths, "00"), value).replace(point + "00", point + "__");
    }
    const QList<QStringView> sections = Sections(format);
    const auto has = [&](int section) { return section < sections.size() && !sections[section].isEmpty(); };
    const bool ownNegative = value.Sign() < 0 && has(1);
    const TNumberSection section(sections[ownNegative ? 1 : value.IsZero() && has(2) ? 2 : 0]);
    if (section.Text.isEmpty() || (!section.TakesNumber() && section.Letters))
        return ShortestText(value);
    const TDecimal shown = section.TakesNumber() ? value.Rounded(section.Places) : value;
    if (shown.IsZero() && !value.IsZero())
        return FormatNumber(format, TDecimal()); // "-0,00" would be no amount
    const QString text = TNumberWriter(section, shown.Abs()).Write();
    return value.Sign() < 0 && !ownNegative ? u'-' + text : text;
}

QStringList FormatSections(const QString &format)
{
    QStringList result;
    for (const QStringView section : Sections(format))
        result += section.toString();
    return result;
}

QString FormatNumber(const QString &format, double value)
{
    constexpr double largest = 1e25; // with a dozen places it is still a decimal
    return std::abs(value) < largest ? FormatNumber(format, TDecimal::FromDouble(value)) : QLocale().toString(value);
}

QString FormatDateTime(const QString &format, const QDateTime &value)
{
    if (!value.isValid())
        return {};
    const QTime time = value.time();
    if (!IsLocaleFormat(format))
        return TDateTimeWriter(value.date(), time).Write(format);
    const QString date = FormatDateTime(format, value.date());
    return time == QTime(0, 0) ? date : date + u' ' + FormatDateTime(format, time);
}

QString FormatDateTime(const QString &format, QDate value)
{
    if (!value.isValid())
        return {};
    return TDateTimeWriter(value, QTime(0, 0)).Write(IsLocaleFormat(format) ? LocaleDateFormat() : format);
}

QString FormatDateTime(const QString &format, QTime value)
{
    if (!value.isValid())
        return {};
    return TDateTimeWriter(QDate(), value).Write(IsLocaleFormat(format) ? LocaleTimeFormat(value) : format);
}

QString FormatVariant(const QString &format, const QVariant &value)
{
    switch (value.typeId()) {
    case QMetaType::UnknownType:
        return {};
    case QMetaType::QDate:
        return FormatDateTime(format, value.toDate());
    case QMetaType::QTime:
        return FormatDateTime(format, value.toTime());
    case QMetaType::QDateTime:
        return FormatDateTime(format, value.toDateTime());
    case QMetaType::Bool:
        return PlainText(value);
    }
    if (const auto number = ToDecimal(value))
        return FormatNumber(format, *number);
    static const QString place = QStringLiteral("%s");
    return format.contains(place) ? QString(format).replace(place, PlainText(value)) : PlainText(value);
}

std::optional<TDecimal> ParseNumber(const QString &text)
{
    const QString typed = text.trimmed();
    const QString group = QLocale().groupSeparator();
    QString plain;
    for (qsizetype i = 0; i < typed.size(); ++i) {
        const QChar c = typed[i];
        const bool betweenDigits = i > 0 && typed[i - 1].isDigit() && i + 1 < typed.size() && typed[i + 1].isDigit();
        if (c == u',' || c == u'.')
            plain += plain.isEmpty() || plain == u"-" ? u"0." : u".";
        else if (i == 0 && (c == u'-' || c == u'\u2212'))
            plain += u'-';
        else if (i == 0 && c == u'+')
            continue;
        else if (!betweenDigits || !(c.isSpace() || group == c))
            plain += c;
    }
    if (plain.endsWith(u'.') && typed.contains(QRegularExpression(QStringLiteral("\\d"))))
        plain.chop(1); // "5," on the way to "5,50"
    return TDecimal::Parse(plain);
}

std::optional<QDate> ParseDate(const QString &text)
{
    static const QRegularExpression pattern(
        QStringLiteral(R"(^\s*(?:(\d{4})([-./])(\d\d?)\2(\d\d?)|(\d\d?)([-./])(\d\d?)(?:\6(\d{4}|\d\d))?)\s*$)"));
    const auto found = pattern.match(text);
    if (!found.hasMatch())
        return std::nullopt;
    const auto number = [&](int group) { return found.capturedView(group).toInt(); };
    QDate date;
    if (found.hasCaptured(1))
        date = QDate(number(1), number(3), number(4));
    else if (!found.hasCaptured(8))
        date = QDate(QDate::currentDate().year(), number(7), number(5));
    else
        date = QDate(found.capturedLength(8) == 2 ? FullYear(number(8)) : number(8), number(7), number(5));
    return date.isValid() ? std::optional(date) : std::nullopt;
}

std::optional<QTime> ParseTime(const QString &text)
{
    static const QRegularExpression pattern(QStringLiteral(R"(^\s*(\d\d?):(\d\d)(?::(\d\d)(?:[.,](\d{1,6}))?)?\s*$)"));
    const auto found = pattern.match(text);
    if (!found.hasMatch())
        return std::nullopt;
    const QTime time(found.capturedView(1).toInt(), found.capturedView(2).toInt(), found.capturedView(3).toInt(),
                     found.captured(4).leftJustified(3, u'0', true).toInt());
    return time.isValid() ? std::optional(time) : std::nullopt;
}

std::optional<QDateTime> ParseDateTime(const QString &text)
{
    const QString typed = text.trimmed();
    if (const auto time = ParseTime(typed))
        return QDateTime(QDate::currentDate(), *time);
    static const QRegularExpression between(QStringLiteral("[T\\s]+"));
    const qsizetype end = typed.indexOf(between);
    const auto date = ParseDate(typed.left(end));
    if (!date || end < 0)
        return date ? std::optional(date->startOfDay()) : std::nullopt;
    const auto time = ParseTime(typed.mid(end + 1));
    return time ? std::optional(QDateTime(*date, *time)) : std::nullopt;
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

int CompareTexts(const QString &a, const QString &b)
{
    return a == b ? 0 : PolishOrder().compare(a, b);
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

const QCollator &PolishOrder()
{
    static const QCollator collator = [] {
        QCollator polish(QLocale(QLocale::Polish, QLocale::Poland));
        polish.compare(u"a", u"b"); // sets it up now, so that threads only read it
        return polish;
    }();
    return collator;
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
    if ((IsFloat(typeA) && ToDecimal(b)) || (IsFloat(typeB) && ToDecimal(a)))
        return Order(a.toDouble(), b.toDouble());
    const std::optional<int> order = CompareByKind(a, b);
    return order ? *order : CompareTexts(PlainText(a), PlainText(b));
}
