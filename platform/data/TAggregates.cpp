#include "TAggregates.h"

#include <functional>

#include <QRegularExpression>

#include "EError.h"
#include "Formats.h"
#include "TDataSetPrivate.h"

namespace {

/// The place behind a bracket's partner, texts in quotes left aside.
qsizetype BehindBracket(const QString &text, qsizetype open)
{
    int depth = 0;
    QChar quote;
    for (qsizetype i = open; i < text.size(); ++i) {
        const QChar c = text[i];
        if (!quote.isNull())
            quote = c == quote ? QChar() : quote;
        else if (c == u'\'' || c == u'"')
            quote = c;
        else if (c == u'(')
            ++depth;
        else if (c == u')' && --depth == 0)
            return i + 1;
    }
    throw EDatabaseError(QStringLiteral("W wyrażeniu \"%1\" brakuje nawiasu.").arg(text));
}

} // namespace

QList<const TField *> TAggregates::FieldsOf(const TExpression &expression, TSum &sum) const
{
    QList<const TField *> fields;
    for (const QString &name : expression.Names()) {
        fields += FOwner.Owner.FieldByName(name);
        sum.OnlyColumns &= fields.back()->FieldKind() == fkData;
    }
    return fields;
}

TAggregates::TSum TAggregates::Compile(const QString &text, const QString &condition) const
{
    static const QRegularExpression call(QStringLiteral("\\b(SUM|COUNT|AVG|MIN|MAX|PRODUCT)\\s*\\("),
                                         QRegularExpression::CaseInsensitiveOption);
    static const QStringList kinds{QStringLiteral("SUM"), QStringLiteral("COUNT"), QStringLiteral("AVG"),
                                   QStringLiteral("MIN"), QStringLiteral("MAX"),   QStringLiteral("PRODUCT")};
    TSum sum;
    if (!condition.isEmpty())
        sum.Condition = TExpression(condition);
    sum.ConditionFields = FieldsOf(sum.Condition, sum);
    QString result; // the expression with a name in place of each call
    qsizetype from = 0;
    for (auto found = call.match(text); found.hasMatch(); found = call.match(text, from)) {
        const qsizetype open = found.capturedEnd() - 1;
        const qsizetype end = BehindBracket(text, open);
        const QString argument = text.mid(open + 1, end - open - 2).trimmed();
        TTerm term;
        term.Kind = TTerm::TKind(kinds.indexOf(found.captured(1).toUpper()));
        if (argument != u"*")
            term.Expression = TExpression(argument);
        term.Fields = FieldsOf(term.Expression, sum);
        result += text.mid(from, found.capturedStart() - from) + QStringLiteral("[%1]").arg(sum.Terms.size());
        sum.Terms.push_back(std::move(term));
        from = end;
    }
    sum.Result = TExpression(result + text.mid(from));
    return sum;
}

TAggregates::TSum &TAggregates::Find(const QString &expression, const QString &condition)
{
    const std::pair key(expression, condition);
    const auto known = FSums.find(key);
    return known != FSums.end() ? known->second : FSums.emplace(key, Compile(expression, condition)).first->second;
}

QVariant TAggregates::Value(const QString &expression, const QString &condition)
{
    if (!FOwner.View || expression.trimmed().isEmpty())
        return {};
    FOwner.AwaitRows();
    TSum &sum = Find(expression, condition);
    const QStringList &names = sum.Result.Names();
    return sum.Result.Evaluate([&](int name) { return Result(sum, sum.Terms[names[name].toInt()]); });
}

QVariant TAggregates::ValueOf(const std::vector<int> &places, const QString &expression)
{
    if (!FOwner.View || expression.trimmed().isEmpty())
        return {};
    TSum sum = Compile(expression, {});
    std::vector<TRowId> rows;
    for (const int place : places)
        rows.push_back(FOwner.RowAt(place));
    const QScopedValueRollback adding(FOwner.AddsUp, true);
    if (!sum.OnlyColumns) {
        std::vector<TRowId> sorted = rows;
        std::ranges::sort(sorted);
        FOwner.CalculateAmong(sorted);
    }
    for (TTerm &term : sum.Terms) {
        for (const TRowId row : rows)
            Add(term, row);
        term.Known = true;
    }
    const QStringList &names = sum.Result.Names();
    return sum.Result.Evaluate([&](int name) { return Result(sum, sum.Terms[names[name].toInt()]); });
}

void TAggregates::Reset()
{
    for (auto &[key, sum] : FSums)
        for (TTerm &term : sum.Terms)
            term.Known = false;
}

bool TAggregates::Counts(const TSum &sum, TRowId row)
{
    const auto value = [&](int name) { return FOwner.ValueOf(row, sum.ConditionFields[name]); };
    return sum.Condition.IsEmpty() || sum.Condition.Test(std::cref(value));
}

QVariant TAggregates::RowValue(const TTerm &term, TRowId row)
{
    if (term.Expression.IsEmpty())
        return true;
    const auto value = [&](int name) { return FOwner.ValueOf(row, term.Fields[name]); };
    return term.Expression.Evaluate(std::cref(value)); // a copy of it would take memory for every row
}

void TAggregates::Add(TTerm &term, TRowId row)
{
    const QVariant value = RowValue(term, row);
    if (value.isNull())
        return;
    ++term.Rows;
    if (term.Kind == TTerm::Sum || term.Kind == TTerm::Average)
        term.Total += ToDecimal(value).value_or(TDecimal());
    else if (term.Kind == TTerm::Product)
        term.Total =
            term.Rows == 1 ? ToDecimal(value).value_or(TDecimal()) : term.Total * ToDecimal(value).value_or(TDecimal());
    else if (term.Kind != TTerm::Count) {
        const int order = term.Best.isNull() ? 0 : CompareValues(value, term.Best);
        if (term.Best.isNull() || (term.Kind == TTerm::Least ? order < 0 : order > 0))
            term.Best = value;
    }
}

void TAggregates::Subtract(TTerm &term, TRowId row)
{
    const QVariant value = RowValue(term, row);
    if (value.isNull())
        return;
    --term.Rows;
    if (term.Kind == TTerm::Sum || term.Kind == TTerm::Average)
        term.Total -= ToDecimal(value).value_or(TDecimal());
    else if (term.Kind == TTerm::Product || (term.Kind != TTerm::Count && value == term.Best))
        term.Known = false;
}

/// Corrects the sums worked out so far. One that cannot be corrected starts anew, and raises when it is read.
void TAggregates::Correct(void (TAggregates::*correct)(TTerm &, TRowId), TRowId row)
{
    for (auto &[key, sum] : FSums)
        for (TTerm &term : sum.Terms)
            try {
                if (!sum.OnlyColumns)
                    term.Known = false;
                else if (term.Known && Counts(sum, row))
                    (this->*correct)(term, row);
            } catch (const EError &) {
                term.Known = false;
            }
}

/// Everything that people see below the list and whatever else has been asked for.
std::vector<TAggregates::TUnknown> TAggregates::Unknown()
{
    for (const TAggregateField *field : std::as_const(FOwner.AggregateFields))
        if (!field->Expression().isEmpty())
            Find(field->Expression(), {});
    std::vector<TUnknown> unknown;
    for (auto &[key, sum] : FSums)
        for (TTerm &term : sum.Terms)
            if (!term.Known)
                unknown.push_back({&sum, &term});
    return unknown;
}

/// In one walk through the rows.
void TAggregates::SumUp(const std::vector<TUnknown> &terms)
{
    for (const auto &[sum, term] : terms) {
        term->Total = {};
        term->Rows = 0;
        term->Best = {};
    }
    for (int place = 0; place < FOwner.View->Count(); ++place)
        if (const TRowId row = (*FOwner.View)[place]; FOwner.Store->Exists(row))
            for (const auto &[sum, term] : terms)
                if (Counts(*sum, row))
                    Add(*term, row);
    for (const auto &[sum, term] : terms)
        term->Known = true;
}

QVariant TAggregates::Result(TSum &sum, TTerm &term)
{
    if (!term.Known)
        try {
            SumUp(Unknown());
        } catch (const EError &) {
            SumUp({{&sum, &term}}); // whoever reads the faulty one is told
        }
    constexpr int places = 10;
    switch (term.Kind) {
    case TTerm::Count:
        return term.Rows;
    case TTerm::Sum:
    case TTerm::Product:
        return term.Rows ? QVariant::fromValue(term.Total) : QVariant();
    case TTerm::Average:
        return term.Rows ? QVariant::fromValue(term.Total.DividedBy(term.Rows, places).Trimmed()) : QVariant();
    default:
        return term.Best;
    }
}
