#include "TJParser.h"

#include <QVariantList>

#include <cmath>

#include "Texts.h"

#include "platform/data/Formats.h"
#include "platform/data/TExpressionGrammar.h"

// An invalid value is none: an empty field, or the result of a division by zero. Every operation on it gives it back.

namespace {

using TNodePtr = TExpressionGrammar::TNodePtr;

[[noreturn]] void WrongType()
{
    throw EParseException(QStringLiteral("Przestawienie typów"));
}

bool IsText(const QVariant &value)
{
    return value.typeId() == QMetaType::QString;
}

bool IsBoolean(const QVariant &value)
{
    return value.typeId() == QMetaType::Bool;
}

/// A number as it is calculated with: a float, or an exact decimal.
QVariant ToNumber(const QVariant &value)
{
    if (IsBoolean(value))
        return QVariant::fromValue(TDecimal(value.toBool() ? -1 : 0));
    if (value.typeId() == QMetaType::Double)
        return value;
    const auto number = IsText(value) && value.toString().isEmpty() ? TDecimal() : ReadNumber(value);
    return number ? QVariant::fromValue(*number) : (WrongType(), value);
}

double ToFloat(const QVariant &value)
{
    return ToNumber(value).toDouble();
}

bool ToBoolean(const QVariant &value)
{
    if (IsBoolean(value))
        return value.toBool();
    const auto number = ReadNumber(value);
    return number && !number->IsZero();
}

template <char Sign>
QVariant Arithmetic(const QVariant &left, const QVariant &right)
{
    if (Sign == '+' && IsText(left))
        return left.toString() + PlainText(right);
    return Calculate(Sign, ToNumber(left), ToNumber(right));
}

QVariant Remainder(const QVariant &left, const QVariant &right)
{
    const auto whole = [](const QVariant &value) {
        return QVariant::fromValue(ToDecimal(ToNumber(value))->Rounded(0));
    };
    return Calculate('%', whole(left), whole(right));
}

QVariant Power(const QVariant &left, const QVariant &right)
{
    const QVariant base = ToNumber(left);
    const double exponent = ToFloat(right);
    constexpr int mostFactors = 16; // further powers seldom fit into a decimal
    if (exponent >= 0 && exponent <= mostFactors && exponent == std::floor(exponent)) {
        QVariant result = QVariant::fromValue(TDecimal(1));
        for (int i = 0; i < int(exponent); ++i)
            result = Calculate('*', result, base);
        return result;
    }
    const double size = std::pow(std::abs(base.toDouble()), exponent);
    return base.toDouble() < 0 && std::fmod(exponent, 2) == 1 ? -size : size;
}

/// The right value is compared as the left one's kind.
int Order(const QVariant &left, const QVariant &right)
{
    if (IsBoolean(left))
        return int(left.toBool()) - int(ToBoolean(right));
    if (IsText(left) || IsText(right))
        return CompareValues(left, right);
    return CompareValues(ToNumber(left), ToNumber(right));
}

template <TRelation Relation>
QVariant Compare(const QVariant &left, const QVariant &right)
{
    return Relation.Holds(Order(left, right));
}

/// AND, OR and XOR: of yes and no, or bit by bit of whole numbers.
template <auto Combine>
QVariant Logical(const QVariant &left, const QVariant &right)
{
    if (IsBoolean(left) || IsBoolean(right) || IsText(left) || IsText(right))
        return bool(Combine(qint64(ToBoolean(left)), qint64(ToBoolean(right))));
    const auto bits = [](const QVariant &value) { return ToDecimal(value)->Rounded(0).ToInt64(); };
    return QVariant::fromValue(TDecimal(Combine(bits(left), bits(right))));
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
    return !ToBoolean(value);
}

template <QVariant (*Apply)(const QVariant &, const QVariant &)>
QVariant Valid(const QVariant &left, const QVariant &right)
{
    return left.isValid() && right.isValid() ? Apply(left, right) : QVariant();
}

template <QVariant (*Apply)(const QVariant &)>
QVariant Valid(const QVariant &value)
{
    return value.isValid() ? Apply(value) : value;
}

template <QVariant (*Apply)(const QVariant &, const QVariant &)>
TNodePtr Binary(TNodePtr left, TNodePtr right)
{
    return TExpressionGrammar::Of<Valid<Apply>>(std::move(left), std::move(right));
}

template <QVariant (*Apply)(const QVariant &)>
TNodePtr Prefix(TNodePtr operand)
{
    return TExpressionGrammar::Of<Valid<Apply>>(std::move(operand));
}

struct TLike : TExpression::TNode
{
    TLike(TNodePtr text, TNodePtr pattern) : Text(std::move(text)), Pattern(std::move(pattern))
    {
        if (const QVariant *constant = Pattern->Constant())
            Compiled = WildcardExpression(PlainText(*constant));
    }
    QVariant Value(const TExpression::TResolve &names) const override
    {
        const QVariant text = Text->Value(names), pattern = Pattern->Value(names);
        if (!text.isValid() || !pattern.isValid())
            return {};
        return (Compiled ? *Compiled : WildcardExpression(PlainText(pattern))).match(PlainText(text)).hasMatch();
    }
    TNodePtr Text, Pattern;
    std::optional<QRegularExpression> Compiled;
};

TNodePtr Like(TNodePtr text, TNodePtr pattern)
{
    return std::make_unique<TLike>(std::move(text), std::move(pattern));
}

constexpr TExpressionGrammar::TBinary BinaryOperators[] = {
    {"AND", 1, Binary<Logical<std::bit_and<qint64>{}>>},
    {"OR", 1, Binary<Logical<std::bit_or<qint64>{}>>},
    {"XOR", 1, Binary<Logical<std::bit_xor<qint64>{}>>},
    {"=", 3, Binary<Compare<TRelation{false, true, false}>>},
    {"<>", 3, Binary<Compare<TRelation{true, false, true}>>},
    {"<", 3, Binary<Compare<TRelation{true, false, false}>>},
    {"<=", 3, Binary<Compare<TRelation{true, true, false}>>},
    {">", 3, Binary<Compare<TRelation{false, false, true}>>},
    {">=", 3, Binary<Compare<TRelation{false, true, true}>>},
    {"+", 4, Binary<Arithmetic<'+'>>},
    {"-", 4, Binary<Arithmetic<'-'>>},
    {"LIKE", 4, Like},
    {"*", 5, Binary<Arithmetic<'*'>>},
    {"/", 5, Binary<Arithmetic<'/'>>},
    {"%", 5, Binary<Remainder>},
    {"^", 6, Binary<Power>},
};

constexpr TExpressionGrammar::TPrefix PrefixOperators[] = {
    {"NOT", 2, Prefix<Not>},
    {"-", 6, Prefix<Negate>},
    {"+", 6, Prefix<Same>},
};

const TExpressionGrammar Grammar{BinaryOperators, PrefixOperators};

using TArguments = const QVariantList &;

QVariant Now(TArguments)
{
    return PlainText(QDateTime::currentDateTime()).left(19);
}

template <int Wanted>
QVariant Extreme(TArguments a)
{
    QVariant result = a.last();
    for (const QVariant &value : a)
        if (Order(value, result) * Wanted > 0)
            result = value;
    return result;
}

/// From the last one on; what it is divided by in an average is up to the aggregate.
QVariant Sum(TArguments a)
{
    QVariant result = a.last();
    for (qsizetype i = a.size() - 2; i >= 0; --i)
        result = Arithmetic<'+'>(result, a[i]);
    return result;
}

QVariant Choose(TArguments a)
{
    return a[0].isValid() ? a[ToBoolean(a[0]) ? 1 : 2] : QVariant();
}

QVariant Absolute(TArguments a)
{
    const QVariant number = ToNumber(a[0]);
    return CompareValues(number, 0) < 0 ? Negate(number) : number;
}

template <double (*Function)(double)>
QVariant OfFloat(TArguments a)
{
    const double result = Function(ToFloat(a[0]));
    return std::isfinite(result) ? QVariant(result) : QVariant();
}

constexpr int Many = std::numeric_limits<int>::max();

constexpr TExpressionGrammar::TBuiltIn StandardFunctions[] = {
    {"NOW", 0, 0, Now},
    {"MAX", 1, Many, Extreme<1>},
    {"MIN", 1, Many, Extreme<-1>},
    {"IIF", 3, 3, Choose},
    {"SUM", 1, Many, Sum},
    {"AVG", 1, Many, Sum},
    {"SIN", 1, 1, OfFloat<std::sin>},
    {"COS", 1, 1, OfFloat<std::cos>},
    {"TAN", 1, 1, OfFloat<std::tan>},
    {"EXP", 1, 1, OfFloat<std::exp>},
    {"LN", 1, 1, OfFloat<std::log>},
    {"ABS", 1, 1, Absolute},
    {"SQRT", 1, 1, OfFloat<std::sqrt>},
};

QVariant CallStandard(const TExpressionGrammar::TBuiltIn &function, TArguments arguments)
{
    if (arguments.size() < function.LeastArguments || arguments.size() > function.MostArguments)
        throw EParseException(QStringLiteral("Błędne argumenty funkcji \"%1\"").arg(QLatin1String(function.Name)));
    // The branch of an IIF that was not chosen may have failed.
    const bool failed = std::ranges::any_of(arguments, [](const QVariant &value) { return !value.isValid(); });
    return failed && function.Apply != Choose ? QVariant() : function.Apply(arguments);
}

/// Values of variables are numbers, texts, yes and no.
QVariant Normalized(const QVariant &value)
{
    if (value.isNull())
        return {};
    if (IsText(value) || IsBoolean(value) || ToDecimal(value))
        return value;
    const QString text = PlainText(value);
    return text.isEmpty() ? (WrongType(), value) : text;
}

} // namespace

TJParser::TJParser()
{
    for (const auto &function : StandardFunctions)
        RegisterFunction(QLatin1String(function.Name),
                         [&function](const QVariantList &arguments) { return CallStandard(function, arguments); });
}

void TJParser::SetEquation(const QString &text)
{
    // Functions are looked up when they are called.
    const auto functions = [this](const QString &name, TExpression::TFunction &function) {
        function = [this, name = name.toUpper()](const QVariantList &arguments) {
            const auto found = FFunctions.constFind(name);
            if (found == FFunctions.cend())
                throw EParseException(QStringLiteral("Nie znaleziono funkcji \"%1\"").arg(name));
            return (*found)(arguments);
        };
        return true;
    };
    try {
        FEquation = TExpression(text, functions, Grammar);
    } catch (const EExpressionError &) {
        throw EParseException(QStringLiteral("Błąd składni"));
    }
    FUsed.clear();
    for (const QString &name : FEquation.Names())
        FUsed += IndexOfVariable(name);
}

QVariant TJParser::Evaluate() const
{
    if (FEquation.IsEmpty())
        throw EParseException(QStringLiteral("Pusty stos"));
    const QVariant result = FEquation.Evaluate([this](int name) { return FVariables[FUsed[name]].Value; });
    const bool complete = std::ranges::all_of(FUsed, [this](int used) { return FVariables[used].Value.isValid(); });
    return result.isValid() || !complete ? result : QStringLiteral("-");
}

const QString &TJParser::GetVariableName(int index) const
{
    if (index < 0 || index >= VariableCount())
        throw EParseException(QStringLiteral("Błędny indeks zmiennej"));
    return FVariables[index].Name;
}

QVariant TJParser::GetVariable(const QString &name) const
{
    const auto found = std::ranges::find(FVariables, name.toUpper(), &TVariable::Name);
    return found == FVariables.end() ? QVariant() : found->Value;
}

int TJParser::IndexOfVariable(const QString &name)
{
    const auto found = std::ranges::find(FVariables, name.toUpper(), &TVariable::Name);
    if (found != FVariables.end())
        return int(found - FVariables.begin());
    FVariables += {name.toUpper(), QVariant::fromValue(TDecimal())};
    return VariableCount() - 1;
}

void TJParser::SetVariable(const QString &name, const QVariant &value)
{
    SetVariable(IndexOfVariable(name), value);
}

void TJParser::SetVariable(int index, const QVariant &value)
{
    FVariables[index].Value = Normalized(value);
}

void TJParser::RegisterFunction(const QString &name, const TExpression::TFunction &function)
{
    FFunctions.insert(name.toUpper(), function);
}

const TExpression::TFunction *TJParser::FindFunction(const QString &name) const
{
    const auto found = FFunctions.constFind(name.toUpper());
    return found == FFunctions.cend() ? nullptr : &*found;
}
