#include "TDecimal.h"

#include "EError.h"

#include <array>
#include <charconv>
#include <cmath>

namespace {

using TWide = __int128;

constexpr auto PowersOfTen = [] {
    std::array<TWide, TDecimal::MaxScale + 1> powers{1};
    for (size_t i = 1; i < powers.size(); ++i)
        powers[i] = powers[i - 1] * 10;
    return powers;
}();

[[noreturn]] void TooLarge()
{
    throw EError(QStringLiteral("Liczba jest za duża do obliczeń."));
}

TWide Scaled(TWide units, int places)
{
    if (places == 0)
        return units;
    TWide result;
    if (places > TDecimal::MaxScale || __builtin_mul_overflow(units, PowersOfTen[places], &result))
        TooLarge();
    return result;
}

/// Quotient of two positive numbers, half a unit rounded up.
TWide RoundedQuotient(TWide quotient, TWide rest, TWide divisor)
{
    return quotient + (rest >= divisor - rest);
}

/// Digits of a number that fits into 64 bits are split off much faster than those of 128.
char *WriteDigits(TWide units, char *end)
{
    while (units > TWide(std::numeric_limits<quint64>::max())) {
        *--end = char('0' + int(units % 10));
        units /= 10;
    }
    for (quint64 rest = quint64(units); rest != 0; rest /= 10)
        *--end = char('0' + rest % 10);
    return end;
}

// Values of fields are read as texts and floats by views that know no decimals.
template <class T>
void RegisterConverters()
{
    QMetaType::registerConverter<T, QString>([](const T &value) { return value.ToString(); });
    QMetaType::registerConverter<T, double>([](const T &value) { return value.ToDouble(); });
    QMetaType::registerConverter<T, qint64>([](const T &value) { return value.ToInt64(); });
    QMetaType::registerConverter<T, int>([](const T &value) { return int(value.ToInt64()); });
    QMetaType::registerConverter<T, bool>([](const T &value) { return !value.IsZero(); });
}

[[maybe_unused]] const bool ConvertersRegistered = [] {
    RegisterConverters<TDecimal>();
    RegisterConverters<TCurrency>();
    QMetaType::registerConverter<TCurrency, TDecimal>([](const TCurrency &value) { return TDecimal(value); });
    return true;
}();

} // namespace

template <class TChar>
std::optional<TDecimal> TDecimal::Read(const TChar *text, const TChar *end)
{
    const bool negative = text != end && *text == '-';
    text += negative;
    const TChar *const first = text;
    const TChar *point = nullptr;
    quint64 low = 0; // nearly every number is read within 64 bits
    TWide units = 0;
    int digits = 0;
    for (; text != end; ++text) {
        const unsigned digit = unsigned(*text) - '0';
        if (digit < 10) {
            if (digits < 18)
                low = low * 10 + digit;
            else if (digits == 18)
                units = TWide(low) * 10 + digit;
            else if (__builtin_mul_overflow(units, TWide(10), &units) ||
                     __builtin_add_overflow(units, TWide(digit), &units))
                return std::nullopt;
            digits += digits || digit;
        } else if (*text == '.' && !point && text != first)
            point = text;
        else
            return std::nullopt;
    }
    if (first == end || point == end - 1)
        return std::nullopt;
    if (digits <= 18)
        units = low;
    const qsizetype scale = point ? end - point - 1 : 0;
    if (scale > MaxScale)
        return std::nullopt;
    return TDecimal(negative ? -units : units, int(scale));
}

std::optional<TDecimal> TDecimal::Parse(QStringView text)
{
    return Read(text.utf16(), text.utf16() + text.size());
}

std::optional<TDecimal> TDecimal::Parse(const char *text, qsizetype length)
{
    return Read(text, text + length);
}

TDecimal TDecimal::FromDouble(double value)
{
    if (!std::isfinite(value))
        TooLarge();
    // "-1.2345e+02", with as few digits as tell the number from its neighbours.
    char text[32];
    const char *const end = std::to_chars(text, text + sizeof text, value, std::chars_format::scientific).ptr;
    const char *const mark = std::find<const char *>(text, end, 'e');
    int exponent = 0;
    std::from_chars(mark[1] == '+' ? mark + 2 : mark + 1, end, exponent);
    const TDecimal mantissa = *Read<char>(text, mark);
    const int scale = mantissa.FScale - exponent;
    if (scale <= 0)
        return TDecimal(Scaled(mantissa.FUnits, -scale), 0);
    if (scale <= MaxScale)
        return TDecimal(mantissa.FUnits, scale);
    // Parts smaller than any decimal are dropped.
    return scale > 2 * MaxScale ? TDecimal() : TDecimal(mantissa.FUnits / PowersOfTen[scale - MaxScale], MaxScale);
}

TDecimal TDecimal::Rounded(int scale) const
{
    if (scale >= FScale)
        return TDecimal(Scaled(FUnits, scale - FScale), scale);
    const TWide divisor = PowersOfTen[FScale - scale];
    const TWide units = FUnits < 0 ? -FUnits : FUnits;
    const TWide rounded = RoundedQuotient(units / divisor, units % divisor, divisor);
    return TDecimal(FUnits < 0 ? -rounded : rounded, scale);
}

TDecimal TDecimal::Truncated(int scale) const
{
    return scale >= FScale ? Rounded(scale) : TDecimal(FUnits / PowersOfTen[FScale - scale], scale);
}

TDecimal TDecimal::Trimmed() const
{
    TDecimal result = *this;
    for (; result.FScale > 0 && result.FUnits % 10 == 0; --result.FScale)
        result.FUnits /= 10;
    return result;
}

TDecimal TDecimal::DividedBy(const TDecimal &divisor, int scale) const
{
    if (divisor.IsZero())
        throw EError(QStringLiteral("Dzielenie przez zero."));
    int places = scale - FScale + divisor.FScale; // that the dividend lacks
    const TWide units = Scaled(divisor.Abs().FUnits, qMax(0, -places));
    TWide dividend = Abs().FUnits;
    if (places > 0 && places <= MaxScale && !__builtin_mul_overflow(dividend, PowersOfTen[places], &dividend))
        places = 0;
    else
        dividend = Abs().FUnits;
    TWide quotient = dividend / units;
    TWide rest = dividend % units;
    // Digit by digit, as on paper, where the dividend with all its places would not fit.
    for (; places > 0; --places) {
        rest = Scaled(rest, 1);
        if (__builtin_add_overflow(Scaled(quotient, 1), rest / units, &quotient))
            TooLarge();
        rest %= units;
    }
    quotient = RoundedQuotient(quotient, rest, units);
    return TDecimal(Sign() * divisor.Sign() < 0 ? -quotient : quotient, scale);
}

QString TDecimal::ToString() const
{
    char text[48];
    char *const end = text + sizeof text;
    char *first = WriteDigits(Abs().FUnits, end);
    while (end - first <= FScale)
        *--first = '0';
    if (FScale) {
        char *const point = end - FScale - 1;
        std::copy(first, point + 1, first - 1);
        --first;
        *point = '.';
    }
    if (FUnits < 0)
        *--first = '-';
    return QString::fromLatin1(first, end - first);
}

double TDecimal::ToDouble() const
{
    // Both exact in a double: the quotient is the nearest double.
    constexpr TWide exact = TWide(1) << 53;
    if (FScale <= 22 && FUnits < exact && -FUnits < exact)
        return double(qint64(FUnits)) / double(PowersOfTen[FScale]);
    return ToString().toDouble();
}

qint64 TDecimal::ToInt64() const
{
    const TWide whole = Truncated(0).FUnits;
    if (whole != qint64(whole))
        TooLarge();
    return qint64(whole);
}

TDecimal operator+(const TDecimal &a, const TDecimal &b)
{
    const int scale = qMax(a.FScale, b.FScale);
    TWide units;
    if (__builtin_add_overflow(Scaled(a.FUnits, scale - a.FScale), Scaled(b.FUnits, scale - b.FScale), &units))
        TooLarge();
    return TDecimal(units, scale);
}

TDecimal operator*(const TDecimal &a, const TDecimal &b)
{
    TWide units;
    if (a.FScale + b.FScale > TDecimal::MaxScale || __builtin_mul_overflow(TWide(a.FUnits), TWide(b.FUnits), &units)) {
        const TDecimal shortA = a.Trimmed(), shortB = b.Trimmed();
        if (shortA.FScale + shortB.FScale == a.FScale + b.FScale)
            TooLarge();
        return shortA * shortB;
    }
    return TDecimal(units, a.FScale + b.FScale);
}

std::strong_ordering operator<=>(const TDecimal &a, const TDecimal &b)
{
    if (a.FScale == b.FScale)
        return TWide(a.FUnits) <=> TWide(b.FUnits);
    const int places = a.FScale - b.FScale;
    if (qAbs(places) <= 18 && a.FUnits == qint64(a.FUnits) && b.FUnits == qint64(b.FUnits))
        return a.FUnits * PowersOfTen[qMax(0, -places)] <=> b.FUnits * PowersOfTen[qMax(0, places)];
    // Whole parts first: the places alone always fit when they are scaled.
    const TWide divisorA = PowersOfTen[a.FScale], divisorB = PowersOfTen[b.FScale];
    const TWide wholeA = a.FUnits / divisorA, wholeB = b.FUnits / divisorB;
    if (wholeA != wholeB)
        return wholeA <=> wholeB;
    const int scale = qMax(a.FScale, b.FScale);
    return Scaled(a.FUnits % divisorA, scale - a.FScale) <=> Scaled(b.FUnits % divisorB, scale - b.FScale);
}
