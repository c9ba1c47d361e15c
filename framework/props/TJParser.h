#pragma once

#include <QHash>

#include "platform/data/TExpression.h"

class EParseException : public EError
{
public:
    using EError::EError;
};

/// The row expressions of aggregates: "IIF(stan > 0, cena * ilosc, 0)". Compiled once by SetEquation, evaluated with
/// the values that its variables have at the time.
///
/// AND, OR and XOR share one level and group from the left; LIKE takes "*", "?" and sets; "^" is a power; the right
/// operand follows the kind of the left one ('10' + 5 is "105", 5 + '10' is 15). Numbers are exact decimals. A division
/// by zero makes the whole result the text "-", an empty variable makes it none.
class TJParser
{
public:
    TJParser();
    Q_DISABLE_COPY_MOVE(TJParser)

    const QString &Equation() const { return FEquation.Text(); }
    void SetEquation(const QString &text);
    QVariant Evaluate() const;

    // Variables are made by the equations that use them and kept for later ones; they are 0 until they are set. Their
    // names are in capital letters, and found in any case.
    int VariableCount() const { return int(FVariables.size()); }
    const QString &GetVariableName(int index) const;
    QVariant GetVariable(const QString &name) const;
    void SetVariable(const QString &name, const QVariant &value);
    void SetVariable(int index, const QVariant &value);

    /// Adds a function, or replaces one of that name, also for equations compiled before.
    void RegisterFunction(const QString &name, const TExpression::TFunction &function);
    const TExpression::TFunction *FindFunction(const QString &name) const;

private:
    struct TVariable
    {
        QString Name;
        QVariant Value;
    };
    int IndexOfVariable(const QString &name);

    TExpression FEquation;
    QList<TVariable> FVariables;
    QList<int> FUsed; // the equation's names as places in FVariables
    QHash<QString, TExpression::TFunction> FFunctions;
};
