#include "JSql.h"

#include <QVariantList>

#include "platform/data/EError.h"
#include "platform/data/TDataSet.h"
#include "platform/data/TSqlClauses.h"
#include "platform/data/TSqlScanner.h"

namespace {

TSqlText WithCondition(const TSqlText &sql, TSqlClause clause, const TSqlText &condition, TOrAnd connector)
{
    TSqlClauses clauses(sql);
    clauses.AddCondition(clause, condition, connector == oaOR ? " OR " : " AND ");
    return clauses.Joined();
}

TSqlText WithTerm(const TSqlText &sql, TSqlClause clause, const TSqlText &term)
{
    TSqlClauses clauses(sql);
    clauses.AddTerm(clause, term);
    return clauses.Joined();
}

QStringList SplitFieldList(const QString &fields)
{
    QStringList names = fields.split(u';', Qt::SkipEmptyParts);
    for (QString &name : names)
        name = name.trimmed();
    names.removeAll(QString());
    return names;
}

TSqlText Qualified(const QString &field, const QString &alias)
{
    return TSqlText::Name(alias.isEmpty() ? field : alias + u'.' + field);
}

} // namespace

TSqlText AddSQLWhere(const TSqlText &sql, const TSqlText &condition, TOrAnd connector)
{
    return WithCondition(sql, scWhere, condition, connector);
}

TSqlText AddSQLHaving(const TSqlText &sql, const TSqlText &condition, TOrAnd connector)
{
    return WithCondition(sql, scHaving, condition, connector);
}

TSqlText AddSQLGroupBy(const TSqlText &sql, const TSqlText &term)
{
    return WithTerm(sql, scGroupBy, term);
}

TSqlText AddSQLOrderBy(const TSqlText &sql, const TSqlText &term)
{
    return WithTerm(sql, scOrderBy, term);
}

TSqlText SetSQLWhere(const TSqlText &sql, const TSqlText &condition)
{
    TSqlClauses clauses(sql);
    clauses.SetBody(scWhere, condition);
    return clauses.Joined();
}

TSqlText ExtractSQLClausePart(const TSqlText &sql)
{
    const TSqlText where = TSqlClauses(sql).Body(scWhere);
    return where.WithText(where.Text().trimmed());
}

namespace {

/// Writes the words of a statement on lines.
class TSqlLines
{
public:
    explicit TSqlLines(int width) : FWidth(width) {}

    void Write(const QString &sql)
    {
        TSqlScanner scanner(sql);
        for (TSqlToken token = scanner.Next(); token.Kind != TSqlToken::End; token = scanner.Next()) {
            if (token.Kind == TSqlToken::Blank) {
                EndWord();
                continue;
            }
            if (FDepth == 0 && FWord.isEmpty())
                BreakBefore(token, scanner);
            FDepth += token.IsSymbol('(') - token.IsSymbol(')');
            FWord += token.Text.toString().trimmed();
            if (token.Kind == TSqlToken::Comment && token.Text.endsWith(u'\n'))
                EndLine();
        }
        EndLine();
    }
    QString Text() const { return FLines.join(u'\n'); }

private:
    /// Clauses begin a line, and so do joins; the name of a clause stands alone.
    void BreakBefore(const TSqlToken &token, TSqlScanner scanner)
    {
        static const QSet<QString> clauses = {"SELECT", "FROM", "WHERE", "HAVING"}, twins = {"GROUP", "ORDER"},
                                   joins = {"LEFT", "RIGHT", "INNER", "OUTER", "CROSS", "NATURAL", "JOIN"};
        const QString before =
            std::exchange(FBefore, token.Kind == TSqlToken::Word ? token.Text.toString().toUpper() : "");
        const TSqlToken next = scanner.NextThatMatters(); // LEFT( is a function
        const bool joined = joins.contains(FBefore) && !joins.contains(before) && !next.IsSymbol('(');
        if (FAfterClause || joined || clauses.contains(FBefore) || (twins.contains(FBefore) && next.IsWord("BY")))
            EndLine();
        FAfterClause = clauses.contains(FBefore) || (FBefore == u"BY" && twins.contains(before));
    }

    void EndWord()
    {
        if (FWord.isEmpty())
            return;
        if (FWidth > 0 && !FLine.isEmpty() && FLine.size() + 1 + FWord.size() > FWidth)
            FLines += std::exchange(FLine, {});
        if (!FLine.isEmpty())
            FLine += u' ';
        FLine += std::exchange(FWord, {});
    }

    void EndLine()
    {
        EndWord();
        if (!FLine.isEmpty())
            FLines += std::exchange(FLine, {});
    }

    const int FWidth;
    QStringList FLines;
    QString FLine, FWord;
    QString FBefore; // the word last looked at
    int FDepth = 0;
    bool FAfterClause = false;
};

} // namespace

QString FormatSelectSQL(const TSqlText &sql, int lineWidth)
{
    TSqlLines lines(lineWidth);
    lines.Write(sql.ToString());
    return lines.Text();
}

TSqlText BuildSQLComparison(const TSqlText &field, const QVariant &value, const char *comparison)
{
    if (value.isValid())
        return field + " " + comparison + " " + TSqlText::Value(value);
    return qstrcmp(comparison, "=") == 0 ? field + " IS NULL" : TSqlText();
}

TSqlText BuildSQLKeyCondition(const QString &keyFields, const QVariant &keyValues, const QString &tableAlias,
                              const char *comparison)
{
    const QStringList names = SplitFieldList(keyFields);
    const QVariantList values = names.size() > 1 ? keyValues.toList() : QVariantList{keyValues};
    if (values.size() != names.size())
        throw EDatabaseError(QStringLiteral("Klucz \"%1\" wymaga %2 wartości.").arg(keyFields).arg(names.size()));
    QList<TSqlText> conditions;
    for (int i = 0; i < names.size(); ++i)
        if (const TSqlText condition = BuildSQLComparison(Qualified(names[i], tableAlias), values[i], comparison);
            !condition.IsEmpty())
            conditions += condition;
    return TSqlText::Joined(conditions, " AND ");
}

TSqlText BuildSelectSQL(const QString &table, const QString &fields, const QString &alias, const TSqlText &condition,
                        bool countOnly)
{
    QList<TSqlText> columns;
    for (const QString &name : SplitFieldList(fields))
        columns += Qualified(name, alias);
    const TSqlText list = countOnly ? TSqlText("COUNT(*) AS COUNT_VALUE") : TSqlText::Joined(columns, ", ");
    const TSqlText from = TSqlText::Name(table) + (alias.isEmpty() ? TSqlText() : " " + TSqlText::Name(alias));
    return AddSQLWhere("SELECT " + list + " FROM " + from, condition);
}

TSqlText BuildInsertSQL(const QString &table, const QStringList &columns, const QList<QVariantList> &rows)
{
    QList<TSqlText> names, lines;
    for (const QString &column : columns)
        names += TSqlText::Name(column);
    for (const QVariantList &row : rows)
        lines += TSqlText("(?)", row);
    return "INSERT INTO " + TSqlText::Name(table) + " (" + TSqlText::Joined(names, ", ") + ") VALUES " +
           TSqlText::Joined(lines, ", ");
}

TSqlText IntSetToSQLIn(int low, int high, const std::set<int> &members, const char *field)
{
    const QVariantList within(members.lower_bound(low), members.upper_bound(high));
    return within.isEmpty() ? TSqlText() : TSqlText(field) + " IN (" + TSqlText::List(within) + ")";
}

TSqlText SQLPeriodText(TSQLPeriod period, const TSqlText &date)
{
    switch (period) {
    case spWeek:
        return "DATE_FORMAT(" + date + ", '%x tydz. %v')";
    case spMonth:
        return "DATE_FORMAT(" + date + ", '%Y m-c %m')";
    case spQuarter:
        return "CONCAT(YEAR(" + date + "), ' kwar. ', QUARTER(" + date + "))";
    case spYear:
        return "DATE_FORMAT(" + date + ", '%Yr.')";
    default:
        return "DATE_FORMAT(" + date + ", '%Y-%m-%d')";
    }
}

bool IsFieldValueChanged(const TDataSet &dataSet, const QString &fieldName)
{
    switch (dataSet.UpdateStatus()) {
    case usUnmodified:
        return false;
    case usModified:
        return dataSet[fieldName]->Value() != dataSet[fieldName]->OldValue();
    default:
        return true;
    }
}

QVariant GetFieldValueOrDefault(const TField &field, bool useCurrent)
{
    const QVariant value = useCurrent ? field.Value() : field.OldValue();
    return value.isValid() ? value : field.IsNumeric() ? QVariant(0) : QVariant(QString());
}
