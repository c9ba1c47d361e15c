// A list whose rows are typed in the fields below it.

#include <QTreeWidget>

#include "framework/data/IDBPlacesPersistant.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "masterdata/pricelists/E_YesNoAll.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "shell/places/SysIds.h"
#include "support/TTestCard.h"
#include "support/TTestHands.h"
#include "support/TTestMasterdata.h"

namespace {

class TPriceComponentsHands : public TTestMasterdata, public testing::WithParamInterface<int> // the pause
{
protected:
    TPriceComponentsHands() : TTestMasterdata("biuro") {}
};

TEST_P(TPriceComponentsHands, TheFirstEnterAddsARowAndANewOneIsLeftForItsNeighbour)
{
    const QString goods = SqlWork->GetStringValue("SELECT GUID FROM TowrNg WHERE Symbol = 'SRU-0001'");
    TTestCard::With([&] { TPlaces::Place(siSkladnikiCen)->Browse(goods); },
                    [&](TEData &card) {
                        TTestHands hands(GetParam());
                        hands.Key("Return").Type("kosz").Key("Tab").Type("hurt").Key("Tab").Type("2,5").Go();
                        hands.Key("ctrl+n").Type("cię").Key("Tab").Type("pods").Key("Tab").Type("0,4").Go();
                        hands.Key("ctrl+Up").Type("0,5").Key("Tab").Go();
                        TDataSet &rows = *card.Shell()->GetDataSet();
                        EXPECT_SOON((rows.UpdateRecord(), rows["wartosc"]->AsDecimal() == TDecimal::FromUnits(5, 1)));
                        rows.CheckBrowseMode();
                        ASSERT_EQ(rows.RecordCount(), 2);
                        EXPECT_EQ(PlainText(rows.ValueAt(0, rows["wartosc"])), "0.5000");
                        EXPECT_EQ(PlainText(rows.ValueAt(1, rows["wartosc"])), "0.4000")
                            << "cutting comes first, but not while he types";
                        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
                        card.close();
                    });
}

/// New prices of several goods, typed one below the other.
TEST_P(TPriceComponentsHands, SalePricesOfSeveralGoodsPassOverThePurchasePrices)
{
    const auto goods = [](const char *symbol) {
        const QString key = SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", QString(symbol)});
        SqlWork->ExecSQL({"DELETE FROM cennik WHERE idntowr = ?", key});
        SqlWork->ExecSQL({"INSERT INTO cennik (guid, idntowr, czyzakup, klasa, cena) VALUES (UUID(), ?, 1, 0, 10), "
                          "(UUID(), ?, 0, 1, 15), (UUID(), ?, 0, 2, 12)",
                          key, key, key});
        return key;
    };
    const QString first = goods("NAK-0001"), next = goods("NAK-0002");
    const auto prices = [](const QString &key) {
        return SqlWork->GetStringValue({"SELECT GROUP_CONCAT(ROUND(cena) ORDER BY klasa SEPARATOR ' ') FROM cennik "
                                        "WHERE idntowr = ?",
                                        key});
    };
    const auto open = [&] { TPlaces::Place(siCeny)->Browse(QStringList{first, next}); };
    TTestCard::With(open, [&](TEData &card) {
        TTestHands hands(GetParam());
        const QWidget &price = *card.findChild<TFormView *>()->ControlOf("cena");
        hands.Click(price).Type("16").Key("ctrl+Down").Type("13").Key("ctrl+Down");
        hands.Type("17").Key("ctrl+Down").Type("14").Go();
        EXPECT_TRUE(card.ApplyUpdates());
        EXPECT_EQ(prices(first) + ", " + prices(next), "10 16 13, 10 17 14");
        card.Shell()->First(); // whose sale prices may be on his paper, too
        hands.Click(price).Type("11").Key("ctrl+Down").Type("18").Go();
        EXPECT_TRUE(card.ApplyUpdates());
        EXPECT_EQ(prices(first) + ", " + prices(next), "11 16 13, 10 17 14");
        card.close();
    });
    TTestCard::With(open, [&](TEData &card) {
        TTestHands hands(GetParam());
        hands.Click(*card.findChild<TFormView *>()->ControlOf("cena")).Type("19").Key("ctrl+Down").Type("18");
        hands.Key("ctrl+Down").Key("ctrl+Down").Type("21").Go();
        EXPECT_TRUE(card.ApplyUpdates());
        EXPECT_EQ(prices(first) + ", " + prices(next), "11 19 18, 10 17 14") << "he may have counted all rows";
        card.close();
    });
    const QString last = goods("NAK-0003");
    TTestCard::With(
        [&] {
            TPlaces::Place(siCeny)->Browse(QStringList{first, next, last});
        },
        [&](TEData &card) {
            TTestHands hands(GetParam());
            const QWidget &price = *card.findChild<TFormView *>()->ControlOf("cena");
            card.Shell()->First();
            hands.Click(price).Type("13").Key("ctrl+Down").Click(price).Type("14").Key("ctrl+Down");
            hands.Type("15").Go();
            EXPECT_TRUE(card.ApplyUpdates());
            EXPECT_EQ(prices(first) + ", " + prices(next) + ", " + prices(last), "13 19 18, 14 17 14, 15 15 12")
                << "once he has shown which price he means";
            card.close();
        });
    SqlWork->ExecSQL({"DELETE FROM cennik WHERE czyzakup = 0 AND idntowr IN (?)", QVariantList{first, next}});
    TTestCard::With(open, [&](TEData &card) {
        TTestHands hands(GetParam());
        hands.Click(*card.findChild<TFormView *>()->ControlOf("cena")).Type("12").Key("ctrl+Down").Type("13").Go();
        EXPECT_TRUE(card.ApplyUpdates());
        EXPECT_EQ(prices(first) + ", " + prices(next), "12, 13") << "nothing else can be meant";
        card.close();
    });
}

/// Typed at once, with the ones that stay passed over by Enter.
TEST_P(TPriceComponentsHands, EachGoodsBeginWithThePriceOfTheFirstLine)
{
    const auto goods = [](const char *symbol) {
        const QString key = SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", QString(symbol)});
        SqlWork->ExecSQL({"DELETE FROM cennik WHERE idntowr = ?", key});
        SqlWork->ExecSQL({"INSERT INTO cennik (guid, idntowr, klasa, cena) VALUES (UUID(), ?, 1, 10), (UUID(), ?, 2, "
                          "20), (UUID(), ?, 3, 30)",
                          key, key, key});
        return key;
    };
    const QStringList both{goods("NAK-0001"), goods("NAK-0002")};
    TTestCard::With([&] { TPlaces::Place(siCeny)->Browse(both); },
                    [&](TEData &card) {
                        TTestHands hands(GetParam());
                        auto &list = *card.findChild<QTreeWidget *>();
                        const auto choose = [&](int line) {
                            hands.Click(*list.viewport(), list.visualItemRect(list.topLevelItem(line)).center());
                            hands.Click(*card.findChild<TFormView *>()->ControlOf("cena"));
                        };
                        hands.Key("Return").Key("ctrl+Down").Type("0,21").Key("Return").Key("ctrl+Down").Type("0,31");
                        choose(2);
                        hands.Type("0,22").Key("Return").Key("ctrl+Down").Type("0,32").Go();
                        EXPECT_TRUE(card.ApplyUpdates());
                        card.close();
                    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(ROUND(C.cena, 2) ORDER BY T.symbol, C.klasa SEPARATOR ' ') "
                                       "FROM cennik C JOIN TowrNg T ON T.GUID = C.idntowr WHERE C.idntowr IN (?)",
                                       QVariant(both).toList()}),
              "10.00 0.21 0.31 10.00 0.22 0.32");
}

TEST_P(TPriceComponentsHands, APromotionWithoutDaysLeadsToThemAlsoOnTheWayToAnotherPrice)
{
    const QString goods = SqlWork->GetStringValue("SELECT GUID FROM TowrNg WHERE Symbol = 'BAL-0005'");
    for (const char *const way : {"ctrl+Down", "ctrl+n"}) {
        SCOPED_TRACE(way);
        SqlWork->ExecSQL(
            {"UPDATE cennik SET Cena_promocyjna = 0, waznoscod = NULL, waznoscdo = NULL WHERE idntowr = ?", goods});
        TTestCard::With([&] { TPlaces::Place(siCeny)->Browse(goods); },
                        [&](TEData &card) {
                            Person.Expect([](QDialog &message) { TTestUser::Press(message, "OK"); });
                            TTestHands hands(GetParam());
                            hands.Click(*card.findChild<TFormView *>()->ControlOf("Cena_promocyjna")).Type("900");
                            hands.Key(way).Wait(1500).Type("2.1.2027").Key("Return").Type("15.1.2027").Go();
                            EXPECT_TRUE(card.ApplyUpdates());
                            card.close();
                        });
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT_WS(' ', ROUND(Cena_promocyjna), waznoscod, waznoscdo) FROM "
                                           "cennik WHERE idntowr = ? AND klasa = 1",
                                           goods}),
                  "900 2027-01-02 2027-01-15");
    }
}

TEST_P(TPriceComponentsHands, APriceTypedInTheTableThatShowsItIsNotSavedSilently)
{
    const QString goods = SqlWork->GetStringValue("SELECT GUID FROM TowrNg WHERE Symbol = 'BAL-0004'");
    const auto work = [&](TEData &card) {
        const auto &table = *card.findChild<TGridList *>();
        const auto click = [&](const char *column) {
            const QModelIndex cell = table.Model()->index(1, table.Model()->ColumnOf(column));
            return TTestHands(GetParam()).Click(*table.viewport(), table.visualRect(cell).center());
        };
        click("TowarSymbol").Type("690").Key("ctrl+F10").Go();
        EXPECT_TRUE(card.isVisible()) << "no symbol begins so";
        Person.Expect([](QDialog &message) {
            EXPECT_TRUE(TTestUser::Sees(message, "nie trafiło do żadnego pola"));
            TTestUser::Press(message, "OK");
        });
        click("cena").Type("690").Key("ctrl+F10").Go();
        EXPECT_TRUE(card.isVisible());
        TTestHands hands(GetParam());
        hands.Click(*card.findChild<TFormView *>()->ControlOf("cena")).Type("690").Key("ctrl+Down").Type("630");
        hands.Key("ctrl+Up").Type("691").Key("ctrl+F10").Go();
    };
    TTestCard::With([&] { TPlaces::Place(siCeny)->Browse(goods); }, work);
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(ROUND(cena) ORDER BY klasa SEPARATOR ' ') FROM cennik "
                                       "WHERE idntowr = ? AND waluta = 0 AND klasa IN (2, 3)",
                                       goods}),
              "691 630")
        << "the field below is where he types";
}

TEST_P(TPriceComponentsHands, ALetterAnswersForOnePrice)
{
    TEYesNoAll question("Zapis cen ...");
    for (const QString answer : {"n", "t"}) {
        Person.Expect([&](QDialog &) { TTestHands(GetParam()).Wait(800).Key(answer).Wait(500).Go(); });
        EXPECT_EQ(question.Ask("Czy cenę 12,00 PLN,\nzastąpić ceną 13,00 PLN"), answer == "t");
        EXPECT_FALSE(question.Ended());
    }
}

INSTANTIATE_TEST_SUITE_P(Pauses, TPriceComponentsHands, testing::Values(100, 300));

} // namespace
