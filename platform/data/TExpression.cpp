#include "TExpression.h"

#include <QVariantList>

#include "Formats.h"
#include "TExpressionGrammar.h"

using TNodePtr = TExpressionGrammar::TNodePtr;
using TResolve = TExpression::TResolve;

namespace {

struct TConstant : TExpression::TNode
{
    explicit TConstant(const QVariant &value) : Fixed(value) {}
    QVariant Value(const TResolve &) const override { return Fixed; }
    const QVariant *Constant() const override { return &Fixed; }
    QVariant Fixed;
};

struct TName : TExpression::TNode
{
    explicit TName(int index) : Index(index) {}
    QVariant Value(const TResolve &names) const override { return names(Index); }
    int Index;
};

struct TCall : TExpression::TNode
{
    TCall(TExpression::TFunction function, std::vector<TNodePtr> arguments)
        : Function(std::move(function)), Arguments(std::move(arguments))
    {
    }
    QVariant Value(const TResolve &names) const override
    {
        QVariantList values;
        values.reserve(qsizetype(Arguments.size()));
        for (const TNodePtr &argument : Arguments)
            values += argument->Value(names);
        return Function(values);
    }
    TExpression::TFunction Function;
    std::vector<TNodePtr> Arguments;
};

/// An operation on constants is one itself.
TNodePtr Folded(TNodePtr node, bool constant)
{
    return constant ? std::make_unique<TConstant>(node->Value({})) : std::move(node);
}

bool IsWordPart(QChar c)
{
    return c.isLetterOrNumber() || c == u'_' || c == u'$' || c == u'.' || c.isSurrogate();
}

bool IsNumberPart(QChar c)
{
    return (c >= u'0' && c <= u'9') || c == u'.';
}

/// What "\" and the character behind it mean in a text of SQL. Before "%" and "_" it stays, for LIKE.
QString Unescaped(QChar c)
{
    switch (c.unicode()) {
    case '0':
        return QString(QChar(0));
    case 'b':
        return QStringLiteral("\b");
    case 'n':
        return QStringLiteral("\n");
    case 'r':
        return QStringLiteral("\r");
    case 't':
        return QStringLiteral("\t");
    case 'Z':
        return QStringLiteral("\x1a");
    case '%':
    case '_':
        return u'\\' + QString(c);
    default:
        return c;
    }
}

} // namespace

TExpressionParser::TExpressionParser(const QString &text, const TExpression::TFindFunction &functions,
                                     const TExpressionGrammar &grammar)
    : FText(text), FFunctions(functions), FGrammar(grammar)
{
    Next();
}

TNodePtr TExpressionParser::ParseAll()
{
    if (FKind == End)
        return nullptr;
    TNodePtr result = ParseLevel(0);
    if (FKind != End)
        Fail(QStringLiteral("nieoczekiwane „%1”").arg(FToken));
    return result;
}

TNodePtr TExpressionParser::ParseLevel(int leastPriority)
{
    const auto next = [this] {
        return std::find_if(FGrammar.Binary.begin(), FGrammar.Binary.end(), [this](auto &o) { return Is(o.Text); });
    };
    TNodePtr left = ParseOperand(leastPriority);
    for (;;) {
        if (FGrammar.ParseCondition && FGrammar.ParseCondition(*this, leastPriority, left))
            continue;
        const auto found = next();
        if (found == FGrammar.Binary.end() || found->Priority < leastPriority)
            return left;
        Next();
        TNodePtr right = ParseLevel(found->Priority + 1);
        const bool constant = left->Constant() && right->Constant();
        left = Folded(found->Make(std::move(left), std::move(right)), constant);
    }
}

std::vector<TNodePtr> TExpressionParser::ParseList()
{
    std::vector<TNodePtr> result;
    if (Skip(")"))
        return result;
    do
        result.push_back(ParseLevel(0));
    while (Skip(","));
    Expect(")");
    return result;
}

TNodePtr TExpressionParser::ParseOperand(int leastPriority)
{
    for (const auto &prefix : FGrammar.Prefix) {
        // It may stand behind another one of its kind, but not behind an operator that binds tighter.
        if (!Is(prefix.Text) || prefix.Priority + 1 < leastPriority)
            continue;
        Next();
        TNodePtr operand = ParseLevel(prefix.Priority + 1);
        const bool constant = operand->Constant();
        return Folded(prefix.Make(std::move(operand)), constant);
    }
    if (Skip("(")) {
        TNodePtr inner = ParseLevel(0);
        Expect(")");
        return inner;
    }
    const QString token = FToken;
    switch (FKind) {
    case Word:
        return ParseWord();
    case Name:
        Next();
        return NameNode(token);
    case Text:
        Next();
        return std::make_unique<TConstant>(token);
    case Number:
        if (const auto number = TDecimal::Parse(token)) {
            Next();
            return std::make_unique<TConstant>(QVariant::fromValue(*number));
        }
        Fail(QStringLiteral("„%1” nie jest liczbą").arg(token));
    case End:
        Fail(QStringLiteral("brakuje dalszego ciągu"));
    case Sign:
        break;
    }
    Fail(QStringLiteral("nieoczekiwane „%1”").arg(token));
}

TNodePtr TExpressionParser::ParseWord()
{
    static const struct
    {
        const char *Text;
        QVariant Value;
    } constants[] = {{"TRUE", true}, {"FALSE", false}, {"NULL", {}}};
    for (const auto &constant : constants)
        if (Skip(constant.Text))
            return std::make_unique<TConstant>(constant.Value);
    const auto isNext = [this](const auto &operation) { return Is(operation.Text); };
    if (std::ranges::any_of(FGrammar.Binary, isNext) || std::ranges::any_of(FGrammar.Prefix, isNext))
        Fail(QStringLiteral("nieoczekiwane „%1”").arg(FToken));
    const QString name = FToken;
    Next();
    return Skip("(") ? ParseCall(name) : NameNode(name);
}

TNodePtr TExpressionParser::ParseCall(const QString &name)
{
    std::vector<TNodePtr> arguments = ParseList();
    TExpression::TFunction function = FindFunction(name, qsizetype(arguments.size()));
    return std::make_unique<TCall>(std::move(function), std::move(arguments));
}

TNodePtr TExpressionParser::NameNode(const QString &name)
{
    qsizetype index = 0;
    while (index < FNames.size() && FNames[index].compare(name, Qt::CaseInsensitive) != 0)
        ++index;
    if (index == FNames.size())
        FNames += name;
    return std::make_unique<TName>(int(index));
}

TExpression::TFunction TExpressionParser::FindFunction(const QString &name, qsizetype arguments) const
{
    TExpression::TFunction function;
    if (FFunctions && FFunctions(name, function))
        return function;
    for (const auto &known : FGrammar.Functions) {
        if (name.compare(QLatin1String(known.Name), Qt::CaseInsensitive) != 0)
            continue;
        if (arguments < known.LeastArguments || arguments > known.MostArguments)
            Fail(QStringLiteral("funkcja %1 ma inną liczbę argumentów").arg(name));
        return known.Apply;
    }
    Fail(QStringLiteral("nie ma funkcji „%1”").arg(name));
}

bool TExpressionParser::Is(const char *token) const
{
    return (FKind == Word || FKind == Sign) && FToken.compare(QLatin1String(token), Qt::CaseInsensitive) == 0;
}

bool TExpressionParser::Skip(const char *token)
{
    const bool found = Is(token);
    if (found)
        Next();
    return found;
}

void TExpressionParser::Expect(const char *token)
{
    if (!Skip(token))
        Fail(QStringLiteral("brakuje „%1”").arg(QLatin1String(token)));
}

void TExpressionParser::Fail(const QString &reason) const
{
    throw EExpressionError(
        QStringLiteral("Błąd w wyrażeniu „%1”, znak %2: %3.").arg(FText).arg(FStart + 1).arg(reason));
}

void TExpressionParser::Next()
{
    while (FAt < FText.size() && FText[FAt].isSpace())
        ++FAt;
    FStart = FAt;
    FToken.clear();
    if (FAt == FText.size()) {
        FKind = End;
        return;
    }
    const QChar c = FText[FAt];
    const bool pointWithDigits = c == u'.' && FAt + 1 < FText.size() && FText[FAt + 1].isDigit();
    if (c == u'\'' || c == u'"') {
        FKind = Text;
        ReadQuoted(c, FGrammar.Escapes);
    } else if (c == u'[' || c == u'`') {
        FKind = Name;
        ReadQuoted(c == u'[' ? u']' : c, false);
    } else if (IsNumberPart(c) && (c != u'.' || pointWithDigits)) {
        FKind = Number;
        ReadWhile(IsNumberPart);
        if (pointWithDigits)
            FToken.prepend(u'0');
    } else if (IsWordPart(c)) {
        FKind = Word;
        ReadWhile(IsWordPart);
    } else
        ReadSign();
}

void TExpressionParser::ReadWhile(bool (*belongs)(QChar c))
{
    while (FAt < FText.size() && belongs(FText[FAt]))
        FToken += FText[FAt++];
}

void TExpressionParser::ReadQuoted(QChar closing, bool escapes)
{
    while (++FAt < FText.size()) {
        const QChar c = FText[FAt];
        const bool more = FAt + 1 < FText.size();
        if (c == u'\\' && more && (escapes || (FKind == Text && FText[FAt + 1] == closing)))
            FToken += Unescaped(FText[++FAt]);
        else if (c != closing)
            FToken += c;
        else if (more && FText[FAt + 1] == closing)
            FToken += FText[++FAt];
        else {
            ++FAt;
            return;
        }
    }
    Fail(QStringLiteral("brakuje zamykającego %1").arg(closing));
}

void TExpressionParser::ReadSign()
{
    FKind = Sign;
    const QStringView two = QStringView(FText).mid(FAt, 2);
    const bool isPair = two == u"<=" || two == u">=" || two == u"<>" || two == u"!=";
    FToken = two.left(isPair ? 2 : 1).toString();
    FAt += FToken.size();
}

TExpression::TExpression() = default;
TExpression::~TExpression() = default;
TExpression::TExpression(TExpression &&) noexcept = default;
TExpression &TExpression::operator=(TExpression &&) noexcept = default;

TExpression::TExpression(const QString &text, const TFindFunction &functions)
    : TExpression(text, functions, TExpressionGrammar::Sql)
{
}

TExpression::TExpression(const QString &text, const TFindFunction &functions, const TExpressionGrammar &grammar)
    : FText(text)
{
    TExpressionParser parser(text, functions, grammar);
    FRoot = parser.ParseAll();
    FNames = parser.Names();
}

QVariant TExpression::Evaluate(const TResolve &value) const
{
    return FRoot ? FRoot->Value(value) : QVariant();
}

bool TExpression::Test(const TResolve &value) const
{
    const QVariant result = Evaluate(value);
    if (result.typeId() == QMetaType::Bool)
        return result.toBool();
    const auto number = ReadNumber(result);
    return number && !number->IsZero();
}
