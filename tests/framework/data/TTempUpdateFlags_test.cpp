#include <QVariantList>

#include "TestShells.h"
#include "framework/data/JDB.h"

namespace {

struct TTempUpdateFlags : TShellTest
{
};

TEST_F(TTempUpdateFlags, HoldForOneSaveOnly)
{
    TBroxSQLClientDataSet goods;
    goods.SetCommandText("SELECT GUID, symbol, Nazwa, waga FROM TowrNg ORDER BY symbol LIMIT 1");
    goods.Open();
    const auto stored = [&](const char *column) {
        return ::SqlWork->GetStringValue("SELECT " + TSqlText::Name(column) +
                                         TSqlText(" FROM TowrNg WHERE GUID = ?", goods["GUID"]->Value()));
    };
    const auto change = [&](const QString &name, int weight) {
        goods.Edit();
        goods.SetFieldValues("Nazwa;waga", QVariantList{name, weight});
        goods.Post();
        goods.ApplyUpdates();
    };
    {
        const ::TTempUpdateFlags only(&goods, "WAGA;brak");
        change("Później", 7);
    }
    EXPECT_NE(stored("Nazwa"), "Później");
    EXPECT_EQ(stored("waga").toDouble(), 7);
    EXPECT_EQ(goods.ChangeCount(), 1);
    EXPECT_EQ(goods["Nazwa"]->AsString(), "Później");
    goods.ApplyUpdates();
    EXPECT_EQ(stored("Nazwa"), "Później");
    change("Nowa nazwa", 8);
    EXPECT_EQ(stored("Nazwa"), "Nowa nazwa");
    EXPECT_EQ(goods.ChangeCount(), 0);
}

} // namespace
