#include "TTestContracts.h"
#include "crm/contracts/C_Controlling.h"
#include "crm/contracts/C_KontraktyZlecenia.h"
#include "crm/contracts/E_ZleceniaKosztoweWizard.h"
#include "crm/contracts/FR_ZlecInfo.h"
#include "crm/events/C_CommisionRegisters.h"
#include "crm/links/C_CommisionLinks.h"
#include "crm/model/C_EventCommands.h"
#include "platform/data/EError.h"
#include "support/TTestCard.h"
#include "support/TTestTable.h"

namespace {

using TCostOrders = TTestContracts;

TEST_F(TCostOrders, EachCodeWritesItsRowsUnderOneKey)
{
    const QString contract = CreateCostOrder({"K", {}, "K-1", "Hala", Wielbud});
    const QString alone = CreateCostOrder({"Z", contract, "Z-1", "Brama"});
    const QString order = CreateCostOrder({"KZ", contract, "Z-2", "Ściany", Wielbud});
    const QString part = CreateCostOrder({"PZ", order, {}, "Słupy", Wielbud});

    const char *const event = "CONCAT_WS(' ', Rodzaj, PodRodzaj, Temat, NULLIF(ParentGUID, ''))";
    const char *const row = "CONCAT_WS(' ', Rodzaj, rodzaj_kosztu, nazwa, NULLIF(KontraktGUID, ''))";
    EXPECT_EQ(Saved(contract, event), "0 1 Hala");
    EXPECT_EQ(OfZlec(contract, row), "1 0 Hala");
    EXPECT_EQ(Saved(alone, event), "12 0 Brama");
    EXPECT_EQ(OfZlec(alone, row), "0 0 Brama");
    EXPECT_EQ(Saved(order, event), "12 0 Ściany " + contract);
    EXPECT_EQ(Saved(part, event), "12 1 Słupy " + order);
    EXPECT_EQ(OfZlec(part, row), "0 0 Słupy " + contract);
    EXPECT_TRUE(OfZlec(part, "nr_zlecenia").endsWith(QDate::currentDate().toString("/yyyy")));
    EXPECT_EQ(PersonsOf(part), "0 biuro, 2 biuro, 3 ALL, 4 kontakt21");
    EXPECT_EQ(PersonsOf(CreateCostOrder({"PZ", KeyOf("Z-101/1"), {}, "Rygle"})),
              "0 biuro, 1 kmazur, 2 biuro, 2 hpajak, 3 ALL");
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(GUID) FROM zmng WHERE GUID IN (?, ?)", order, part}), part);
}

TEST_F(TCostOrders, AreForTheirOwnContractorWhoeverTakesPart)
{
    const QString contract = KeyOf("K-099"), owner = OfZlec(contract, "kontrguid");
    ASSERT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM osoby WHERE kontrGUID = ?", owner}), 0);
    AddCommisionUserLink(contract, SqlWork->GetStringValue("SELECT GUID FROM osoby WHERE idnuser = 'kontakt21'"),
                         plClient);
    EXPECT_EQ(GetCommisionContractor(contract), owner);
    TShlZdarzeniaKontrahenta events;
    for (const QString &contractor : {owner, QString(Wielbud)}) {
        events.Context = contractor;
        events.Reopen();
        EXPECT_EQ(events.LocateKey(contract), contractor == owner);
    }
    TShlEComsPersist card;
    ASSERT_TRUE(card.OpenEvent(contract));
    EXPECT_EQ(card["KontrahNazwa"]->AsString(),
              SqlWork->GetStringValue({"SELECT nazwa FROM kontrah WHERE GUID = ?", owner}));
}

TEST_F(TCostOrders, TheContractorThatWasTypedOutlastsALookAtTheFirstStep)
{
    Person.Expect([](QDialog &wizard) {
        TTestUser::Key(wizard, Qt::Key_End);
        TTestUser::Key(wizard, Qt::Key_Up); // one below the contract
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Key(wizard, Qt::Key_Tab);
        TTestUser::Type(wizard, "Inny odbiorca");
        TTestUser::Key(wizard, Qt::Key_Tab);
        TTestUser::Type(wizard, "halmet");
        TTestUser::Press(wizard, "< Wróć");
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Press(wizard, "Zakończ");
    });
    QString made;
    TTestCard::With([&] { made = NewCostOrder({}, KeyOf("K-101")); }, [](TEData &card) { card.hide(); });
    EXPECT_EQ(OfZlec(made, "nazwa"), "Inny odbiorca");
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT Symbol FROM kontrah WHERE GUID = ?", OfZlec(made, "kontrguid")}),
              "HALMET");
}

TEST_F(TCostOrders, AnOrderOfItsOwnIsForNobodyAndARefusedNumberIsTypedAnew)
{
    Person.Expect([this](QDialog &wizard) {
        TTestUser::Key(wizard, Qt::Key_End);
        TTestUser::Key(wizard, Qt::Key_Up);
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Press(wizard, "< Wróć"); // not one below the contract
        TTestUser::Key(wizard, Qt::Key_Up);
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Type(wizard, "K-101");
        TTestUser::Key(wizard, Qt::Key_Tab);
        TTestUser::Type(wizard, "Naprawa suwnicy");
        Person.Expect([](QDialog &taken) { TTestUser::Press(taken, "OK"); });
        TTestUser::Press(wizard, "Zakończ");
        TTestUser::Type(wizard, "Z-901");
        TTestUser::Press(wizard, "Zakończ");
    });
    QString made;
    TTestCard::With([&] { made = NewCostOrder({}, KeyOf("K-101")); }, [](TEData &card) { card.hide(); });
    EXPECT_EQ(OfZlec(made, "CONCAT_WS('|', nr_zlecenia, opis, kontrguid)"), "Z-901|Naprawa suwnicy|");
}

TEST_F(TCostOrders, WhatIsRefusedLeavesNothing)
{
    const TSqlText count = "SELECT (SELECT COUNT(*) FROM crm_commisions) + (SELECT COUNT(*) FROM crm_usr_links)";
    const int before = SqlWork->GetIntegerValue(count);
    for (const TNewCostOrder &order : QList<TNewCostOrder>{{"PZ", KeyOf("K-101"), "X", "pod kontraktem"},
                                                           {"PZ", KeyOf("P-101/1/1"), "X", "pod podzleceniem"},
                                                           {"KZ", KeyOf("Z-101/1"), "X", "pod zleceniem"},
                                                           {"KZ", {}, "X", "bez kontraktu"},
                                                           {"Z", {}, "K-101", "zajęty numer"}})
        EXPECT_THROW(CreateCostOrder(order), EError) << qPrintable(order.Subject);
    EXPECT_EQ(SqlWork->GetIntegerValue(count), before);
}

TEST_F(TCostOrders, ACostOrderSavedAloneGetsItsEventAndKeepsIt)
{
    TShellEZlec order;
    ASSERT_TRUE(order.OpenForKey({}, omNew));
    order.GetDataSet()->SetFieldValues("nr_zlecenia;opis;KontraktGUID;kontrguid",
                                       QVariantList{"ABCDEFGH", "Rampa", KeyOf("K-101"), Wielbud});
    ASSERT_TRUE(order.ApplyChanges());
    const QString key = order.KeyValueAsString();
    EXPECT_EQ(Saved(key, "CONCAT_WS(' ', Rodzaj, nrwewn, Temat, ParentGUID)"), "12 ABCDEFGH Rampa " + KeyOf("K-101"));
    EXPECT_EQ(PersonsOf(key), "0 biuro, 2 biuro, 3 ALL, 4 kontakt21");
    EXPECT_EQ(OfZlec(key, "analityka"), "ABCD-E");

    const QString part = CreateCostOrder({"PZ", key, {}, "Belki"});
    ASSERT_TRUE(order.OpenForKey(key, omEdit));
    order.EditIfNeeded();
    order.GetDataSet()->SetFieldValues("nr_zlecenia;opis;KontraktGUID",
                                       QVariantList{"Z-9", "Pochylnia", KeyOf("K-102")});
    ASSERT_TRUE(order.ApplyChanges());
    EXPECT_EQ(Saved(key, "CONCAT_WS(' ', nrwewn, Temat, ParentGUID)"), "Z-9 Pochylnia " + KeyOf("K-102"));
    EXPECT_EQ(OfZlec(part, "KontraktGUID"), KeyOf("K-102"));
}

TEST_F(TCostOrders, AContractOfAnotherContractorIsAskedAbout)
{
    const QString contract = CreateCostOrder({"K", {}, "K-8", "Hala", Wielbud});
    TShellEZlec order;
    ASSERT_TRUE(order.OpenForKey({}, omNew));
    order.GetDataSet()->SetFieldValues("nr_zlecenia;opis;KontraktGUID;kontrguid",
                                       QVariantList{"Z-8", "Rampa", contract, OfZlec(KeyOf("K-102"), "kontrguid")});
    order.Interactive = true;
    ExpectTold(Person, "To kontrakt innego kontrahenta", "Nie");
    EXPECT_THROW(order.ApplyChanges(), EAbort);
    order.EditIfNeeded();
    order["kontrguid"]->SetValue(Wielbud);
    EXPECT_TRUE(order.ApplyChanges());
}

TEST_F(TCostOrders, AnAccountOfGeneralWorkStandsUnderItsCaseUntilItGetsAContract)
{
    TShellEZlec order;
    ASSERT_TRUE(order.OpenForKey({}, omNew));
    order.GetDataSet()->SetFieldValues("nr_zlecenia;opis;case_GUID",
                                       QVariantList{"O-77", "Szkolenia", GeneralWorkCase});
    ASSERT_TRUE(order.ApplyChanges());
    const QString key = order.KeyValueAsString();
    EXPECT_EQ(Saved(key, "CONCAT_WS(' ', Rodzaj, nrwewn, Temat, ParentGUID)"),
              QString("12 O-77 Szkolenia ") + GeneralWorkCase);

    const auto save = [&](const char *field, const QString &value) {
        ASSERT_TRUE(order.OpenForKey(key, omEdit));
        order.EditIfNeeded();
        order[field]->SetValue(value);
        ASSERT_TRUE(order.ApplyChanges());
    };
    save("KontraktGUID", KeyOf("K-101"));
    EXPECT_EQ(Saved(key, "ParentGUID"), KeyOf("K-101"));
    EXPECT_EQ(OfZlec(key, "case_GUID"), "");
    save("case_GUID", GeneralWorkCase);
    EXPECT_EQ(Saved(key, "ParentGUID"), GeneralWorkCase);
    EXPECT_EQ(OfZlec(key, "KontraktGUID"), "");
}

TEST_F(TCostOrders, TheRowOfZlecFollowsDeletionKindAndParent)
{
    const QString order = CreateCostOrder({"Z", {}, "Z-20", "Wiata"}),
                  part = CreateCostOrder({"PZ", order, {}, "Dach"});
    MoveCommisionLink(order, KeyOf("K-101"));
    EXPECT_EQ(OfZlec(part, "KontraktGUID"), KeyOf("K-101"));
    EXPECT_EQ(Logged(order), "CREATE CHANGE_PARENT");
    for (const char *const whole : {"K-101", "P-101/1/1"})
        EXPECT_THROW(MoveCommisionLink(part, KeyOf(whole)), EError) << "it is part of an order";
    EXPECT_THROW(RemoveCommisionLink(part, order), EError);
    EXPECT_THROW(SetCommisionKind(part, OrderKind), EError) << "an order is no part of one";
    MoveCommisionLink(order, {});

    EXPECT_THROW(SetCommisionKind(order, ContractKind), EError) << "a contract has no parts to be produced";
    MoveCommisionLink(part, KeyOf("Z-103"));
    ASSERT_TRUE(SetCommisionKind(order, ContractKind));
    EXPECT_EQ(OfZlec(order, "CONCAT(Rodzaj, uwagi)"), "1Wiata");
    TShellZlec costOrders;
    costOrders.Reopen();
    EXPECT_FALSE(costOrders.LocateKey(order));
    EXPECT_FALSE(costOrders.LocateKey(KeyOf("Z-099/1"))) << "closed";

    ASSERT_TRUE(costOrders.LocateKey(part));
    ASSERT_TRUE(TShellKontraktyZlecenia().SetDeletedFlag(part, true));
    EXPECT_FALSE(costOrders.LocateKey(part));

    const QString task = Event({rzTask});
    ASSERT_TRUE(SetCommisionKind(task, SubOrderKind));
    EXPECT_NE(OfZlec(task, "nr_zlecenia"), "");
    EXPECT_TRUE(Logged(task).contains("CHANGE_KIND"));
}

TEST_F(TCostOrders, NoTwoOrdersComeToShareANumber)
{
    const QString task = Event({rzTask}, KeyOf("Z-103"), {{"nrwewn", "Z-103"}});
    ASSERT_TRUE(SetCommisionKind(task, SubOrderKind));
    EXPECT_NE(OfZlec(task, "nr_zlecenia"), "Z-103");

    ASSERT_TRUE(SetCommisionStatus(CreateCostOrder({"Z", {}, "Z-40", "Wiata"}), csRejected));
    EXPECT_THROW(CreateCostOrder({"Z", {}, "Z-40", "Druga"}), EError) << "the deleted one may come back";
}

TEST_F(TCostOrders, ANoteNeitherFinishesAnOrderNorHoldsItBack)
{
    const QString order = CreateCostOrder({"Z", {}, "Z-41", "Wiata"});
    Event({rzNote}, order, {{"Duration", 0}});
    EXPECT_EQ(Saved(order, "Status"), csReported);

    const QString part = CreateCostOrder({"PZ", order, {}, "Dach"});
    Event({rzLetter}, part, {{"Duration", 0}});
    ASSERT_TRUE(SetCommisionStatus(part, csDone));
    EXPECT_EQ(Saved(order, "CONCAT(Status, ' ', ROUND(AGG_Progress))"), "3 100");
}

TEST_F(TCostOrders, NoLiveOrderStandsUnderADeletedOne)
{
    const QString order = CreateCostOrder({"Z", {}, "Z-30", "Wiata"}),
                  part = CreateCostOrder({"PZ", order, {}, "Dach"});
    TShellKontraktyZlecenia tree;
    TShellZlec costOrders;
    EXPECT_THROW(tree.SetDeletedFlag(order, true), EError);
    EXPECT_THROW(costOrders.SetDeletedFlag(order, true), EError);
    ASSERT_TRUE(SetCommisionStatus(part, csDone)); // its costs are still the order's
    EXPECT_THROW(SetCommisionDeleted(order, true), EError);
    ASSERT_TRUE(tree.SetDeletedFlag(part, true) && tree.SetDeletedFlag(order, true));
    EXPECT_THROW(tree.SetDeletedFlag(part, false), EError);
    EXPECT_TRUE(tree.SetDeletedFlag(order, false) && tree.SetDeletedFlag(part, false));
}

TEST_F(TCostOrders, WhatWasDoneForAnOrderKeepsItAndWhatIsPlannedIsNamedFirst)
{
    // Booked hours, brigades' reports, a shipment
    for (const char *const begun : {"P-101/1/1", "P-101/1/2", "Z-102/1"}) {
        EXPECT_THROW(SetCommisionStatus(KeyOf(begun), csRejected), EError) << begun;
        TShlEComsPersist card;
        ASSERT_TRUE(card.OpenEvent(KeyOf(begun)));
        EXPECT_THROW(card.ApplyChosenStatus(csRejected), EError) << begun;
    }

    TShellKontraktyZlecenia tree;
    const QString drawn = KeyOf("P-101/1/3");
    for (const char *const answer : {"Nie", "Tak"})
        Person.Expect([answer](QDialog &question) {
            EXPECT_TRUE(TTestUser::Sees(question, "rysunki: 2"));
            TTestUser::Press(question, answer);
        });
    EXPECT_FALSE(tree.SetDeletedFlag(drawn, true));
    EXPECT_TRUE(tree.SetDeletedFlag(drawn, true));
    EXPECT_TRUE(tree.SetDeletedFlag(drawn, false));
}

TEST_F(TCostOrders, AStatusThatTheChildrenOverruleIsRefusedAndNotLogged)
{
    const QString key = KeyOf("K-101"), before = Logged(key);
    TShlEComsPersist contract;
    ASSERT_TRUE(contract.OpenEvent(key));
    EXPECT_EQ(contract["LabelInfo"]->AsString(), "") << "it is not late while its orders are to go on";
    EXPECT_THROW(contract.ApplyChosenStatus(csDone), EError);
    EXPECT_EQ(Logged(key), before);
    EXPECT_TRUE(contract.ApplyChosenStatus(csInProgress));
}

TEST_F(TCostOrders, AreAllSeenAndOpenedByWhoeverHasTheRight)
{
    const QString order = CreateCostOrder({"PZ", KeyOf("Z-103"), {}, "Słupy"}), task = Event({rzTask}, order);
    SqlWork->ExecSQL({"DELETE FROM crm_usr_links WHERE commisionGUID = ? AND poziom <> 1", order});
    SqlWork->ExecSQL({"UPDATE crm_usr_links SET osoba = ? WHERE commisionGUID = ?", Colleague(), task});
    const QString pattern = CopyCommisionAsTemplate(KeyOf("P-103/1"));

    TShellKontraktyZlecenia list;
    TShellKontraktyZleceniaInfo wholeCase;
    TShellKontraktyZleceniaChoice choice("P");
    list.Reopen();
    wholeCase.SetCaseGUID(KeyOf("Z-103"));
    choice.Reopen();
    for (TClientDataSetBrowseShell *const rows : QList<TClientDataSetBrowseShell *>{&list, &wholeCase, &choice}) {
        EXPECT_TRUE(rows->LocateKey(order));
        EXPECT_FALSE(rows->LocateKey(task)) << "that is between those who have to do with it";
        EXPECT_FALSE(rows->LocateKey(pattern));
    }
    EXPECT_TRUE(CheckCommisionAccess(order));
    EXPECT_FALSE(CheckCommisionAccess(task));
    list.SetOpenParam(3, true);
    EXPECT_TRUE(list.LocateKey(KeyOf("K-099")));
    EXPECT_FALSE(list.LocateKey(KeyOf("K-101")));

    const auto withRight = [](const char *right, int level) {
        TTestServer::Instance().Administer({"REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) VALUES (?, ?, ?)",
                                            User->GetUserGUID(), right, level});
        DVerolan->RefreshModel();
    };
    const auto back = qScopeGuard([] {
        TTestServer::Instance().Administer({"DELETE FROM uprawnienia WHERE osobaguid = ?", User->GetUserGUID()});
        DVerolan->RefreshModel();
    });
    withRight(EventsRight, 0);
    TTestCard::With([&] { OpenEvent(order); },
                    [](TEData &card) {
                        EXPECT_TRUE(card.CanModify());
                        TTestUser::Key(card, Qt::Key_Escape);
                    });
    withRight(ContractsRight, 0);
    list.Reopen();
    EXPECT_FALSE(list.LocateKey(order));
    EXPECT_FALSE(CheckCommisionAccess(order));
}

TEST_F(TCostOrders, ASubOrderIsChosenAndNamed)
{
    QVariant key = KeyOf("P-101/1/1");
    Person.Expect([](QDialog &choice) {
        TTestUser::Key(choice, Qt::Key_Down);
        TTestUser::Key(choice, Qt::Key_Return);
    });
    ASSERT_TRUE(ChooseFromChoiceList(key, "P", "Wybierz podzlecenie"));

    TZlecTIP order;
    EXPECT_EQ(order.GetCaption(), "");
    order.SetZlecGUID(key.toString());
    EXPECT_EQ(order.GetCaption(), "Zlec.nr: P-101/1/2 - \"Dźwigary dachowe\"");
    TFRZlecInfo head(key.toString());
    TTestUser::TurnTo(head);
    TTestUser::TakePicture(head);
    EXPECT_TRUE(TTestUser::Sees(head, "Zlecenie: Z-101/1") && TTestUser::Sees(head, "Kontrakt: K-101"));
}

TEST_F(TCostOrders, ChargesFollowTheWayOfValuation)
{
    EXPECT_EQ(LabourCharge({.Hours = 120, .HourlyRate = D("42.50"), .Cost = 9}, D("19.48")),
              TLabourCharge{D("993.48")});
    TShellEZlec order;
    ASSERT_TRUE(order.OpenForKey({}, omNew));
    order.GetDataSet()->SetFieldValues(
        "p_materialy;p_koszty_zakupu_proc;p_koszt_robocizny;p_ZUS_proc;p_wycena_wg_kosztow",
        QVariantList{2000, 3, 5000, 20, 1});
    EXPECT_EQ(order["p_koszty_zakupu"]->AsDecimal(), 60);
    EXPECT_EQ(order["p_ZUS_wg_kosztow"]->AsDecimal(), 1000);
    EXPECT_EQ(order["p_ZUS"]->AsDecimal(), 0);
}

TEST(Overdue, IsCountedInDaysThenInWeeks)
{
    for (const auto &[days, text] : {std::pair{0, "-"}, {1, "1 dzień"}, {7, "7 dni"}, {10, "1 tydz."}, {14, "2 tyg."}})
        EXPECT_EQ(OverdueText(days), text);
}

} // namespace
