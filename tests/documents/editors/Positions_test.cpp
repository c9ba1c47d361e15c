#include "documents/positions/E_CalcRabatWstecz.h"
#include "documents/positions/E_GetEditVariant.h"
#include "framework/forms/SidePanels.h"
#include "framework/grids/TAutoFieldFilter.h"
#include "framework/lists/TFDBChild.h"
#include "framework/props/IUser.h"
#include "shell/start/TDVerolan.h"
#include "support/TTestClerk.h"
#include "support/TTestDocuments.h"
#include "support/TTestKeys.h"
#include "support/TTestMenu.h"
#include "support/TTestScreen.h"

#include <QtTest/QTest>

using namespace TTestClerk;

TEST(BackwardDiscount, TakesThePriceDownToTheTarget)
{
    EXPECT_TRUE(BackwardDiscount(100, 80) == D("20"));
    EXPECT_TRUE(BackwardDiscount(3, 2) == D("33.33"));
    EXPECT_TRUE(BackwardDiscount(100, 110) == D("-10"));
    EXPECT_FALSE(BackwardDiscount(0, 80));
}

class TypedPositions : public TTestDocuments
{
protected:
    void Begin(int kind = dkFaktura)
    {
        ASSERT_TRUE(Sale.NewDocument({.Kind = kind, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
        Sale.GetDocObject().Interactive = true;
    }
    void Add(const char *symbol, int quantity)
    {
        Sale.AddPosition(SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol}), quantity);
    }
    void Edit(const std::function<void(TEOppoZmpo &window)> &work)
    {
        const Next<TEOppoZmpo> window(work);
        ShowOppoZmpo(Sale.GetDocObject(), Sale.GetDocObject().GetPoFieldList());
    }
    /// "GAZ-0004:2 CEO-0001:1"
    QString Lines()
    {
        QStringList lines;
        Sale.Positions().ReadEachPosition([&] {
            lines += Sale.Positions()["towrsymb"]->AsString() + ":" +
                     Sale.Positions()["ilosc"]->AsDecimal().Trimmed().ToString();
        });
        return lines.join(u' ');
    }
    void Answer(const QString &seen, Qt::Key key = Qt::Key_Return)
    {
        Person.Expect([=](QDialog &dialog) {
            EXPECT_TRUE(TTestUser::Sees(dialog, seen)) << qPrintable(seen);
            TTestUser::Key(dialog, key);
        });
    }

    TDSprzedaz Sale;
};

TEST_F(TypedPositions, ThePriceAfterTheDiscountStaysWhateverWasTypedBefore)
{
    Begin();
    Add("BLG-0001", 2);
    TClientDataSet &positions = *Sale.GetDocObject().GetPoDataSet();
    TGUI_EOppoZmpo position(*Sale.GetDocObject().GetNgDataSet(), positions);
    positions.Edit();
    positions["Rodzaj_Przeliczenia"]->SetValue(int(rmGrossValue));
    positions["wartbrt"]->SetValue(246);
    Person.Expect([](QDialog &dialog) {
        TTestUser::Type(dialog, "96");
        TTestUser::Key(dialog, Qt::Key_Return);
    });
    EXPECT_TRUE(position.CalcBackwardDiscount());
    EXPECT_EQ(positions["CenaNetWalzRab"]->AsDecimal(), 96);
    EXPECT_EQ(positions["wartnetWal"]->AsDecimal(), 192);
}

TEST_F(TypedPositions, BySymbolNameAndScanner)
{
    Begin();
    Edit([&](TEOppoZmpo &window) {
        Keys(window, "blg-0001\n10\n");
        EXPECT_SOON(TTestUser::Sees(window, "Netto: 55,40"));
        EXPECT_TRUE(TTestUser::Sees(window, "VAT: 12,74"));
        const auto *const stock = window.findChild<TFRDP *>()->findChild<TGridList *>();
        EXPECT_SOON(stock->HasData());
        Keys(window, "\n\n");

        Keys(window, "gaz wiązka argon\n2"); // the only one of that name
        TTestUser::Key(window, Qt::Key_Down);
        Person.Expect([](QDialog &list) { TTestUser::Key(list, Qt::Key_Down), TTestUser::Key(list, Qt::Key_Return); });
        Keys(window, "teownik 0x\n");
        // The scanner does not know that the quantity is due.
        Keys(window, "2000000000152\n2000000000169\n3\n\n\n\n");
    });
    EXPECT_EQ(Lines().section(u' ', 0, 1), "BLG-0001:10 GAZ-0004:2");
    EXPECT_TRUE(Lines().section(u' ', 2, 2).startsWith("TEO-"));
    EXPECT_EQ(Lines().section(u' ', 3), "PLA-0001:1 PRO-0001:3");
}

TEST_F(TypedPositions, WhetherAConditionIsMetIsAskedBehindThem)
{
    SqlWork->ExecSQL({"INSERT INTO oferty (GUID, idntowr, kontrGUID, cena, warunek, dataoferty) "
                      "VALUES ('T', ?, ?, 4, 'cała paleta', CURRENT_DATE)",
                      NewGoods("UMAWIANY"), Contractor("WIELBUD")});
    Begin(dkPZ);
    Edit([&](TEOppoZmpo &window) {
        Keys(window, "UMAWIANY\n10\n5,5\n\n"); // at the price on his paper
        Keys(window, "UMAWIANY\n20\n\n");
        Answer("cała paleta");
        Keys(window, "\n\n");
    });
    EXPECT_EQ(Lines(), "UMAWIANY:10 UMAWIANY:20");
    Sale.Positions().GetDataSet()->Last();
    EXPECT_EQ(Sale.Positions()["cenanet"]->AsDecimal(), 4);
    Sale.Positions().GetDataSet()->First();
    EXPECT_EQ(Sale.Positions()["cenanet"]->AsDecimal(), D("5.5"));
}

TEST_F(TypedPositions, ThePriceOnASuppliersPaperIsNotLoweredByTheDiscountOfHisOffer)
{
    SqlWork->ExecSQL({"INSERT INTO oferty (GUID, idntowr, kontrGUID, cena, rabat, dataoferty) "
                      "VALUES ('T-2', ?, ?, 4, 2, CURRENT_DATE)",
                      NewGoods("OFEROWANY"), Contractor("WIELBUD")});
    Begin(dkPZ);
    Edit([](TEOppoZmpo &window) { Keys(window, "OFEROWANY\n10\n5\n\nOFEROWANY\n10\n5\n3\nOFEROWANY\n10\n\n\n\n"); });
    QStringList values;
    Sale.Positions().ReadEachPosition([&] { values += Sale.Positions()["wartnet"]->AsDecimal().Trimmed().ToString(); });
    EXPECT_EQ(values.join(' '), "50 48.5 39.2");
}

TEST_F(TypedPositions, TheCodeOfABoxCountsWhatIsInIt)
{
    SqlWork->ExecSQL("UPDATE TowrNg SET Kod_kreskowy2 = '5901234123464', opakowanie_zbiorcze_d = 50 "
                     "WHERE symbol = 'BLG-0001'");
    Begin();
    Edit([&](TEOppoZmpo &window) { Keys(window, "5901234123464\n2000000000152\n2\n\n\n\n"); });
    EXPECT_EQ(Lines(), "BLG-0001:50 PLA-0001:2");
}

TEST_F(TypedPositions, AQuantityIsNoName)
{
    Begin();
    Edit([](TEOppoZmpo &window) {
        Keys(window, "BLG-0001\n2\n");
        for (const Qt::Key key : {Qt::Key_Home, Qt::Key_Right})
            TTestUser::Key(window, key);
        Keys(window, "13\n");
        for (const Qt::Key key : {Qt::Key_Escape, Qt::Key_Down, Qt::Key_Return})
            TTestUser::Key(window, key);
    });
    EXPECT_NE(Sale.Positions()["towrnazwa"]->AsString(), "13");
}

TEST_F(TypedPositions, TheFirstLetterOpensTheRegisterWhereTheCompanyWantsIt)
{
    const TSetting<bool> inWindow("", "WyborModalnyTowaruWPoz", false);
    const QScopeGuard typing([&] { inWindow.Set(false); });
    inWindow.Set(true);
    Begin();
    Edit([](TEOppoZmpo &window) {
        const Next<TFDBChild> goods([](TFDBChild &list) { TTestUser::Press(list, "Wybierz"); });
        Keys(window, "g1\n\n\n\n");
    });
    EXPECT_TRUE(Lines().startsWith("GAZ-") && Lines().endsWith(":1")) << qPrintable(Lines());
}

TEST_F(TypedPositions, AreStruckOutByKey)
{
    Begin();
    Add("BLG-0001", 10);
    Edit([&](TEOppoZmpo &window) {
        TTestUser::Key(window, Qt::Key_Delete, Qt::ControlModifier);
        TTestCard::Save(window);
    });
    EXPECT_EQ(Lines(), "BLG-0001:0");
}

TEST_F(TypedPositions, WhoLeavesByEscapeLosesNone)
{
    Begin();
    Edit([&](TEOppoZmpo &window) {
        Keys(window, "blg-0001\n10\n5\n");
        TTestUser::Key(window, Qt::Key_Escape);
    });
    EXPECT_EQ(Lines(), "BLG-0001:10");
}

TEST_F(TypedPositions, TypingGoesOnAfterAWarningOfShortage)
{
    Begin();
    Edit([&](TEOppoZmpo &window) {
        Keys(window, "BLG-0002\n");
        EXPECT_SOON(TTestUser::Sees(window, "Netto: 7,48"));
        Answer("Brak towaru");
        Keys(window, "100\n");
        EXPECT_SOON(TTestUser::Sees(window, "Netto: 748,00"));
        EXPECT_TRUE(GridOf(window).hasFocus());
        EXPECT_EQ(GridOf(window).GetCurrentFieldName(), "cenanet");
        TTestUser::Key(window, Qt::Key_Escape);
        TTestUser::Key(window, Qt::Key_Escape);
    });
}

TEST_F(TypedPositions, AnUnknownCodeMakesNoPosition)
{
    Begin();
    Edit([&](TEOppoZmpo &window) {
        for (const char *const typed : {"#5900000000000\n", "145\n"}) { // such a screw is no goods of that name
            Answer("Nie ma towaru");
            Keys(window, typed);
        }
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Lines(), "");
}

TEST_F(TypedPositions, ARefusedDiscountIsTypedAnew)
{
    Begin();
    Edit([&](TEOppoZmpo &window) {
        Answer("Masz uprawnienie do podwyższenia");
        Keys(window, "BLG-0001\n\n\n90\n4\n\n");
    });
    ExpectValues(*Sale.Positions().GetDataSet(), "rabat=4 wartnet=5.32");
}

TEST_F(TypedPositions, FiguresTypedDownAColumnAreNoOtherGoods)
{
    Begin();
    Add("BLG-0001", 10);
    Add("KTN-0001", 25);
    for (const auto &[column, typed] : {std::pair("cenanet", "30\n40\n"), {"rabat", "3,00%\n4\n"}})
        Edit([&](TEOppoZmpo &window) {
            TGridList &grid = GridOf(window);
            const QModelIndex first = grid.Model()->IndexOf(0, grid.ColumnIndexOfField(column));
            QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, grid.visualRect(first).center());
            Keys(window, typed);
            TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
        });
    EXPECT_EQ(Lines(), "BLG-0001:10 KTN-0001:25");
    const TDataSet &positions = *Sale.Positions().GetDataSet();
    for (int row = 0; row < 2; ++row)
        positions.ReadRow(row,
                          [&] { ExpectValues(positions, row == 0 ? "cenanet=30 rabat=3" : "cenanet=40 rabat=4"); });
}

TEST_F(TypedPositions, ADiscountMayDifferALittleFromThatOfThePriceList)
{
    SqlWork->ExecSQL({"INSERT INTO matrab (GUID, GuidK, GuidT, cennik, procent) "
                      "SELECT 'M', ?, GUID, 1, 20 FROM TowrNg WHERE symbol = 'BLG-0001'",
                      Contractor("WIELBUD")});
    Begin();
    Add("BLG-0001", 1);
    const TDataSet &position = *Sale.Positions().GetDataSet();
    ExpectValues(position, "rabat=20");
    position["rabat"]->SetText("19");
    ExpectValues(position, "rabat=19");
    Answer("Rabat tego kontrahenta wynosi 20,00");
    EXPECT_THROW(position["rabat"]->SetText("14"), EAbort);
    ExpectValues(position, "rabat=19");
}

TEST_F(TypedPositions, PackagesAndThePriceAfterDiscountAreTypedToo)
{
    SqlWork->ExecSQL("UPDATE TowrNg SET ilewopakowaniu = 25 WHERE symbol = 'KTN-0001'");
    Begin();
    Edit([&](TEOppoZmpo &window) {
        Keys(window, "KTN-0001\n\n4\n20\n");
        GridOf(window).FocusFieldColumn("CenaNetWalzRab");
        Person.Expect([](QDialog &dialog) {
            TTestUser::Type(dialog, "9,5");
            EXPECT_TRUE(TTestUser::Sees(dialog, "Rabat: 2,50%"));
            TTestUser::Key(dialog, Qt::Key_Return);
        });
        Keys(window, "1");
        TTestUser::TurnTo(window);
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    ExpectValues(*Sale.Positions().GetDataSet(), "ilosc=100 cenanet=20 rabat=2.5 wartnet=1950");
}

TEST_F(TypedPositions, QuantitiesAreTypedIntoTheListOfGoods)
{
    Begin();
    Edit([&](TEOppoZmpo &window) {
        Person.Expect([](QDialog &dialog) {
            auto &goods = *dialog.findChild<TGridList *>();
            ASSERT_TRUE(goods.DataSet()->Locate("symbol", "KTN-0001"));
            goods.FocusFieldColumn("IloscEdycja");
            TTestUser::Type(goods, "7");
            TTestUser::Press(dialog, "OK");
        });
        ChooseFromDataMenu(window, {"Pokaż towary/usługi do edycji pozycji"}, Qt::Key_Y);
        TTestUser::TurnTo(window);
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Lines(), "KTN-0001:7");
}

TEST_F(TypedPositions, TickedGoodsGetAPositionEach)
{
    Begin();
    Edit([&](TEOppoZmpo &window) {
        const Next<TFDBChild> chooser([](TFDBChild &list) {
            auto &goods = *list.FGL()->GL();
            for (const char *const symbol : {"KTN-0001", "CEO-0001"}) {
                ASSERT_TRUE(goods.DataSet()->Locate("symbol", symbol));
                TTestUser::Key(goods, Qt::Key_Space);
            }
            TTestUser::Type(list, "ktn-9");
            TTestUser::Key(list, Qt::Key_Return);
            EXPECT_TRUE(list.isVisible()) << "nothing was found, so nothing is chosen";
            TTestUser::Key(list, Qt::Key_Escape);
            TTestUser::Key(list, Qt::Key_Return);
        });
        for (TActionCore *const action : window.findChildren<TActionCore *>())
            if (action->text() == "Lista towarów")
                action->trigger();
        TTestUser::TurnTo(window);
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Lines(), "KTN-0001:1 CEO-0001:1");
}

TEST_F(TypedPositions, WhoMendsTheQuantityAboveStaysInItsColumn)
{
    Begin();
    for (const char *const symbol : {"BLG-0001", "CEO-0001", "GAZ-0004"})
        Add(symbol, 5);
    Edit([&](TEOppoZmpo &window) {
        TGridList &grid = GridOf(window);
        const QModelIndex second = grid.model()->index(1, grid.ColumnIndexOfField("ilosc"));
        QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, grid.visualRect(second).center());
        Keys(window, "20\n12\n");                       // a new one comes next
        EXPECT_EQ(grid.GetCurrentFieldName(), "ilosc"); // as he sees before he goes up
        TTestUser::Key(window, Qt::Key_Up);
        TTestUser::Key(window, Qt::Key_Up);
        Keys(window, "8\n13\nKTN-0001\n3\n");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Lines(), "BLG-0001:5 CEO-0001:8 GAZ-0004:13 KTN-0001:3");
}

TEST_F(TypedPositions, WhoGoesToACellByTabTypesDownItsColumn)
{
    Begin();
    for (const char *const symbol : {"KTN-0001", "CEO-0001", "GAZ-0004"})
        Add(symbol, 5);
    const auto type = [&](const char *before, std::initializer_list<Qt::Key> way, const char *typed) {
        Sale.Positions().First();
        Edit([&](TEOppoZmpo &window) {
            Keys(window, before);
            for (const Qt::Key key : way)
                TTestUser::Key(window, key);
            Keys(window, typed);
            TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
        });
    };
    type("", {Qt::Key_Down, Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Backtab}, "370\n320\n");
    type("", {Qt::Key_Tab, Qt::Key_Tab}, "2\n3\n4\n");
    type("", {Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Tab}, "7\n8\n");
    EXPECT_EQ(Lines(), "KTN-0001:5 CEO-0001:7 GAZ-0004:8");
    type("6\n", {Qt::Key_Tab}, "330\n340\n");
    EXPECT_EQ(Lines(), "KTN-0001:6 CEO-0001:7 GAZ-0004:8");
    ExpectValues(*Sale.Positions().GetDataSet(), "cenanet=340 rabat=4");
}

TEST_F(TypedPositions, WhoTypesAlongTheRowsMayPassValuesOfThem)
{
    Begin();
    for (const char *const symbol : {"KTN-0001", "CEO-0001", "BLG-0001", "GAZ-0004"})
        Add(symbol, 5);
    Sale.Positions().First();
    Edit([&](TEOppoZmpo &window) {
        const auto go = [&](const char *typed, Qt::Key key) {
            Keys(window, typed);
            TTestUser::Key(window, key);
        };
        go("6", Qt::Key_Tab);
        go("330\n17\n", Qt::Key_Up); // which is mended
        go("7\n", Qt::Key_Tab);      // and the third one has no other quantity
        go("240\n18\n", Qt::Key_Up);
        Keys(window, "8\n");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Lines(), "KTN-0001:6 CEO-0001:7 BLG-0001:5 GAZ-0004:8");
}

TEST_F(TypedPositions, WhoMendsOneAboveComesBackToWhatHeWasTyping)
{
    Begin();
    const auto type = [&](const char *typed, std::initializer_list<Qt::Key> up, bool down, const char *next) {
        Edit([&](TEOppoZmpo &window) {
            Keys(window, typed);
            for (const Qt::Key key : up)
                TTestUser::Key(window, key);
            Keys(window, "12\n");
            if (down)
                TTestUser::Key(window, Qt::Key_Down);
            Keys(window, next);
            TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
        });
    };
    type("CEO-0001\n2\n\n\nGAZ-0004\n", {Qt::Key_Up}, true, "8\n");
    EXPECT_EQ(Lines(), "CEO-0001:12 GAZ-0004:8");
    for (const bool down : {false, true}) { // from the price of the next one
        while (!Sale.Positions().GetDataSet()->IsEmpty())
            Sale.Positions().GetDataSet()->Delete();
        type("CEO-0001\n2\n\n\nGAZ-0004\n3\n", {Qt::Key_Up, Qt::Key_Backtab}, down, "400\n");
        EXPECT_EQ(Lines(), "CEO-0001:12 GAZ-0004:3");
        Sale.Positions().GetDataSet()->Last();
        ExpectValues(*Sale.Positions().GetDataSet(), "cenanet=400");
    }
}

TEST_F(TypedPositions, WhoMendsOrDeletesOneAboveTypesOnInTheNewOne)
{
    for (const bool deletes : {false, true}) {
        SCOPED_TRACE(deletes);
        Begin();
        Edit([&](TEOppoZmpo &window) {
            Keys(window, "CEO-0001\n5\n\n\nKTN-0001\n6\n\n\nGAZ-0004\n");
            TTestUser::Key(window, Qt::Key_Up);
            TTestUser::Key(window, Qt::Key_Up);
            deletes ? TTestUser::Key(window, Qt::Key_Delete, Qt::ControlModifier) : Keys(window, "12\n");
            Keys(window, "24\n410\n");
            TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
        });
        EXPECT_EQ(Lines(), deletes ? "CEO-0001:0 KTN-0001:6 GAZ-0004:24" : "CEO-0001:12 KTN-0001:6 GAZ-0004:24");
        Sale.Positions().GetDataSet()->Last();
        ExpectValues(*Sale.Positions().GetDataSet(), "cenanet=410");
    }
}

TEST_F(TypedPositions, WhoMendsOneByAClickComesBackFromAnyRow)
{
    Begin();
    Edit([&](TEOppoZmpo &window) {
        TGridList &table = GridOf(window);
        const auto mend = [&](int row, const char *typed) {
            const int quantity = table.Model()->ColumnOf("ilosc");
            QTest::mouseClick(table.viewport(), Qt::LeftButton, {},
                              table.visualRect(table.Model()->index(row, quantity)).center());
            Keys(window, typed);
        };
        Keys(window, "CEO-0001\n5\n\n\nKTN-0001\n6\n\n\nGAZ-0004\n");
        mend(0, "12\n3"); // which is taken by the next click
        mend(1, "7\n");
        TTestUser::Key(window, Qt::Key_Up);
        table.FocusFieldColumn("towrsymb");
        Keys(window, "PRO-0001\n410\n");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Lines(), "CEO-0001:12 PRO-0001:7 GAZ-0004:3");
    Sale.Positions().GetDataSet()->Last();
    ExpectValues(*Sale.Positions().GetDataSet(), "cenanet=410");
}

TEST_F(TypedPositions, WhoMendsOneAboveAfterTheOtherGoesByWhatHeSees)
{
    Begin();
    Edit([&](TEOppoZmpo &window) {
        Keys(window, "CEO-0001\n5\n\n\nGAZ-0004\n6\n\n\n");
        const auto mend = [&](int rows, const char *quantity) { // from the new row, whose first cell is current
            for (int row = 0; row < rows; ++row)
                TTestUser::Key(window, Qt::Key_Up);
            EXPECT_EQ(GridOf(window).GetCurrentFieldName(), "towrsymb");
            GridOf(window).FocusFieldColumn("ilosc");
            Keys(window, quantity);
            TTestUser::Key(window, Qt::Key_Down);
        };
        mend(1, "25");
        mend(2, "21");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Lines(), "CEO-0001:21 GAZ-0004:25");
}

TEST_F(TypedPositions, TypingPassesStruckOutOnes)
{
    Begin();
    for (const char *const symbol : {"BLG-0001", "CEO-0001", "GAZ-0004", "KTN-0001"})
        Add(symbol, 5);
    Edit([&](TEOppoZmpo &window) {
        TGridList &grid = GridOf(window);
        const auto click = [&](int row) {
            const QModelIndex cell = grid.model()->index(row, grid.ColumnIndexOfField("ilosc"));
            QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, grid.visualRect(cell).center());
        };
        click(1);
        TTestUser::Key(window, Qt::Key_Delete, Qt::ControlModifier);
        click(0);
        Keys(window, "20\n12");
        TTestUser::Key(window, Qt::Key_Up);
        Keys(window, "21");
        TTestUser::Key(window, Qt::Key_Down);
        Keys(window, "0\n"); // 10 was meant
        TTestUser::Key(window, Qt::Key_Up);
        Keys(window, "10\n");
        EXPECT_EQ(Lines(), "BLG-0001:21 CEO-0001:0 GAZ-0004:10 KTN-0001:5");
        click(1);
        Keys(window, "7\n11\n");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Lines(), "BLG-0001:21 CEO-0001:7 GAZ-0004:11 KTN-0001:5");
}

TEST_F(TypedPositions, AFigureTypedBehindADeletionBringsNoneBack)
{
    Begin();
    for (const char *const symbol : {"BLG-0001", "CEO-0001", "GAZ-0004", "KTN-0001"})
        Add(symbol, 5);
    Edit([&](TEOppoZmpo &window) {
        TGridList &grid = GridOf(window);
        for (const int row : {2, 1}) {
            const QModelIndex cell = grid.model()->index(row, grid.ColumnIndexOfField("ilosc"));
            QTest::mouseClick(grid.viewport(), Qt::LeftButton, {}, grid.visualRect(cell).center());
            TTestUser::Key(window, Qt::Key_Delete, Qt::ControlModifier);
        }
        Keys(window, "9\n");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Lines(), "BLG-0001:5 CEO-0001:0 GAZ-0004:0 KTN-0001:9");
}

TEST_F(TypedPositions, TwoAboveAreDeletedOneAfterTheOther)
{
    for (const char *const begun : {"", "GAZ-0004\n"}) { // the new one is empty, or half typed
        SCOPED_TRACE(begun);
        Begin();
        Edit([&](TEOppoZmpo &window) {
            Keys(window, "KTN-0001\n7\n\n\nCEO-0001\n5\n\n\nPRO-0001\n6\n\n\n");
            Keys(window, begun);
            for (int row = 0; row < 2; ++row) {
                TTestUser::Key(window, Qt::Key_Up);
                TTestUser::Key(window, Qt::Key_Delete, Qt::ControlModifier);
            }
            TTestUser::Key(window, Qt::Key_Up);
            if (!*begun) // he is at its goods
                TTestUser::Key(window, Qt::Key_Tab);
            Keys(window, "8\n");
            TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
        });
        EXPECT_EQ(Lines().section(' ', 0, 2), "KTN-0001:8 CEO-0001:0 PRO-0001:0");
    }
}

TEST_F(TypedPositions, WhatTheWindowFilteredOutStillCounts)
{
    Begin();
    Add("BLG-0001", 5);
    Add("CEO-0001", 3);
    Edit([&](TEOppoZmpo &window) {
        GridOf(window).HeaderFilter().Apply(*Sale.Positions()["towrsymb"], {QVariantList{"CEO-0001"}, {}});
        EXPECT_EQ(Lines(), "CEO-0001:3");
        TTestUser::Key(window, Qt::Key_Escape);
    });
    EXPECT_EQ(Lines(), "BLG-0001:5 CEO-0001:3");
}

TEST_F(TypedPositions, ANewOneFollowsWhateverTheyAreSortedOrGroupedBy)
{
    for (const char *const group : {"", "jednostkastr"}) {
        Begin();
        Add("BLG-0001", 5);
        Add("KTN-0001", 4);
        Edit([&](TEOppoZmpo &window) {
            GridOf(window).SortAgent().SortByField("towrsymb", TDBSortAgent::Ascending);
            GridOf(window).SetGroups(QString(group).split(u' ', Qt::SkipEmptyParts));
            TTestUser::Key(window, Qt::Key_Insert);
            Keys(window, "CEO-0001\n3");
            TTestUser::Key(window, Qt::Key_Down);
            Keys(window, "GAZ-0004\n2\n\n\nPRO-0001\n1\n\n\n\n"); // an empty one at the end
        });
        Sale.Positions().GetDataSet()->SetIndexFieldNames("towrsymb");
        EXPECT_EQ(Lines(), "BLG-0001:5 CEO-0001:3 GAZ-0004:2 KTN-0001:4 PRO-0001:1") << group;
    }
    Begin();
    Add("BLG-0001", 5);
    Edit([&](TEOppoZmpo &window) { // still grouped, and open where he stands
        Keys(window, "6\n");
        GridOf(window).SetGroups({});
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Lines(), "BLG-0001:6");
}

TEST_F(TypedPositions, TheFilterRowIsNoPosition)
{
    Begin();
    Add("BLG-0001", 5);
    Edit([&](TEOppoZmpo &window) {
        GridOf(window).EditFilterRow();
        Keys(window, "BLG\n"); // nobody expects a list of goods
        EXPECT_TRUE(GridOf(window).hasFocus());
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Lines(), "BLG-0001:5");
}

TEST_F(TypedPositions, ACopyStandsForNothingThatTheFirstStandsFor)
{
    Begin(dkWZ);
    Add("BLG-0001", 5);
    Sale.Positions().Set("GUIDzm", "an order");
    Sale.Positions().Set("nrseryjny", "7");
    Sale.Positions().Post();
    Person.Expect(
        [](QDialog &price) { TTestUser::Press(price, "OK"); }); // the list's discount takes it below the least
    Edit([&](TEOppoZmpo &window) {
        TTestUser::Key(window, Qt::Key_Right); // the row is selected as by hand
        GridOf(window).CopyToClipboard();
        GridOf(window).PasteFromClipboard();
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Lines(), "BLG-0001:5 BLG-0001:5");
    Sale.Positions().Last();
    EXPECT_EQ(Sale.Positions()["GUIDzm"]->AsString() + Sale.Positions()["nrseryjny"]->AsString(), "");
}

TEST_F(TypedPositions, OtherGoodsTakeNothingOfTheFormerOnes)
{
    Begin();
    Add("BLG-0001", 5);
    const QString delivery = SqlWork->GetStringValue(
        "SELECT P.GUID FROM oppo P JOIN TowrNg T ON T.GUID = P.idntowr WHERE T.symbol = 'BLG-0001' LIMIT 1");
    const std::pair<const char *, QString> named[]{{"GUIDzm", "an order"},
                                                   {"GUID_ZmPo_MM", "an order"},
                                                   {"GUID_dostawy", delivery},
                                                   {"RecepturaGuid", "its recipe"},
                                                   {"nrseryjny", "7"}};
    for (const auto &[field, value] : named)
        Sale.Positions().Set(field, value);
    Sale.Positions().Set("iloscdo", 12);
    Sale.Positions().Post();
    Edit([&](TEOppoZmpo &window) {
        TTestUser::Key(window, Qt::Key_Backtab); // from the quantity, where whoever types at once begins
        Keys(window, "CEO-0001\n");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Lines(), "CEO-0001:5");
    for (const auto &[field, value] : named)
        EXPECT_EQ(Sale.Positions()[field]->AsString(), "") << field;
    EXPECT_EQ(Sale.Positions()["iloscdo"]->AsInteger(), 0);
}

TEST_F(TypedPositions, WhatIsChosenForTheTickedOnesReachesAll)
{
    Begin();
    Add("KTN-0001", 5);
    Add("CEO-0001", 3);
    Edit([&](TEOppoZmpo &window) {
        const auto choose = [&](const QString &command, const QString &typed) {
            Person.Expect([=](QDialog &dialog) {
                TTestUser::Type(dialog, typed);
                TTestUser::Key(dialog, Qt::Key_Return);
            });
            for (QAction *const action : window.findChildren<QAction *>())
                if (action->text().remove(u'&') == command)
                    action->trigger();
            TTestUser::TurnTo(window);
        };
        TTestUser::Key(window, Qt::Key_T, Qt::ControlModifier | Qt::ShiftModifier);
        choose("Ustaw VAT ", "8");
        choose("Zmiana rabatu od ceny z rabat. (+/-)", "3,333");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    const QVariant rate = SqlWork->GetValue("SELECT ID FROM v_erp_vat WHERE shortname LIKE '8%'");
    Sale.Positions().ReadEachPosition([&] {
        EXPECT_EQ(Sale.Positions()["IdnVat"]->AsInteger(), rate.toInt());
        EXPECT_EQ(Sale.Positions()["rabat"]->AsDecimal(), D("3.33"));
    });
}

TEST_F(TypedPositions, AGrossPriceIsTypedAsItIsRead)
{
    Begin();
    Add("BLG-0001", 2);
    Sale.Positions().Set("cenanet", D("19.18"));
    Sale.Positions().Set("rabat", 5);
    Edit([&](TEOppoZmpo &window) {
        for (int time = 0; time < 2; ++time) {
            TField &price = *Sale.Positions()["cenabrt"];
            EXPECT_EQ(price.DisplayText(), "23,59");
            EXPECT_EQ(Sale.Positions()["wartbrt"]->AsDecimal(), D("44.82"));
            price.SetText(price.Text());
        }
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
}

TEST_F(TypedPositions, WhoMayNotSetPricesSetsNoValuesEither)
{
    TTestServer::Instance().Administer(
        {"REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) VALUES (?, 'edycja_ceny_netto', 0)",
         User->GetUserGUID()});
    DVerolan->RefreshModel();
    const auto restore = qScopeGuard([] {
        TTestServer::Instance().Administer({"DELETE FROM uprawnienia WHERE osobaguid = ?", User->GetUserGUID()});
        DVerolan->RefreshModel();
    });
    Begin();
    Add("BLG-0001", 5);
    Sale.Positions().Set("Rodzaj_Przeliczenia", int(rmNetValue)); // as somebody else has left it
    Edit([&](TEOppoZmpo &window) {
        for (const auto &[column, free] : {std::pair("ilosc", true), {"wartnetWal", false}, {"cenabrt", false}}) {
            Sale.Positions()[column]->SetVisible(true);
            GridOf(window).FocusFieldColumn(column);
            EXPECT_EQ(GridOf(window).currentIndex().flags().testFlag(Qt::ItemIsEditable), free) << column;
        }
        Answer("edycja_ceny_netto");
        for (QAction *const action : window.findChildren<QAction *>())
            if (action->text().startsWith("Ustaw dla wszystkich"))
                action->trigger();
        TTestUser::TurnTo(window);
        GridOf(window).FocusFieldColumn("ilosc");
        TTestUser::Key(window, Qt::Key_Tab);
        EXPECT_NE(GridOf(window).GetCurrentFieldName(), "cenanet");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
}

TEST_F(TypedPositions, PricesComeWithTheRightToSeeThem)
{
    const auto allow = [](bool allowed) {
        for (const char *const right : {"edycja_ceny_netto", "GlobWidocznoscCenZakupu"})
            TTestServer::Instance().Administer(
                {allowed ? "DELETE FROM uprawnienia WHERE osobaguid = ? AND miejsce = ?"
                         : "REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) VALUES (?, ?, 0)",
                 User->GetUserGUID(), right});
        DVerolan->RefreshModel();
    };
    const auto restore = qScopeGuard([&] { allow(true); });
    Begin(dkPZ);
    Add("BLG-0001", 5);
    for (const bool allowed : {false, true}) {
        allow(allowed);
        Edit([&](TEOppoZmpo &window) {
            EXPECT_EQ(Sale.Positions()["cenanet"]->Visible(), allowed);
            TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
        });
    }
}

TEST_F(TypedPositions, AnInvoicedPositionStaysAsItIs)
{
    Begin(dkWZ);
    Add("BLG-0001", 5);
    Sale.Positions().Set("idnWZ", "an invoice");
    Sale.Positions().Post();
    Edit([&](TEOppoZmpo &window) {
        Sale.Positions()["IloscJednPom"]->SetVisible(true);
        for (const char *const column : {"towrsymb", "ilosc", "IloscJednPom", "cenanet", "rabat", "CenaNetWalzRab"}) {
            GridOf(window).FocusFieldColumn(column);
            EXPECT_FALSE(GridOf(window).currentIndex().flags().testFlag(Qt::ItemIsEditable)) << column;
            Answer("zafakturowanej nie można edytować");
            Keys(window, "7");
            TTestUser::TurnTo(window);
        }
        Answer("zafakturowanej nie można edytować");
        GridOf(window).FocusFieldColumn("towrsymb");
        TTestUser::Key(window, Qt::Key_F4);
        TTestUser::TurnTo(window);
        TTestUser::Key(window, Qt::Key_Escape);
    });
    EXPECT_EQ(Lines(), "BLG-0001:5");
}

TEST_F(TypedPositions, OfAnIssuedDeliveryOnlyThePriceChanges)
{
    ASSERT_TRUE(Sale.NewDocument({.Kind = dkPZ, .KontrGUID = Contractor("HUTHURT"), .TargetWarehouse = 2}));
    Add("BLG-0001", 5);
    Sale.Positions().Set("wydano", 2);
    Add("CEO-0001", 3);
    Edit([&](TEOppoZmpo &window) {
        TTestUser::Key(window, Qt::Key_D, Qt::ControlModifier);
        TTestUser::Key(window, Qt::Key_Up);
        TTestUser::Key(window, Qt::Key_D, Qt::ControlModifier);
        GridOf(window).FocusFieldColumn("ilosc");
        Keys(window, "7\n9\n");
        ExpectValues(*Sale.Positions().GetDataSet(), "cenanet=9");
        TTestCard::Save(window);
    });
    EXPECT_EQ(Lines(), "BLG-0001:5 CEO-0001:0");
    const QString name = Sale.Positions()["towrnazwa"]->AsString();
    Edit([&](TEOppoZmpo &window) { // as if its quantity could be changed
        Keys(window, "3\n");
        TTestCard::Save(window);
    });
    EXPECT_EQ(Sale.Positions()["towrnazwa"]->AsString(), name);
    EXPECT_EQ(Lines(), "BLG-0001:5 CEO-0001:0");
}

TEST_F(TypedPositions, CancellingTakesBackOnlyThisVisit)
{
    Begin();
    Add("BLG-0001", 5);
    Edit([&](TEOppoZmpo &window) {
        Keys(window, "\n6\n\n\nCEO-0001\n");
        Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
        TTestUser::Key(window, Qt::Key_F4, Qt::AltModifier);
    });
    EXPECT_EQ(Lines(), "BLG-0001:5");
}

TEST_F(TypedPositions, NotesLoseTheirLastLineBreak)
{
    Begin();
    Add("BLG-0001", 5);
    Edit([&](TEOppoZmpo &window) {
        Person.Expect([](QDialog &notes) {
            Keys(notes, "cięta\nna wymiar\n");
            TTestUser::Key(notes, Qt::Key_F10, Qt::ControlModifier);
        });
        TTestUser::Key(window, Qt::Key_W, Qt::ControlModifier);
        TTestUser::TurnTo(window);
        EXPECT_EQ(DoubleKeys(window).join(u' '), "");
        EXPECT_EQ(TooLargeForSmallScreens(window).join(u' '), "");
        TTestUser::Key(window, Qt::Key_Escape);
    });
    EXPECT_EQ(Sale.Positions()["uwagi"]->AsString(), "cięta\nna wymiar");
}

/// He has gone up from the new row for it.
TEST_F(TypedPositions, BehindANoteTheNextGoodsAreANewPosition)
{
    Begin();
    Edit([&](TEOppoZmpo &window) {
        Keys(window, "CEO-0001\n5\n\n\n");
        TTestUser::Key(window, Qt::Key_Up);
        Person.Expect([](QDialog &notes) {
            Keys(notes, "pilne");
            TTestUser::Key(notes, Qt::Key_F10, Qt::ControlModifier);
        });
        TTestUser::Key(window, Qt::Key_W, Qt::ControlModifier);
        TTestUser::TurnTo(window);
        Keys(window, "KTN-0001\n6\n");
        TTestUser::Key(window, Qt::Key_F10, Qt::ControlModifier);
    });
    EXPECT_EQ(Lines(), "CEO-0001:5 KTN-0001:6");
}

TEST_F(TypedPositions, AWholeNumberIsRounded)
{
    QVariant value = 0;
    Person.Expect([](QDialog &dialog) { Keys(dialog, "2,6\n"); });
    EXPECT_TRUE(GetEditVariant("Ile", "Ile:", evInteger, value));
    EXPECT_EQ(value, QVariant(3));
}
