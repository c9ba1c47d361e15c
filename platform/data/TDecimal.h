#pragma once

#include <QMetaType>
#include <QString>

#include <compare>
#include <concepts>
#include <optional>

/// An exact decimal number for money and quantities: a 128-bit integer with its scale (places after the point, at most
/// 38). Sums and products are exact; quotients and conversions are rounded to a given scale, halves away from zero.
/// A result that no longer fits raises EError, it never wraps.
class TDecimal
{
public:
    constexpr TDecimal() = default;
    template <std::integral T>
    requires(!std::same_as<T, bool>) constexpr TDecimal(T value) : FUnits(value) {}
    /// 12345 with scale 2 is 123.45.
    static constexpr TDecimal FromUnits(qint64 units, int scale) { return TDecimal(TWide(units), scale); }
    /// The decimal people see when the number is written out: 0.1 is 0.1, not the binary fraction next to it.
    static TDecimal FromDouble(double value);
    static TDecimal FromDouble(double value, int scale) { return FromDouble(value).Rounded(scale); }
    /// Reads "-1234.56" as the server and stored settings write it; nothing else, and no other signs.
    static std::optional<TDecimal> Parse(QStringView text);
    static std::optional<TDecimal> Parse(const char *text, qsizetype length);

    static constexpr int MaxScale = 38;
    int Scale() const { return FScale; }
    bool IsZero() const { return FUnits == 0; }
    int Sign() const { return FUnits < 0 ? -1 : FUnits > 0; }

    /// The number with exactly that many places.
    TDecimal Rounded(int scale) const;
    TDecimal Truncated(int scale) const;
    /// Without the zeros at the end of its places: 1.50 becomes 1.5.
    TDecimal Trimmed() const;
    TDecimal Abs() const { return FUnits < 0 ? -*this : *this; }
    TDecimal DividedBy(const TDecimal &divisor, int scale) const;

    /// With "." and all places of the scale: "1234.50".
    QString ToString() const;
    double ToDouble() const;
    /// The whole part, or an error when it does not fit.
    qint64 ToInt64() const;

    TDecimal operator-() const { return TDecimal(-FUnits, FScale); }
    friend TDecimal operator+(const TDecimal &a, const TDecimal &b);
    friend TDecimal operator-(const TDecimal &a, const TDecimal &b) { return a + -b; }
    friend TDecimal operator*(const TDecimal &a, const TDecimal &b);
    TDecimal &operator+=(const TDecimal &other) { return *this = *this + other; }
    TDecimal &operator-=(const TDecimal &other) { return *this = *this - other; }
    TDecimal &operator*=(const TDecimal &other) { return *this = *this * other; }

    /// 1.5 and 1.50 are equal.
    friend std::strong_ordering operator<=>(const TDecimal &a, const TDecimal &b);
    friend bool operator==(const TDecimal &a, const TDecimal &b) { return (a <=> b) == 0; }

private:
    using TWide = __int128;
    // Aligned like the other numbers, a decimal fits into a QVariant without memory of its own.
    typedef TWide TUnits __attribute__((aligned(8)));

    constexpr TDecimal(TWide units, int scale) : FUnits(units), FScale(scale) {}
    template <class TChar>
    static std::optional<TDecimal> Read(const TChar *text, const TChar *end);

    TUnits FUnits = 0;
    int FScale = 0;
};

Q_DECLARE_METATYPE(TDecimal)

/// An amount of money as the system keeps it: a decimal with four places, whatever it is made from.
class TCurrency : public TDecimal
{
public:
    TCurrency() : TDecimal(FromUnits(0, 4)) {}
    TCurrency(const TDecimal &value) : TDecimal(value.Rounded(4)) {}
    template <std::integral T>
    TCurrency(T value) : TCurrency(TDecimal(value))
    {
    }

    TCurrency &operator+=(const TDecimal &other) { return *this = *this + other; }
    TCurrency &operator-=(const TDecimal &other) { return *this = *this - other; }
    TCurrency &operator*=(const TDecimal &other) { return *this = *this * other; }
};

Q_DECLARE_METATYPE(TCurrency)
