#include <QVariantList>

// The functions of SQL conditions.

#include "SqlValues.h"

namespace {

using TArguments = const QVariantList &;

QString TextOf(TArguments a, int index)
{
    return PlainText(a.value(index));
}

int WholeOf(TArguments a, int index, int otherwise)
{
    return a.value(index).isNull() ? otherwise : int(NumberFrom(a[index]).ToInt64());
}

template <class TChange>
QVariant ChangeNumber(TArguments a, TChange change)
{
    return a[0].isNull() ? QVariant() : FromDecimal(change(NumberFrom(a[0])));
}

template <class TChange>
QVariant ChangeText(TArguments a, TChange change)
{
    return a[0].isNull() ? QVariant() : QVariant(change(TextOf(a, 0)));
}

/// Round and Truncate. Places below zero are those before the point: -2 gives hundreds.
template <TDecimal (TDecimal::*Cut)(int) const>
QVariant ToPlaces(TArguments a)
{
    if (a.size() > 1 && a[1].isNull())
        return {};
    const int places = qBound(-18, WholeOf(a, 1, 0), 20);
    return ChangeNumber(a, [&](const TDecimal &x) {
        if (places >= 0)
            return (x.*Cut)(places);
        const TDecimal step = TDecimal::FromUnits(1, -places);
        return ((x.Truncated(0) * step).*Cut)(0).DividedBy(step, 0);
    });
}

QVariant Floor(TArguments a)
{
    return ChangeNumber(a, [](const TDecimal &x) { return x.Truncated(0) - int(x.Truncated(0) > x); });
}

QVariant Ceiling(TArguments a)
{
    return ChangeNumber(a, [](const TDecimal &x) { return x.Truncated(0) + int(x.Truncated(0) < x); });
}

QVariant Absolute(TArguments a)
{
    return ChangeNumber(a, [](const TDecimal &x) { return x.Abs(); });
}

QVariant Choose(TArguments a)
{
    return Truth(a[0]) == TTruth::True ? a[1] : a[2];
}

QVariant Coalesce(TArguments a)
{
    const auto found = std::find_if(a.begin(), a.end(), [](const QVariant &value) { return !value.isNull(); });
    return found == a.end() ? QVariant() : *found;
}

QVariant NullIf(TArguments a)
{
    return !a[0].isNull() && !a[1].isNull() && SqlOrder(a[0], a[1]) == 0 ? QVariant() : a[0];
}

template <int Wanted>
QVariant Extreme(TArguments a)
{
    QVariant result = a[0];
    for (const QVariant &value : a) {
        if (value.isNull())
            return {};
        if (SqlOrder(value, result) * Wanted > 0)
            result = value;
    }
    return result;
}

QVariant Upper(TArguments a)
{
    return ChangeText(a, [](const QString &text) { return text.toUpper(); });
}

QVariant Lower(TArguments a)
{
    return ChangeText(a, [](const QString &text) { return text.toLower(); });
}

QVariant Trim(TArguments a)
{
    return ChangeText(a, [](const QString &text) { return text.trimmed(); });
}

QVariant Length(TArguments a)
{
    return ChangeText(a, [](const QString &text) { return text.size(); });
}

QVariant Left(TArguments a)
{
    return ChangeText(a, [&](const QString &text) { return text.left(qMax(0, WholeOf(a, 1, 0))); });
}

QVariant Right(TArguments a)
{
    return ChangeText(a, [&](const QString &text) { return text.right(qMax(0, WholeOf(a, 1, 0))); });
}

QVariant Substring(TArguments a)
{
    return ChangeText(a, [&](const QString &text) {
        const int from = WholeOf(a, 1, 1);
        const qsizetype start = from < 0 ? text.size() + from : from - 1;
        return start < 0 ? QString() : text.mid(start, qMax(0, WholeOf(a, 2, std::numeric_limits<int>::max())));
    });
}

QVariant Replace(TArguments a)
{
    return ChangeText(
        a, [&](QString text) { return TextOf(a, 1).isEmpty() ? text : text.replace(TextOf(a, 1), TextOf(a, 2)); });
}

QVariant Concat(TArguments a)
{
    QString result;
    for (const QVariant &value : a) {
        if (value.isNull())
            return {};
        result += PlainText(value);
    }
    return result;
}

template <auto Part>
QVariant PartOf(TArguments a)
{
    const auto moment = MomentFrom(a[0]);
    return moment ? QVariant(Part(*moment)) : QVariant();
}

QVariant DateOf(TArguments a)
{
    if (a.isEmpty())
        return QDate::currentDate();
    const auto moment = MomentFrom(a[0]);
    return moment ? QVariant(moment->date()) : QVariant();
}

QVariant Now(TArguments)
{
    return QDateTime::currentDateTime();
}

constexpr int Many = std::numeric_limits<int>::max();

constexpr TExpressionGrammar::TBuiltIn Functions[] = {
    {"Round", 1, 2, ToPlaces<&TDecimal::Rounded>},
    {"Truncate", 1, 2, ToPlaces<&TDecimal::Truncated>},
    {"Trunc", 1, 2, ToPlaces<&TDecimal::Truncated>},
    {"Floor", 1, 1, Floor},
    {"Ceiling", 1, 1, Ceiling},
    {"Abs", 1, 1, Absolute},
    {"IIF", 3, 3, Choose},
    {"If", 3, 3, Choose},
    {"IfNull", 2, 2, Coalesce},
    {"Coalesce", 1, Many, Coalesce},
    {"NullIf", 2, 2, NullIf},
    {"Greatest", 1, Many, Extreme<1>},
    {"Least", 1, Many, Extreme<-1>},
    {"Upper", 1, 1, Upper},
    {"Lower", 1, 1, Lower},
    {"Trim", 1, 1, Trim},
    {"Length", 1, 1, Length},
    {"Char_Length", 1, 1, Length},
    {"Left", 2, 2, Left},
    {"Right", 2, 2, Right},
    {"Substring", 2, 3, Substring},
    {"Substr", 2, 3, Substring},
    {"Replace", 3, 3, Replace},
    {"Concat", 1, Many, Concat},
    {"Date", 0, 1, DateOf},
    {"CurDate", 0, 0, DateOf},
    {"Now", 0, 0, Now},
    {"GetDate", 0, 0, Now},
    {"Year", 1, 1, PartOf<[](const QDateTime &m) { return m.date().year(); }>},
    {"Month", 1, 1, PartOf<[](const QDateTime &m) { return m.date().month(); }>},
    {"Day", 1, 1, PartOf<[](const QDateTime &m) { return m.date().day(); }>},
    {"Hour", 1, 1, PartOf<[](const QDateTime &m) { return m.time().hour(); }>},
    {"Minute", 1, 1, PartOf<[](const QDateTime &m) { return m.time().minute(); }>},
    {"Second", 1, 1, PartOf<[](const QDateTime &m) { return m.time().second(); }>},
};

} // namespace

std::span<const TExpressionGrammar::TBuiltIn> SqlFunctions()
{
    return Functions;
}
