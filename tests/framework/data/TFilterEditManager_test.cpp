#include "framework/data/TFilterEditManager.h"

#include "TestShells.h"
#include "framework/data/TFilterLookUpManager.h"
#include "support/TTestUser.h"

namespace {

struct TFilterEditManager : TShellTest
{
    void SetUp() override
    {
        TShellTest::SetUp();
        Goods.Reopen();
        All = Goods.GetDataSet()->RecordCount();
        Phrase.SetShell(&Goods);
        Phrase.SearchedFields = "symbol;Nazwa;waga";
    }
    int Found() const { return Goods.GetDataSet()->RecordCount(); }

    TGoods Goods;
    ::TFilterEditManager Phrase;
    int All = 0;
};

TEST_F(TFilterEditManager, FindsWhateverIsWrittenAnywhere)
{
    for (const QString text : {"O'Hara", "50%", "a_b", "C:\\dane", "\"x\"", "zażółć 🙂", "--", "??", "12 #1"}) {
        Goods.EditIfNeeded();
        Goods["Nazwa"]->SetValue("Blacha " + text + " gięta");
        Goods.Post();
        Phrase.ApplyPhrase(text.toUpper());
        EXPECT_EQ(Found(), 1) << text.toStdString();
        Phrase.ApplyPhrase({});
        EXPECT_EQ(Found(), All);
    }
    Goods.EditIfNeeded();
    Goods["waga"]->SetValue(98765.4);
    Goods.Post();
    Phrase.ApplyPhrase("98 765,4");
    EXPECT_EQ(Found(), 1);
    EXPECT_EQ(Phrase.LabelFrazaInfo_Caption(), "Znaleziono 1");
    Phrase.ApplyPhrase("9"); // too short
    EXPECT_EQ(Found(), All);
    EXPECT_EQ(Phrase.LabelFrazaInfo_Caption(), "");
}

TEST_F(TFilterEditManager, AWholeNameIsCurrentAmongThoseThatHoldIt)
{
    for (const char *const name : {"Wójcikowska", "Wójcik"}) {
        Goods.EditIfNeeded();
        Goods["Nazwa"]->SetValue(name);
        Goods.Post();
        Goods.Next();
    }
    Goods.First();
    Phrase.ApplyPhrase("wójcik");
    EXPECT_EQ(Found(), 2);
    EXPECT_EQ(Goods["Nazwa"]->AsString(), "Wójcik");
}

TEST_F(TFilterEditManager, FollowsWhatIsTyped)
{
    QWidget window;
    auto *const edit = new QLineEdit(&window);
    Phrase.SetEditControl(edit);
    TTestUser::TurnTo(window);
    edit->setFocus();
    TTestUser::Type(window, "blach");
    EXPECT_EQ(Found(), All);
    QEventLoop loop;
    QObject::connect(&Phrase, &::TFilterEditManager::AfterFilter, &loop, &QEventLoop::quit);
    loop.exec();
    EXPECT_EQ(Phrase.Phrase(), "blach");
    EXPECT_LT(Found(), All);
}

TEST_F(TFilterEditManager, GoesTogetherWithAChosenValue)
{
    TFilterLookUpManager one;
    one.SetShell(&Goods);
    one.FilterFieldName = "symbol";
    const QString symbol = Goods["symbol"]->AsString();
    one.KeyDataSet().Edit();
    one.KeyDataSet()["Key"]->SetText(symbol); // as a lookup box does
    EXPECT_EQ(Found(), 1);
    Phrase.ApplyPhrase("nie ma takiego");
    EXPECT_EQ(Found(), 0);
    Phrase.ApplyPhrase("");
    EXPECT_EQ(Found(), 1);
    one.KeyDataSet()["Key"]->Clear();
    EXPECT_EQ(Found(), All);
    one.SetKey(symbol);
    EXPECT_EQ(Found(), 1);
    one.Reset();
    EXPECT_EQ(Found(), All);
}

} // namespace
