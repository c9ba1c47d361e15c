#include "TTestStock.h"

namespace {

using Valuation = TTestStock;

TEST_F(Valuation, FollowsBackDatedChangedAndDeletedDocumentsThroughATransfer)
{
    const QString first = Buy(10, 10, 5), second = Buy(8, 10, 7);
    const QString transfer = Save({dkMM, 6, 1, 2, 15}), sale = Sell(4, 6, 2);
    ExpectPosition(transfer, "wartmag=85 iloscpozost=9 wartpozost=51"); // 10 x 5 + 5 x 7
    ExpectPosition(sale, "wartmag=34 ewidenc=34 ilosczreal=6");
    ExpectStock(1, "ilosc=5 wartosc=35");
    ExpectStock(2, "ilosc=9 wartosc=51");

    const QString earliest = Buy(12, 5, 2);
    ExpectPosition(sale, "wartmag=24 ewidenc=24"); // 6 of 15 that cost 5 x 2 + 10 x 5
    ExpectStock(1, "ilosc=10 wartosc=70");

    Open(first);
    Doc.Positions.Set("cenanet", 8);
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectPosition(sale, "wartmag=36 cenamag=6");

    Open(second);
    Doc.Set("datawplywu", QDate::currentDate().addDays(-20));
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectPosition(sale, "wartmag=32"); // of 10 x 7 + 5 x 2
    ExpectStock(1, "ilosc=10 wartosc=80");

    Open(earliest);
    Doc.Positions.Delete();
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectPosition(sale, "wartmag=44"); // of 10 x 7 + 5 x 8
    ExpectStock(1, "ilosc=5 wartosc=40");
    ExpectStock(2, "ilosc=9 wartosc=66");
    ExpectBooksInOrder();
}

/// Transfers are dated before the delivery that they move, or cover each other's shortage.
TEST_F(Valuation, TransfersThatLiveOnEachOtherLoseNothing)
{
    Save({dkFakturaZakupu, 3, 0, 2, 10, 50});
    Save({dkMM, 5, 2, 1, 9});
    Save({dkMM, 4, 1, 2, 4});
    ExpectStock(1, "ilosc=5 wartosc=250");
    ExpectStock(2, "ilosc=5 wartosc=250");

    Buy(2, 1, 80);
    Save({dkMM, 0, 1, 2, 6});
    Save({dkMM, 0, 2, 1, 6});
    const QString sale = Sell(1, 5, 2);
    const TDecimal left = SqlWork->GetFloatValue({"SELECT SUM(wartosc) FROM TowrPo WHERE idntowr = ?", Goods});
    EXPECT_EQ(left + SqlWork->GetFloatValue({"SELECT wartmag FROM oppo WHERE GUID = ?", sale}), 580);
    ExpectBooksInOrder();
}

TEST_F(Valuation, LeavesNoValueWithoutQuantity)
{
    const QString purchase = Buy(5, 3, 4);
    Doc.Positions.Set("rabat", D("16.67")); // 9.99
    Doc.Positions.Set("ilosc", 7);          // 23.31 for 7
    ASSERT_TRUE(Doc.ApplyChanges());
    for (const char *const quantity : {"0.333333", "3.333333", "3.333334"})
        Sell(1, D(quantity));
    ExpectStock(1, "ilosc=0 wartosc=0");
    EXPECT_EQ(SqlWork->GetFloatValue(
                  {"SELECT SUM(IF(GUID = ?, wartnet, -wartmag)) FROM oppo WHERE idntowr = ?", purchase, Goods}),
              0);
}

TEST_F(Valuation, GivesANamedDeliveryToTheIssueThatClaimsIt)
{
    const QString cheap = Buy(10, 4, 5);
    Buy(9, 10, 7);
    const QString earlier = Sell(5, 3);
    const QString claim = Save({dkFaktura, 2, 1, 0, 3, 100, {{"GUID_dostawy", cheap}}});
    ExpectPosition(claim, "wartmag=15");
    ExpectPosition(earlier, "wartmag=19"); // 1 x 5 + 2 x 7
    ExpectPosition(cheap, "wydano=3 iloscpozost=0");

    Doc.Positions.Delete();
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectPosition(earlier, "wartmag=15");
    ExpectPosition(cheap, "wydano=0 iloscpozost=1 wartpozost=5");
    ExpectBooksInOrder();
}

TEST_F(Valuation, GoodsKeepTheirExpiryDateWhereverTheyGo)
{
    SqlWork->ExecSQL({"UPDATE TowrNg SET dni_waznosci = 90 WHERE GUID = ?", Goods});
    const QDate today = QDate::currentDate(), early = today.addDays(20), late = today.addDays(40);
    const auto expiry = [](const QString &position) {
        return SqlWork->GetValue({"SELECT termin_waznosci FROM oppo WHERE GUID = ?", position}).toDate();
    };
    EXPECT_EQ(expiry(Buy(0, 1, 5)), today.addDays(90));
    const QString first = Save({dkFakturaZakupu, 9, 0, 1, 4, 5, {{"termin_waznosci", late}}}),
                  second = Save({dkFakturaZakupu, 8, 0, 1, 4, 5, {{"termin_waznosci", early}}});
    EXPECT_EQ(expiry(Save({dkRW, 5, 1, 0, 1})), late);
    const QString moved = Save({dkMM, 5, 1, 2, 1, 5, {{"GUID_dostawy", second}}});
    EXPECT_EQ(expiry(moved), early);
    EXPECT_EQ(expiry(Save({dkRW, 4, 2, 0, 1})), early);
    EXPECT_EQ(expiry(Save({dkWZ, 3, 1, 0, 5})), early); // of both
    EXPECT_EQ(expiry(first), late);
}

TEST_F(Valuation, TakesReturnsBackAtTheirCost)
{
    const QString purchase = Buy(10, 4, 5);
    Buy(9, 10, 7);
    const QString sale = Sell(5, 8);
    ExpectPosition(Save({dkKorektaFaktury, 3, 0, 1, -2, 100, {{"guidkorpo", sale}}}), "wartmag=12 ewidenc=-12");
    ExpectPosition(Save({dkZwrot, 2, 0, 1, 1}), "wartmag=7"); // from nowhere: the last purchase price
    ExpectStock(1, "ilosc=9 wartosc=61");

    // One goes back to the supplier, who also takes 1 off the price of the other three.
    ExpectPosition(Save({dkKorektaZakupu, 1, 1, 0, -1, 8, {{"guidkorpo", purchase}}}), "wartnet=-8 wartmag=4");
    ExpectPosition(sale, "wartmag=47"); // 3 x 4 + 5 x 7
    ExpectStock(1, "ilosc=8 wartosc=53.75");
    ExpectBooksInOrder();
}

/// Whatever else is valued anew between them.
TEST_F(Valuation, WhatACorrectionAddsToAPurchaseBearsNoCarriage)
{
    Begin({dkFakturaZakupu, 9, 0, 1, 10, 5});
    Doc.Set("koszt_nabycia", 20);
    ASSERT_TRUE(Doc.ApplyChanges());
    Save({dkFakturaZakupu, 5, 0, 1, 2, 5, {{"guidkorpo", Doc.Positions["GUID"]->Value()}}});
    ExpectStock(1, "ilosc=12 wartosc=80");
    Sell(6, 1);
    ExpectStock(1, "ilosc=11 wartosc=73");
    ExpectBooksInOrder();
}

TEST_F(Valuation, CountsAShortageAtTheLastPurchasePriceUntilItIsCovered)
{
    const TStockSetting accepted("Akceptuj niedobor", true);
    Buy(10, 2, 5);
    const QString transfer = Save({dkMM, 8, 1, 2, 10}), sale = Sell(7, 5, 2);
    ExpectPosition(transfer, "wartmag=50 ilosczreal=2");
    ExpectStock(1, "ilosc=-8 wartosc=-40");

    Buy(3, 10, 10);
    ExpectPosition(transfer, "wartmag=90 ilosczreal=10");
    ExpectPosition(sale, "wartmag=45");
    ExpectStock(1, "ilosc=2 wartosc=20");

    // Goods that were never there cover their own shortage.
    Save({dkMM, 2, 3, 4, 5});
    Save({dkMM, 1, 4, 3, 5});
    ExpectStock(3, "ilosc=0 wartosc=0");
    ExpectStock(4, "ilosc=0 wartosc=0");
    ExpectBooksInOrder();
}

TEST_F(Valuation, LeavesProvisionalDocumentsOutAndChangesNothingWhenRunAgain)
{
    const TStockSetting months("ilosc_msc_sr_cena_zakupu", 1);
    Buy(40, 10, 1);
    Buy(10, 1, 4);
    Buy(9, 3, 8);
    EXPECT_EQ(SqlWork->GetFloatValue({"SELECT sr_cena_zakupu FROM TowrNg WHERE GUID = ?", Goods}), 7);
    const QString sale = Sell(5, 11);
    ExpectValues(*Doc.GetNgDataSet(), "ewidenc=14 netto_bez_zaliczki=1100");
    Doc.Set("Tymczasowa", 1);
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectPosition(sale, "wartmag=0 ewidenc=0");
    ExpectStock(1, "ilosc=14 wartosc=38");

    const TSqlText lastChange =
        "SELECT CONCAT((SELECT MAX(`localtime`) FROM oppo), (SELECT MAX(`localtime`) FROM opng), "
        "(SELECT MAX(alocaltime) FROM TowrPo))";
    const QString before = SqlWork->GetStringValue(lastChange);
    SqlWork->ExecSQL({"CALL kelt_ng_tools('OPNG.after.apply', ?, '', '', '', '', '')", Doc.GetHeaderGUID()});
    TSaveScope save(*SqlWork->GetConnection());
    SqlWork->ExecSQL("CALL kelt_ng_tools('VALUE.ALL', '', '', '', '', '', '')");
    save.Commit();
    EXPECT_EQ(SqlWork->GetStringValue(lastChange), before);
}

TEST_F(Valuation, GetsMoreRoomWhenALongHistoryHasToBeValuedAnew)
{
    const QString purchase = Buy(9, 300, 5);
    Begin({dkFaktura, 1, 1, 0, 1, 10});
    for (int i = 1; i < 200; ++i)
        Module.AddPosition(Goods, 1, 10);
    ASSERT_TRUE(Doc.ApplyChanges());
    SqlWork->ExecSQL("SET SESSION max_heap_table_size = 16384");
    Open(purchase);
    Doc.Positions.Set("cenanet", 6);
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectStock(1, "ilosc=100 wartosc=600");
    ExpectBooksInOrder();
}

TEST_F(Valuation, ReadsNoMoreRowsAfterALongHistory)
{
    const auto rowsRead = [&] {
        const TSqlText read = "SELECT CAST(VARIABLE_VALUE AS SIGNED) FROM information_schema.SESSION_STATUS "
                              "WHERE VARIABLE_NAME = 'ROWS_READ'";
        Buy(0, 2, 5);
        Begin({dkFaktura, 0, 1, 0, 2});
        const int before = SqlWork->GetIntegerValue(read);
        EXPECT_TRUE(Doc.ApplyChanges());
        return SqlWork->GetIntegerValue(read) - before;
    };
    rowsRead();
    const int young = rowsRead();
    for (int days = 30; days > 0; --days) {
        Buy(days, 2, days);
        Sell(days, 1);
    }
    EXPECT_LE(rowsRead(), young + 10);
}

} // namespace
