#include "../construction/TTestConstruction.h"
#include "framework/grids/TGridList.h"
#include "platform/data/TSQLDataSet.h"
#include "production/deviations/C_Obun.h"
#include "production/deviations/F_GLDP_OBUN.h"
#include "production/deviations/R_Obun.h"
#include "shell/places/SysIds.h"
#include "support/TTestCard.h"
#include "support/TTestClerk.h"
#include "support/TTestKeys.h"
#include "support/TTestPost.h"
#include "support/TTestScreen.h"
#include "support/TTestTable.h"

namespace {

class TDeviationCards : public TTestConstruction
{
protected:
    explicit TDeviationCards(const QString &login = "zcwik") : TTestConstruction(login) {}

    static QString Deviation(const char *number)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM pr_tob WHERE Def_Obj = -4 AND nr_zmiany = ?", number});
    }
};

TEST_F(TDeviationCards, ACardIsWrittenWithTheWorkThatItAdds)
{
    const QString order = SubOrder("P-101/1/2");
    TTestCard::With([&] { TPlaces::Place(siObun)->ModifyItem({}, omNew, order); },
                    [](TEData &card) {
                        EXPECT_EQ(DoubleKeys(card).join(' '), "");
                        EXPECT_EQ(TooLargeForSmallScreens(card).join('\n'), "");
                        TTestCard::Enter(card, "nr_zmiany", "OD-7");
                        TTestCard::Enter(card, "Nazwa", "Dodatkowe żebra");
                        TTestUser::TakePicture(card);
                        TTestUser::Key(card, Qt::Key_2, Qt::AltModifier);
                        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
                        TTestClerk::Keys(card, "SK\n2,5\n0,2\n"); // which are no pieces
                        TTestClerk::Keys(card, "2\n");
                        TTestUser::TakePicture(card);
                        TTestUser::TurnTo(card);
                        TTestCard::Save(card);
                    });
    const QString card = Deviation("OD-7");
    EXPECT_EQ(SqlWork->GetStringValue(
                  {"SELECT CONCAT_WS(' ', towrsymb, ROUND(ilosc, 2), rodzaj_typ) FROM zmpo WHERE TobGUID = ?", card}),
              "SK 5.50 1"); // 2.5 hours for each of two pieces, and the set-up time
    EXPECT_EQ(Saved(card, "Case_GUID"), order);

    TShellE_Obun other;
    other.Context = order;
    ASSERT_TRUE(other.OpenForKey({}, omNew));
    other.GetDataSet()->SetFieldValues("nr_zmiany;Nazwa", QVariantList{"OD-7", "Inne żebra"});
    ExpectTold(Person, "ma już kartę odstępstw", "Nie");
    EXPECT_FALSE(other.ApplyChanges());

    ExpectTold(Person, "uprawnień");
    EXPECT_FALSE(DeleteDeviationCard(card));
}

TEST_F(TDeviationCards, FromACardThatWasOpenedBelowTheConstructionOneGoesToTheNext)
{
    for (const char *const number : {"OD-5", "OD-6"}) {
        TShellE_Obun card;
        card.Context = SubOrder("P-101/1/2");
        ASSERT_TRUE(card.OpenForKey({}, omNew));
        card.GetDataSet()->SetFieldValues("nr_zmiany;Nazwa", QVariantList{number, "Żebra"});
        ASSERT_TRUE(card.ApplyChanges());
    }
    TFGLDP_OBUN list;
    list.show();
    list.ShowOrder(SubOrder("P-101/1/2"));
    TTestUser::TurnTo(list);
    ASSERT_TRUE(list.LocateKey(Deviation("OD-5")));
    list.GL()->setFocus();
    TTestCard::With([&] { Q_EMIT list.GL()->doubleClicked(list.GL()->currentIndex()); },
                    [](TEData &card) {
                        TTestUser::Key(card, Qt::Key_Down, Qt::ControlModifier);
                        EXPECT_EQ(card.Shell()->FieldByName("nr_zmiany")->AsString(), "OD-6");
                        card.close();
                    });
}

TEST_F(TDeviationCards, PastedWorkKeepsItsPiecesAlsoInACardThatIsNotSavedYet)
{
    const auto begin = [](TShellE_Obun &card, const char *number) {
        card.Context = SubOrder("P-101/1/2");
        ASSERT_TRUE(card.OpenForKeyWithDetails({}, omNew));
        card.GetDataSet()->SetFieldValues("nr_zmiany;Nazwa", QVariantList{number, "Żebra"});
    };
    TShellE_Obun model, copy;
    begin(model, "OD-8");
    model.Operations.Append();
    TTestTable::Set(*model.Operations.GetDataSet(),
                    "rcpoGUID={75000000-0000-4000-8000-000000000005} pr_ilosc_in=2 pr_ilosc_seria=4");
    ASSERT_TRUE(model.ApplyChanges());
    model.Operations.CopyOperationsToClipboard(true);
    begin(copy, "OD-9");
    EXPECT_EQ(copy.Operations.PasteOperationsFromClipboard(), 1);
    ASSERT_TRUE(copy.ApplyChanges());
    const auto work = [](const char *number) {
        return SqlWork->GetStringValue(
            {"SELECT CONCAT_WS(' ', ROUND(pr_ilosc_seria), ROUND(ilosc, 2), rodzaj_typ, idnNG) "
             "FROM zmpo WHERE TobGUID = ?",
             Deviation(number)});
    };
    EXPECT_EQ(work("OD-9"), "4 8.50 1 " + SubOrder("P-101/1/2"));
    EXPECT_EQ(work("OD-9"), work("OD-8"));
}

struct TDeviationAdministrator : TDeviationCards
{
    TDeviationAdministrator() : TDeviationCards("admin") {}
};

TEST_F(TDeviationAdministrator, OnlyACardWithoutWorkCardsGoes)
{
    EXPECT_TRUE(DeleteDeviationCard(Deviation("OD-7")));
    EXPECT_EQ(Deviation("OD-7"), "");

    const QString card = Deviation("OD-1");
    ExpectTold(Person, "podłączonej do niej 1 kart(y) pracy");
    EXPECT_FALSE(DeleteDeviationCard(card));
    EXPECT_EQ(Deviation("OD-1"), card);
}

TEST_F(TDeviationCards, ACardIsMailedWithItsPaperAlone)
{
    TTestPost post;
    MailDeviationCard(Deviation("OD-1"));
    ASSERT_EQ(post.Sent.size(), 1);
    EXPECT_EQ(post.Sent[0].Subject, "OBUN: Otwory w blachach podstawy słupów S-1");
    EXPECT_TRUE(post.Sent[0].Body.contains("Nr rysunku: KS-01"));
    EXPECT_EQ(post.Sent[0].Attachments.size(), 1);
    EXPECT_FALSE(QFile::exists(post.Sent[0].Attachments[0])) << "it goes with its folder";
}

TEST_F(TDeviationCards, OneThatAnotherCommandHasMadeStandsInTheList)
{
    const QString card = Deviation("OD-1"), order = Saved(card, "Case_GUID");
    const auto belongTo = [&](const QString &other) {
        SqlWork->ExecSQL({"UPDATE pr_tob SET Case_GUID = ? WHERE GUID = ?", other, card});
        TobChanged();
    };
    TShell_Obun cards;
    cards.Context = SubOrder("P-103/1");
    cards.Reopen();
    EXPECT_FALSE(cards.LocateKey(card));
    belongTo(SubOrder("P-103/1"));
    EXPECT_TRUE(cards.LocateKey(card));
    belongTo(order);
    EXPECT_FALSE(cards.LocateKey(card));
}

TEST_F(TDeviationCards, ANewCardWithoutASubOrderAsksForIt)
{
    Person.Expect([](QDialog &orders) { orders.close(); });
    EXPECT_FALSE(TPlaces::Place(siObun)->ModifyItem({}, omNew, ""));
}

} // namespace
