#include <QVariantList>

#include "framework/data/JSql.h"

#include "platform/data/EError.h"

TEST(JSql, ConditionsNameFieldsAndKeepValuesApart)
{
    const std::pair<TSqlText, const char *> cases[] = {
        {BuildSQLComparison("idn", 5), "idn = 5"},
        {BuildSQLComparison("t.nazwa", "O'Hara", "LIKE"), "t.nazwa LIKE 'O\\'Hara'"},
        {BuildSQLComparison("idn", QVariant()), "idn IS NULL"},
        {BuildSQLComparison("idn", QVariant(), "<>"), ""},
        {BuildSQLKeyCondition("GUID", "{1}", "t", ">="), "`t`.`GUID` >= '{1}'"},
        {BuildSQLKeyCondition("a; b;", QVariantList{1, "x"}), "`a` = 1 AND `b` = 'x'"},
        {BuildSelectSQL("osoby", "GUID;idn", "o", "o.idn > 3"), "SELECT `o`.`GUID`, `o`.`idn` FROM `osoby` `o`\nWHERE "
                                                                "o.idn > 3 "},
        {BuildSelectSQL("osoby", {}, {}, {}, true), "SELECT COUNT(*) AS COUNT_VALUE FROM `osoby`"},
        {IntSetToSQLIn(1, 5, {2, 4, 9}, "C.Rodzaj"), "C.Rodzaj IN (2,4)"},
        {IntSetToSQLIn(1, 5, {9}, "C.Rodzaj"), ""},
    };
    for (const auto &[sql, text] : cases)
        EXPECT_EQ(sql.ToString(), text);
    EXPECT_THROW(BuildSQLKeyCondition("a;b", 1), EDatabaseError);
}

TEST(JSql, ClausesAreAddedReplacedAndRead)
{
    const TSqlText sql = "SELECT a FROM t WHERE b OR c ORDER BY a";
    EXPECT_EQ(ExtractSQLClausePart(AddSQLWhere(sql, {"d = ?", 1})), TSqlText("(b OR c) AND (d = ?)", 1));
    EXPECT_EQ(ExtractSQLClausePart(AddSQLWhere(sql, "d", oaOR)), TSqlText("(b OR c) OR (d)"));
    EXPECT_EQ(AddSQLWhere(sql, {}), sql);
    EXPECT_EQ(ExtractSQLClausePart(SetSQLWhere(sql, "e")), TSqlText("e"));
    EXPECT_FALSE(SetSQLWhere(sql, {}).Text().contains("WHERE"));
    EXPECT_EQ(AddSQLHaving(AddSQLGroupBy(AddSQLOrderBy(sql, "f"), "g"), "h").ToString().simplified(),
              "SELECT a FROM t WHERE b OR c GROUP BY g HAVING h ORDER BY a, f");
}

TEST(JSql, LaysStatementsOutForReading)
{
    EXPECT_EQ(FormatSelectSQL("SELECT o.idn, (SELECT MAX(x) FROM u WHERE u.a = 1) m, 'from  where' "
                              "FROM osoby o LEFT JOIN grupy g ON g.a = o.a JOIN u WHERE o.nazwisko LIKE 'Kow%' AND "
                              "o.deleted = 0 GROUP BY o.idn ORDER BY 1, 2",
                              40),
              "SELECT\n"
              "o.idn, (SELECT MAX(x) FROM u WHERE u.a =\n"
              "1) m, 'from  where'\n"
              "FROM\n"
              "osoby o\n"
              "LEFT JOIN grupy g ON g.a = o.a\n"
              "JOIN u\n"
              "WHERE\n"
              "o.nazwisko LIKE 'Kow%' AND o.deleted = 0\n"
              "GROUP BY\n"
              "o.idn\n"
              "ORDER BY\n"
              "1, 2");
}
