// Positions are typed without looking.
// Processes: 3

#include "documents/buffer/D_OpngE.h"
#include "documents/buffer/E_OpngE.h"
#include "documents/buffer/E_OppoE.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "documents/corrections/C_KorektaPo.h"
#include "documents/corrections/E_SprzedazPozycjeCorr.h"
#include "documents/orders/D_Zamowienia.h"
#include "documents/sources/C_StanInwentaryzacji.h"
#include "framework/forms/TMessageDialog.h"
#include "framework/grids/RowsClipboard.h"
#include "platform/data/EachRow.h"
#include "platform/forms/Later.h"
#include "platform/forms/TTextBlock.h"
#include "support/TTestClerk.h"
#include "support/TTestDocuments.h"
#include "support/TTestHands.h"
#include "support/Waits.h"

using namespace TTestClerk;

namespace {

class TPositionsHands : public TTestDocuments, public testing::WithParamInterface<int>
{
protected:
    /// What stands in the columns of a sale, row by row, after the hands have been in its positions.
    std::string Typed(const QStringList &goods, const QStringList &columns,
                      const std::function<void(TGridList &table, TTestHands &hands)> &work, int kind = dkFaktura)
    {
        TDSprzedaz sale;
        EXPECT_TRUE(sale.NewDocument({.Kind = kind, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
        sale.GetDocObject().Interactive = true;
        for (const QString &symbol : goods)
            sale.AddPosition(SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol}), 1);
        sale.Positions().First();
        {
            const Next<TEOppoZmpo> window([&](TEOppoZmpo &positions) {
                TTestHands hands(GetParam());
                work(*positions.findChild<TGridList *>(), hands);
                TTestCard::Save(positions);
            });
            ShowOppoZmpo(sale.GetDocObject(), sale.GetDocObject().GetPoFieldList());
        }
        QStringList typed;
        sale.Positions().ReadEachPosition([&] {
            for (const QString &column : columns) {
                const TField &field = *sale.Positions()[column];
                typed += field.IsNumeric() ? field.AsDecimal().Trimmed().ToString() : field.AsString();
            }
        });
        return typed.join(u' ').toStdString();
    }
    static QPoint PlaceOf(const TGridList &table, const char *column, int row)
    {
        return table.visualRect(table.Model()->index(row - 1, table.ColumnIndexOfField(column))).center();
    }
};

TEST_P(TPositionsHands, ARefusedQuantityIsReplacedByWhatIsTypedNext)
{
    const std::string typed = Typed({"BLG-0001", "PLA-0001"}, {"ilosc"}, [](TGridList &table, TTestHands &hands) {
        hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("3,5,5").Key("ctrl+F10");
        hands.Type("36").Key("Return").Type("37").Key("Return").Go();
    });
    EXPECT_EQ(typed, "36 37");
}

TEST_P(TPositionsHands, AnEscapeTooManyLeavesTheSlipsCellReadyForTheRightQuantity)
{
    const std::string typed = Typed({"BLG-0001"}, {"ilosc"}, [](TGridList &table, TTestHands &hands) {
        hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("70").Key("Escape").Key("Escape");
        hands.Type("7").Key("Return").Go();
    });
    EXPECT_EQ(typed, "7");
}

TEST_P(TPositionsHands, DeleteTakesADiscountAway)
{
    const std::string typed = Typed({"BLG-0001", "PLA-0001"}, {"rabat"}, [](TGridList &table, TTestHands &hands) {
        hands.Click(*table.viewport(), PlaceOf(table, "rabat", 1))
            .Type("3")
            .Key("Return")
            .Type("4")
            .Key("Return")
            .Wait(500);
        hands.Click(*table.viewport(), PlaceOf(table, "rabat", 1)).Key("Delete").Key("Return").Key("BackSpace");
        hands.Key("Return").Go();
    });
    EXPECT_EQ(typed, "0 0");
}

TEST_P(TPositionsHands, BelowThePositionsTheNextOneIsTyped)
{
    const std::string typed = Typed({"BLG-0001"}, {"towrsymb", "ilosc"}, [](TGridList &table, TTestHands &hands) {
        const QPoint below(50, table.viewport()->height() - 5);
        hands.Click(*table.viewport(), PlaceOf(table, "towrsymb", 1)).Click(*table.viewport(), below);
        hands.Type("PLA-0001").Key("Return").Type("7").Key("Return").Go();
    });
    EXPECT_EQ(typed, "BLG-0001 1 PLA-0001 7");
}

/// He knows it from yesterday.
TEST_P(TPositionsHands, AnEarlyEnterBehindACustomersRemarkEndsNoPositions)
{
    Person.Expect([](QDialog &remark) { EXPECT_SOON(!remark.isVisible()); }); // the hands read it
    const std::string typed = Typed({}, {"towrsymb", "ilosc"}, [](TGridList &table, TTestHands &hands) {
        Later(&table, [] { ShowRemark("Dzwoni " + QString(1 + GetParam() / 100, 'x')); });
        hands.Wait(200).Key("Return").Type("BLG-0001").Key("Return").Type("7").Key("Return").Wait(1600);
        hands.Key("Return").Wait(500).Go();
    });
    EXPECT_EQ(typed, "BLG-0001 7");
}

TEST_P(TPositionsHands, TabTakesOneOfSeveralGoodsThatGoWithAText)
{
    if (GetParam() == 0) // nobody chooses that fast
        return;
    Person.Expect([](QDialog &window) { EXPECT_SOON(!window.isVisible()); }); // the hands go on in it
    const std::string typed = Typed({"BLG-0001"}, {"towrsymb", "ilosc"}, [](TGridList &table, TTestHands &hands) {
        hands.Click(*table.viewport(), QPoint(50, table.viewport()->height() - 5)).Type("PLA-000").Key("Down");
        hands.Key("Down").Key("Tab").Type("7").Key("Return").Type("PLA-0001").Key("Return").Type("8").Key("Return");
        hands.Go();
    });
    EXPECT_EQ(typed, "BLG-0001 1 PLA-0002 7 PLA-0001 8");
}

TEST_P(TPositionsHands, AnEnterTooManyTakesNoneOfSeveralGoods)
{
    Person.Expect([](QDialog &window) { EXPECT_SOON(!window.isVisible()); }); // the hands go on in it
    const std::string typed = Typed({"BLG-0001"}, {"towrsymb", "ilosc"}, [](TGridList &table, TTestHands &hands) {
        hands.Click(*table.viewport(), QPoint(50, table.viewport()->height() - 5)).Type("PLA-000").Key("Return");
        hands.Key("Return").Wait(1000).Key("Down").Key("Return").Wait(300).Type("7").Key("Return").Go();
    });
    EXPECT_EQ(typed, "BLG-0001 1 PLA-0002 7");
}

TEST_P(TPositionsHands, TheSameTextTypedOnceMoreTakesNoneOfSeveralGoods)
{
    Person.Expect([](QDialog &window) { EXPECT_SOON(!window.isVisible()); }); // the hands go on in it
    const std::string typed = Typed({"BLG-0001"}, {"towrsymb", "ilosc"}, [](TGridList &table, TTestHands &hands) {
        hands.Click(*table.viewport(), QPoint(50, table.viewport()->height() - 5)).Type("PLA-000").Key("Return");
        hands.Wait(1500).Type("24").Key("Return").Wait(300).Key("Escape").Type("PLA-000").Key("Return").Wait(1000);
        hands.Key("Down").Key("Return");
        hands.Wait(300).Type("7").Key("Return").Go();
    });
    EXPECT_EQ(typed, "BLG-0001 1 PLA-0002 7");
}

TEST_P(TPositionsHands, WhoSavesBehindATextOfSeveralGoodsChoosesNone)
{
    Person.Expect([](QDialog &window) { EXPECT_SOON(!window.isVisible()); }); // the hands go on in it
    const std::string typed = Typed({"BLG-0001"}, {"towrsymb"}, [](TGridList &table, TTestHands &hands) {
        hands.Click(*table.viewport(), PlaceOf(table, "towrsymb", 1)).Type("12").Key("Return").Wait(400);
        hands.Key("ctrl+F10").Wait(200).Key("Escape").Wait(200).Key("Escape").Go();
    });
    EXPECT_EQ(typed, "BLG-0001");
}

TEST_P(TPositionsHands, WhoGoesBackBehindAQuantityMendsIt)
{
    for (const int kind : {dkFaktura, dkParagon})
        EXPECT_EQ(Typed(
                      {}, {"ilosc"},
                      [](TGridList &, TTestHands &hands) {
                          hands.Type("BLG-0001").Key("Return").Type("55").Key("Return").Key("Left").Type("5").Go();
                      },
                      kind),
                  "5");
}

TEST_P(TPositionsHands, LeftOfAQuantityStandTheGoods)
{
    EXPECT_EQ(Typed({}, {"towrsymb", "ilosc"},
                    [](TGridList &, TTestHands &hands) {
                        hands.Type("BLG-0001").Key("Return").Key("Left").Type("PLA-0001").Key("Return").Type("30").Go();
                    }),
              "PLA-0001 30");
}

TEST_P(TPositionsHands, RightBehindAQuantityLeadsToThePriceAsEnterDoes)
{
    for (const int kind : {dkFaktura, dkWZ})
        EXPECT_EQ(Typed(
                      {}, {"ilosc", "cenanet"},
                      [](TGridList &, TTestHands &hands) {
                          hands.Type("BLG-0001").Key("Return").Type("12").Key("Right").Type("900").Key("Return").Go();
                      },
                      kind),
                  "12 900");
    EXPECT_EQ(Typed({"BLG-0001", "PLA-0001"}, {"ilosc", "cenanet"},
                    [](TGridList &table, TTestHands &hands) {
                        hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("12").Key("Right").Type("900");
                        hands.Key("Return").Type("13").Key("Return").Go();
                    }),
              "12 900 13 10.67");
}

TEST_P(TPositionsHands, RightBehindASymbolLeadsToTheQuantity)
{
    EXPECT_EQ(Typed({}, {"ilosc", "cenanet"},
                    [](TGridList &, TTestHands &hands) {
                        hands.Type("BLG-0001").Key("Right").Type("12").Key("Right").Type("900").Key("Return").Go();
                    }),
              "12 900");
}

TEST_P(TPositionsHands, AnEnterThatBouncesBehindASymbolLeavesTheQuantityNowhere)
{
    EXPECT_EQ(Typed({}, {"ilosc", "cenanet"},
                    [](TGridList &, TTestHands &hands) {
                        hands.Type("BLG-0001").Go();
                        TTestHands(0).Key("Return").Key("Return").Type("150").Key("Return").Type("6").Go();
                    }),
              "150 6");
    EXPECT_EQ(Typed({}, {"ilosc", "cenanet"},
                    [](TGridList &, TTestHands &hands) {
                        hands.Type("BLG-0001").Go();
                        TTestHands(150).Key("Return").Key("Return").Type("5,10").Key("Return").Go();
                    }),
              "1 5.1")
        << "one piece at another price";
}

/// He may mean what he has just typed, or what stands above it. Only where it looks like both he is asked.
TEST_P(TPositionsHands, WhatIsTypedBehindUpGoesWhereItIsMeant)
{
    const struct
    {
        const char *Typed, *Answer, *Expected;
    } cases[]{
        {"BLG-0001 30 Up 20", nullptr, "BLG-0001 20 5.54"},
        {"BLG-0001 30 6 Up 60", nullptr, "BLG-0001 30 60"},
        {"BLG-0001 30 6 PLA-0001 55 Up 50 9", "&Tak", "BLG-0001 30 6 PLA-0001 50 9"},
        {"BLG-0001 30 6 PLA-0001 55 Up 33 9", nullptr, "BLG-0001 33 6 PLA-0001 55 9"},
        {"BLG-0001 10 6 PLA-0001 20 Up 15 9", "&Tak", "BLG-0001 10 6 PLA-0001 15 9"},
        {"BLG-0001 10 6 PLA-0001 20 Up 15 9", "&Nie", "BLG-0001 15 6 PLA-0001 20 9"},
        {"BLG-0001 40 20 PLA-0001 30 21 Up 12", "&Nie", "BLG-0001 40 20 PLA-0001 30 12"},
        {"BLG-0001 40 6 PLA-0001 30 12 Up 21", "&Nie", "BLG-0001 40 6 PLA-0001 30 21"},
        {"BLG-0001 100 6 PLA-0001 50 9 Up Up 120", "&Nie", "BLG-0001 120 6 PLA-0001 50 9"},
        {"BLG-0001 30 6 0 Up 33", "&Tak", "BLG-0001 33 6"}, // from the next one, which is empty
        {"BLG-0001 30 6 0 PLA-0001 50 9 0 Up Up 34", nullptr, "BLG-0001 34 6 PLA-0001 50 9"},
        {"BLG-0001 30 6 0 PLA-0001 50 9 0 Up Up 7", "&Tak", "BLG-0001 30 7 PLA-0001 50 9"},
        {"PLA-0001 Up BLG-0001 20 6", nullptr, "BLG-0001 20 6"},
        {"BLG-0001 10 6 BLA-0001 Up PLA-0001 20 9", nullptr, "BLG-0001 10 6 PLA-0001 20 9"},
    };
    for (const auto &one : cases) {
        SCOPED_TRACE(one.Typed);
        if (one.Answer)
            Person.Expect([&](QDialog &question) { TTestUser::Press(question, one.Answer); });
        EXPECT_EQ(Typed({}, {"towrsymb", "ilosc", "cenanet"},
                        [&](TGridList &, TTestHands &hands) {
                            bool isUp = false;
                            for (const QString &value : QString(one.Typed).split(' ')) {
                                value == "Up" ? hands.Key("Up") : hands.Type(value).Key("Return");
                                hands.Wait(isUp && one.Answer ? 1500 : 0);
                                isUp = value == "Up";
                            }
                            hands.Go();
                        }),
                  one.Expected);
    }
}

TEST_P(TPositionsHands, AFigureTypedAboveTheWaitingPositionIsNoGoods)
{
    const std::string typed = Typed({}, {"towrsymb", "ilosc"}, [](TGridList &, TTestHands &hands) {
        hands.Type("BLG-0001").Key("Return").Type("10").Key("Down").Key("Up").Type("15").Key("Return");
        hands.Type("PLA-0001").Key("Return").Type("20").Key("Down").Go();
    });
    EXPECT_EQ(typed, "BLG-0001 15 PLA-0001 20");
}

TEST_P(TPositionsHands, QuantitiesLeftOutAreTypedDownAfterwards)
{
    const std::string typed = Typed({}, {"towrsymb", "ilosc"}, [](TGridList &, TTestHands &hands) {
        hands.Type("BLG-0001").Key("Return").Key("Down").Type("PLA-0001").Key("Return").Key("Down");
        hands.Type("TAR-0005").Key("Return").Key("Up").Key("Up");
        hands.Type("5").Key("Return").Type("3").Key("Return").Type("8").Key("Return").Go();
    });
    EXPECT_EQ(typed, "BLG-0001 5 PLA-0001 3 TAR-0005 8");
}

TEST_P(TPositionsHands, BehindAnotherPriceClassOneGoesOnInThePosition)
{
    const std::string typed =
        Typed({"BLG-0001"}, {"towrsymb", "ilosc", "idncennik"}, [](TGridList &table, TTestHands &hands) {
            const auto views = table.window()->findChildren<TFormView *>();
            const auto view = std::ranges::find_if(views, [](auto *one) { return one->ControlOf("idncennik"); });
            ASSERT_NE(view, views.end());
            hands.Click(*table.viewport(), QPoint(50, table.viewport()->height() - 5));
            hands.Type("PRK-0006").Key("Return").Type("18").Key("Return");
            hands.Click(*(*view)->ControlOf("idncennik")).Type("Cena hurtowa").Key("Return").Key("Return");
            hands.Type("TAR-0005").Key("Return").Type("10").Key("Return").Type("9,90").Key("Return").Wait(500).Go();
        });
    EXPECT_EQ(typed, "BLG-0001 1 1 PRK-0006 18 2 TAR-0005 10 1");
}

/// Another paint has all those words in its name, too.
TEST_P(TPositionsHands, AWholeNameIsThatOfItsGoods)
{
    const std::string typed = Typed({"BLG-0001"}, {"towrsymb", "ilosc"}, [](TGridList &table, TTestHands &hands) {
        hands.Click(*table.viewport(), QPoint(50, table.viewport()->height() - 5));
        hands.Type("Farba proszkowa poliestrowa mat RAL 7035").Key("Return").Type("2").Key("Return").Go();
    });
    EXPECT_EQ(typed, "BLG-0001 1 FPR-0008 2");
}

TEST_P(TPositionsHands, EnterEndsARowThatWasTypedAlongByTab)
{
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "&Nie"); }); // it is no price
    const std::string typed = Typed(
        {"BLG-0001", "PLA-0001", "BLA-0001"}, {"ilosc", "cenanet", "rabat"}, [](TGridList &table, TTestHands &hands) {
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1));
            hands.Type("2").Key("Tab").Type("911").Key("Return").Type("3").Key("Tab").Type("922").Key("Return");
            hands.Type("4").Key("Tab").Type("933").Key("Tab").Type("0").Key("Up").Go();
            // The next row begins where this one did. And that is forgotten by who types down another column.
            hands.Click(*table.viewport(), PlaceOf(table, "cenanet", 1));
            hands.Type("944").Key("Tab").Type("1").Key("Return").Type("955").Key("Tab").Type("0").Key("Return").Go();
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("5").Key("Return");
            hands.Type("6").Key("Return").Wait(1500).Type("7").Key("Return").Go();
        });
    EXPECT_EQ(typed, "5 944 1 6 955 0 7 933 0");
}

TEST_P(TPositionsHands, TabAloneLeadsToTheSameColumnOfTheNextRow)
{
    const std::string typed = Typed({"BLG-0001", "PLA-0001", "BLA-0001"}, {"ilosc", "cenanet", "rabat"},
                                    [](TGridList &table, TTestHands &hands) {
                                        hands.Click(*table.viewport(), PlaceOf(table, "cenanet", 1));
                                        for (const char *const figure : {"911", "1", "922", "2", "933", "3"})
                                            hands.Type(figure).Key("Tab");
                                        hands.Key("Escape").Go();
                                    });
    EXPECT_EQ(typed, "1 911 1 1 922 2 1 933 3");
}

TEST_P(TPositionsHands, WhoBeginsAtATextBeginsTheNextPositionThere)
{
    const std::pair<const char *, QStringList> cases[]{{"towrsymb", {"BLA-0001", "PLA-0002"}},
                                                       {"towrnazwa", {"Raz", "Dwa"}}};
    for (const auto &[column, texts] : cases) {
        const std::string typed =
            Typed({"BLG-0001", "PLA-0001"}, {column, "ilosc", "cenanet"}, [&](TGridList &table, TTestHands &hands) {
                hands.Click(*table.viewport(), PlaceOf(table, column, 1));
                for (const QString &text : QStringList{texts[0], "2", "911", "0", texts[1], "3", "922", "0"})
                    hands.Type(text).Key("Return");
                hands.Go();
            });
        EXPECT_EQ(typed, (texts[0] + " 2 911 " + texts[1] + " 3 922").toStdString());
    }
}

TEST_P(TPositionsHands, WhoOpensADocumentMendsItsQuantitiesOneBelowTheOther)
{
    const std::string typed = Typed({"BLG-0001", "PLA-0001"}, {"ilosc", "rabat"}, [](TGridList &, TTestHands &hands) {
        hands.Type("30").Key("Return").Type("25").Key("Return").Go();
    });
    EXPECT_EQ(typed, "30 0 25 0");
}

TEST_P(TPositionsHands, APriceBehindAQuantityIsNoDiscount)
{
    const std::string typed =
        Typed({"BLG-0001", "PLA-0001"}, {"ilosc", "cenabrt", "rabat"}, [](TGridList &table, TTestHands &hands) {
            hands.Click(*table.viewport(), PlaceOf(table, "cenabrt", 1)).Type("911").Key("Return");
            hands.Type("922").Key("Up").Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("2");
            hands.Key("Tab").Type("933").Key("Return").Go();
        });
    EXPECT_EQ(typed, "2 933 0 1 922 0");
}

TEST_P(TPositionsHands, OnAReceiptOneTypesWhatIsPaid)
{
    const auto type = [](TGridList &, TTestHands &hands) {
        for (const char *const value : {"BLG-0001", "2", "399", "", "PLA-0001", "1", "100", "5"})
            hands.Type(value).Key("Return");
        hands.Go();
    };
    EXPECT_EQ(Typed({}, {"ilosc", "wartbrt"}, type, dkParagon), "2 798 1 95");
    EXPECT_EQ(Typed({}, {"ilosc", "wartnet"}, type), "2 798 1 95");
}

TEST_P(TPositionsHands, GoodsThatWereMistypedKeepTheirRecipeAndPrice)
{
    const QString product = SqlWork->GetStringValue("SELECT GUID FROM TowrNg WHERE symbol = 'PRZ-0001'"),
                  recipe = SqlWork->GetStringValue(
                      {"SELECT idnNG FROM rcpo WHERE IdnTowr = ? AND przychod <> 0 LIMIT 1", product});
    TDZamowienia order;
    ASSERT_TRUE(order.NewDocument({.Kind = dkZlecenieProdukcyjne, .SourceWarehouse = 2}));
    order.AddPosition(product, 8, 123);
    TShlPo &positions = *order.GetDocObject().GetPoShell();
    positions.Set("RecepturaGUID", recipe);
    positions.PostIfEditing();
    const Next<TEOppoZmpo> window([&](TEOppoZmpo &editor) {
        const auto &table = *editor.findChild<TGridList *>();
        TTestHands hands(GetParam());
        hands.Click(*table.viewport(), PlaceOf(table, "towrsymb", 1)).Type("PRZ-0002").Key("Return").Wait(300);
        hands.Click(*table.viewport(), PlaceOf(table, "towrsymb", 1)).Type("PRZ-0001").Key("Return").Wait(300).Go();
        TTestCard::Save(editor);
    });
    ShowOppoZmpo(order.GetDocObject(), order.GetDocObject().GetPoFieldList());
    EXPECT_EQ(positions["towrsymb"]->AsString(), "PRZ-0001");
    EXPECT_EQ(positions["RecepturaGUID"]->AsString(), recipe);
    ExpectValues(*positions.GetDataSet(), "cenanet=123 wartnet=984");
}

TEST_P(TPositionsHands, APriceTypedBehindMistypedGoodsIsThatOfTheRightOnes)
{
    const std::string typed =
        Typed({"BLG-0001"}, {"towrsymb", "ilosc", "cenanet"}, [](TGridList &table, TTestHands &hands) {
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("7").Key("Tab").Type("61").Key("Tab");
            hands.Click(*table.viewport(), PlaceOf(table, "towrsymb", 1)).Type("PLA-0001").Key("Return").Wait(300).Go();
        });
    EXPECT_EQ(typed, "PLA-0001 7 61");
}

TEST_P(TPositionsHands, GoodsThatAreMendedALineLaterKeepTheTypedPriceAndDiscount)
{
    const std::string typed = Typed({}, {"towrsymb", "ilosc", "cenanet", "rabat"}, [](TGridList &, TTestHands &hands) {
        for (const char *const value : {"BLG-0001", "6", "2600", "4", "BLA-0001", "25", "5700", ""})
            hands.Type(value).Key("Return");
        hands.Key("Up").Key("Up").Type("PLA-0001").Key("Return").Wait(300).Go();
    });
    EXPECT_EQ(typed, "PLA-0001 6 2600 4 BLA-0001 25 5700 0");
}

TEST_P(TPositionsHands, NoKeyLeavesARefusedQuantityBehind)
{
    for (const char *const key : {"Up", "Next", "ctrl+End"}) {
        const std::string typed =
            Typed({"BLG-0001", "PLA-0001", "BLA-0001"}, {"ilosc"}, [&](TGridList &table, TTestHands &hands) {
                hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 2)).Type("1,5,2").Key("Tab").Wait(300);
                hands.Key(key).Type("9").Wait(1300).Key("Return").Key("Escape").Key("Escape").Go();
            });
        EXPECT_EQ(typed, "1 1 1") << key;
    }
}

TEST_P(TPositionsHands, APositionOfACorrectionIsOpenedWhereItWasClicked)
{
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    for (const char *const symbol : {"BLG-0001", "PLA-0001"})
        sale.AddPosition(SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol}), 3, 20);
    ASSERT_TRUE(sale.GetDocObject().ApplyChanges());
    TCorrectionSource source(sale.GetDocObject().GetHeaderGUID());
    TDSprzedaz correction;
    ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
    QStringList typed;
    std::optional<Next<TESprzedaz>> window;
    const Next<TESprzedazPozycjeCorr> first([&](TESprzedazPozycjeCorr &) {
        window.emplace([&](TESprzedaz &header) {
            TTestHands hands(GetParam());
            const auto &table = *header.findChild<TGridList *>("GL");
            hands.DoubleClick(*table.viewport(), PlaceOf(table, "CenaNetWalzRab", 1)).Wait(500).Type("17");
            hands.Key("Return").Key("ctrl+F10").Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("9").Go();
            ReadEachRow(*correction.GetDocObject().Changes()->GetDataSet(), [&] {
                for (const char *const field : {"ilosc", "cenanet"})
                    typed += (*correction.GetDocObject().Changes())[field]->AsDecimal().Trimmed().ToString();
            });
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
            TTestUser::Key(header, Qt::Key_F4, Qt::AltModifier);
        });
        TTestHands(GetParam()).Type("2").Key("Return").Type("1").Key("Return").Key("ctrl+F10").Go();
    });
    EditDocument(correction);
    EXPECT_EQ(typed.join(' ').toStdString(), "2 17 1 20");
}

/// Enter leads down there, and on his paper the new price stands beside the quantity.
TEST_P(TPositionsHands, APriceTypedForACorrectionIsNoQuantityOfTheNextPosition)
{
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    for (const char *const symbol : {"BLG-0001", "PLA-0001"})
        sale.AddPosition(SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol}), 40, 5);
    ASSERT_TRUE(sale.GetDocObject().ApplyChanges());
    TCorrectionSource source(sale.GetDocObject().GetHeaderGUID());
    TDSprzedaz correction;
    ASSERT_TRUE(correction.NewDocument(source.Start(), &source));
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "&Tak"); });
    QStringList typed;
    std::optional<Next<TESprzedaz>> window;
    const Next<TESprzedazPozycjeCorr> first([&](TESprzedazPozycjeCorr &) {
        window.emplace([&](TESprzedaz &header) {
            ReadEachRow(*correction.GetDocObject().Changes()->GetDataSet(), [&] {
                for (const char *const field : {"ilosc", "cenanet"})
                    typed += (*correction.GetDocObject().Changes())[field]->AsDecimal().Trimmed().ToString();
            });
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
            TTestUser::Key(header, Qt::Key_F4, Qt::AltModifier);
        });
        TTestHands hands(GetParam());
        hands.Type("38").Key("Return").Type("4,8").Key("Return").Wait(1500);
        hands.Type("39").Key("Return").Key("ctrl+F10").Go();
    });
    EditDocument(correction);
    EXPECT_EQ(typed.join(' ').toStdString(), "38 4.8 39 5");
}

TEST_P(TPositionsHands, TheNextOneBeginsWhereTheLastOneWasBegun)
{
    const std::string typed =
        Typed({"BLG-0001", "PLA-0001"}, {"ilosc", "cenanet"}, [](TGridList &table, TTestHands &hands) {
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("7").Key("Tab").Type("330");
            hands.Key("ctrl+Down").Type("8").Key("Tab").Type("340").Key("Return").Go();
        });
    EXPECT_EQ(typed, "7 330 8 340");
}

TEST_P(TPositionsHands, WhoHasGoneBackOnceBeginsTheNextOneAsBefore)
{
    const std::string typed =
        Typed({"BLG-0001", "PLA-0001", "BLG-0002"}, {"ilosc", "cenanet"}, [](TGridList &table, TTestHands &hands) {
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("7").Key("Tab").Type("330");
            hands.Key("ctrl+Down").Type("8").Key("Tab").Type("340").Key("ctrl+Up").Type("331").Key("ctrl+Down");
            hands.Key("ctrl+Down").Type("9").Key("Tab").Type("350").Key("Return").Go();
        });
    EXPECT_EQ(typed, "7 331 8 340 9 350");
}

TEST_P(TPositionsHands, WhoOpensThemAgainBeginsWithTheFirst)
{
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    QStringList typed;
    const Next<TESprzedaz> window([&](TESprzedaz &header) {
        TTestHands hands(GetParam());
        hands.Key("F12").Type("BLG-0001").Key("Return").Type("3").Key("Return").Key("Return");
        hands.Type("PLA-0001").Key("Return").Type("1").Key("ctrl+F10").Wait(300);
        hands.Click(*header.findChild<TFormView *>()->ControlOf("opis")); // a call in between
        hands.Key("F12").Type("7").Key("Return").Type("2").Key("ctrl+F10").Go();
        sale.Positions().ReadEachPosition(
            [&] { typed += sale.Positions()["ilosc"]->AsDecimal().Trimmed().ToString(); });
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        TTestUser::Key(header, Qt::Key_F4, Qt::AltModifier);
    });
    EditDocument(sale);
    EXPECT_EQ(typed.join(' '), "7 2");
}

/// An invoice for two delivery notes has their positions, and each note numbers its own from 1.
TEST_P(TPositionsHands, TheyAreOpenedNoteByNote)
{
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    for (const char *const symbol : {"BLG-0001", "PLA-0001", "BLG-0002", "BLG-0006"})
        sale.AddPosition(SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol}), 1);
    sale.Positions().ForEachPosition([&, number = 0]() mutable { sale.Positions().Set("LP", 1 + number++ % 2); });
    const Next<TEOppoZmpo> window([&](TEOppoZmpo &positions) {
        const TGridList &table = *positions.findChild<TGridList *>();
        TTestHands hands(GetParam());
        hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1));
        for (const char *const quantity : {"11", "12", "13", "14"})
            hands.Type(quantity).Key("Return");
        hands.Go();
        TTestCard::Save(positions);
    });
    ShowOppoZmpo(sale.GetDocObject(), sale.GetDocObject().GetPoFieldList());
    QStringList typed;
    sale.Positions().ReadEachPosition([&] {
        typed += sale.Positions()["towrsymb"]->AsString() + ' ' +
                 sale.Positions()["ilosc"]->AsDecimal().Trimmed().ToString();
    });
    EXPECT_EQ(typed.join(' '), "BLG-0001 11 PLA-0001 12 BLG-0002 13 BLG-0006 14");
}

TEST_P(TPositionsHands, WhatIsCountedMayBeWeighed)
{
    SqlWork->ExecSQL(
        "UPDATE TowrNg SET jednostka_pom = 1, przelicznik_l = 1, przelicznik_m = 16 WHERE symbol = 'BLG-0001'");
    TDSprzedaz count;
    ASSERT_TRUE(count.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 2}));
    for (const char *const symbol : {"BLG-0001", "PLA-0001"})
        count.AddPosition(SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol}), 0);
    const Next<TEOppoZmpo> window([&](TEOppoZmpo &positions) {
        const TGridList &table = *positions.findChild<TGridList *>();
        Person.Expect([this](QDialog &) { TTestHands(GetParam()).Type("3").Key("Return").Go(); });
        TTestHands(GetParam()).Click(*table.viewport(), PlaceOf(table, "iloscjest", 1)).Key("alt+Down").Wait(300).Go();
        TTestCard::Save(positions);
    });
    ShowOppoZmpo(count.GetDocObject(), count.GetDocObject().GetPoFieldList());
    TShlPo &rows = count.Positions();
    rows.First();
    EXPECT_EQ(rows["iloscjest"]->AsDecimal(), 48);
    rows.GetDataSet()->Next();
    EXPECT_EQ(rows["iloscjest"]->AsDecimal(), rows["iloscbylo"]->AsDecimal()) << "which is for itself";
}

/// The list of the books stands there already.
TEST_P(TPositionsHands, GoodsTypedFromACountedSheetAreCountedInTheirOwnRow)
{
    TDSprzedaz count;
    TShellStanInwentaryzacji books(2, QDate::currentDate(), "T.symbol IN ('BLG-0001', 'BLG-0002', 'PLA-0001')");
    ASSERT_TRUE(count.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 2}, &books));
    const Next<TEOppoZmpo> window([&](TEOppoZmpo &positions) {
        TTestHands hands(GetParam());
        hands.Key("ctrl+n").Type("PLA-0001").Key("Return").Type("7").Key("Return");
        hands.Type("BLG-0001").Key("Return").Type("8").Key("Return");
        hands.Type("PLA-0001").Key("Return").Type("2").Key("Return").Go(); // which stood in another place, too
        TTestCard::Save(positions);
    });
    ShowOppoZmpo(count.GetDocObject(), count.GetDocObject().GetPoFieldList());
    QStringList counted;
    count.Positions().ReadEachPosition([&] {
        if (const TShlPo &row = count.Positions(); row["ilosc"]->AsDecimal() != 0)
            counted += row["towrsymb"]->AsString() + ' ' + row["iloscjest"]->AsDecimal().Trimmed().ToString();
    });
    EXPECT_EQ(counted.join(", "), "BLG-0001 8, PLA-0001 7, PLA-0001 2");
}

TEST_P(TPositionsHands, WhoeverCountsPassesOverWhatIsRight)
{
    TDSprzedaz count;
    TShellStanInwentaryzacji books(2, QDate::currentDate(), "T.symbol IN ('BLG-0001', 'BLG-0002', 'PLA-0001')");
    ASSERT_TRUE(count.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = 2}, &books));
    count.Positions().First();
    const Next<TEOppoZmpo> window([&](TEOppoZmpo &positions) {
        TTestHands(GetParam()).Key("Return").Type("7").Key("Return").Type("8").Key("Return").Go();
        TTestCard::Save(positions);
    });
    ShowOppoZmpo(count.GetDocObject(), count.GetDocObject().GetPoFieldList());
    QStringList counted;
    count.Positions().ReadEachPosition(
        [&] { counted += count.Positions()["iloscjest"]->AsDecimal().Trimmed().ToString(); });
    EXPECT_EQ(counted.mid(1).join(' '), "7 8");
}

/// In either editor.
TEST_P(TPositionsHands, WhoMendsAShortageGoesFromOneToTheNext)
{
    const auto mended = [this](auto &document, TDataSet &rows, const auto &edit, const char *answer) {
        EXPECT_TRUE(document.NewDocument({.Kind = dkWZ, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
        for (const auto &[symbol, quantity] : {std::pair("BLG-0001", 90000), {"PLA-0001", 1}, {"BLA-0001", 80000}})
            document.AddPosition(SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol}),
                                 quantity, 100);
        QStringList typed;
        const Next<TEData> window([&](TEData &header) {
            Person.Expect([=](QDialog &dialog) { TTestUser::Press(dialog, answer); });
            const Next<TEPositions> positions([&](TEPositions &) {
                TTestHands(GetParam()).Type("5").Key("Return").Type("6").Key("Return").Key("ctrl+F10").Go();
            });
            TTestCard::Save(header);
            WaitForPause(header);
            ReadEachRow(rows, [&] { typed += rows["ilosc"]->AsDecimal().Trimmed().ToString(); });
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
            TTestUser::Key(header, Qt::Key_F4, Qt::AltModifier);
        });
        edit(document);
        return typed.join(' ').toStdString();
    };
    TDSprzedaz sale;
    EXPECT_EQ(mended(sale, *sale.GetDocObject().GetPoDataSet(), EditDocument, "&Nie - sam(a) poprawię błędne pozycje"),
              "5 1 6");
    TDOpngE issue;
    Person.Expect([](QDialog &message) { TTestUser::Press(message, "OK"); });
    EXPECT_EQ(mended(issue, *issue.Positions.GetDataSet(), EditBufferedDocument, "Sam(a) poprawię błędne pozycje"),
              "5 1 6");
}

TEST_P(TPositionsHands, CopiedPositionsArePastedBesideAnEmptyDocument)
{
    TDSprzedaz copied, sale;
    ASSERT_TRUE(copied.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    QStringList rows;
    for (const char *const symbol : {"BLG-0001", "PLA-0001"}) {
        copied.AddPosition(SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol}), 3, 20);
        rows += copied.GetDocObject().GetPoDataSet()->Bookmark();
    }
    CopyRowsToClipboard(copied.GetDocObject().GetPoDataSet(), rows);
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    QStringList typed;
    const Next<TESprzedaz> window([&](TESprzedaz &header) {
        const auto &table = *header.findChild<TGridList *>("GL");
        TTestHands(GetParam()).Click(*table.viewport()).Key("ctrl+v").Wait(700).Key("ctrl+F10").Go();
        sale.Positions().ReadEachPosition([&] {
            typed += sale.Positions()["towrsymb"]->AsString();
            typed += sale.Positions()["ilosc"]->AsDecimal().Trimmed().ToString();
        });
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        TTestUser::Key(header, Qt::Key_F4, Qt::AltModifier);
    });
    EditDocument(sale);
    EXPECT_EQ(typed.join(' '), "BLG-0001 3 PLA-0001 3");
}

TEST_P(TPositionsHands, AClickOnATextLeavesTheKeyboardToTheTable)
{
    const std::string typed = Typed({"BLG-0001"}, {"ilosc"}, [](TGridList &table, TTestHands &hands) {
        const auto texts = table.window()->findChildren<TTextBlock *>();
        const auto sums = std::ranges::find_if(texts, [](auto *text) { return text->toPlainText().contains("Netto"); });
        ASSERT_NE(sums, texts.end());
        hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Click(*(*sums)->viewport()).Type("5");
        hands.Key("Return").Go();
    });
    EXPECT_EQ(typed, "5");
}

/// Else the positions open, and the date is looked for among the goods.
TEST_P(TPositionsHands, WhoGoesFromTheCustomerToAnotherFieldTypesThere)
{
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .SourceWarehouse = 2}));
    const Next<TESprzedaz> window([&](TESprzedaz &header) {
        header.findChild<TFormView *>()->GoTo("KontrGUID");
        TTestHands(GetParam()).Type("WIELBUD").Key("alt+i").Type("31.01.2027").Key("Tab").Go();
        EXPECT_SOON((*sale.GetDocObject().GetNgDataSet())["dataplatnosci"]->Value().toDate() == QDate(2027, 1, 31));
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        TTestUser::Key(header, Qt::Key_F4, Qt::AltModifier);
    });
    EditDocument(sale);
}

TEST_P(TPositionsHands, GoodsTypedInTheTableOfTheHeaderAreTheNextPosition)
{
    TDSprzedaz purchase;
    ASSERT_TRUE(
        purchase.NewDocument({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("STALCENT"), .TargetWarehouse = 2}));
    const Next<TESprzedaz> window([&](TESprzedaz &header) {
        header.findChild<TFormView *>()->GoTo("opis");
        QApplication::clipboard()->setText("PRK-0003\r\n");
        TTestHands(GetParam())
            .Type("Blachy")
            .Key("Return")
            .Type("TEO-0001")
            .Key("Return")
            .Type("3")
            .Key("ctrl+F10")
            .Type("TEO-0001") // one more of them
            .Key("Return")
            .Type("7")
            .Key("ctrl+F10")
            .Key("Up") // now he looks for one
            .Key("ctrl+v")
            .Key("Return")
            .Type("5")
            .Key("ctrl+F10")
            .Go();
        const auto &table = *header.findChild<TGridList *>("GL");
        TTestHands(GetParam())
            .Click(*table.viewport(), PlaceOf(table, "ilosc", 1))
            .Type("4")
            .Key("Return")
            .Type("6")
            .Key("ctrl+F10")
            .Go();
        for (const char *const column : {"CenaNetWalzRab", "wartnetWal"}) {
            const bool isPrice = column == QByteArray("CenaNetWalzRab");
            TTestHands(GetParam())
                .DoubleClick(*table.viewport(), PlaceOf(table, column, 1))
                .Type(isPrice ? "10,5" : "44")
                .Key("Return")
                .Type(isPrice ? "20,5" : "126")
                .Key("ctrl+F10")
                .Go();
            QStringList prices;
            purchase.Positions().ReadEachPosition([&] {
                prices += purchase.Positions()["towrnazwa"]->AsString().left(1) +
                          purchase.Positions()["cenanet"]->AsDecimal().Trimmed().ToString();
            });
            EXPECT_EQ(prices.first(2).join(' '), isPrice ? "T10.5 T20.5" : "T11 T21");
        }
        QStringList typed;
        purchase.Positions().ReadEachPosition([&] {
            typed += purchase.Positions()["towrsymb"]->AsString();
            typed += purchase.Positions()["ilosc"]->AsDecimal().Trimmed().ToString();
        });
        EXPECT_EQ(typed.join(' '), "TEO-0001 4 TEO-0001 6 PRK-0003 5");
        // Beside a discount nobody knows which price he means.
        purchase.Positions().Locate("lp", 1);
        purchase.Positions().Set("rabat", 2);
        purchase.Positions().Post();
        TTestHands(GetParam())
            .Click(*table.viewport(), PlaceOf(table, "CenaNetWalzRab", 1))
            .Type("19")
            .Key("Return")
            .Type("21")
            .Key("Return")
            .Go();
        QStringList now;
        purchase.Positions().ReadEachPosition([&] {
            for (const char *const field : {"cenanet", "ilosc"})
                now += purchase.Positions()[field]->AsDecimal().Trimmed().ToString();
        });
        EXPECT_EQ(now.first(4).join(' '), "11.22 4 21 6"); // the values stay
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        TTestUser::Key(header, Qt::Key_F4, Qt::AltModifier);
    });
    EditDocument(purchase);
}

/// An empty position ends them by Enter. Those behind it open nothing, and the header's fields take what follows.
TEST_P(TPositionsHands, SeveralEntersEndThemOnce)
{
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    const Next<TESprzedaz> window([&](TESprzedaz &header) {
        header.findChild<TGridList *>("GL")->setFocus();
        TTestHands hands(GetParam());
        hands.Key("Return").Type("BLG-0001").Key("Return").Type("3").Key("Down").Key("Return").Key("Return");
        hands.Key("Return").Key("alt+o").Type("K/203").Key("Tab").Go();
        EXPECT_EQ(header.GetBrowseShell()->FieldByName("opis")->AsString(), "K/203");
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        TTestUser::Key(header, Qt::Key_F4, Qt::AltModifier);
    });
    EditDocument(sale);
}

/// The price's own window is only a larger cell.
TEST_P(TPositionsHands, APriceBehindTheDiscountIsTypedLikeAnyOther)
{
    const std::string typed = Typed(
        {"BLG-0001", "PLA-0001", "BLA-0001"}, {"ilosc", "CenaNetWalzRab"}, [this](TGridList &table, TTestHands &hands) {
            ForEachRow(*table.DataSet(), [&] {
                table.DataSet()->Edit();
                (*table.DataSet())["cenanet"]->SetText("100");
            });
            for (int price = 0; price < 3; ++price)
                Person.Expect([](QDialog &window) { EXPECT_SOON(!window.isVisible()); }); // the hands go on in it
            hands.Click(*table.viewport(), PlaceOf(table, "CenaNetWalzRab", 3)).Type("97").Wait(300).Key("Up");
            hands.Type("98").Wait(300).Key("Return").Go();
            hands.Click(*table.viewport(), PlaceOf(table, "CenaNetWalzRab", 1)).Type("99").Wait(300);
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 3)).Wait(200).Type("6").Key("Return").Go();
        });
    EXPECT_EQ(typed, "1 99 1 98 6 97");
}

TEST_P(TPositionsHands, AnotherQuantityKeepsThePriceThatATypedValueHasMade)
{
    const std::string typed =
        Typed({"BLG-0001", "PLA-0001"}, {"ilosc", "cenanet", "wartnetWal"}, [](TGridList &table, TTestHands &hands) {
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("2").Key("Return").Go();
            table.FocusFieldColumn("wartnetWal"); // into sight
            hands.Click(*table.viewport(), PlaceOf(table, "wartnetWal", 1)).Type("1600").Key("Return").Go();
            table.FocusFieldColumn("ilosc");
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("4").Key("Return").Go();
        });
    EXPECT_TRUE(typed.starts_with("4 800 3200 ")) << typed;
}

TEST_P(TPositionsHands, BehindALookAtTheListOneTypesOnInTheQuantity)
{
    const std::string typed = Typed({"BLG-0001"}, {"ilosc"}, [](TGridList &table, TTestHands &hands) {
        hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("1").Key("alt+f").Wait(1000).Key("Escape");
        hands.Wait(500).Type("2").Key("Return").Go();
    });
    EXPECT_EQ(typed, "12");
}

TEST_P(TPositionsHands, ACopiedQuantityIsPastedIntoAnother)
{
    const std::string typed =
        Typed({"BLG-0001", "PLA-0001"}, {"towrsymb", "ilosc"}, [](TGridList &table, TTestHands &hands) {
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("7").Key("Return").Key("Up");
            hands.Key("ctrl+c").Key("Down").Key("ctrl+v").Key("Return").Go();
        });
    EXPECT_EQ(typed, "BLG-0001 7 PLA-0001 7");
}

TEST_P(TPositionsHands, OnlyFromTheirOwnCellAreGoodsReplacedByOthersOfTheList)
{
    if (GetParam() == 0) // nobody chooses that fast
        return;
    const std::string typed = Typed({}, {"towrsymb", "ilosc"}, [](TGridList &table, TTestHands &hands) {
        const auto choose = [&hands](const char *key, const char *symbol) {
            hands.Key(key).Wait(1500).Type(symbol).Wait(500).Key("Return").Wait(1000);
        };
        hands.Type("BLG-0001").Key("Return").Type("3").Key("Return");
        choose("alt+f", "PLA-0001");
        hands.Type("6").Key("Return").Go();
        hands.Click(*table.viewport(), PlaceOf(table, "towrsymb", 1));
        choose("alt+Down", "CEO-0001");
        hands.Go();
    });
    EXPECT_EQ(typed, "CEO-0001 3 PLA-0001 6");
}

/// A delivery note has the price beside each quantity, for an issue one may have quantities alone.
TEST_P(TPositionsHands, SeveralGoodsOfADeliveryAreTypedOneByOne)
{
    if (GetParam() == 0) // nobody chooses that fast
        return;
    const struct
    {
        int Kind;
        QStringList Typed;
        const char *Expected;
    } cases[]{{dkPZ, {"15", "4,8", "12", "9"}, "BLG-0001 15 4.8 PLA-0001 12 9"},
              {dkFaktura, {"15", "4,8", "", "12", "9"}, "BLG-0001 15 4.8 PLA-0001 12 9"},
              {dkFaktura, {"15", "", "", "6", "9"}, "BLG-0001 15 5.54 PLA-0001 6 9"}, // one can't mean the price above
              {dkWZ, {"40", "25"}, "BLG-0001 40 5.54 PLA-0001 25 10.67"},
              {dkWZ, {"40", "5"}, "BLG-0001 40 5.54 PLA-0001 5 10.67"}};
    for (const auto &[kind, values, expected] : cases) {
        if (kind == dkWZ)
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "&Nie"); }); // it is no price
        EXPECT_EQ(Typed(
                      {}, {"towrsymb", "ilosc", "cenanet"},
                      [&values](TGridList &, TTestHands &hands) {
                          hands.Key("alt+f").Wait(2000).Type("BLG-0001").Wait(500).Key("ctrl+t").Type("PLA-0001");
                          hands.Wait(500).Key("ctrl+t").Key("Return").Wait(1000);
                          for (const QString &value : values)
                              hands.Type(value).Key("Return");
                          hands.Go();
                      },
                      kind),
                  expected);
    }
}

TEST_P(TPositionsHands, AQuantityLikeTheCustomersDiscountIsAskedAbout)
{
    for (const char *const answer : {"&Tak", "&Nie"}) // it is a price, and no discount
        Person.Expect([=](QDialog &question) { TTestUser::Press(question, answer); });
    const std::string typed =
        Typed({"BLG-0001", "PLA-0001"}, {"ilosc", "rabat"}, [](TGridList &table, TTestHands &hands) {
            ForEachRow(*table.DataSet(), [&] {
                table.DataSet()->Edit();
                (*table.DataSet())["cenanet"]->SetText("100");
                (*table.DataSet())["rabat"]->SetText("5");
            });
            for (const char *const value : {"40", "95", "5"})
                hands.Type(value).Key("Return").Wait(1500);
            hands.Go();
        });
    EXPECT_EQ(typed, "40 5 5 5");
}

/// Nobody but him knows whether his paper has prices beside the quantities. He is asked once.
TEST_P(TPositionsHands, AFigureThatLooksLikeAPriceOrAQuantityIsAskedAbout)
{
    const struct
    {
        const char *Answer;
        QStringList Typed;
        const char *Expected;
    } cases[]{{"&Tak", {"50", "5,9", "", "120", "11|", "2"}, "50 5.9 120 11 2 32.4"},
              {"&Nie", {"50", "6", "12"}, "50 5.54 6 10.67 12 32.4"}};
    for (const auto &one : cases) {
        SCOPED_TRACE(one.Answer);
        Person.Expect([&](QDialog &question) { TTestUser::Press(question, one.Answer); });
        EXPECT_EQ(Typed({"BLG-0001", "PLA-0001", "BLA-0001"}, {"ilosc", "cenanet"},
                        [&](TGridList &, TTestHands &hands) {
                            for (const QString &value : one.Typed)
                                hands.Type(value.section('|', 0, 0))
                                    .Key(value.contains('|') ? "Down" : "Return")
                                    .Wait(value == one.Typed[1] ? 1500 : 0);
                            hands.Go();
                        }),
                  one.Expected);
    }
}

/// An arrow, a mended position or an Enter too many has led him there.
TEST_P(TPositionsHands, AFigureThatLooksLikeThatOfAnotherCellIsAskedAbout)
{
    const struct
    {
        QStringList Begun;
        int Clicked;
        QStringList Typed, Answers;
        const char *Expected;
    } cases[]{
        {{"BLG-0001", "5", "6", "", "PLA-0001", "12", "|Up"}, 0, {"5,9"}, {"&Tak"}, "5 5.9 12 10.67"},
        {{"BLG-0001", "5", "6", "", "PLA-0001", "12", "|Up"}, 0, {"5,9", "11"}, {"&Nie"}, "5.9 6 12 11"},
        {{"BLG-0001", "50", "", "", "PLA-0001", "60", "", "", "BLA-0001", "7"},
         1,
         {"55", "65", "8"},
         {"&Nie", "&Nie"},
         "55 5.54 65 10.67 8 32.4"},
        {{"BLG-0001", "50", "", "", "PLA-0001", "60", "", "", "BLA-0001", "7"},
         1,
         {"55|5,7", "65"},
         {"&Nie"},
         "55 5.7 65 10.67 7 32.4"},
        {{"BLG-0001", "50", "", "", "PLA-0001", "60", "", "", "BLA-0001", "7"},
         1,
         {"55", "5,7", "65", "33"},
         {"&Nie", "&Nie"},
         "55 5.7 65 10.67 7 33"},
        {{"BLG-0001", "50", "", "", "PLA-0001", "6", "", "", "BLA-0001", "7"},
         1,
         {"55", "5,7"},
         {"&Nie"},
         "55 5.7 6 10.67 7 32.4"},
        {{"BLG-0001", "50", "", "", "PLA-0001", "6", "", "", "BLA-0001", "7"},
         1,
         {"55", "5,7"},
         {"Anuluj"},
         "55 5.54 6 10.67 7 32.4"},
        {{"BLG-0001", "|", ""}, 0, {"150", "6"}, {"&Nie"}, "150 6"},
    };
    for (const auto &one : cases) {
        SCOPED_TRACE(one.Expected);
        for (const QString &answer : one.Answers)
            Person.Expect([=](QDialog &question) { TTestUser::Press(question, answer); });
        EXPECT_EQ(Typed({}, {"ilosc", "cenanet"},
                        [&](TGridList &table, TTestHands &hands) {
                            for (const QString &value : one.Begun)
                                value.startsWith('|') ? hands.Wait(300) : hands.Type(value).Key("Return");
                            if (one.Begun.last() == "|Up")
                                hands.Key("Up");
                            hands.Go();
                            if (one.Clicked)
                                hands.Click(*table.viewport(), PlaceOf(table, "ilosc", one.Clicked));
                            for (const QString &value : one.Typed) {
                                if (value.contains('|'))
                                    hands.Type(value.section('|', 0, 0)).Key("Right");
                                hands.Type(value.section('|', -1)).Key("Return").Wait(1500);
                            }
                            hands.Go();
                        }),
                  one.Expected);
    }
}

/// Enter has led him there, and not the paper.
TEST_P(TPositionsHands, NoFigureIsReplacedUnaskedByOneForAnotherCell)
{
    const QStringList two{"BLG-0001", "24", "5,5", "", "PLA-0001", "12", "11", ""};
    const struct
    {
        QStringList Begun;
        bool IsClicked;
        QStringList Typed;
        const char *Answer, *Expected;
    } cases[]{
        {two, true, {"26", "5,2"}, "&Tak", "26 5.2 0 12 11 0"}, // and no quantity below
        {two, true, {"26", "13"}, nullptr, "26 5.5 0 13 11 0"},
        {two, true, {"26", "5,2|"}, "&Nie", "26 5.5 0 5.2 11 0"},
        {{"BLG-0001", "12", "70"}, true, {"14", "5"}, "&Nie", "14 70 5"},
        {{"BLA-0001", "12", ""}, false, {"33"}, "&Tak", "12 33 0"}, // and no discount
        {{"BLG-0001", "12", ""}, false, {"5"}, nullptr, "12 5.54 5"},
        {{"BLG-0001", "72", "6,97", "", "|Up"}, false, {"69,7"}, "&Tak", "72 69.7 0"},
    };
    for (const auto &one : cases) {
        SCOPED_TRACE(one.Begun.join(' ').toStdString() + " -> " + one.Typed.join(' ').toStdString());
        if (one.Answer)
            Person.Expect([&](QDialog &question) { TTestUser::Press(question, one.Answer); });
        EXPECT_EQ(Typed({}, {"ilosc", "cenanet", "rabat"},
                        [&](TGridList &table, TTestHands &hands) {
                            for (const QString &value : one.Begun)
                                value == "|Up" ? hands.Wait(300).Key("Up") : hands.Type(value).Key("Return");
                            hands.Go();
                            if (one.IsClicked)
                                hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1));
                            for (const QString &value : one.Typed)
                                if (value.contains('|')) // he leaves it by a click
                                    hands.Type(value.section('|', 0, 0))
                                        .Click(*table.viewport(), PlaceOf(table, "towrnazw", 1))
                                        .Wait(1500);
                                else
                                    hands.Type(value).Key("Return").Wait(value == one.Typed.last() ? 1500 : 0);
                            hands.Go();
                        }),
                  one.Expected);
    }
}

TEST_P(TPositionsHands, QuantitiesOfPastedPositionsAreTypedFromTheTop)
{
    TDSprzedaz copied;
    ASSERT_TRUE(copied.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    QStringList rows;
    for (const char *const symbol : {"PLA-0001", "BLA-0001", "TAR-0005"}) {
        copied.AddPosition(SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol}), 3);
        rows += copied.GetDocObject().GetPoDataSet()->Bookmark();
    }
    CopyRowsToClipboard(copied.GetDocObject().GetPoDataSet(), rows);
    for (const bool byMenu : {false, true}) {
        const std::string typed =
            Typed({"BLG-0001"}, {"towrsymb", "ilosc"}, [byMenu](TGridList &table, TTestHands &hands) {
                hands.Click(*table.viewport(), QPoint(50, table.viewport()->height() - 5));
                if (byMenu) {
                    hands.Go();
                    table.ExecuteGUI(gtEditPaste);
                } else {
                    hands.Key("ctrl+v");
                }
                hands.Type("4").Key("Return").Type("5").Key("Return").Type("6").Key("Return").Go();
            });
        EXPECT_EQ(typed, "BLG-0001 1 PLA-0001 4 BLA-0001 5 TAR-0005 6") << byMenu;
    }
}

TEST_P(TPositionsHands, QuantitiesAndPricesOfADeliveryAreMendedWhileItIsTyped)
{
    for (int mended = 0; mended < 2; ++mended)
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "&Nie"); }); // it is no discount
    const std::string typed = Typed(
        {}, {"ilosc", "cenanet", "rabat"},
        [](TGridList &table, TTestHands &hands) {
            for (const char *const value : {"BLG-0001", "50", "4,3", "PLA-0001", "60", "8", "BLA-0001", "7", "25"})
                hands.Type(value).Key("Return");
            hands.Go();
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1));
            for (const char *const value : {"55", "4,25"})
                hands.Type(value).Key("Return").Wait(1500);
            hands.Go();
            hands.Click(*table.viewport(), PlaceOf(table, "cenanet", 1));
            for (const char *const value : {"4,2", "7,9", "SRU-0005", "9"})
                hands.Type(value).Key("Return").Wait(1500);
            hands.Go();
        },
        dkPZ);
    EXPECT_TRUE(typed.starts_with("55 4.2 0 60 7.9 0 7 25 0 9 ")) << typed;
}

TEST_P(TPositionsHands, AFigureInAClickedCellIsMeantThere)
{
    const std::string typed = Typed({}, {"ilosc"}, [](TGridList &table, TTestHands &hands) {
        for (const char *const value : {"BLG-0001", "50", "", "", "PLA-0001", "60", "", "", "BLA-0001", "7"})
            hands.Type(value).Key("Return");
        hands.Go();
        for (const char *const value : {"55", "61"})
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type(value).Key("Return").Wait(500);
        hands.Go();
    });
    EXPECT_EQ(typed, "61 60 7");
}

TEST_P(TPositionsHands, APriceBehindAClickElsewhereIsNoDiscount)
{
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "&Tak"); });
    const std::string typed = Typed({}, {"ilosc", "cenanet", "rabat"}, [](TGridList &table, TTestHands &hands) {
        for (const char *const value : {"BLG-0001", "50", "5,5", "PLA-0001", "30", "11"})
            hands.Type(value).Key("Return");
        hands.Go();
        hands.Click(*table.viewport(), PlaceOf(table, "towrnazw", 1))
            .Click(*table.viewport(), PlaceOf(table, "ilosc", 2));
        hands.Type("36").Key("Return").Type("17").Key("Return").Wait(1500).Go();
    });
    EXPECT_EQ(typed, "50 5.5 0 36 17 0");
}

TEST_P(TPositionsHands, WhoMendsOneOfTheQuantitiesTypedDownGoesOnWhereHeWas)
{
    const QStringList goods{"BLG-0001", "PLA-0001", "BLA-0001", "TAR-0005", "TAR-0002"};
    for (const bool byClick : {false, true}) {
        const std::string typed = Typed(goods, {"ilosc"}, [&](TGridList &table, TTestHands &hands) {
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1));
            for (const char *const value : {"3", "4", "3"})
                hands.Type(value).Key("Return");
            byClick ? hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 2)) : hands.Key("Up").Key("Up");
            hands.Type("6").Key("Return").Type("8").Key("Return").Type("9").Key("Return").Go();
        });
        EXPECT_EQ(typed, "3 6 3 8 9") << byClick;
    }
}

TEST_P(TPositionsHands, UpBehindTheLastQuantityLeadsBackToIt)
{
    const std::string typed =
        Typed({"BLG-0001", "PLA-0001"}, {"ilosc", "cenanet"}, [](TGridList &table, TTestHands &hands) {
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 2)).Type("21").Key("Return").Key("Up");
            hands.Type("12").Key("Return").Go();
        });
    EXPECT_EQ(typed, "1 5.54 12 10.67");
}

TEST_P(TPositionsHands, AFigureTakenBackAtTheEndIsNamed)
{
    const TShownMain main;
    const std::string typed = Typed({"BLG-0001"}, {"ilosc"}, [](TGridList &table, TTestHands &hands) {
        hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("200").Key("Escape").Key("ctrl+F10").Go();
    });
    EXPECT_EQ(typed, "1");
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: 200"));
}

TEST_P(TPositionsHands, WhoGivesACommandWithinAFigureGoesOnWithIt)
{
    for (const auto &[command, back] : {std::pair("F7", "Escape"), {"F11", "Shift_L"}, {"shift+F8", "Return"}}) {
        if (command == QByteArray("shift+F8"))
            Person.Expect([](QDialog &window) { EXPECT_SOON(!window.isVisible()); }); // the hands go on in it
        const std::string typed = Typed({"BLG-0001"}, {"ilosc"}, [&](TGridList &table, TTestHands &hands) {
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("4").Key(command).Wait(1000).Key(back);
            hands.Wait(500).Type("8").Key("Return").Go();
        });
        EXPECT_EQ(typed, "48") << command;
    }
}

/// As a symbol pasted as a text needs it.
TEST_P(TPositionsHands, EnterBehindPastedGoodsLeadsToTheirQuantity)
{
    TDSprzedaz copied;
    ASSERT_TRUE(copied.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    copied.AddPosition(SqlWork->GetStringValue("SELECT GUID FROM TowrNg WHERE symbol = 'PLA-0001'"), 1);
    CopyRowsToClipboard(copied.GetDocObject().GetPoDataSet(), {copied.GetDocObject().GetPoDataSet()->Bookmark()});
    const std::string typed =
        Typed({"BLG-0001"}, {"towrsymb", "ilosc", "cenanet"}, [](TGridList &table, TTestHands &hands) {
            hands.Click(*table.viewport(), QPoint(50, table.viewport()->height() - 5)).Key("ctrl+v").Key("Return");
            hands.Type("15").Key("Return").Type("40").Key("Return").Go();
        });
    EXPECT_TRUE(typed.ends_with("PLA-0001 15 40")) << typed;
}

/// The price list's may be too low for this customer, and his own follows.
TEST_P(TPositionsHands, APriceIsJudgedOnceItHasBeenTyped)
{
    const auto setLeast = [](const char *price) {
        SqlWork->ExecSQL({"UPDATE TowrNg SET cena_minimalna = ? WHERE symbol = 'BLG-0001'", price});
    };
    setLeast("900");
    const auto afterwards = qScopeGuard([=] { setLeast("4.51"); });
    TDOpngE sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    const Next<TEOppoE> window([&](TEOppoE &positions) {
        TTestHands hands(GetParam());
        hands.Type("BLG-0001").Key("Return").Type("7").Key("Return").Type("910").Key("Return").Key("Return");
        hands.Type("PLA-0001").Key("Return").Type("2").Key("Down").Go();
        Person.Expect([](QDialog &warning) {
            EXPECT_TRUE(QTest::qWaitFor([shown = QPointer(&warning)] { return !shown || !shown->isVisible(); }));
        });
        hands.Type("BLG-0001").Key("Return").Type("3").Key("Return").Type("890").Key("Down");
        hands.Type("SRU-0005").Key("Return").Type("4").Wait(2500).Key("Return").Wait(500).Go(); // he looks up
        TTestCard::Save(positions);
    });
    ShowOppoE(sale, [] {});
    QStringList typed;
    ReadEachRow(*sale.Positions.GetDataSet(), [&] {
        for (const char *const column : {"ilosc", "cenanet"})
            typed += sale.Positions[column]->AsDecimal().Trimmed().ToString();
    });
    EXPECT_EQ(typed.mid(0, 2) + typed.mid(4, 3), QStringList({"7", "910", "3", "890", "4"}));
}

TEST_P(TPositionsHands, OfALowPriceOneIsToldOnce)
{
    Person.Expect([](QDialog &warning) { TTestUser::Press(warning, "OK"); });
    Typed({}, {}, [](TGridList &, TTestHands &hands) {
        hands.Type("BLG-0001").Key("Return").Type("2").Key("Return").Type("1").Key("Return").Key("Return").Wait(1500);
        hands.Go();
    });
}

TEST_P(TPositionsHands, WhatIsTypedForADeliveryThatWasIssuedFromIsNamed)
{
    const TShownMain main;
    const std::string typed = Typed(
        {"BLG-0001", "PLA-0001"}, {"ilosc", "cenanet"},
        [](TGridList &table, TTestHands &hands) {
            table.DataSet()->Edit();
            (*table.DataSet())["wydano"]->SetValue(1);
            hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("50").Key("Return").Go();
        },
        dkPZ);
    EXPECT_EQ(typed, "1 4.1 1 7.9");
    EXPECT_SOON(TTestUser::Sees(main, "nie wpisano nigdzie: 50"));
}

TEST_P(TPositionsHands, HalfAPieceIsAskedAbout)
{
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Nie"); });
    const std::string typed = Typed({"BLG-0001"}, {"ilosc"}, [](TGridList &table, TTestHands &hands) {
        (*table.DataSet())["Jednostka"]->DataSet()->Edit();
        (*table.DataSet())["Jednostka"]->SetValue(1);
        hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("12,5").Key("Return").Wait(1500);
        hands.Type("125").Key("Return").Go();
    });
    EXPECT_EQ(typed, "125");
}

TEST_P(TPositionsHands, BehindATickBelowTheTableTheNextGoodsAreANewPosition)
{
    TDZamowienia order;
    ASSERT_TRUE(order.NewDocument({.Kind = dkZlecenieProdukcyjne, .SourceWarehouse = 2}));
    const Next<TEOppoZmpo> window([&](TEOppoZmpo &editor) {
        const auto views = editor.findChildren<TFormView *>();
        const auto view = std::ranges::find_if(views, [](auto *one) { return one->ControlOf("MagTyp"); });
        ASSERT_NE(view, views.end());
        TTestHands hands(GetParam());
        hands.Type("BLG-0001").Key("Return").Type("4").Click(*(*view)->ControlOf("MagTyp"));
        hands.Type("PLA-0001").Key("Return").Type("2").Key("Return").Go();
        TTestCard::Save(editor);
    });
    ShowOppoZmpo(order.GetDocObject(), order.GetDocObject().GetPoFieldList());
    QStringList typed;
    order.Positions().ReadEachPosition([&] {
        typed += order.Positions()["towrsymb"]->AsString();
        for (const char *const column : {"ilosc", "MagTyp"})
            typed += order.Positions()[column]->AsDecimal().Trimmed().ToString();
    });
    EXPECT_EQ(typed.join(' '), "BLG-0001 4 0 PLA-0001 2 2");
}

TEST_P(TPositionsHands, WhoLooksAtAnotherPageGoesOnInTheNewPosition)
{
    TDOpngE sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    const Next<TEOppoE> window([&](TEOppoE &positions) {
        TTestHands hands(GetParam());
        hands.Type("BLG-0001").Key("Return").Type("3").Key("Down").Key("alt+2").Key("alt+1");
        hands.Type("PLA-0001").Key("Return").Type("5").Key("Down");
        const QTabBar &pages = *positions.findChild<QTabBar *>();
        hands.Click(pages, pages.tabRect(1).center()).Click(pages, pages.tabRect(0).center());
        hands.Type("BLA-0001").Key("Return").Type("7").Key("Return").Go();
        TTestCard::Save(positions);
    });
    ShowOppoE(sale, [] {});
    QStringList typed;
    ReadEachRow(*sale.Positions.GetDataSet(), [&] {
        typed +=
            sale.Positions["towrsymb"]->AsString() + ' ' + sale.Positions["ilosc"]->AsDecimal().Trimmed().ToString();
    });
    EXPECT_EQ(typed.join(", "), "BLG-0001 3, PLA-0001 5, BLA-0001 7");
}

/// By a click beside the quantity. Else the invoice would be issued without them.
TEST_P(TPositionsHands, PositionsThatWentNowhereKeepTheWindowOpen)
{
    TDOpngE sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    const Next<TEOppoE> window([&](TEOppoE &positions) {
        const auto tables = positions.findChildren<TGridList *>();
        const auto &table = **std::ranges::find_if(
            tables, [](const auto *one) { return one->ColumnIndexOfField("ilewopakowaniu") >= 0; });
        Person.Expect([](QDialog &message) {
            EXPECT_TRUE(TTestUser::Sees(message, "nie trafiło do żadnego pola"));
            TTestUser::Press(message, "OK");
        });
        TTestHands hands(GetParam());
        hands.Type("BLG-0001").Key("Return").Type("10").Key("Return").Go();
        hands.Click(*table.viewport(), PlaceOf(table, "ilewopakowaniu", 1)).Type("12").Key("Return");
        hands.Type("PLA-0001").Key("Return").Type("40").Key("Return").Key("ctrl+F10").Go();
        EXPECT_TRUE(positions.isVisible());
        TTestCard::Save(positions);
    });
    ShowOppoE(sale, [] {});
}

/// A discount for the ticked ones, then another position.
TEST_P(TPositionsHands, BehindACommandForManyTheNextGoodsAreANewPosition)
{
    Person.Expect([](QDialog &window) { EXPECT_SOON(!window.isVisible()); }); // the hands go on in it
    const std::string typed =
        Typed({"BLG-0001", "PLA-0001"}, {"towrsymb", "ilosc", "rabat"}, [](TGridList &table, TTestHands &hands) {
            hands.Click(*table.viewport(), PlaceOf(table, "towrsymb", 1)).Key("ctrl+t").Key("alt+l").Key("Return");
            hands.Wait(400).Type("5").Key("Return").Wait(400).Type("BLA-0001").Key("Return").Type("7").Key("Return");
            hands.Go();
        });
    EXPECT_EQ(typed, "BLG-0001 1 5 PLA-0001 1 0 BLA-0001 7 0");
}

/// Enter has led him to a price and a discount that his paper lacks. Only where it may be either he is asked.
TEST_P(TPositionsHands, TheNextGoodsMayHaveAFigureForTheirSymbol)
{
    for (const auto &[symbol, code] :
         {std::pair("PLA-0001", "20"), {"PLA-0002", "50"}, {"PLA-0003", "10"}, {"BLA-0001", "200"}})
        SqlWork->ExecSQL({"UPDATE TowrNg SET Kod_kreskowy = ? WHERE symbol = ?", code, symbol});
    const struct
    {
        QStringList Typed;
        const char *Answer, *Expected;
    } cases[]{
        {{"501", "5", "502", "7", "503", "9"}, nullptr, "REK-0001 5 19.17 0 REK-0002 7 25.88 0 REK-0003 9 32.59 0"},
        {{"501", "5", "21", "502", "7", "28", "0"}, nullptr, "REK-0001 5 21 0 REK-0002 7 28 0"},
        {{"501", "5", "20", "502", "7"}, nullptr, "REK-0001 5 20 0 REK-0002 7 25.88 0"},
        {{"501", "5", "50?", "7", "50", "3"}, "&Nie", "REK-0001 5 19.17 0 PLA-0002 7 14.4 0 PLA-0002 3 14.4 0"},
        {{"501", "5", "50?", "", "502", "7", "50", "4"}, "&Tak", "REK-0001 5 50 0 REK-0002 7 50 4"},
        {{"501", "5", "", "10?", "7"}, "&Nie", "REK-0001 5 19.17 0 PLA-0003 7 18.13 0"},
        {{"501", "5", "40", "", "502", "7", "200?", "9", "503", "2"}, // he has prices of his own
         "&Nie",
         "REK-0001 5 40 0 REK-0002 7 25.88 0 BLA-0001 9 32.4 0 REK-0003 2 32.59 0"},
        {{"501", "5", "502", "7", "599?", "503", "9"}, // there is no such goods
         "&Nie",
         "REK-0001 5 19.17 0 REK-0002 7 25.88 0 REK-0003 9 32.59 0"},
        {{"501", "", "502?", "7"}, "&Nie", "REK-0001 1 19.17 0 REK-0002 7 25.88 0"},
        {{"501", "", "10?", "21"}, "&Tak", "REK-0001 10 21 0"}, // an Enter too many
    };
    for (const auto &one : cases) {
        SCOPED_TRACE(one.Typed.join(' ').toStdString());
        if (one.Answer)
            Person.Expect([&](QDialog &question) { TTestUser::Press(question, one.Answer); });
        EXPECT_EQ(Typed({}, {"towrsymb", "ilosc", "cenanet", "rabat"},
                        [&](TGridList &, TTestHands &hands) {
                            for (const QString &value : one.Typed) {
                                hands.Wait(value.isEmpty() ? 100 : 0).Type(value.section('?', 0, 0)).Key("Return");
                                hands.Wait(value.endsWith('?') ? 1500 : 0);
                            }
                            hands.Go();
                        }),
                  one.Expected);
    }
}

TEST_P(TPositionsHands, BehindAMendedQuantityTheNextGoodsMayHaveAFigureForTheirSymbol)
{
    EXPECT_EQ(Typed({}, {"towrsymb", "ilosc"},
                    [](TGridList &table, TTestHands &hands) {
                        for (const char *const value : {"501", "5", "502", "7"})
                            hands.Type(value).Key("Return");
                        hands.Go();
                        hands.Click(*table.viewport(), PlaceOf(table, "ilosc", 1)).Type("6").Key("Return");
                        hands.Type("503").Key("Return").Type("9").Key("Return").Go();
                    }),
              "REK-0001 6 REK-0002 7 REK-0003 9");
}

TEST_P(TPositionsHands, WhoWantsAFigureBackGetsNoSubstitute)
{
    for (const int kind : {dkFaktura, dkWZ})
        EXPECT_EQ(Typed(
                      {"BLG-0001"}, {"ilosc", "cenanet"},
                      [](TGridList &table, TTestHands &hands) {
                          hands.Click(*table.viewport(), QPoint(50, table.viewport()->height() - 5)).Type("PLA-0001");
                          hands.Key("Return").Type("70").Key("Return").Key("ctrl+z").Type("7").Key("Return").Go();
                      },
                      kind),
                  "1 5.54 7 10.67");
}

/// Enter and Tab lead no further there, however often they are pressed.
TEST_P(TPositionsHands, APositionTypedBelowTheTableKeepsTheWindowOpen)
{
    for (const char *const key : {"Return", "Tab"}) {
        TDZamowienia order;
        ASSERT_TRUE(order.NewDocument({.Kind = dkZamowienieOdbiorcy, .KontrGUID = Contractor("WIELBUD")}));
        order.AddPosition(SqlWork->GetStringValue("SELECT GUID FROM TowrNg WHERE symbol = 'BLG-0001'"), 8);
        const Next<TEOppoZmpo> window([&](TEOppoZmpo &editor) {
            const auto views = editor.findChildren<TFormView *>();
            const auto view = std::ranges::find_if(views, [](auto *one) { return one->ControlOf("RealizacjaInfo"); });
            ASSERT_NE(view, views.end());
            Person.Expect([](QDialog &message) {
                EXPECT_TRUE(TTestUser::Sees(message, "nie trafiło do żadnego pola"));
                TTestUser::Press(message, "OK");
            });
            TTestHands hands(GetParam());
            hands.Click(*(*view)->ControlOf("RealizacjaInfo")).Type("PLA-0001").Key(key).Type("5").Key(key);
            hands.Key(key).Key(key).Key("ctrl+F10").Go();
            EXPECT_TRUE(editor.isVisible()) << key;
            TTestCard::Save(editor);
            EXPECT_FALSE(editor.isVisible()) << "he knows it now";
        });
        ShowOppoZmpo(order.GetDocObject(), order.GetDocObject().GetPoFieldList());
        EXPECT_EQ(order.Positions()["RealizacjaInfo"]->AsString(), "PLA-0001") << key;
    }
}

INSTANTIATE_TEST_SUITE_P(Pauses, TPositionsHands, testing::Values(0, 200));

} // namespace
