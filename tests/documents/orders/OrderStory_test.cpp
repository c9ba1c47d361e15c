#include "documents/buffer/E_OpngE.h"
#include "documents/buffer/E_OppoE.h"
#include "documents/orders/C_OfferSource.h"
#include "documents/orders/C_Zamowienia.h"
#include "documents/orders/D_Zamowienia.h"
#include "documents/orders/E_Zamowienia.h"
#include "documents/orders/F_DBCZamowienia.h"
#include "documents/wizard/TPickList.h"
#include "shell/user/TIUser60.h"
#include "support/TTestClerk.h"
#include "support/TTestDocuments.h"
#include "support/TTestMain.h"

using namespace TTestClerk;

namespace {

/// The office types a customer's order and sends off what it may of it, by keyboard alone.
class OrderStory : public TTestDocuments
{
protected:
    OrderStory() { Main.MergeChild(new TFDBCZamowienia(List)); }

    /// What others still wait for of the goods above.
    void SeesWhatIsOpen(TEOppoZmpo &positions)
    {
        const Next<TFDBChild> window([](TFDBChild &orders) {
            EXPECT_EQ(orders.findChild<QComboBox *>("Views")->currentText(), "Niezrealizowane");
            TTestUser::Press(orders, "Zamknij");
        });
        TTestUser::Key(positions, Qt::Key_Up);
        TTestUser::Key(positions, Qt::Key_Z, Qt::AltModifier);
        TTestUser::TurnTo(positions);
    }
    static TDecimal Reserved(const char *symbol)
    {
        return SqlWork->GetFloatValue({"SELECT P.zarezerwowano FROM TowrPo P JOIN TowrNg T ON T.GUID = P.idntowr WHERE "
                                       "T.symbol = ? AND P.magazyn = 3",
                                       symbol});
    }

    TShellZamowienia &List = TPlaces::Shell<TShellZamowienia>(siZamowienia);
    TTestMain Main;
};

TEST_F(OrderStory, GoesOnWithTheNextOneOfTheList)
{
    QStringList orders;
    for (int i = 0; i < 2; ++i) {
        TDZamowienia order;
        ASSERT_TRUE(order.NewDocument(
            {.Kind = dkZamowienieOdbiorcy, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 3}));
        order.AddPosition(SqlWork->GetStringValue("SELECT GUID FROM TowrNg WHERE symbol = 'BRA-0001'"), 1);
        ASSERT_TRUE(order.GetDocObject().ApplyChanges());
        orders += order.GetDocObject().GetHeaderGUID();
    }
    List.CloseReopenKeepPosition();
    ASSERT_TRUE(List.LocateKey(orders[0]));
    std::optional<Next<TEZamowienie>> next;
    {
        const Next<TEZamowienie> first([&](TEZamowienie &card) {
            TTestCard::Enter(card, "nrzamwkontr", "C-111");
            Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
            next.emplace([](TEZamowienie &card) {
                TTestUser::Type(card, "C-222"); // in the same field
                TTestCard::Save(card);
            });
            TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
        });
        TTestUser::TurnTo(Main);
        TTestUser::Key(Main, Qt::Key_E, Qt::ControlModifier);
    }
    for (const auto &[order, number] : {std::pair(orders[0], "C-111"), {orders[1], "C-222"}})
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT nrzamwkontr FROM zmng WHERE GUID = ?", order}), number);
}

/// Whose kind the list asks for.
TEST_F(OrderStory, TheNextOneIsBegunInTheCardOfTheLast)
{
    std::optional<Next<TEZamowienie>> next;
    const auto begin = [this](QWidget &window) {
        ExpectWizard(Person, {"Zamówienie od odbiorcy", "3"});
        TTestUser::TurnTo(window);
        TTestUser::Key(window, Qt::Key_N, Qt::ControlModifier);
    };
    const Next<TEZamowienie> first([&](TEZamowienie &card) {
        next.emplace([](TEZamowienie &card) { TTestUser::Key(card, Qt::Key_Escape); });
        begin(card);
    });
    begin(Main);
}

TEST_F(OrderStory, IsTypedReservedAndPartlyDelivered)
{
    const TDecimal before = Reserved("BRA-0001");
    ExpectWizard(Person, {"Zamówienie od odbiorcy", "3"});
    {
        const Next<TEZamowienie> editor([this](TEZamowienie &header) {
            Keys(header, "agroł");
            WaitForPause(header);
            const Next<TEOppoZmpo> typing([this](TEOppoZmpo &positions) {
                Keys(positions, "BRA-0001\n2\n\n\n");
                Keys(positions, "SCH-0001\n1\n\n\n");
                SeesWhatIsOpen(positions);
                TTestCard::Save(positions);
            });
            Keys(header, "\n"); // with the customer the positions open by themselves
            WaitForPause(header);
            TTestUser::TurnTo(header);
            TTestCard::Save(header);
        });
        TTestUser::TurnTo(Main);
        TTestUser::Key(Main, Qt::Key_N, Qt::ControlModifier);
    }
    EXPECT_EQ(List["netto"]->AsDecimal(), 25920); // 2 x 7965 and 9990, as the price list has them
    EXPECT_EQ(Reserved("BRA-0001") - before, 2);

    // One gate goes at once, when he has thought it over.
    std::optional<Next<TEOpngE>> note;
    for (const bool goes : {false, true}) {
        Person.Expect([](QDialog &choice) {
            for (int left = 10; left && choice.findChild<TGridList *>()->GetCurrentFieldName() != u"MogeZrealizowac";
                 --left)
                TTestUser::Key(choice, Qt::Key_Right);
            Keys(choice, "1\n");
            TTestUser::Press(choice, "OK");
        });
        ExpectWizard(Person, {"WZ"});
        Person.Expect([=](QDialog &prices) {
            EXPECT_FALSE(TTestUser::Sees(prices, "kurs")) << "it is in PLN";
            goes ? TTestUser::Press(prices, "OK") : TTestUser::Key(prices, Qt::Key_Escape);
        });
        if (goes)
            note.emplace([](TEOpngE &header) {
                const Next<TEOppoE> positions([](TEOppoE &window) { // what he mistypes and mends is still this order's
                    for (const char *const symbol : {"BRA-0002\n", "BRA-0001\n"}) {
                        GridOf(window).FocusFieldColumn("towrsymb");
                        Keys(window, symbol);
                    }
                    TTestCard::Save(window);
                });
                TTestUser::Key(header, Qt::Key_F12);
                TTestUser::TurnTo(header);
                TTestCard::Save(header);
            });
        TTestUser::TurnTo(Main);
        TTestUser::Key(Main, Qt::Key_F9);
    }
    EXPECT_EQ(List["Realizacja"]->AsString(), "1 z 2");
    EXPECT_EQ(Reserved("BRA-0001") - before, 1);

    // Then he calls off the rest, and a colleague has taken that in: nobody is asked what to send.
    SqlWork->ExecSQL({"UPDATE zmng SET `status` = 4 WHERE GUID = ?", List.KeyValueAsString()});
    Person.Expect([](QDialog &message) {
        EXPECT_TRUE(TTestUser::Sees(message, "w międzyczasie anulował"));
        TTestUser::Key(message, Qt::Key_Return);
    });
    TTestUser::TurnTo(Main);
    TTestUser::Key(Main, Qt::Key_F9);
    TTestUser::TurnTo(Main);
    TTestUser::Key(Main, Qt::Key_F9);
    ExpectBooksInOrder();
}

TEST_F(OrderStory, AnOfferIsOrderedByWhoMayDoSo)
{
    const auto isOffered = [this] {
        for (QAction *const action : Main.findChildren<QAction *>())
            if (action->text() == "Utwórz zamówienie z oferty") {
                static_cast<TActionCore *>(action)->Refresh();
                return action->isVisible();
            }
        return false;
    };
    for (const int level : {0, 4}) {
        TTestServer::Instance().Administer({"REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) VALUES (?, ?, ?)",
                                            User->GetUserGUID(), OrderOfferRight, level});
        DMain->LoggedInUser().ReloadRights();
        EXPECT_EQ(isOffered(), level > 0);
    }
}

TEST_F(OrderStory, ANewOneIsLikeHisOwnWhoeverMadeTheOneInSight)
{
    const auto insert = [](const QString &key, int kind, const QString &login) {
        SqlWork->ExecSQL({"INSERT INTO zmng SET GUID = ?, nrzamw = ?, rodzaj = ?, idnuser = ?, idnmagazyn = 1, "
                          "magazynwys = 1, datawystaw = CURRENT_DATE, datawplywu = CURRENT_DATE",
                          key, key, kind, login});
    };
    insert("t-earlier", dkZamowienieEksportowe, User->GetLogin());
    insert("t-own", dkZlecenieProdukcyjne, User->GetLogin());
    insert("t-other", dkZamowienieDoDostawcy, "inny");
    List.Reopen();
    for (const auto &[row, kind] : {std::pair("t-own", dkZlecenieProdukcyjne),
                                    {"t-other", dkZlecenieProdukcyjne},
                                    {"t-earlier", dkZamowienieEksportowe}}) {
        ASSERT_TRUE(List.LocateKey(row));
        Person.Expect([&](QDialog &wizard) {
            EXPECT_EQ(dynamic_cast<TPickList &>(*wizard.focusWidget()).Chosen(), kind) << row;
            wizard.reject();
        });
        EXPECT_FALSE(TPlaces::Place(siZamowienia)->ModifyItem({}, omNew));
    }
}

} // namespace
