#pragma once

#include <map>

#include "TDecimal.h"
#include "TExpression.h"
#include "TRowStore.h"

/// The sums a dataset keeps over the rows it shows. A changed row corrects them; only a greatest or least value that
/// has left makes its sum start anew.
class TAggregates
{
public:
    explicit TAggregates(TDataSet::TPrivate &owner) : FOwner(owner) {}

    bool Active = false;

    /// The value of an expression such as "Sum(netto)" or "Sum(ilosc * cena) / Count(*)" over the rows for which the
    /// condition, if any, is true.
    QVariant Value(const QString &expression, const QString &condition = {});
    /// The value over some of the rows, by their places. Nothing is kept.
    QVariant ValueOf(const std::vector<int> &places, const QString &expression);
    /// Fields have changed.
    void Clear() { FSums.clear(); }
    /// All rows have to be read anew.
    void Reset();
    void RowLeaves(TRowId row) { Correct(&TAggregates::Subtract, row); }
    void RowComes(TRowId row) { Correct(&TAggregates::Add, row); }

private:
    /// One call of a sum function inside an expression.
    struct TTerm
    {
        enum TKind { Sum, Count, Average, Least, Greatest, Product } Kind;
        TExpression Expression; // none for Count(*)
        QList<const TField *> Fields;
        bool Known = false;
        TDecimal Total;
        int Rows = 0;
        QVariant Best;
    };
    struct TSum
    {
        std::vector<TTerm> Terms;
        TExpression Result; // over the terms
        TExpression Condition;
        QList<const TField *> ConditionFields;
        bool OnlyColumns = true; // nothing that may have another value by the time the row leaves
    };

    struct TUnknown
    {
        TSum *Sum;
        TTerm *Term;
    };

    TSum &Find(const QString &expression, const QString &condition);
    std::vector<TUnknown> Unknown();
    void SumUp(const std::vector<TUnknown> &terms);
    QList<const TField *> FieldsOf(const TExpression &expression, TSum &sum) const;
    TSum Compile(const QString &text, const QString &condition) const;
    void Correct(void (TAggregates::*correct)(TTerm &, TRowId), TRowId row);
    bool Counts(const TSum &sum, TRowId row);
    QVariant RowValue(const TTerm &term, TRowId row);
    void Add(TTerm &term, TRowId row);
    void Subtract(TTerm &term, TRowId row);
    QVariant Result(TSum &sum, TTerm &term);

    TDataSet::TPrivate &FOwner;
    std::map<std::pair<QString, QString>, TSum> FSums; // by expression and condition
};
