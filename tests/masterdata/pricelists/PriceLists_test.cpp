#include <QTreeWidget>

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "framework/lists/TFDBChild.h"
#include "masterdata/goods/C_Towary.h"
#include "masterdata/pricelists/C_CenyRabaty.h"
#include "masterdata/pricelists/C_EECeny.h"
#include "masterdata/pricelists/E_MultiCeny.h"
#include "masterdata/prices/C_PriceComponents.h"
#include "platform/data/EError.h"
#include "platform/forms/TDBGridMT.h"
#include "shell/places/SysIds.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"
#include "support/TTestMasterdata.h"
#include "support/TTestScreen.h"

namespace {

class TPriceLists : public TTestMasterdata
{
protected:
    TPriceLists() : TTestMasterdata("biuro") {}
    void TearDown() override { ExpectBooksInOrder(); }

    /// Bought for 100.
    static QString Bought(const char *symbol)
    {
        const QString goods = SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", QString(symbol)});
        SqlWork->ExecSQL({"UPDATE TowrNg SET cenazkpnet = 100 WHERE GUID = ?", goods});
        SqlWork->ExecSQL({"REPLACE INTO cennik (guid, idntowr, czyzakup, cena) VALUES (UUID(), ?, 1, 100)", goods});
        return goods;
    }
    static TDecimal PriceOf(const QString &goods, int priceClass)
    {
        return SqlWork->GetFloatValue({"SELECT cena FROM cennik WHERE idntowr = ? AND klasa = ?", goods, priceClass});
    }
    void Answer(const QString &button)
    {
        Person.Expect([=](QDialog &dialog) { TTestUser::Press(dialog, button); });
    }
};

TEST_F(TPriceLists, ComponentsBuildThePrice)
{
    EXPECT_EQ(ComputePriceFromComponents({{pcAmount, 2}, {pcPercentOfSum, 5}, {7, 50}, {pcPercentOfBase, 10}}, 100),
              TDecimal::FromUnits(11710, 2));
    EXPECT_EQ(ComponentsPrice("none", "*|Materiały|Rury i profile", 100, 1), TDecimal::FromUnits(126148, 3));
    EXPECT_EQ(ComponentsPrice("none", "*|Materiały biurowe", 100, 1), TDecimal(100));
    // What stands for all goods stands for those without a class, too.
    SqlWork->ExecSQL("INSERT INTO skladniki_cen (treenode, klasa, skladnik, wartosc) VALUES ('*', 1, 2, 5)");
    EXPECT_EQ(ComponentsPrice("none", "", 100, 1), TDecimal(105));
    SqlWork->ExecSQL("DELETE FROM skladniki_cen WHERE treenode = '*'");
}

TEST_F(TPriceLists, AMarginIsTypedAndAComponentAdded)
{
    const QString goods = Bought("SLU-0001");
    TShellTowary list;
    list.Cennik.LinkToMasterInSQL = true;
    list.Reopen();
    list.LocateKey(goods);
    list.Cennik.Reopen();
    TTestCard::With([&] { TPlaces::Place(siCeny)->Browse(goods); },
                    [&](TEData &card) {
                        EXPECT_EQ(TooLargeForSmallScreens(card), QStringList());
                        card.Shell()->Locate("klasa", 1);
                        TTestCard::Enter(card, "cena", "-5");
                        Answer("OK");
                        TTestCard::Save(card);
                        TTestUser::TurnTo(card);
                        TTestUser::Type(card, "200");
                        TTestUser::Key(card, Qt::Key_Tab);
                        EXPECT_EQ((*card.Shell())["cena"]->AsDecimal(), TDecimal(200)) << "where it was refused";
                        TTestCard::Enter(card, "marza_calc", "20");
                        EXPECT_TRUE(card.ApplyUpdates());
                        TTestUser::TakePicture(card);
                        card.close();
                    });
    EXPECT_EQ(PriceOf(goods, 1), TDecimal(125));
    EXPECT_TRUE(list.Cennik.Locate("cena", 125)) << "the prices below the register follow";

    TTestCard::With([&] { TPlaces::Place(siSkladnikiCen)->Browse(goods); },
                    [&](TEData &card) {
                        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
                        TTestCard::Enter(card, "skladnik", "Marża");
                        TTestUser::Key(card, Qt::Key_Tab);
                        TTestCard::Enter(card, "wartosc", "40");
                        EXPECT_TRUE(card.ApplyUpdates());
                        TTestUser::TakePicture(card);
                        card.close();
                    });
    EXPECT_EQ(ComponentsPrice(goods, "*|Materiały", 100, 1), TDecimal(140));
}

TEST_F(TPriceLists, TheListOfAllGoodsIsNarrowedToOne)
{
    TTestCard::With([] { TPlaces::Place(siCeny)->Browse(); },
                    [](TEData &card) {
                        auto *const goods = card.findChild<QTreeWidget *>();
                        goods->setCurrentItem(goods->topLevelItem(2));
                        EXPECT_LE(card.Shell()->GetDataSet()->RecordCount(), 6);
                        EXPECT_EQ((*card.Shell())["TowarSymbol"]->AsString(), goods->currentItem()->text(0));
                        TTestUser::TakePicture(card);
                        card.close();
                    });
}

TEST_F(TPriceLists, ANewPriceIsForNoGoodsWhereTheirSymbolIsNotFound)
{
    TTestCard::With([] { TPlaces::Place(siCeny)->Browse(); },
                    [](TEData &card) {
                        auto *const goods = card.findChild<QTreeWidget *>();
                        goods->setCurrentItem(goods->topLevelItem(2));
                        goods->setFocus();
                        const int count = card.Shell()->GetDataSet()->RecordCount();
                        TTestUser::Type(card, "ŻADEN");
                        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
                        EXPECT_EQ(card.Shell()->GetDataSet()->RecordCount(), count);
                        EXPECT_FALSE(card.ApplyUpdates()) << "what was typed may have been a price";
                        TTestUser::Key(card, Qt::Key_Down);
                        EXPECT_TRUE(card.ApplyUpdates());
                        card.close();
                    });
}

TEST_F(TPriceLists, TheBasicPriceIsTypedForGoodsWithAPurchasePriceToo)
{
    const QString goods = Bought("SRU-0002");
    const auto isBasic = [](const TEData &card) {
        return (*card.Shell())["czyzakup"]->AsInteger() == 0 && (*card.Shell())["klasa"]->AsInteger() == 1;
    };
    for (const char *const order : {"", "cena"}) // in which he has left the last ones
        TTestCard::With(
            [&] {
                TShlEECeny prices(goods);
                prices.Reopen();
                prices.GetDataSet()->SetIndexFieldNames(order);
                TEMultiCeny(prices).OpenRecord(prices);
            },
            [&](TEData &card) {
                EXPECT_TRUE(isBasic(card)) << order;
                card.close();
            });
    TTestCard::With([] { TPlaces::Place(siCeny)->Browse(); },
                    [&](TEData &card) {
                        auto *const list = card.findChild<QTreeWidget *>();
                        list->setCurrentItem(list->findItems("SRU-0002", Qt::MatchExactly).value(0));
                        EXPECT_TRUE(isBasic(card));
                        EXPECT_TRUE(card.Shell()->GetDataSet()->Locate("czyzakup;klasa", QVariantList{0, 2}));
                        list->setCurrentItem(list->findItems("SRU-0001", Qt::MatchExactly).value(0));
                        EXPECT_EQ((*card.Shell())["klasa"]->AsInteger(), 2);
                        card.close();
                    });
}

/// New retail prices from one paper.
TEST_F(TPriceLists, GoodsThatLackTheTypedClassGetAPriceOfIt)
{
    const QString first = Bought("NAK-0001"), lacking = Bought("NAK-0002"), passed = Bought("NAK-0003");
    SqlWork->ExecSQL({"DELETE FROM cennik WHERE klasa = 2 AND idntowr IN (?, ?)", lacking, passed});
    const TDecimal basic = PriceOf(lacking, 1);
    TTestCard::With([] { TPlaces::Place(siCeny)->Browse(); },
                    [&](TEData &card) {
                        auto *const list = card.findChild<QTreeWidget *>();
                        const auto choose = [&](const char *symbol) {
                            list->setCurrentItem(list->findItems(symbol, Qt::MatchExactly).value(0));
                        };
                        choose("NAK-0001");
                        EXPECT_TRUE(card.Shell()->GetDataSet()->Locate("czyzakup;klasa", QVariantList{0, 2}));
                        TTestCard::Enter(card, "cena", "7");
                        choose("NAK-0003");
                        choose("NAK-0002");
                        TTestCard::Enter(card, "cena", "8");
                        choose("NAK-0003");
                        TTestCard::Save(card);
                        card.close();
                    });
    EXPECT_EQ(PriceOf(first, 2), TDecimal(7));
    EXPECT_EQ(PriceOf(lacking, 2), TDecimal(8));
    EXPECT_EQ(PriceOf(lacking, 1), basic);
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM cennik WHERE idntowr = ? AND klasa = 2", passed}), 0);
}

/// The class goes on behind one that was struck out.
TEST_F(TPriceLists, BehindADeletedPriceThoseOfItsClassFollow)
{
    const QString first = Bought("NAK-0001"), next = Bought("NAK-0002");
    const TDecimal retail = PriceOf(next, 3);
    TTestCard::With([] { TPlaces::Place(siCeny)->Browse(); },
                    [&](TEData &card) {
                        auto *const list = card.findChild<QTreeWidget *>();
                        list->setCurrentItem(list->findItems("NAK-0001", Qt::MatchExactly).value(0));
                        EXPECT_TRUE(card.Shell()->GetDataSet()->Locate("czyzakup;klasa", QVariantList{0, 2}));
                        Person.Expect([](QDialog &question) {
                            EXPECT_TRUE(TTestUser::Sees(question, "NAK-0001: Cena hurtowa"));
                            TTestUser::Press(question, "Tak");
                        });
                        TTestUser::Press(card, "Usuń");
                        list->setCurrentItem(list->findItems("NAK-0002", Qt::MatchExactly).value(0));
                        TTestCard::Enter(card, "cena", "9");
                        TTestCard::Save(card);
                        card.close();
                    });
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM cennik WHERE idntowr = ? AND klasa = 2", first}), 0);
    EXPECT_EQ(PriceOf(next, 2), TDecimal(9));
    EXPECT_EQ(PriceOf(next, 3), retail);
}

TEST_F(TPriceLists, OnlyTheGoodsAskedForAndAllowedAreListed)
{
    const QString screw = Bought("SRU-0001"), secret = Bought("SRU-0003");
    SqlWork->ExecSQL({"UPDATE TowrNg SET ugrpGUID = 'others' WHERE GUID = ?", secret});
    TShlEECeny prices(QVariantList{screw, secret});
    prices.Reopen();
    SqlWork->ExecSQL({"UPDATE TowrNg SET ugrpGUID = 'ALL' WHERE GUID = ?", secret});
    EXPECT_EQ(prices.GetDataSet()->RecordCount(),
              SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM cennik WHERE idntowr = ?", screw}));
}

TEST_F(TPriceLists, TheVatInAGrossPriceIsNoProfit)
{
    const QString goods = Bought("BRA-0002");
    SqlWork->ExecSQL("INSERT INTO klasycen (idn, nazwa, czy_ceny_brt, ugrpGUID) VALUES (90, 'Sklep', 1, 'ALL')");
    SqlWork->ExecSQL({"INSERT INTO cennik (guid, idntowr, klasa, cena) VALUES (UUID(), ?, 90, 246)", goods});
    TShlEECeny prices(goods);
    prices.Reopen();
    ASSERT_TRUE(prices.Locate("klasa", 90));
    const auto figures = [&] {
        QStringList all;
        for (const char *const field : {"cena", "zysknetto", "marza_calc", "narzut_calc"})
            all += prices[field]->AsDecimal().Trimmed().ToString();
        return all.join(u' ');
    };
    EXPECT_EQ(figures(), "246 100 50 100");
    prices.EditIfNeeded();
    prices["marza_calc"]->SetValue(20);
    EXPECT_EQ(figures(), "153.75 25 20 25");
    EXPECT_THROW(prices["marza_calc"]->SetValue(100), EError) << "which no price has";
}

/// Made by the company, or there since it began: their card has no purchase price.
TEST_F(TPriceLists, WhatWasNeverBoughtIsNotFree)
{
    const QString goods = "never bought";
    SqlWork->ExecSQL({"INSERT INTO TowrNg (GUID, symbol, ugrpGUID) VALUES (?, 'T-WŁASNE', 'ALL')", goods});
    SqlWork->ExecSQL({"INSERT INTO cennik (guid, idntowr, klasa, cena) VALUES (?, ?, 1, 200)", goods, goods});
    const auto margin = [&] {
        TShlEECeny prices(goods);
        prices.Reopen();
        EXPECT_TRUE(prices.Locate("klasa", 1));
        return prices["marza_calc"]->DisplayText();
    };
    EXPECT_EQ(margin(), "");
    SqlWork->ExecSQL("INSERT INTO rcng (GUID, nazwa) VALUES ('made', 'Brama')");
    SqlWork->ExecSQL({"INSERT INTO rcpo (GUID, idnNG, przychod, IdnTowr, Ilosc, cena_kalulacyjna) VALUES ('made', "
                      "'made', 1, ?, 1, 50)",
                      goods});
    EXPECT_EQ(margin(), "75,00%");
}

TEST_F(TPriceLists, AForeignPriceIsReckonedAtItsRateAndStandsOnce)
{
    TShlEECeny prices(Bought("WIA-0001"));
    prices.Reopen();
    ASSERT_TRUE(prices.Locate("waluta", 978));
    prices.EditIfNeeded();
    prices["narzut_calc"]->SetValue(50);
    EXPECT_EQ(prices["cena"]->AsDecimal(), TDecimal(150).DividedBy(prices["kurs"]->AsDecimal(), 2));
    prices.Post();
    prices.Append();
    prices.Post();
    try {
        prices.ApplyChanges();
        ADD_FAILURE() << "saved twice";
    } catch (const EError &error) {
        EXPECT_TRUE(error.Message().startsWith("Potwtórzony wpis")) << error.what();
    }
    prices.EditIfNeeded();
    prices["klasa"]->SetValue(1);
    prices.Post();
    EXPECT_TRUE(prices.ApplyChanges());
}

TEST_F(TPriceLists, TheLogNamesTheGoodsWhosePriceWasChanged)
{
    TShlEECeny prices(QVariantList{Bought("SRU-0001"), Bought("WIA-0001")});
    prices.Reopen();
    const auto logged = [&](const QStringList &symbols, int price) {
        for (const QString &symbol : symbols) {
            EXPECT_TRUE(prices.Locate("TowarSymbol", symbol));
            prices.EditIfNeeded();
            prices["cena"]->SetValue(price);
            prices.Post();
        }
        EXPECT_TRUE(prices.ApplyChanges());
        return SqlWork->GetStringValue("SELECT CONCAT(pozycja, ': ', Info_View) FROM log ORDER BY idn DESC LIMIT 1");
    };
    const QString one = logged({"WIA-0001"}, 77), both = logged({"SRU-0001", "WIA-0001"}, 78);
    EXPECT_TRUE(one.startsWith("WIA-0001") && one.contains("Cena: ")) << one.toStdString();
    for (const char *const price : {"Cena (SRU-0001): ", "Cena (WIA-0001): 77,00 → 78,00"})
        EXPECT_TRUE(both.contains(price)) << both.toStdString();
}

TEST_F(TPriceLists, TwoPricesChangePlaces)
{
    const QString goods = Bought("WIA-0001");
    SqlWork->ExecSQL({"DELETE FROM cennik WHERE idntowr = ? AND klasa > 0", goods});
    SqlWork->ExecSQL(
        {"INSERT INTO cennik (guid, idntowr, klasa, cena) VALUES (UUID(), ?, 1, 1100), (UUID(), ?, 2, 990)", goods,
         goods});
    TShlEECeny prices(goods);
    prices.Reopen();
    for (const int price : {1100, 990}) {
        ASSERT_TRUE(prices.Locate("cena", price));
        prices.EditIfNeeded();
        prices["klasa"]->SetValue(price == 1100 ? 2 : 1);
        prices.Post();
    }
    EXPECT_TRUE(prices.ApplyChanges());
    EXPECT_EQ(PriceOf(goods, 1), TDecimal(990));
    EXPECT_EQ(PriceOf(goods, 2), TDecimal(1100));
}

TEST_F(TPriceLists, TwoPricesChangeCurrencies)
{
    const QString goods = Bought("WIA-0001");
    const int euro = SqlWork->GetIntegerValue("SELECT IDN FROM waluty WHERE Symbol = 'EUR'");
    SqlWork->ExecSQL({"DELETE FROM cennik WHERE idntowr = ? AND klasa > 0", goods});
    SqlWork->ExecSQL({"INSERT INTO cennik (guid, idntowr, klasa, waluta, cena) VALUES (UUID(), ?, 1, 0, 1100), "
                      "(UUID(), ?, 1, ?, 990)",
                      goods, goods, euro});
    TShlEECeny prices(goods);
    prices.Reopen();
    for (const int price : {1100, 990}) {
        ASSERT_TRUE(prices.Locate("cena", price));
        prices.EditIfNeeded();
        prices["waluta"]->SetValue(price == 1100 ? euro : 0);
        prices.Post();
    }
    EXPECT_TRUE(prices.ApplyChanges());
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(ROUND(cena) ORDER BY waluta) FROM cennik WHERE idntowr = ? "
                                       "AND klasa = 1",
                                       goods}),
              "990,1100");
}

TEST_F(TPriceLists, APromotionBeginsAndEnds)
{
    const QString goods = Bought("SRU-0001");
    SqlWork->ExecSQL({"UPDATE cennik SET Cena_promocyjna = 80 WHERE idntowr = ? AND klasa = 2", goods});
    TShlEECeny prices(goods);
    prices.Reopen();
    ASSERT_TRUE(prices.Locate("klasa", 2));
    prices.EditIfNeeded();
    prices["cena"]->SetValue(120);
    prices.Post(); // it has never had days
    ASSERT_TRUE(prices.Locate("klasa", 1));
    prices.EditIfNeeded();
    prices["Cena_promocyjna"]->SetValue(90);
    const QDate today = QDate::currentDate();
    for (const auto &[field, day] :
         {std::pair("waznoscod", today), {"waznoscdo", today.addDays(-1)}, {"waznoscdo", today}}) {
        try {
            prices.Post();
            ADD_FAILURE() << field;
        } catch (const EError &refusal) {
            EXPECT_EQ(refusal.Field, field);
        }
        prices[field]->SetValue(day);
    }
    prices.Post();
    EXPECT_TRUE(prices.ApplyChanges());
}

TEST_F(TPriceLists, SalePricesAreChargedFromThePurchaseRow)
{
    const QString goods = Bought("SRU-0002");
    TTestCard::With([&] { TPlaces::Place(siCeny)->Browse(goods); },
                    [&](TEData &card) {
                        QTimer untilClasses;
                        untilClasses.callOnTimeout([&untilClasses] {
                            auto *const classes = qobject_cast<TFDBChild *>(QApplication::activeModalWidget());
                            if (!classes)
                                return;
                            untilClasses.stop();
                            TTestUser::TurnTo(*classes);
                            classes->FGL()->GL()->DataSet()->Locate("idn", 2);
                            TTestUser::Key(*classes, Qt::Key_Return);
                        });
                        untilClasses.start(20);
                        Answer("Tak");
                        Answer("OK");
                        card.Shell()->First();
                        TTestUser::Key(card, Qt::Key_F12);
                        EXPECT_EQ(card.Shell()->GetDataSet()->Lookup("klasa", 2, "cena").value<TDecimal>(),
                                  TDecimal(125));
                        card.close();
                    });
}

TEST_F(TPriceLists, CancellingAfterYesChangesNoFurtherPrice)
{
    const QString goods = Bought("SRU-0001");
    const TDecimal wholesale = PriceOf(goods, 2);
    Answer("Tak");
    Answer("Anuluj");
    WriteSalePrices("Śruba", goods, 0, {1, 2, 3});
    EXPECT_EQ(PriceOf(goods, 1), TDecimal(135));
    EXPECT_EQ(PriceOf(goods, 2), wholesale);
}

TEST_F(TPriceLists, WithoutComponentsThePurchasePriceIsOnlyChargedWhenAskedFor)
{
    const QString goods = Bought("SLU-0002");
    SqlWork->ExecSQL({"DELETE FROM cennik WHERE idntowr = ? AND czyzakup = 0", goods});
    for (const auto &[answer, price] : {std::pair("Nie", 0), {"Tak", 100}}) {
        Answer(answer);
        WriteSalePrices("Montaż", goods, 0, {1});
        EXPECT_EQ(PriceOf(goods, 1), TDecimal(price));
    }
}

TEST_F(TPriceLists, APriceForPeopleHoldsTheVat)
{
    const QString goods = Bought("SRU-0001");
    SqlWork->ExecSQL("UPDATE klasycen SET czy_ceny_brt = 1 WHERE idn = 1");
    Answer("Tak");
    WriteSalePrices("Śruba", goods, 0, {1});
    EXPECT_EQ(PriceOf(goods, 1), TDecimal::FromUnits(16605, 2)); // 135 and the VAT
    SqlWork->ExecSQL("UPDATE cennik SET Cena_promocyjna = 61.50, waznoscod = CURRENT_DATE, waznoscdo = CURRENT_DATE "
                     "WHERE klasa = 1");
    EXPECT_EQ(
        SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', cena_cennik + 0, rodzaj_ceny, net + 0) FROM v_goods_label L "
                                 "JOIN v_prices P ON P.idntowr = L.GUID AND P.klasa = L.klasa AND P.czyzakup = 0 "
                                 "WHERE L.GUID = ? AND L.klasa = 1",
                                 goods}),
        "61.500000 brutto 50.0000000000");
    SqlWork->ExecSQL("UPDATE klasycen SET czy_ceny_brt = 0 WHERE idn = 1");
}

TEST_F(TPriceLists, APurchaseSetsThePurchasePrice)
{
    const QString goods = Bought("BLG-0001");
    SqlWork->ExecSQL("INSERT INTO opng (GUID, rodzaj, nrdokfin) VALUES ('FZ', 5, 'FZ 1')");
    SqlWork->ExecSQL({"INSERT INTO oppo (GUID, idnoper, idnoperfin, LP, idntowr, cenanet, ilosc, wartnetWal, rabat, "
                      "kurs) VALUES ('FZ-1', 'FZ', 'FZ', 1, ?, 120, 4, 440, 8, 1), "
                      // What goes back says nothing of the next purchase.
                      "('FZ-2', 'FZ', 'FZ', 2, ?, 90, -1, -90, 0, 1)",
                      goods, goods});
    const struct
    {
        const char *Answer;
        int Listed, OnCard;
    } cases[]{{"Anuluj", 100, 100}, {"Nie", 100, 110}, {"Tak", 110, 110}};
    for (const auto &one : cases) {
        SCOPED_TRACE(one.Answer);
        Answer(one.Answer);
        WriteCenaZakupuIfZakup("FZ");
        EXPECT_EQ(PriceOf(goods, 0), TDecimal(one.Listed));
        EXPECT_EQ(SqlWork->GetFloatValue({"SELECT cenazkpnet FROM TowrNg WHERE GUID = ?", goods}),
                  TDecimal(one.OnCard));
    }
    SqlWork->ExecSQL("DELETE FROM oppo WHERE idnoper = 'FZ'");

    // Of several deliveries the last one says what goods cost now, wherever they stand on it.
    SqlWork->ExecSQL("INSERT INTO opng (GUID, rodzaj, datawystaw) VALUES ('PZ-1', 12, CURRENT_DATE), "
                     "('PZ-2', 12, CURRENT_DATE)");
    SqlWork->ExecSQL({"INSERT INTO oppo (GUID, idnoper, idnoperfin, idnWZ, LP, idntowr, cenanet, ilosc, kurs) VALUES "
                      "('PZ-1', 'PZ-1', 'FZ', 'FZ', 2, ?, 120, 4, 1), ('PZ-2', 'PZ-2', 'FZ', 'FZ', 1, ?, 130, 4, 1)",
                      goods, goods});
    Answer("Tak");
    WriteCenaZakupuIfZakup("FZ");
    EXPECT_EQ(PriceOf(goods, 0), 130);
    WriteCenaZakupuIfZakup("PZ-1"); // whoever mends the first one is asked nothing
    EXPECT_EQ(PriceOf(goods, 0), 130);
    SqlWork->ExecSQL("DELETE FROM oppo WHERE idnoperfin = 'FZ'");
    SqlWork->ExecSQL("DELETE FROM opng WHERE GUID IN ('FZ', 'PZ-1', 'PZ-2')");
}

} // namespace
