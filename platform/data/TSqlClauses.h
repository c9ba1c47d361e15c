#pragma once

#include <vector>

#include "TSqlText.h"

/// The clauses of a statement, in the order they are written.
enum TSqlClause {
    scPrefix, // what stands before SELECT: WITH ..., INSERT INTO ..., UPDATE ... SET ...
    scSelect, // the select list
    scFrom,
    scWhere,
    scGroupBy,
    scHaving,
    scUnion, // UNION, INTERSECT or EXCEPT with the further SELECTs
    scOrderBy,
    scLimit,
    scTail // FOR UPDATE, ON DUPLICATE KEY, or from ";" on
};

/// A statement cut into its outer clauses, so that a condition or an order can be added where it belongs. Words inside
/// quotes, comments, sub-selects and other brackets are never taken for clauses.
class TSqlClauses
{
public:
    explicit TSqlClauses(const TSqlText &sql);

    /// Whether the statement begins with SELECT, maybe behind a WITH.
    bool IsSelect() const { return FIsSelect; }
    bool Has(TSqlClause clause) const { return Find(clause); }
    /// What stands behind the clause's keyword; empty when it is missing. A union keeps its keyword.
    TSqlText Body(TSqlClause clause) const;
    /// An empty body removes the clause.
    void SetBody(TSqlClause clause, const TSqlText &body);
    /// Joins a condition to WHERE or HAVING. Both sides get brackets, so that an OR in either lets no other rows
    /// through.
    void AddCondition(TSqlClause clause, const TSqlText &condition, const char *connector = " AND ");
    /// Adds a term to GROUP BY, ORDER BY or the select list.
    void AddTerm(TSqlClause clause, const TSqlText &term);
    TSqlText Joined() const;

    /// The first table after FROM with the name it goes by; empty when a sub-select stands there.
    struct TTable
    {
        QString Name, Alias;
    };
    TTable MainTable() const;

private:
    struct TPart
    {
        TSqlClause Clause;
        QString Keyword; // as written, with the blanks around it
        TSqlText Body;
    };
    class TCutter;

    const TPart *Find(TSqlClause clause) const;

    std::vector<TPart> FParts;
    bool FIsSelect = false;
};
