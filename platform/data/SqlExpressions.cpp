// The language of SQL conditions, as filters, constraints and calculated columns use it.

#include "TExpressionGrammar.h"

#include <QSet>
#include <QVariantList>

#include <cmath>

#include "Collation.h"
#include "SqlValues.h"
#include "TLikePattern.h"

using TNode = TExpression::TNode;
using TNodePtr = TExpressionGrammar::TNodePtr;
using TResolve = TExpression::TResolve;

namespace {

bool IsFloat(const QVariant &value)
{
    return value.typeId() == QMetaType::Double || value.typeId() == QMetaType::Float;
}

/// Products keep so many places that 18 digits remain before the point; what is more is taken from the longer factor.
TDecimal Product(const TDecimal &a, const TDecimal &b)
{
    constexpr int mostPlaces = 20;
    if (a.Scale() + b.Scale() <= mostPlaces)
        return a * b;
    if (a.Scale() < b.Scale())
        return Product(b, a);
    return a.Rounded(qMax(mostPlaces / 2, mostPlaces - b.Scale())) * b.Rounded(qMin(mostPlaces / 2, b.Scale()));
}

QVariant CalculateDecimals(char operation, const TDecimal &a, const TDecimal &b)
{
    constexpr int quotientPlaces = 16;
    if (b.IsZero() && (operation == '/' || operation == '%'))
        return {};
    switch (operation) {
    case '+':
        return FromDecimal(a + b);
    case '-':
        return FromDecimal(a - b);
    case '*':
        return FromDecimal(Product(a, b));
    case '/':
        return FromDecimal(a.DividedBy(b, quotientPlaces).Trimmed());
    default: {
        // The whole quotient, cut off; the rest keeps the sign of the dividend.
        const int scale = qMax(a.Scale(), b.Scale());
        TDecimal quotient = a.DividedBy(b, 0);
        if ((quotient * b).Abs() > a.Abs())
            quotient -= a.Sign() * b.Sign();
        return FromDecimal((a - quotient * b).Rounded(scale));
    }
    }
}

QVariant CalculateFloats(char operation, double a, double b)
{
    switch (operation) {
    case '+':
        return a + b;
    case '-':
        return a - b;
    case '*':
        return a * b;
    case '/':
        return b == 0 ? QVariant() : a / b;
    default:
        return b == 0 ? QVariant() : std::fmod(a, b);
    }
}

template <char Operation>
QVariant Arithmetic(const QVariant &left, const QVariant &right)
{
    if (left.isNull() || right.isNull())
        return {};
    const auto number = [](const QVariant &value) { return IsFloat(value) ? value : FromDecimal(NumberFrom(value)); };
    return Calculate(Operation, number(left), number(right));
}

QVariant AddDays(const QVariant &moment, const TDecimal &days)
{
    if (moment.typeId() == QMetaType::QDate)
        return moment.toDate().addDays(days.ToInt64());
    // Whole days keep the hour also where the clocks change.
    constexpr int msecsPerDay = 24 * 60 * 60 * 1000;
    const TDecimal whole = days.Truncated(0);
    return moment.toDateTime().addDays(whole.ToInt64()).addMSecs(((days - whole) * msecsPerDay).ToInt64());
}

QVariant Add(const QVariant &left, const QVariant &right)
{
    if (left.isNull() || right.isNull())
        return {};
    if (IsText(left) || IsText(right))
        return PlainText(left) + PlainText(right);
    if (IsMoment(left) && ToDecimal(right))
        return AddDays(left, *ToDecimal(right));
    return Arithmetic<'+'>(left, right);
}

QVariant Subtract(const QVariant &left, const QVariant &right)
{
    if (!IsMoment(left) || right.isNull())
        return Arithmetic<'-'>(left, right);
    if (const auto days = ToDecimal(right))
        return AddDays(left, -*days);
    const auto other = MomentFrom(right);
    return other ? QVariant(other->date().daysTo(left.toDate())) : QVariant();
}

QVariant DivideWhole(const QVariant &left, const QVariant &right)
{
    const QVariant quotient = Arithmetic<'/'>(left, right);
    return quotient.isNull() ? quotient : FromDecimal(ToDecimal(quotient)->Truncated(0));
}

QVariant Negate(const QVariant &value)
{
    return Arithmetic<'-'>(0, value);
}

QVariant Same(const QVariant &value)
{
    return value;
}

QVariant Not(const QVariant &value)
{
    const TTruth truth = Truth(value);
    return truth == TTruth::Unknown ? QVariant() : truth == TTruth::False;
}

QVariant Xor(const QVariant &left, const QVariant &right)
{
    const TTruth a = Truth(left), b = Truth(right);
    return a == TTruth::Unknown || b == TTruth::Unknown ? QVariant() : a != b;
}

/// AND and OR: one operand with the deciding truth settles the matter, even beside an unknown one.
template <TTruth Deciding>
struct TLogical : TNode
{
    TLogical(TNodePtr left, TNodePtr right) : Left(std::move(left)), Right(std::move(right)) {}
    QVariant Value(const TResolve &names) const override
    {
        const TTruth left = Truth(Left->Value(names));
        if (left == Deciding)
            return Deciding == TTruth::True;
        const TTruth right = Truth(Right->Value(names));
        if (right == Deciding)
            return Deciding == TTruth::True;
        return left == TTruth::Unknown || right == TTruth::Unknown ? QVariant() : Deciding != TTruth::True;
    }
    TNodePtr Left, Right;
};

template <class T>
TNodePtr Make(TNodePtr left, TNodePtr right)
{
    return std::make_unique<T>(std::move(left), std::move(right));
}

/// What values of rows are compared with. The text of a constant is read as a number and as a date only once.
class TComparand
{
public:
    explicit TComparand(TNodePtr node, bool equalityMatters = false)
        : FNode(std::move(node)), FConstant(FNode->Constant()), FEqualityMatters(equalityMatters)
    {
        if (!FConstant)
            return;
        if (!IsFloat(*FConstant))
            FNumber = ReadNumber(*FConstant);
        if (!IsText(*FConstant))
            return;
        if (const auto date = ParseDate(FConstant->toString()))
            FMoment = *date;
        else if (const auto moment = ParseDateTime(FConstant->toString()))
            FMoment = *moment;
    }

    /// Order of a value that is not NULL to this one; nothing when this one is NULL.
    std::optional<int> OrderOf(const QVariant &value, const TResolve &names) const
    {
        if (!FConstant) {
            const QVariant other = FNode->Value(names);
            return other.isNull() ? std::nullopt : std::optional(SqlOrder(value, other, FEqualityMatters));
        }
        if (FConstant->isNull())
            return std::nullopt;
        if (FNumber && !IsText(value) && !IsFloat(value))
            if (const auto number = ToDecimal(value))
                return *number < *FNumber ? -1 : *FNumber < *number;
        return SqlOrder(value, FMoment.isValid() && IsMoment(value) ? FMoment : *FConstant, FEqualityMatters);
    }

private:
    TNodePtr FNode;
    const QVariant *FConstant;
    bool FEqualityMatters;
    std::optional<TDecimal> FNumber;
    QVariant FMoment;
};

struct TComparison : TNode
{
    TComparison(TNodePtr left, TRelation relation, TNodePtr right)
        : Left(std::move(left)), Right(std::move(right), relation.Less == relation.Greater), Relation(relation)
    {
    }
    QVariant Value(const TResolve &names) const override
    {
        const QVariant left = Left->Value(names);
        const auto order = left.isNull() ? std::nullopt : Right.OrderOf(left, names);
        return order ? Relation.Holds(*order) : QVariant();
    }
    TNodePtr Left;
    TComparand Right;
    TRelation Relation;
};

template <TRelation Relation>
TNodePtr Compare(TNodePtr left, TNodePtr right)
{
    return std::make_unique<TComparison>(std::move(left), Relation, std::move(right));
}

// Conditions that are no operators

struct TIsNull : TNode
{
    TIsNull(TNodePtr operand, bool negated) : Operand(std::move(operand)), Negated(negated) {}
    QVariant Value(const TResolve &names) const override { return Operand->Value(names).isNull() != Negated; }
    TNodePtr Operand;
    bool Negated;
};

struct TBetween : TNode
{
    TBetween(TNodePtr operand, TNodePtr low, TNodePtr high)
        : Operand(std::move(operand)), Low(std::move(low)), High(std::move(high))
    {
    }
    QVariant Value(const TResolve &names) const override
    {
        const QVariant value = Operand->Value(names);
        if (value.isNull())
            return {};
        const auto low = Low.OrderOf(value, names), high = High.OrderOf(value, names);
        if ((low && *low < 0) || (high && *high > 0))
            return false; // whatever the other bound
        return low && high ? true : QVariant();
    }
    TNodePtr Operand;
    TComparand Low, High;
};

/// A long list of constants: finding a value costs the same however long it is.
struct TInConstants : TNode
{
    TInConstants(TNodePtr operand, const QVariantList &values) : Operand(std::move(operand))
    {
        for (const QVariant &value : values) {
            HasNull |= value.isNull();
            if (!value.isNull())
                Keys.insert(Key(value));
        }
    }
    QVariant Value(const TResolve &names) const override
    {
        const QVariant value = Operand->Value(names);
        if (value.isNull())
            return {};
        if (Keys.contains(Key(value)))
            return true;
        return HasNull ? QVariant() : false;
    }
    /// One text for all values that SQL calls equal.
    static QString Key(const QVariant &value)
    {
        if (const auto number = ToDecimal(value))
            return number->Trimmed().ToString();
        static const QString midnight = QStringLiteral(" 00:00:00");
        const QString text = CollationKey(PlainText(value));
        return text.endsWith(midnight) ? text.chopped(midnight.size()) : text;
    }
    TNodePtr Operand;
    QSet<QString> Keys;
    bool HasNull = false;
};

struct TIn : TNode
{
    TIn(TNodePtr operand, std::vector<TNodePtr> list) : Operand(std::move(operand))
    {
        for (TNodePtr &item : list)
            List.emplace_back(std::move(item), true);
    }
    QVariant Value(const TResolve &names) const override
    {
        const QVariant value = Operand->Value(names);
        if (value.isNull())
            return {};
        bool unknown = false;
        for (const TComparand &item : List) {
            const auto order = item.OrderOf(value, names);
            if (order == 0)
                return true;
            unknown |= !order;
        }
        return unknown ? QVariant() : false;
    }
    TNodePtr Operand;
    std::vector<TComparand> List;
};

TNodePtr MakeIn(TNodePtr operand, std::vector<TNodePtr> list)
{
    constexpr size_t longList = 10;
    const bool constant = std::ranges::all_of(list, [](const TNodePtr &item) { return item->Constant() != nullptr; });
    if (!constant || list.size() < longList)
        return std::make_unique<TIn>(std::move(operand), std::move(list));
    QVariantList values;
    for (const TNodePtr &item : list)
        values += *item->Constant();
    return std::make_unique<TInConstants>(std::move(operand), values);
}

struct TLike : TNode
{
    TLike(TNodePtr text, TNodePtr pattern) : Text(std::move(text)), Pattern(std::move(pattern))
    {
        if (const QVariant *constant = Pattern->Constant(); constant && !constant->isNull())
            Compiled.emplace(PlainText(*constant));
    }
    QVariant Value(const TResolve &names) const override
    {
        const QVariant text = Text->Value(names);
        if (text.isNull())
            return {};
        if (Compiled)
            return Compiled->Matches(PlainText(text));
        const QVariant pattern = Pattern->Value(names);
        return pattern.isNull() ? QVariant() : TLikePattern(PlainText(pattern)).Matches(PlainText(text));
    }
    TNodePtr Text, Pattern;
    std::optional<TLikePattern> Compiled;
};

enum TSqlPriority { OrLevel = 1, XorLevel, AndLevel, NotLevel, ConditionLevel, SumLevel, ProductLevel, SignLevel };

constexpr TExpressionGrammar::TBinary SqlBinary[] = {
    {"OR", OrLevel, Make<TLogical<TTruth::True>>},
    {"XOR", XorLevel, TExpressionGrammar::Of<Xor>},
    {"AND", AndLevel, Make<TLogical<TTruth::False>>},
    {"=", ConditionLevel, Compare<TRelation{false, true, false}>},
    {"<>", ConditionLevel, Compare<TRelation{true, false, true}>},
    {"!=", ConditionLevel, Compare<TRelation{true, false, true}>},
    {"<", ConditionLevel, Compare<TRelation{true, false, false}>},
    {"<=", ConditionLevel, Compare<TRelation{true, true, false}>},
    {">", ConditionLevel, Compare<TRelation{false, false, true}>},
    {">=", ConditionLevel, Compare<TRelation{false, true, true}>},
    {"+", SumLevel, TExpressionGrammar::Of<Add>},
    {"-", SumLevel, TExpressionGrammar::Of<Subtract>},
    {"*", ProductLevel, TExpressionGrammar::Of<Arithmetic<'*'>>},
    {"/", ProductLevel, TExpressionGrammar::Of<Arithmetic<'/'>>},
    {"%", ProductLevel, TExpressionGrammar::Of<Arithmetic<'%'>>},
    {"MOD", ProductLevel, TExpressionGrammar::Of<Arithmetic<'%'>>},
    {"DIV", ProductLevel, TExpressionGrammar::Of<DivideWhole>},
};

constexpr TExpressionGrammar::TPrefix SqlPrefix[] = {
    {"NOT", NotLevel, TExpressionGrammar::Of<Not>},
    {"-", SignLevel, TExpressionGrammar::Of<Negate>},
    {"+", SignLevel, TExpressionGrammar::Of<Same>},
};

/// IS NULL, IN, BETWEEN and LIKE, each also with NOT.
bool ParseSqlCondition(TExpressionParser &parser, int leastPriority, TNodePtr &operand)
{
    if (leastPriority > ConditionLevel)
        return false;
    if (parser.Skip("IS")) {
        const bool negated = parser.Skip("NOT");
        parser.Expect("NULL");
        operand = std::make_unique<TIsNull>(std::move(operand), negated);
        return true;
    }
    const bool negated = parser.Skip("NOT");
    if (parser.Skip("IN")) {
        parser.Expect("(");
        operand = MakeIn(std::move(operand), parser.ParseList());
    } else if (parser.Skip("BETWEEN")) {
        TNodePtr low = parser.ParseLevel(ConditionLevel + 1);
        parser.Expect("AND");
        operand = std::make_unique<TBetween>(std::move(operand), std::move(low), parser.ParseLevel(ConditionLevel + 1));
    } else if (parser.Skip("LIKE"))
        operand = std::make_unique<TLike>(std::move(operand), parser.ParseLevel(ConditionLevel + 1));
    else if (negated)
        parser.Fail(QStringLiteral("po NOT brakuje IN, LIKE albo BETWEEN"));
    else
        return false;
    if (negated)
        operand = TExpressionGrammar::Of<Not>(std::move(operand));
    return true;
}

} // namespace

const TExpressionGrammar TExpressionGrammar::Sql{SqlBinary, SqlPrefix, SqlFunctions(), true, ParseSqlCondition};

TTruth Truth(const QVariant &value)
{
    if (value.typeId() == QMetaType::Bool)
        return value.toBool() ? TTruth::True : TTruth::False;
    if (value.isNull())
        return TTruth::Unknown;
    const auto number = ReadNumber(value);
    return number && !number->IsZero() ? TTruth::True : TTruth::False;
}

TDecimal NumberFrom(const QVariant &value)
{
    if (const auto number = ReadNumber(value))
        return *number;
    throw EExpressionError(QStringLiteral("„%1” nie jest liczbą.").arg(PlainText(value)));
}

std::optional<QDateTime> MomentFrom(const QVariant &value)
{
    if (IsText(value))
        return ParseDateTime(value.toString());
    if (value.typeId() == QMetaType::QTime)
        return QDateTime(QDate::currentDate(), value.toTime());
    return IsMoment(value) ? std::optional(value.toDateTime()) : std::nullopt;
}

int SqlOrder(const QVariant &a, const QVariant &b, bool equalityMatters)
{
    if (IsText(a) && IsText(b))
        return equalityMatters ? !SameText(Held<QString>(a), Held<QString>(b))
                               : CollationOrder(Held<QString>(a), Held<QString>(b));
    // Beside a number an empty text is 0.
    const auto isBlank = [](const QVariant &value) {
        return IsText(value) && QStringView(Held<QString>(value)).trimmed().isEmpty();
    };
    if (isBlank(a) && ToDecimal(b))
        return CompareValues(0, b);
    return CompareValues(a, isBlank(b) && ToDecimal(a) ? QVariant(0) : b);
}

QVariant Calculate(char operation, const QVariant &left, const QVariant &right)
{
    if (IsFloat(left) || IsFloat(right))
        return CalculateFloats(operation, left.toDouble(), right.toDouble());
    return CalculateDecimals(operation, *ToDecimal(left), *ToDecimal(right));
}
