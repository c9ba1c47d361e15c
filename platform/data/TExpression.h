#pragma once

#include <QVariant>
#include <QVariantList>

#include <functional>
#include <memory>

#include "EError.h"

/// The expression cannot be read; the message quotes the place.
class EExpressionError : public EError
{
public:
    using EError::EError;
};

struct TExpressionGrammar;

/// A compiled expression over named values, calculated with exact decimals. Serves filters, check constraints,
/// aggregates, calculated columns and printouts.
///
///     symbol LIKE 'A%' AND (cena > 10.5 OR grupa IN ('X', 'Y')) AND NOT data IS NULL
///     Round(ilosc * cena, 2)      IIF(saldo < 0, 'do zapłaty', '')
///
/// Names with blanks stand in brackets or backquotes. Texts are written as MySQL reads them, so that a TSqlText's
/// ToString() is an expression too. NULL behaves as in SQL, and so does a division by zero; AND binds tighter than OR;
/// texts compare as on the server. "+" also joins texts and adds days to dates.
class TExpression
{
public:
    using TResolve = std::function<QVariant(int name)>;
    using TFunction = std::function<QVariant(const QVariantList &arguments)>;
    /// Looks up functions beyond the built-in ones: true and the function when the name is known.
    using TFindFunction = std::function<bool(const QString &name, TFunction &function)>;
    struct TNode;

    TExpression();
    explicit TExpression(const QString &text, const TFindFunction &functions = {});
    /// In another language than that of SQL conditions.
    TExpression(const QString &text, const TFindFunction &functions, const TExpressionGrammar &grammar);
    ~TExpression();
    TExpression(TExpression &&) noexcept;
    TExpression &operator=(TExpression &&) noexcept;

    bool IsEmpty() const { return !FRoot; }
    const QString &Text() const { return FText; }
    /// The names it uses, each once; Evaluate asks for their values by place in this list.
    const QStringList &Names() const { return FNames; }
    QVariant Evaluate(const TResolve &value) const;
    /// True only when the result is true: NULL is not.
    bool Test(const TResolve &value) const;

private:
    QString FText;
    QStringList FNames;
    std::unique_ptr<TNode> FRoot;
};
