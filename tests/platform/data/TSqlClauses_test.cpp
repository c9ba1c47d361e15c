#include "platform/data/TSqlClauses.h"

namespace {

struct TStatement
{
    const char *Sql;
    const char *Filtered; // with "x = 1 OR y" in its WHERE
    const char *Table, *Alias;
};

const TStatement Statements[] = {
    {"SELECT a FROM t", "SELECT a FROM t WHERE x = 1 OR y", "t", "t"},
    {"select a from t o where b or c order by a limit 5",
     "select a from t o where (b or c) AND (x = 1 OR y) order by a limit 5", "t", "o"},
    {"SELECT a, (SELECT MAX(b) FROM u WHERE u.k = o.k ORDER BY b LIMIT 1) m FROM db.`t` AS o LEFT JOIN v ON o.i = v.i "
     "GROUP BY a HAVING m > 1",
     "SELECT a, (SELECT MAX(b) FROM u WHERE u.k = o.k ORDER BY b LIMIT 1) m FROM db.`t` AS o LEFT JOIN v ON o.i = v.i "
     "WHERE x = 1 OR y GROUP BY a HAVING m > 1",
     "db.t", "o"},
    {"SELECT a FROM (SELECT * FROM t WHERE z) q", "SELECT a FROM (SELECT * FROM t WHERE z) q WHERE x = 1 OR y", "", ""},
    {"SELECT ' FROM u WHERE ', `order by` FROM t -- where limit\n WHERE b = 'a;b' # group by",
     "SELECT ' FROM u WHERE ', `order by` FROM t -- where limit\n WHERE (b = 'a;b' # group by\n) AND (x = 1 OR y)", "t",
     "t"},
    {"SELECT a FROM t JOIN u USING (k) UNION ALL SELECT b FROM v WHERE c ORDER BY 1",
     "SELECT a FROM t JOIN u USING (k) WHERE x = 1 OR y UNION ALL SELECT b FROM v WHERE c ORDER BY 1", "t", "t"},
    {"WITH q AS (SELECT 1 FROM u WHERE z) SELECT a FROM q FORCE INDEX FOR ORDER BY (i) FOR UPDATE",
     "WITH q AS (SELECT 1 FROM u WHERE z) SELECT a FROM q FORCE INDEX FOR ORDER BY (i) WHERE x = 1 OR y FOR UPDATE",
     "q", "q"},
    {"/* list */ SELECT a.from, :where FROM a;", "/* list */ SELECT a.from, :where FROM a WHERE x = 1 OR y ;", "a",
     "a"},
    {"SET @a := 1; SELECT a FROM t", "SET @a := 1; SELECT a FROM t WHERE x = 1 OR y", "t", "t"},
    {"UPDATE t SET a = 1, b = (SELECT 1 FROM u WHERE c) LIMIT 1",
     "UPDATE t SET a = 1, b = (SELECT 1 FROM u WHERE c) WHERE x = 1 OR y LIMIT 1", "", ""},
    {"DELETE FROM t WHERE b;", "DELETE FROM t WHERE (b) AND (x = 1 OR y) ;", "t", "t"},
    {"INSERT INTO t SELECT a FROM u ON DUPLICATE KEY UPDATE b = 1",
     "INSERT INTO t SELECT a FROM u WHERE x = 1 OR y ON DUPLICATE KEY UPDATE b = 1", "u", "u"},
};

/// Runs of blanks between the pieces do not matter.
QString Plain(const TSqlText &sql)
{
    return sql.ToString().replace("\n#", " #").simplified();
}

} // namespace

TEST(TSqlClauses, AConditionGoesWhereItBelongs)
{
    for (const TStatement &statement : Statements) {
        TSqlClauses clauses{TSqlText(statement.Sql)};
        EXPECT_EQ(clauses.Joined(), TSqlText(statement.Sql));
        EXPECT_EQ(clauses.MainTable().Name, statement.Table) << statement.Sql;
        EXPECT_EQ(clauses.MainTable().Alias, statement.Alias) << statement.Sql;
        clauses.AddCondition(scWhere, "x = 1 OR y");
        EXPECT_EQ(Plain(clauses.Joined()), Plain(TSqlText(statement.Filtered)));
    }
}

TEST(TSqlClauses, ValuesStayWithTheirClauses)
{
    TSqlClauses clauses(TSqlText("SELECT ? a FROM t WHERE b = ? ORDER BY c", 1, "two"));
    clauses.AddCondition(scHaving, {"a > ?", 3});
    clauses.AddTerm(scOrderBy, {"c = ? DESC", 4});
    clauses.AddTerm(scGroupBy, "d");
    EXPECT_EQ(Plain(clauses.Joined()),
              "SELECT 1 a FROM t WHERE b = 'two' GROUP BY d HAVING a > 3 ORDER BY c, c = 4 DESC");
    clauses.SetBody(scWhere, {});
    clauses.SetBody(scHaving, {});
    EXPECT_EQ(Plain(clauses.Joined()), "SELECT 1 a FROM t GROUP BY d ORDER BY c, c = 4 DESC");
}
