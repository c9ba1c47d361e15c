#include <QVariantList>

#include "platform/data/EError.h"
#include "platform/data/TDecimal.h"
#include "platform/data/TParams.h"
#include "platform/data/TSqlText.h"

namespace {

QString Sent(const TSqlText &sql)
{
    return sql.ToString();
}

} // namespace

TEST(TSqlText, WritesEveryKindOfValueAsTheServerReadsIt)
{
    const QDate date(2026, 12, 26);
    const std::pair<QVariant, const char *> cases[] = {
        {QVariant(), "NULL"},
        {7, "7"},
        {qint64(-9007199254740993), "-9007199254740993"},
        {true, "1"},
        {0.1, "0.1"},
        {QVariant::fromValue(TDecimal::FromUnits(-123450, 4)), "-12.3450"},
        {QVariant::fromValue(TCurrency(3)), "3.0000"},
        {QString(), "''"},
        {QStringLiteral("O'Hara \\ \"x\"\n%_ żółw 🐢"), "'O\\'Hara \\\\ \\\"x\\\"\\n%_ żółw 🐢'"},
        {QByteArray("\0'", 2), "x'0027'"},
        {QVariant::fromValue(TSqlText("?", QByteArray("\xff\0", 2))), "'x\\'ff00\\''"},
        {date, "'2026-12-26'"},
        {QDate(), "NULL"},
        {QDateTime(date, QTime(7, 5)), "'2026-12-26 07:05:00'"},
        {QDateTime(date, QTime(7, 5, 1, 20)), "'2026-12-26 07:05:01.020'"},
        {QVariantList{1, "a", QVariant()}, "1,'a',NULL"},
        {QStringList(), "NULL"},
        {QVariant::fromValue(TSqlText("nazwa = ?", "O'Hara")), "'nazwa = \\'O\\\\\\'Hara\\''"},
    };
    for (const auto &[value, literal] : cases)
        EXPECT_EQ(QString::fromUtf8(SqlLiteral(value)), QString::fromUtf8(literal));
    EXPECT_THROW(SqlLiteral(qInf()), EDatabaseError);
    EXPECT_THROW(SqlLiteral(QVariant::fromValue(QSize(1, 2))), EDatabaseError);
}

TEST(TSqlText, FillsOnlyGapsThatAreGaps)
{
    EXPECT_EQ(Sent({"SELECT 'a?', `b?`, \"?\" /* ? */ -- ?\n FROM t # ?\n WHERE x = ? AND y IN (?)", 1,
                    QStringList{"a", "b"}}),
              "SELECT 'a?', `b?`, \"?\" /* ? */ -- ?\n FROM t # ?\n WHERE x = 1 AND y IN ('a','b')");
    EXPECT_EQ(Sent({"SELECT '\\'?', 'it''s ?', ?", "?"}), "SELECT '\\'?', 'it''s ?', '?'");
    EXPECT_THROW(TSqlText("x = ? AND y = ?", 1), EDatabaseError);
    EXPECT_THROW(TSqlText("x = 1", 1), EDatabaseError);
}

TEST(TSqlText, ValuesFollowTheirPlacesWhenPiecesMove)
{
    const TSqlText condition = TSqlText("symbol LIKE ?", StartsWith("50%_\\")) + " OR " + TSqlText("cena > ?", 5);
    TSqlText sql = TSqlText("SELECT ?, x FROM t WHERE ", "first") + condition;
    EXPECT_EQ(Sent(sql), "SELECT 'first', x FROM t WHERE symbol LIKE '50\\\\%\\\\_\\\\\\\\%' OR cena > 5");

    const qsizetype where = sql.Text().indexOf("WHERE");
    const TSqlText turned = sql.WithText(sql.Text().mid(where) + " | " + sql.Text().left(where));
    EXPECT_EQ(turned.Values(), (QVariantList{"50\\%\\_\\\\%", 5, "first"}));
    EXPECT_EQ(sql.WithText(sql.Text().mid(where + 6)), condition);
    EXPECT_FALSE(condition == TSqlText("symbol LIKE ? OR cena > ?", StartsWith("50%_\\"), 6));
}

TEST(TSqlText, BindsNamedParameters)
{
    const TSqlText sql = TSqlText("SELECT ':a', @x := 1, b FROM t WHERE k = :KEY AND d = ") + TSqlText::Value(3) +
                         " AND (k2 = :key OR c = :other)";
    TParams params = TParams::Parsed(sql.Text(), {{"key", "x:other"}});
    ASSERT_EQ(params.Count(), 2);
    EXPECT_EQ(params[0].Value, "x:other");
    params.Set("Other", QVariant());
    EXPECT_EQ(Sent(sql.Bound(params)),
              "SELECT ':a', @x := 1, b FROM t WHERE k = 'x:other' AND d = 3 AND (k2 = 'x:other' OR c = NULL)");
}

TEST(TSqlText, NamesWithDotsArePathsUnlessTheyAreExpressions)
{
    EXPECT_EQ(Sent(TSqlText::Name("K.nazwa")), "`K`.`nazwa`");
    EXPECT_EQ(Sent(TSqlText::Name("`K`.`nazwa`")), "`K`.`nazwa`");
    EXPECT_EQ(Sent(TSqlText::Name("SUM(o.netto)")), "`SUM(o.netto)`");
}
