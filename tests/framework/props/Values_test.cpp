#include <QVariantList>

#include "framework/props/Values.h"

TEST(Values, KeysOfRecords)
{
    static const QRegularExpression form("^\\{[0-9A-F]{8}(-[0-9A-F]{4}){3}-[0-9A-F]{12}\\}$");
    EXPECT_TRUE(NewGUIDString().contains(form));
    EXPECT_NE(NewGUIDString(), NewGUIDString());
}

TEST(Values, FiltersCompareAsTheServerDoes)
{
    EXPECT_TRUE(VarEquals("Śruba", "śRUBA", false));
    EXPECT_FALSE(VarEquals("Śruba", "śRUBA", true));
    EXPECT_TRUE(VarEquals(5, "5,0", true));
    EXPECT_TRUE(VarBetween(QDate(2026, 3, 5), "2026-03-01", "2026-03-05", true));
    for (const auto relation : {VarEquals, VarGreaterOrEqual, VarLessOrEqual})
        for (const QVariant &value : {QVariant(), QVariant(5)})
            EXPECT_FALSE(relation({}, value, true) || relation(value, {}, true));
    EXPECT_TRUE(VarEquals(QVariantList{1, "a"}, QVariantList{1, "A"}, false));
    EXPECT_FALSE(VarEquals(QVariantList{1, "a"}, QVariantList{1}, false));
}

TEST(Values, NumberFormats)
{
    EXPECT_EQ(MakeNumberFormat(2, true), "#,##0.00");
    EXPECT_EQ(MakeNumberFormat(0, false), "0");
    EXPECT_EQ(VarToIntDef({}, 7), 7);
    EXPECT_EQ(VarToIntDef("12", 7), 12);
}
