#include <QVariantList>

#include "framework/data/TArrayIN.h"

#include "platform/data/TClientDataSet.h"
#include "platform/data/TDecimal.h"

namespace {

/// Goods A to C; B was changed to b2, C deleted and D added.
class TArrayINTest : public testing::Test
{
protected:
    void SetUp() override
    {
        for (const char *name : {"symbol", "grupa"}) {
            auto *const field = new TStringField;
            field->SetFieldName(name);
            field->SetDataSet(&Goods);
        }
        Goods.CreateDataSet();
        for (const char *symbol : {"A", "B", "C"})
            Append(symbol);
        Goods.MergeChangeLog();
        Goods.Locate("symbol", "B");
        Goods.Edit();
        Goods["symbol"]->SetValue("b2");
        Goods.Post();
        Goods.Locate("symbol", "C");
        Goods.Delete();
        Append("D");
    }

    void Append(const char *symbol)
    {
        Goods.Append();
        Goods["symbol"]->SetValue(symbol);
        Goods.Post();
    }

    TClientDataSet Goods;
    TArrayIN List;
};

TEST_F(TArrayINTest, HoldsEachValueOnce)
{
    List.AddValues({5, "5", QVariant::fromValue(TDecimal::FromUnits(500, 2)), "O'Hara", "o'hara", QVariant(), ""});
    EXPECT_EQ(List.GetSQLList(), TSqlText::List({5, "O'Hara", ""}));
    EXPECT_EQ(List.IndexOf("O'HARA"), 1);
    EXPECT_EQ(List.IndexOf(6), -1);
    List.ToggleValue("o'hara");
    List.ToggleValue(7);
    List.RemoveEmptyArrayValues();
    EXPECT_EQ(List.Values(), (QVariantList{5, 7}));
    EXPECT_TRUE(List.AddValue("O'Hara")) << "it had been taken out";
    List.AddFromText("x; y;x", ";");
    EXPECT_EQ(List.Count(), 5);
    List.Clear();
    EXPECT_TRUE(List.GetSQLList().IsEmpty());
    EXPECT_TRUE(List.AddValue(5));
}

TEST_F(TArrayINTest, TakesValuesFromRows)
{
    List.AddFieldValues(Goods, "symbol");
    EXPECT_EQ(List.Values(), (QVariantList{"A", "b2", "D"}));
    Goods.First();
    const QString first = Goods.Bookmark();
    Goods.Last();
    List.RemoveFromBookmarks(Goods, "symbol", true, {first});
    EXPECT_EQ(List.Values(), QVariantList{"b2"});
    EXPECT_EQ(Goods["symbol"]->AsString(), "D");

    TArrayIN touched;
    AddChangedFieldValues(touched, Goods, "symbol", true, cvBoth);
    EXPECT_EQ(touched.Values(), (QVariantList{"B", "b2", "C", "D"}));
    AddChangedFieldValues(touched, Goods, "symbol", false, cvCurrent);
    EXPECT_EQ(touched.Count(), 5);
    AddChangedFieldValues(List, Goods, "grupa", false, cvBoth);
    EXPECT_EQ(List.Count(), 1) << "texts that are missing are no values";

    DeleteArrayValuesFromDataSet(touched, Goods, "symbol");
    EXPECT_TRUE(Goods.IsEmpty());
}

} // namespace
