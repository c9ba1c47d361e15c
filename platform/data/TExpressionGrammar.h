#pragma once

#include <QVariantList>

#include <span>

#include "TExpression.h"

/// A part of a compiled expression.
struct TExpression::TNode
{
    virtual ~TNode() = default;
    virtual QVariant Value(const TResolve &names) const = 0;
    /// The value, when it is the same for every row.
    virtual const QVariant *Constant() const { return nullptr; }
};

/// A comparison by the orders for which it is true.
struct TRelation
{
    bool Less, Equal, Greater;
    bool Holds(int order) const { return order < 0 ? Less : order > 0 ? Greater : Equal; }
};

class TExpressionParser;

/// A language of expressions, described by tables of its operators and functions.
struct TExpressionGrammar
{
    using TNodePtr = std::unique_ptr<TExpression::TNode>;

    struct TBinary
    {
        const char *Text;
        int Priority; // higher binds tighter, equal ones group from the left
        TNodePtr (*Make)(TNodePtr left, TNodePtr right);
    };
    struct TPrefix
    {
        const char *Text;
        int Priority;
        TNodePtr (*Make)(TNodePtr operand);
    };
    struct TBuiltIn
    {
        const char *Name;
        int LeastArguments, MostArguments;
        QVariant (*Apply)(const QVariantList &arguments);
    };

    std::span<const TBinary> Binary;
    std::span<const TPrefix> Prefix;
    std::span<const TBuiltIn> Functions;
    /// "\" in a text stands before a quote or a special character.
    bool Escapes = false;
    /// Reads what else may follow an operand, such as "IS NULL": true when something did, and the operand is in it now.
    bool (*ParseCondition)(TExpressionParser &parser, int leastPriority, TNodePtr &operand) = nullptr;

    /// The language of SQL conditions.
    static const TExpressionGrammar Sql;

    /// Makes the nodes of an operator that only needs the values of its operands.
    template <QVariant (*Apply)(const QVariant &, const QVariant &)>
    static TNodePtr Of(TNodePtr left, TNodePtr right);
    template <QVariant (*Apply)(const QVariant &)>
    static TNodePtr Of(TNodePtr operand);
};

/// Reads an expression by the rules of a grammar.
class TExpressionParser
{
public:
    using TNodePtr = TExpressionGrammar::TNodePtr;

    TExpressionParser(const QString &text, const TExpression::TFindFunction &functions,
                      const TExpressionGrammar &grammar);

    TNodePtr ParseAll();
    /// An operand with all operators behind it that bind at least so tightly.
    TNodePtr ParseLevel(int leastPriority);
    /// Operands with commas between them, up to the closing parenthesis.
    std::vector<TNodePtr> ParseList();
    /// Whether a sign or word of the language comes next, in any case; Skip also passes it.
    bool Is(const char *token) const;
    bool Skip(const char *token);
    void Expect(const char *token);
    [[noreturn]] void Fail(const QString &reason) const;

    const QStringList &Names() const { return FNames; }

private:
    enum TKind { End, Word, Name, Number, Text, Sign };

    void Next();
    void ReadQuoted(QChar closing, bool escapes);
    void ReadWhile(bool (*belongs)(QChar c));
    void ReadSign();
    TNodePtr ParseOperand(int leastPriority);
    TNodePtr ParseWord();
    TNodePtr ParseCall(const QString &name);
    TNodePtr NameNode(const QString &name);
    TExpression::TFunction FindFunction(const QString &name, qsizetype arguments) const;

    const QString FText;
    const TExpression::TFindFunction &FFunctions;
    const TExpressionGrammar &FGrammar;
    QStringList FNames;
    // What comes next: its kind, its text without quotes, and where it begins and ends.
    TKind FKind = End;
    QString FToken;
    qsizetype FStart = 0, FAt = 0;
};

/// Exact arithmetic of two numbers by "+", "-", "*", "/" or "%"; a float makes the result one. Nothing when the divisor
/// is 0.
QVariant Calculate(char operation, const QVariant &left, const QVariant &right);

template <QVariant (*Apply)(const QVariant &, const QVariant &)>
TExpressionGrammar::TNodePtr TExpressionGrammar::Of(TNodePtr left, TNodePtr right)
{
    struct TOperation : TExpression::TNode
    {
        TOperation(TNodePtr left, TNodePtr right) : Left(std::move(left)), Right(std::move(right)) {}
        QVariant Value(const TExpression::TResolve &names) const override
        {
            return Apply(Left->Value(names), Right->Value(names));
        }
        TNodePtr Left, Right;
    };
    return std::make_unique<TOperation>(std::move(left), std::move(right));
}

template <QVariant (*Apply)(const QVariant &)>
TExpressionGrammar::TNodePtr TExpressionGrammar::Of(TNodePtr operand)
{
    struct TOperation : TExpression::TNode
    {
        explicit TOperation(TNodePtr operand) : Operand(std::move(operand)) {}
        QVariant Value(const TExpression::TResolve &names) const override { return Apply(Operand->Value(names)); }
        TNodePtr Operand;
    };
    return std::make_unique<TOperation>(std::move(operand));
}
