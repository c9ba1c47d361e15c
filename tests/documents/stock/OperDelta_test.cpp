#include <QDialog>

#include "TTestStock.h"
#include "support/TTestScreen.h"

namespace {

// Only the server reads them.
const TSetting<bool> KeepsToReservations("OPNGINFOPATH", "Rezerwacja aktywna", false),
    ClosesRealisedOrders("OPNGINFOPATH", "Zmiana_statusu_zm_po_zrealizowaniu_pozycji", false);

class OperDelta : public TTestStock
{
protected:
    /// The user saves, and answers the dialogs that come with these buttons, having read these texts.
    bool SaveAnswering(std::initializer_list<std::pair<const char *, const char *>> answers)
    {
        for (const auto &answer : answers)
            Person.Expect([answer](QDialog &dialog) {
                EXPECT_TRUE(TTestUser::Sees(dialog, answer.first)) << answer.first;
                EXPECT_EQ(TooLargeForSmallScreens(dialog), QStringList());
                TTestUser::Press(dialog, answer.second);
            });
        const QScopedValueRollback interactive(Doc.Interactive, true);
        return Doc.ApplyChanges();
    }
};

const char ShortageLabel[] = "Niedobór dla towaru:";

TEST_F(OperDelta, TellsAShortageAndCutsTheQuantityToWhatIsThere)
{
    const QString purchase = Buy(5, 7, 5);
    Begin({dkFaktura, 0, 1, 0, 10});
    EXPECT_THROW(Doc.ApplyChanges(), EError);
    EXPECT_FALSE(SaveAnswering({{ShortageLabel, "Nie - sam(a) poprawię błędne pozycje"}}));
    ExpectValues(*Doc.GetPoDataSet(), "ilosc=10");
    EXPECT_FALSE(SaveAnswering({{ShortageLabel, "Tak"}}));
    ExpectValues(*Doc.GetNgDataSet(), "netto=700");
    ExpectStock(1, "ilosc=7");
    EXPECT_TRUE(SaveAnswering({}));
    ExpectStock(1, "ilosc=0");

    // What has been sold cannot be taken off its purchase.
    Open(purchase);
    Doc.Positions.Set("ilosc", 4);
    EXPECT_FALSE(SaveAnswering({{"Modyfikowana pozycja", "Tak"}}));
    ExpectValues(*Doc.GetPoDataSet(), "ilosc=7 wartnet=35");

    // Nor can it have come to another warehouse: the position stays in that of its document.
    Doc.SetWarehouse(false, 2);
    EXPECT_FALSE(SaveAnswering({{"Popraw te pozycje", "OK"}}));
    ExpectValues(*Doc.GetPoDataSet(), "domagazynu=2");
    ExpectBooksInOrder();
}

TEST_F(OperDelta, LetsTheUserAcceptAShortageWhereTheCompanyAllowsIt)
{
    const TStockSetting accepted("Akceptuj niedobor", true);
    Begin({dkFaktura, 0, 1, 0, 2});
    EXPECT_FALSE(SaveAnswering({{ShortageLabel, "Nie akceptuję niedoboru"}}));
    EXPECT_TRUE(SaveAnswering({{ShortageLabel, "Akceptuj"}}));
    ExpectStock(1, "ilosc=-2");
}

TEST_F(OperDelta, RefusesTheLastPieceToTheSecondWhoSaves)
{
    const QString purchase = Buy(5, 1, 5);
    for (const QString &delivery : {QString(), purchase}) {
        TDSprzedaz first;
        ASSERT_TRUE(first.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}));
        first.AddPosition(Goods, 1, 100);
        first.Positions().Set("GUID_dostawy", delivery);
        Begin({dkFaktura, 0, 1, 0, 1, 100, {{"GUID_dostawy", delivery}}});
        ASSERT_TRUE(first.GetDocObject().ApplyChanges());
        EXPECT_THROW(Doc.ApplyChanges(), EError);
        ExpectStock(1, "ilosc=0");
        first.Positions().Set("ilosc", 0);
        first.Positions().Set("iloscdo", 0);
        ASSERT_TRUE(first.GetDocObject().ApplyChanges());
        EXPECT_FALSE(first.Positions().HasRecords());
    }
    ExpectBooksInOrder();
}

TEST_F(OperDelta, IssuesNoPieceOfANamedDeliveryTwice)
{
    const QString delivery = Buy(5, 10, 5);
    Save({dkKorektaZakupu, 4, 1, 0, -5, 5, {{"guidkorpo", delivery}}});
    Buy(3, 20, 7);
    TDSprzedaz first;
    ASSERT_TRUE(first.NewDocument({.Kind = dkWZ, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}));
    first.AddPosition(Goods, 5, 100);
    first.Positions().Set("GUID_dostawy", delivery);
    Begin({dkWZ, 0, 1, 0, 5, 100, {{"GUID_dostawy", delivery}}});
    ASSERT_TRUE(first.GetDocObject().ApplyChanges());
    try {
        Doc.ApplyChanges();
        ADD_FAILURE() << "ten pieces are traced to the five that were left";
    } catch (const EError &error) {
        EXPECT_TRUE(error.Message().contains("zostało 0")) << error.what();
    }
    ExpectStock(1, "ilosc=20");
    EXPECT_FALSE(SaveAnswering({{ShortageLabel, "Nie - sam(a) poprawię błędne pozycje"}}));
    ExpectBooksInOrder();
}

TEST_F(OperDelta, KeepsWhatIsIssuedFromADeliveryWithinIt)
{
    const QString delivery = Buy(5, 3, 5);
    Buy(5, 10, 5);
    Save({dkWZ, 0, 1, 0, 2, 100, {{"GUID_dostawy", delivery}}});
    Begin({dkWZ, 0, 1, 0, 2, 100, {{"GUID_dostawy", delivery}}});
    Module.AddPosition(Goods, 5, 100); // from any
    EXPECT_FALSE(SaveAnswering({{ShortageLabel, "Nie - sam(a) poprawię błędne pozycje"}}));
    EXPECT_EQ(Doc.Positions["LP"]->AsInteger(), 1) << "he mends the one that was named";
    EXPECT_FALSE(SaveAnswering({{ShortageLabel, "Tak"}}));
    for (const int left : {1, 5}) {
        ASSERT_TRUE(Doc.Positions.Locate("LP", left == 1 ? 1 : 2));
        EXPECT_EQ(Doc.Positions["ilosc"]->AsDecimal(), left);
    }
    Open(delivery);
    Doc.Positions.Delete();
    EXPECT_FALSE(SaveAnswering({{"Wydano: 2, Ilość: 0", "OK"}}));
}

TEST_F(OperDelta, ChecksTheStockOfTheDocumentsDate)
{
    Buy(10, 3, 5);
    Buy(2, 10, 5);
    const std::pair list{"Ilość dostępna: '3', Ilość: '4', Braki: '-1'", "OK"};
    Begin({dkFaktura, 5, 1, 0, 4});
    {
        const TStockSetting refused("KontrolaStanowNaDzien", 2);
        EXPECT_FALSE(SaveAnswering({list}));
    }
    const TStockSetting asked("KontrolaStanowNaDzien", 1);
    EXPECT_TRUE(SaveAnswering({list, {"Czy mimo to zapisać?", "Tak"}}));
    Doc.Positions.Set("ilosc", 3);
    EXPECT_TRUE(SaveAnswering({}));
    // Nor can it have been issued before the goods came.
    Doc.Set("datawplywu", QDate::currentDate().addDays(-11));
    EXPECT_FALSE(SaveAnswering({{"Ilość dostępna: '0', Ilość: '3', Braki: '-3'", "OK"}, {"mimo to zapisać?", "Nie"}}));
}

TEST_F(OperDelta, KeepsReservedGoodsForTheOrderThatIsRealised)
{
    const TStockSetting reservations("Rezerwacja aktywna", true),
        closing("Zmiana_statusu_zm_po_zrealizowaniu_pozycji", true);
    Buy(5, 10, 5);
    const QString ordered = Order(8);
    ExpectStock(1, "ilosc=10 zamowiono_OO=8 zarezerwowano=8");
    Begin({dkFaktura, 0, 1, 0, 3});
    EXPECT_FALSE(SaveAnswering({{"Anuluj", "Anuluj"}}));
    ExpectValues(*Doc.GetPoDataSet(), "ilosc=3");
    EXPECT_FALSE(SaveAnswering({{"OK", "OK"}}));
    ExpectValues(*Doc.GetPoDataSet(), "ilosc=2");
    // What is wrong goes back to the supplier all the same, but not unseen.
    Begin({dkMinusPZ, 0, 1, 0, 3});
    EXPECT_FALSE(SaveAnswering({{"niż dostarczył", "Tak"}, {": zostanie 7, zarezerwowano 8\n", "Nie"}}));

    Save({dkFaktura, 0, 1, 0, 5, 100, {{"GUIDzm", ordered}}});
    ExpectStock(1, "ilosc=5 zamowiono_OO=3 zarezerwowano=3");
    // The order has been open all the time, and knows nothing of that.
    OrderRows->Edit();
    (*OrderRows)["ilosc"]->SetValue(7);
    SaveOrder();
    ExpectStock(1, "zamowiono_OO=2 zarezerwowano=2");

    Begin({dkFaktura, 0, 1, 0, 4, 100, {{"GUIDzm", ordered}}});
    EXPECT_TRUE(SaveAnswering({{"przekracza już wartość", "OK"}}));
    ExpectStock(1, "ilosc=1 zamowiono_OO=0 zarezerwowano=0");
    OrderHeader->Refresh();
    ExpectValues(*OrderHeader, "ilepoz=1 ilepozzreal=1 status=2");
    ExpectBooksInOrder();
}

TEST_F(OperDelta, OffersThePricesOfAPurchaseAfterItsSave)
{
    Begin({dkFakturaZakupu, 0, 0, 1, 2, D("12.34")});
    EXPECT_TRUE(SaveAnswering({{"Brak numeru dokumentu", "Tak"},
                               {"ma w kartotece kraj DE", "Tak"},
                               {"Czy chcesz przeliczać ceny zakupu?", "Tak"}}));
    EXPECT_EQ(SqlWork->GetFloatValue({"SELECT cenazkpnet FROM TowrNg WHERE GUID = ?", Goods}), D("12.34"));
}

} // namespace
