#include "Formats.h"

#include <QLocale>
#include <QRegularExpression>

#include <cmath>

#include "Durations.h"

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
        if (c == u'm' && !afterHour)
            WriteMonth(length);
        else if (c == u'd' && length > 2)
            FResult += FLocale.dayName(FDate.dayOfWeek(), length == 3 ? QLocale::ShortFormat : QLocale::LongFormat);
        else if ((c == u'y' || c == u'i') && length == 2)
            WriteNumber(*NumberOf(c) % 100, length);
        else if (const auto number = NumberOf(c))
            WriteNumber(*number, length);
        else
            FResult += QStringView(FFormat).mid(i, length);
        return length;
    }

    std::optional<int> NumberOf(QChar c) const
    {
        switch (c.unicode()) {
        case 'y':
            return FDate.year();
        case 'd':
            return FDate.day();
        case 'h':
            return FTime.hour();
        case 'm':
        case 'n':
            return FTime.minute();
        case 's':
            return FTime.second();
        case 'z':
            return FTime.msec();
        case 'e':
            return FDate.dayOfWeek();
        case 'f':
            return FDate.dayOfYear();
        case 'w':
            return FDate.weekNumber();
        case 'i': // the year that the week belongs to
            return FDate.addDays(4 - FDate.dayOfWeek()).year();
        default:
            return std::nullopt;
        }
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

QString ShortestText(const TDecimal &value)
{
    return value.Trimmed().ToString().replace(u'.', QLocale().decimalPoint());
}

} // namespace

/// A period written as one number: the year and the month, quarter or week in it.
static QString PeriodText(const QString &format, int code)
{
    static const QHash<QString, QString> forms{{"*QY*", "%1 kw. %2 r."}, {"*WY*", "%1 tydz. %2 r."}};
    const QLocale locale;
    const int year = code / 100, part = code % 100;
    if (format == u"*MY*")
        return part >= 1 && part <= 12 ? QStringLiteral("%1 %2 r.").arg(locale.standaloneMonthName(part)).arg(year)
                                       : QString();
    if (forms.contains(format))
        return part > 0 ? forms[format].arg(part).arg(year) : QString();
    return code >= 1 && code <= 7 ? locale.dayName((code + 5) % 7 + 1) : QString();
}

QString FormatNumber(const QString &format, const TDecimal &value)
{
    if (IsDurationFormat(format))
        return FormatDurationText(format, value);
    if (format.startsWith(u'*'))
        return PeriodText(format, int(value.ToInt64()));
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

QString AsTyped(QString text, bool isNumber)
{
    if (isNumber)
        return text.removeIf([](QChar letter) { return letter.isSpace(); });
    return text.replace(QChar::Nbsp, u' ').replace(QChar(0x202F), u' ');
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
