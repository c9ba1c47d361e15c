#include "documents/sources/C_StanInwentaryzacji.h"

#include "../stock/TTestStock.h"
#include "documents/returns/C_Zwroty.h"

namespace {

class StockTaking : public TTestStock
{
};

TEST_F(StockTaking, BeginsWithTheBooksOfItsDayAndMovesTheDifference)
{
    Buy(9, D("7.125"), 10); // as it was weighed
    Sell(6, 2);
    Sell(1, 1); // later than the count
    const QDate day = QDate::currentDate().addDays(-3);
    TShellStanInwentaryzacji books(1, day);
    ASSERT_TRUE(Module.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 1}, &books));
    EXPECT_EQ(Doc["datawplywu"]->AsDate(), day);
    EXPECT_EQ(Doc.GetPoDataSet()->RecordCount(),
              SqlWork->GetIntegerValue(
                  {"SELECT COUNT(DISTINCT idntowr) FROM oppo_mag WHERE magazyn = 1 AND datawplywu <= ?", day}));
    ASSERT_TRUE(Doc.GetPoDataSet()->Locate("idntowr", Goods));
    ExpectValues(*Doc.GetPoDataSet(), "iloscbylo=5.125 iloscjest=5.125 ilosc=0");
    Doc.Positions.Set("iloscjest", 4);
    ExpectValues(*Doc.GetPoDataSet(), "ilosc=-1.125");
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectStock(1, "ilosc=3 wartosc=30");
    ExpectBooksInOrder();
}

TEST_F(StockTaking, LeavesWhatWasCountedOfGoodsThatWereWeighed)
{
    Buy(2, D("7.125"), 10);
    ASSERT_TRUE(Module.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 1}));
    Module.AddPosition(Goods, 0, 10);
    Doc.Positions.Set("iloscjest", 3);
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectStock(1, "ilosc=3 wartosc=30");
}

/// The commission signs the paper.
TEST_F(StockTaking, SaysTheSameOnPaperWhenGoodsLeaveOnItsDay)
{
    Buy(9, 4, 10);
    Buy(5, 6, 20);
    ASSERT_TRUE(Module.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 1}));
    Module.AddPosition(Goods, 0, 10);
    Doc.Positions.Set("iloscjest", 9);
    ASSERT_TRUE(Doc.ApplyChanges());
    const QString counted = Doc.GetHeaderGUID();
    const auto worth = [&] {
        return SqlWork->GetFloatValue({"SELECT wartosc_spisu FROM v_print_oppo WHERE idnoper = ?", counted});
    };
    EXPECT_EQ(worth(), 150);
    Sell(0, 5);
    EXPECT_EQ(worth(), 150);
}

TEST_F(StockTaking, GoodsThatAreTypedBesideTheListOfTheBooksAreAskedAbout)
{
    Buy(2, 7, 10);
    TShellStanInwentaryzacji books(1, QDate::currentDate());
    ASSERT_TRUE(Module.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 1}, &books));
    Module.AddPosition(Goods, 7, 10);
    Doc.Positions.PostIfEditing();
    Doc.Interactive = true;
    Person.Expect([](QDialog &dialog) {
        EXPECT_TRUE(TTestUser::Sees(dialog, ": 7 + 7 = 14\n"));
        TTestUser::Press(dialog, "Nie");
    });
    EXPECT_FALSE(Doc.ApplyChanges());
    ExpectStock(1, "ilosc=7");
}

/// Both found two pieces less than the books say.
TEST_F(StockTaking, OfTwoWhoCountTheSameTheSecondHearsOfTheFirst)
{
    Buy(2, 7, 10);
    TDSprzedaz colleague;
    for (TDSprzedaz *const count : {&colleague, &Module}) {
        TShellStanInwentaryzacji books(1, QDate::currentDate(), TSqlText("T.GUID = ?", Goods));
        ASSERT_TRUE(count->NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 1}, &books));
        count->Positions().Set("iloscjest", 5);
        count->Positions().PostIfEditing();
    }
    ASSERT_TRUE(colleague.GetDocObject().ApplyChanges());
    Doc.Interactive = true;
    Person.Expect([](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, "(było 7, jest 5)"));
        TTestUser::Press(question, "Nie");
    });
    EXPECT_FALSE(Doc.ApplyChanges());
    ExpectStock(1, "ilosc=5");
}

TEST_F(StockTaking, NotedReturnsBecomeADocumentOnce)
{
    Buy(9, 7, 10);
    Sell(6, 5);
    TShellZwroty notebook(Contractor("WIELBUD"));
    notebook.AddReturnQuantity(Goods, 3);
    notebook.AddReturnQuantity(Goods, -1);
    EXPECT_THROW(notebook.AddReturnQuantity(Goods, -3), EError);
    EXPECT_TRUE(notebook.HasReturns());
    ASSERT_TRUE(
        Module.NewDocument({.Kind = dkZwrot, .KontrGUID = Contractor("WIELBUD"), .TargetWarehouse = 1}, &notebook));
    ExpectValues(*Doc.GetPoDataSet(), "ilosc=-2");
    Doc.Positions.Set("cenanet", 100);
    TDSprzedaz again; // by a colleague
    TShellZwroty same(Contractor("WIELBUD"));
    ASSERT_TRUE(again.NewDocument({.Kind = dkZwrot, .KontrGUID = Contractor("WIELBUD"), .TargetWarehouse = 1}, &same));
    again.Positions().Set("cenanet", 100);
    ASSERT_TRUE(Doc.ApplyChanges());
    EXPECT_THROW(again.GetDocObject().ApplyChanges(), EError);
    ExpectStock(1, "ilosc=4");
    EXPECT_FALSE(notebook.HasReturns());
    ExpectBooksInOrder();
}

} // namespace
