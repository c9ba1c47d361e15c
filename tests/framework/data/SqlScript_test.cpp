#include "framework/data/SqlScript.h"

#include "platform/data/EError.h"
#include "platform/data/TParams.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSqlResult.h"
#include "support/TTestServer.h"

namespace {

TBxParamPersist Param(const QString &name, TFieldType type, const QString &typed = {})
{
    TBxParamPersist param;
    param.Name = name;
    param.SetDataType(type);
    param.SetInputValue(typed);
    return param;
}

} // namespace

TEST(SqlScript, IsCutIntoStatementsByTheirFirstWords)
{
    TSQLTextCollection script;
    script.SplitScript("-- ; nothing\n;; UPDATE t SET a = #kto#, b = ';' # done; really\n; "
                       "DELETE FROM t WHERE a IN (SELECT a FROM u);\nSHOW TABLES; (SELECT 1); CALL p('#x#;')");
    QStringList found;
    for (const auto &statement : script)
        found += QString::number(statement->SQLType) + ": " + statement->Text();
    EXPECT_EQ(found.join('\n'), "1: UPDATE t SET a = #kto#, b = ';' # done; really"
                                "\n1: DELETE FROM t WHERE a IN (SELECT a FROM u)"
                                "\n2: SHOW TABLES\n0: (SELECT 1)\n1: CALL p('#x#;')");
}

TEST(SqlScript, ValuesGoIntoPlaceholdersWhateverStandsAroundThem)
{
    const TBxParamPersist name = Param("Nazwa", ftString, "O'Hara 50%"), number = Param("ile", ftFMTBcd, "3,5"),
                          day = Param("dzień", ftDate, "2026-12-26"), today = Param("dziś", ftDate);
    const TBxParams params = {&name, &number, &day, &today};
    const std::pair<const char *, const char *> cases[] = {
        {"a = #nazwa#", "a = 'O\\'Hara 50%'"},
        {"a = '#nazwa#' OR b = \"#NAZWA#\"", "a = 'O\\'Hara 50%' OR b = 'O\\'Hara 50%'"},
        {"a LIKE '%\\n#nazwa#''#ile#%'", "a LIKE '%\\nO\\'Hara 50%\\'3.5%'"},
        {"a > #ile# AND d = '#dzień#' -- #nie ma# #nazwa#\n", "a > 3.5 AND d = '2026-12-26' "},
        {"d < '#dziś#'", "d < CURRENT_DATE"},
        {"kolor = '#ff' # tak", "kolor = '#ff' # tak"},
    };
    for (const auto &[sql, text] : cases)
        EXPECT_EQ(SubstituteSQLParams(sql, params).ToString(), text);
    EXPECT_THROW(SubstituteSQLParams("DELETE FROM t WHERE a = #kto# AND b", params), EError);
}

TEST(SqlScript, AnEmptyParameterHasAStandIn)
{
    using E = TBxEmptyValues;
    const struct
    {
        TFieldType Type;
        E::TValueEmptyType Rule;
        const char *Sql;
    } cases[] = {
        {ftString, E::svetDefault, "''"},
        {ftInteger, E::svetDefault, "0"},
        {ftDateTime, E::svetDefault, "NOW()"},
        {ftBoolean, E::svetDefault, "NULL"},
        {ftDate, E::svetEmptyString, "NULL"},
        {ftInteger, E::svetCurrentYear, "YEAR(CURRENT_DATE)"},
        {ftString, E::svetCurrentYear, "NULL"},
        {ftString, E::svetNULL, "NULL"},
        {ftDate, E::svetCurrentDate, "CURRENT_DATE"},
    };
    for (const auto &[type, rule, sql] : cases) {
        TBxParamPersist param = Param("x", type, "NULL");
        param.IfSQLEmptyValue()->SetEmptyType(rule);
        EXPECT_EQ(param.ValueSQL().ToString(), sql);
    }
    TBxParamPersist param = Param("x", ftInteger);
    param.IfSQLEmptyValue()->SetEmptyValue("7");
    EXPECT_EQ(param.ValueSQL().ToString(), "7");
    param.SetInputValue("8");
    EXPECT_EQ(param.ValueSQL().ToString(), "8");
    param.FilterName = "rok";
    param.FilterValue = 9;
    EXPECT_EQ(param.ValueSQL().ToString(), "9");
    EXPECT_THROW(param.SetInputValue("dwa"), EError);
    EXPECT_EQ(param.InputValue(), "8");
}

TEST(SqlScript, RunsWhatChangesSomething)
{
    TSQLConnection connection;
    connection.SetParams(TTestServer::Instance().Params());
    connection.Open();
    const TBxParamPersist name = Param("nazwa", ftString, "x; '#");
    const char *const script = "CREATE TEMPORARY TABLE t (a INT, b TEXT); INSERT INTO t VALUES (1, #nazwa#), (2, :b);\n"
                               "SELECT nonsense; DELETE FROM t WHERE a = 2 AND EXISTS (SELECT 1);";
    EXPECT_EQ(ExecuteSQLScript(connection, script, {&name}, {{"b", "y"}}), 1);
    const auto rows = connection.Select("SELECT b FROM t");
    ASSERT_EQ(rows->RowCount(), 1);
    EXPECT_EQ(rows->Value(0, "b"), "x; '#");
    EXPECT_EQ(ExecuteSQLScript(connection, "SELECT 1", {}, {}), -1);
}

TEST(SqlScript, TellsWhatItWantsToHaveFilledIn)
{
    const TSQLNames names =
        NamesInScript("SELECT :od, ':nie', #kto# FROM t -- #gdzie# :nic\n WHERE a LIKE '%#Kto#%#co#' "
                      "AND b > :OD; DELETE FROM t WHERE c = :do");
    EXPECT_EQ(names.Params, QStringList({"od", "do"}));
    EXPECT_EQ(names.Placeholders, QStringList({"kto", "co"}));
}
