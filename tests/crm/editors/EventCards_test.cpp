#include "../events/TTestEvents.h"

#include <QMenuBar>

#include "crm/editors/E_Commision.h"
#include "crm/editors/E_Etapy.h"
#include "crm/events/C_Commisions.h"
#include "crm/events/C_OrderItems.h"
#include "crm/frames/FR_KontrahTasks.h"
#include "crm/links/C_CommisionLinks.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/editors/TCardTable.h"
#include "framework/grids/TGridList.h"
#include "masterdata/persons/C_ChoiceOsoby.h"
#include "masterdata/search/C_SearchHR.h"
#include "platform/data/EError.h"
#include "platform/forms/TViewSearch.h"
#include "shell/places/AreaCommands.h"
#include "shell/places/SysIds.h"
#include "support/TTestCard.h"
#include "support/TTestKeys.h"
#include "support/TTestMain.h"
#include "support/TTestTable.h"

namespace {

class EventCards : public TTestEvents
{
protected:
    static void TurnToPage(TEData &card, const QString &caption)
    {
        for (auto *const tabs : card.findChildren<QTabWidget *>())
            for (int page = 0; page < tabs->count(); ++page)
                if (tabs->isVisible() && tabs->tabText(page).remove(u'&').trimmed() == caption)
                    return tabs->setCurrentIndex(page);
        ADD_FAILURE() << "no page " << caption.toStdString();
    }
    static void LookAt(TEData &card, std::initializer_list<const char *> pages)
    {
        TTestUser::TakePicture(card);
        for (const char *const page : pages) {
            TurnToPage(card, page);
            card.grab(); // what is wrong with the cells of a list shows when they are painted
            TTestUser::TakePicture(card);
        }
        EXPECT_EQ(DoubleKeys(card).join(' '), "");
        TTestUser::TurnTo(card); // a slow statement has shown its progress
    }
    static QString CommentOf(const QString &event)
    {
        return SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(jest ORDER BY idn) FROM crm_log WHERE commissionguid = ? AND "
             "zmiana_dotyczy = 'ADD_COMMENT'",
             event});
    }
};

TEST_F(EventCards, RequestIsEditedOnAllPages)
{
    const QString key = Event({rzRequest}, {}, {{"Temat", "Rysa na słupie"}});
    constexpr int looseLink = 2;
    AddCommisionLink(key, Event({rzPlan}), looseLink);
    TShlEComsPersist event;
    ASSERT_TRUE(event.OpenEvent(key));
    TECommision card(event);
    TTestCard::With([&] { card.OpenRecord(event); },
                    [&](TEData &) {
                        LookAt(card, {"Osoby związane", "Chronologia", "Korespondencja CRM", "Historia", "Pozostałe",
                                      "Zdarzenia podległe", "Zdarzenia powiązane", "Budżet", "Dodatkowe"});
                        TTestCard::Enter(card, "Temat", "Rysa na dwóch słupach");
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(Saved(key, "Temat"), "Rysa na dwóch słupach");
}

static void AddCRMMenu(QMainWindow &main)
{
    for (const TAreaCommands *const area : TAreaCommands::All())
        if (area->Menu == amCRM)
            area->Fill(*main.menuBar()->addMenu("CRM"));
}

TEST_F(EventCards, ACallIsNotedWhilePersonsAreChosen)
{
    TTestMain main;
    AddCRMMenu(main);
    QString note;
    Person.Expect([&](QDialog &persons) {
        Person.Expect([&](QDialog &wizard) {
            note = wizard.windowTitle();
            wizard.reject();
        });
        TTestUser::TurnTo(persons);
        TTestUser::Key(persons, Qt::Key_F11);
        TTestUser::Press(persons, "Anuluj");
    });
    TChoiceOsoby choice;
    choice.AddStandardLevels();
    EXPECT_FALSE(ChoosePersons(choice));
    EXPECT_TRUE(note.startsWith("Nowe zdarzenie")) << note.toStdString();
}

TEST_F(EventCards, ACallIsNotedWhileACardIsOpen)
{
    TTestMain main;
    AddCRMMenu(main);
    const QString halmet = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'HALMET'");
    const QVariantList order = SqlWork->GetRowValues("SELECT GUID, KontrGUID FROM zmng WHERE kontrsymbol = 'KOMPOL'");
    for (const auto &[place, record, client] :
         {std::tuple(siKontrahent, halmet, halmet), {siZamowienia, order[0].toString(), order[1].toString()}}) {
        const QString question = "Pyta o termin " + client;
        TTestCard::With([&] { TPlaces::Place(place)->ModifyItem(record, omEdit); },
                        [&](TEData &card) {
                            Person.Expect([&](QDialog &note) {
                                TTestUser::TurnTo(note);
                                TTestUser::Key(note, Qt::Key_Return); // whom she is looking at
                                TTestUser::Type(note, question);
                                Person.Expect([](QDialog &persons) { TTestUser::Press(persons, "OK"); });
                                TTestUser::Press(note, "Następny >");
                                TTestUser::Press(note, "Zapisz");
                            });
                            TTestUser::Key(card, Qt::Key_F11);
                            card.close();
                        });
        EXPECT_EQ(GetCommisionContractor(
                      SqlWork->GetStringValue({"SELECT GUID FROM crm_commisions WHERE Temat = ?", question})),
                  client);
    }
}

TEST_F(EventCards, ACardThatOpensAmongItsPersonsLooksForNoneUntilOneIsPointedTo)
{
    const QString key = Event({rzRequest});
    AddCommisionUserLink(key, User->GetUserGUID(), plResponsible);
    const auto open = [&](const std::function<void(TEData &)> &work) {
        TTestCard::With([&] { TPlaces::Place(siZgloszenia)->ModifyItem(key, omEdit); }, work);
    };
    open([](TEData &card) {
        TurnToPage(card, "Osoby związane");
        card.close();
    });
    for (const bool byPage : {false, true})
        open([=](TEData &card) {
            auto *const persons = qobject_cast<TGridList *>(card.focusWidget());
            ASSERT_TRUE(persons);
            const auto typed = [&] {
                TTestUser::Type(card, "ziel");
                return persons->findChild<TViewSearch *>()->Typed();
            };
            if (byPage) {
                TTestUser::Key(card, Qt::Key_O, Qt::AltModifier);
            } else {
                EXPECT_EQ(typed(), "");
                QTest::mouseClick(persons->viewport(), Qt::LeftButton);
            }
            EXPECT_EQ(typed(), "ziel");
            TTestUser::Key(card, Qt::Key_Escape);
            card.close();
        });
}

TEST_F(EventCards, ACardThatOpensAtItsCommentsTakesNoneFromWhoeverHasTypedElsewhereBefore)
{
    const QString key = Event({rzRequest});
    const auto open = [&](const std::function<void(TEData &)> &work) {
        TTestCard::With([&] { TPlaces::Place(siZgloszenia)->ModifyItem(key, omEdit); }, work);
    };
    open([](TEData &card) {
        TurnToPage(card, "1 Dane ogólne");
        for (QComboBox *const box : card.findChildren<QComboBox *>())
            if (box->itemText(1) == "Powiadom na ekranie")
                card.findChild<TFormView *>()->GoTo(box);
        TTestUser::Key(card, Qt::Key_Down);
        TurnToPage(card, "Chronologia");
        TTestCard::Save(card);
    });
    open([](TEData &card) {
        TTestUser::Type(card, "Z-501");
        TTestCard::Save(card);
    });
    EXPECT_EQ(CommentOf(key), "");
}

TEST_F(EventCards, WhoHasOnlyLookedAtAnotherPageTypesTheNextCardsOnTheFirstOne)
{
    const QString key = Event({rzTask});
    const auto open = [&](const std::function<void(TEData &)> &work) {
        TTestCard::With([&] { TPlaces::Place(siZadania)->ModifyItem(key, omEdit); }, work);
    };
    for (const bool isAtOnce : {true, false}) {
        open([](TEData &card) {
            TTestCard::Enter(card, "nrwewn", "Z-100");
            TTestCard::Save(card);
        });
        open([](TEData &card) {
            TurnToPage(card, "Chronologia");
            card.close();
        });
        open([&](TEData &card) {
            QTest::qWait(isAtOnce ? 0 : 800); // he may have seen the page, and mean a comment
            TTestUser::Type(card, "Z-101");
            TTestUser::Key(card, Qt::Key_Return);
            TTestUser::Type(card, "7");
            isAtOnce ? TTestCard::Save(card) : TTestCard::SaveBehindLost(Person, card);
        });
        EXPECT_EQ(Saved(key, "CONCAT(nrwewn, ' ', ROUND(taskorder))"), isAtOnce ? "Z-101 7" : "Z-100 7");
    }
    EXPECT_EQ(CommentOf(key), "");
}

TEST_F(EventCards, TheTasksOfAMeetingKnowWhoWasJustAddedToIt)
{
    TShlEComsPersist event;
    ASSERT_TRUE(event.OpenEvent(Event({rzMeeting})));
    TECommision card(event);
    TTestCard::With([&] { card.OpenRecord(event); },
                    [&](TEData &) {
                        event.Persons.AddPerson(Colleague(), plPerformer);
                        const QList<QAction *> commands = card.actions();
                        const auto tasks = std::ranges::find(commands, "Podległe zadania", &QAction::text);
                        ASSERT_NE(tasks, commands.end());
                        TTestCard::With([&] { (*tasks)->trigger(); }, [](TEData &parts) { parts.close(); });
                        EXPECT_FALSE(card.HasChanges());
                        card.close();
                    });
}

TEST_F(EventCards, WhatAColleagueHasChosenIsToldByItsName)
{
    const QString key = Event({rzRequest});
    TTestCard::With([&] { TPlaces::Place(siZgloszenia)->ModifyItem(key, omEdit); },
                    [&](TEData &card) {
                        TTestCard::Enter(card, "Status", "Zreal");
                        TTestServer::Instance().Administer(
                            {"UPDATE crm_commisions SET `Status` = ? WHERE GUID = ?", int(csRejected), key});
                        Person.Expect([](QDialog &refusal) {
                            EXPECT_TRUE(TTestUser::Sees(refusal, "Status: było \"Zgłoszone\", jest \"Odrzucone\""));
                            TTestUser::Press(refusal, "OK");
                        });
                        TTestCard::Save(card);
                        WaitForErrors();
                        TTestUser::Key(card, Qt::Key_F5);
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(Saved(key, "Status"), int(csDone));
}

TEST_F(EventCards, RemindersAndBudgetAreSavedWithTheEvent)
{
    const QString key = Event({rzVisit}, {}, {{"Temat", "Pomiar hali"}});
    TShlEComsPersist event;
    ASSERT_TRUE(event.OpenEvent(key));
    TECommision card(event);
    TTestCard::With([&] { card.OpenRecord(event); },
                    [&](TEData &) {
                        auto &view = *card.findChild<TFormView *>();
                        for (QComboBox *const box : card.findChildren<QComboBox *>())
                            if (box->itemText(1) == "Powiadom na ekranie")
                                view.GoTo(box);
                        TTestUser::Key(card, Qt::Key_Down);
                        TurnToPage(card, "Pozostałe");
                        TurnToPage(card, "Budżet");
                        for (TCardTable *const table : card.findChildren<TCardTable *>())
                            if (table->isVisible())
                                table->Add();
                        TTestUser::Key(card, Qt::Key_Tab);
                        TTestUser::Type(card, "1500,50");
                        TTestUser::TakePicture(card);
                        TurnToPage(card, "Zamówienia");
                        TurnToPage(card, "Stan magazynowy");
                        TTestUser::TakePicture(card);
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT(l.Alert, ' ', b.netto) FROM crm_usr_links l JOIN oppo_budzet b "
                                       "ON b.idnoper = l.commisionGUID WHERE l.commisionGUID = ?",
                                       key}),
              "1 1500.5000");
}

TEST_F(EventCards, TasksOfAnEventAreEditedTogether)
{
    const QString plan = Event({rzPlan}, {}, {{"Temat", "Targi"}});
    const QString booth = Event({rzTask}, plan, {{"Temat", "Stoisko"}});
    const QString leaflets = Event({rzTask}, plan, {{"Temat", "Ulotki"}});
    const QString others = Event({rzTask}, plan, {{"Temat", "Poufne"}});
    SqlWork->ExecSQL({"UPDATE crm_usr_links SET osoba = ? WHERE commisionGUID = ?", Colleague(), others});
    AddCommisionUserLink(plan, Colleague(), plPerformer);
    AddCommisionUserLink(plan, SqlWork->GetStringValue("SELECT MIN(GUID) FROM osoby WHERE kontrGUID <> ''"),
                         plPerformer); // of a customer
    TTestCard::With([&] { EditItemsOf(plan); },
                    [&](TEData &card) {
                        EXPECT_EQ(card.Shell()->GetDataSet()->RecordCount(), 2) << "nobody sees what is not his";
                        LookAt(card, {"1 Dane ogólne", "Postęp realizacji", "Koszty"});
                        Note(card, "za drogie");
                        card.Shell()->LocateKey(leaflets);
                        QApplication::processEvents(); // what is shown follows when the program is idle
                        Note(card, "tysiąc sztuk");
                        TurnToPage(card, "Lista zadań");
                        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
                        TTestUser::Type(card, "Hotel");
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(CommentOf(booth) + " " + CommentOf(leaflets), "za drogie tysiąc sztuk");
    // Whoever makes an event sees it.
    EXPECT_EQ(
        SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM crm_commisions C JOIN v_crm_visible v ON v.commisionGUID = "
                                  "C.GUID AND v.osobaGUID = ? WHERE C.ParentGUID = ? AND C.Temat = 'Hotel'",
                                  User->GetUserGUID(), plan}),
        1);
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(l.osoba) FROM crm_usr_links l JOIN crm_commisions C ON "
                                       "C.GUID = l.commisionGUID WHERE C.Temat = 'Hotel' AND l.poziom = ?",
                                       int(plPerformer)}),
              Colleague());
}

TEST_F(EventCards, StagesAreTypedAndDeletedInTheirTable)
{
    const QString contract = Event(ContractKind, {}, {{"Temat", "Hala"}});
    AddCommisionUserLink(contract, Colleague(), plResponsible);
    Event({rzStage}, contract, {{"Temat", "projekt"}});
    Event({rzStage}, contract, {{"Temat", "montaż"}});
    ExpectTold(Person, "projekt", "Tak");
    TTestCard::With([&] { EditItemsOf(contract, {rzStage}); },
                    [&](TEData &card) {
                        TGridList &table = *card.findChild<TCardTable *>()->GL();
                        table.setFocus();
                        card.Shell()->Locate("Temat", "projekt");
                        TTestUser::Key(card, Qt::Key_T, Qt::ControlModifier);
                        card.Shell()->Locate("Temat", "montaż");
                        TTestUser::Key(card, Qt::Key_Delete, Qt::ControlModifier);
                        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
                        TTestUser::Type(card, "odbiór");
                        TTestUser::Key(card, Qt::Key_Return);
                        table.FocusFieldColumn("Duration");
                        TTestUser::Type(card, "16");
                        TTestUser::Key(card, Qt::Key_Return);
                        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier); // and nothing more
                        TTestUser::TakePicture(card);
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(Temat, ' ', ROUND(Duration, 1) ORDER BY idn) FROM "
                                       "crm_commisions WHERE ParentGUID = ?",
                                       contract}),
              "montaż 0.5,odbiór 16.0");
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM crm_usr_links l JOIN crm_commisions C ON C.GUID = "
                                        "l.commisionGUID WHERE C.ParentGUID = ? AND C.Temat = 'odbiór' AND l.osoba = ? "
                                        "AND l.poziom = ?",
                                        contract, Colleague(), int(plResponsible)}),
              1)
        << "whoever answers for the whole sees its stages";
}

TEST_F(EventCards, ADayBeforeTheStartIsNoEnd)
{
    const QString visit = Event({rzVisit}, {}, {{"StartTime", At("2030-12-30 10:00")}, {"Duration", 2}});
    SqlWork->ExecSQL(
        {"UPDATE crm_usr_links SET Alert = 1, AlertAt = '2030-12-30 09:45' WHERE commisionGUID = ?", visit});
    TShlEComsPersist event;
    ASSERT_TRUE(event.OpenEvent(visit));
    event.EditIfNeeded();
    event["EndTime"]->SetValue(At("2030-12-29 12:00"));
    EXPECT_EQ(event["StartTime"]->AsDateTime(), At("2030-12-30 10:00")) << "the hour may follow";
    EXPECT_THROW(event.ApplyChanges(), EError);
    event["StartTime"]->SetValue(At("2030-12-29 08:00"));
    EXPECT_EQ(event["EndTime"]->AsDateTime(), At("2030-12-29 12:00")) << "as it was typed";
    EXPECT_EQ(event["Duration"]->AsInteger(), 4);
    event["StartTime"]->SetValue(At("2030-12-29 09:00"));
    EXPECT_EQ(event["EndTime"]->AsDateTime(), At("2030-12-29 13:00")) << "it is only moved";
    event["StartTime"]->SetValue(At("2030-12-29 08:00"));
    ASSERT_TRUE(event.ApplyChanges());
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT MAX(AlertAt) FROM crm_usr_links WHERE commisionGUID = ?", visit}),
              "2030-12-29 07:45:00")
        << "the reminder has moved along";
}

TEST_F(EventCards, AnHourBeforeTheStartIsTypedAnew)
{
    const QString meeting = Event({rzMeeting}, {}, {{"StartTime", At("2030-12-30 10:00")}, {"Duration", 2}});
    TShlEComsPersist event;
    ASSERT_TRUE(event.OpenEvent(meeting));
    TECommision window(event);
    TTestCard::With([&] { window.OpenRecord(event); },
                    [&](TEData &card) {
                        for (const Qt::Key save : {Qt::Key_S, Qt::Key_F9}) {
                            TTestCard::Enter(card, "EndTime:hh", "09:30");
                            TTestUser::Key(card, Qt::Key_Tab);
                            Person.Expect([](QDialog &told) {
                                EXPECT_TRUE(TTestUser::Sees(told, "wypada przed rozpoczęciem"));
                                TTestUser::Press(told, "OK");
                            });
                            TTestUser::Key(card, save, Qt::ControlModifier);
                            WaitForErrors();
                            TTestUser::Type(card, "13:45");
                        }
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(Saved(meeting, "EndTime").toDateTime(), At("2030-12-30 13:45"));
}

TEST_F(EventCards, AMeetingOfDaysLastsFromDayToDay)
{
    const QString fair = Event({rzMeeting}, {}, {{"StartTime", At("2030-12-30 10:00")}, {"Duration", 2}});
    TShlEComsPersist event;
    ASSERT_TRUE(event.OpenEvent(fair));
    TECommision window(event);
    TTestCard::With([&] { window.OpenRecord(event); },
                    [&](TEData &card) {
                        TTestCard::Enter(card, "Duration", "3 dni");
                        TTestCard::Save(card);
                    });
    EXPECT_EQ(Saved(fair, "EndTime").toDateTime(), At("2031-01-02 10:00"));
}

TEST_F(EventCards, WhoMayOnlyLookAddsNoTasksEither)
{
    const QString request = Event({rzRequest});
    Event({rzTask}, request);
    TTestServer::Instance().Administer(
        {"REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) VALUES (?, ?, 1)", User->GetUserGUID(), EventsRight});
    const auto back = qScopeGuard([] {
        TTestServer::Instance().Administer({"DELETE FROM uprawnienia WHERE osobaguid = ?", User->GetUserGUID()});
    });
    DVerolan->RefreshModel();
    Person.Expect([](QDialog &told) {
        EXPECT_TRUE(TTestUser::Sees(told, "możesz wyłącznie przeglądać"));
        TTestUser::Press(told, "OK");
    });
    TTestCard::With([&] { EditItemsOf(request); },
                    [](TEData &card) {
                        EXPECT_TRUE(!card.CanModify());
                        TTestUser::Key(card, Qt::Key_Escape);
                    });
}

TEST_F(EventCards, EveryRegisterOpensAnEventInTheCardOfItsKind)
{
    const QString task = Event({rzTask}), offer = Event(OfferKind);
    const auto cardOf = [](const QString &event) {
        QString card;
        TTestCard::With([&] { TPlaces::Place(siZgloszenia)->ModifyItem(event, omEdit); },
                        [&](TEData &window) {
                            card = window.metaObject()->className();
                            window.close();
                        });
        return card;
    };
    EXPECT_EQ(cardOf(task) + " " + cardOf(offer) + " " + cardOf(Event({rzRequest})), "TEZadania TEUmowy TECommision");
}

TEST_F(EventCards, ContractorsEventsAreThoseOneSees)
{
    const QString person = SqlWork->GetStringValue(
        "SELECT GUID FROM osoby WHERE kontrGUID = '{20000000-0000-4000-8000-000000000001}' LIMIT 1");
    const QString own = Event({rzLetter}, {}, {{"Temat", "Reklamacja bramy"}});
    const QString others = Event({rzLetter}, {}, {{"Temat", "Poufne"}});
    for (const QString &event : {own, others})
        AddCommisionUserLink(event, person, plClient);
    SqlWork->ExecSQL(
        {"UPDATE crm_usr_links SET osoba = ? WHERE commisionGUID = ? AND poziom = 0", Colleague(), others});
    TFRKontrahTasks events;
    events.SetKontrGUID("{20000000-0000-4000-8000-000000000001}");
    events.show();
    const TDataSet &rows = *events.findChild<TGridList *>()->DataSet();
    EXPECT_TRUE(rows.Lookup("GUID", own, "GUID").isValid());
    EXPECT_FALSE(rows.Lookup("GUID", others, "GUID").isValid());
}

/// He may look at contractors at most.
class EventsForGuests : public TTestMasterdata
{
protected:
    EventsForGuests() : TTestMasterdata("gosc") {}
};

TEST_F(EventsForGuests, ShowAndAllowNothingWithoutTheRight)
{
    const QString contractor = "{20000000-0000-4000-8000-000000000001}";
    const QString event =
        SqlWork->GetStringValue({"SELECT commisionGUID FROM crm_usr_links WHERE KontrGUID = ? AND poziom = ? LIMIT 1",
                                 contractor, int(plClient)});
    AddCommisionUserLink(event, User->GetUserGUID(), plInformed);
    TFRKontrahTasks events;
    events.SetKontrGUID(contractor);
    events.show();
    const TDataSet *const rows = events.findChild<TGridList *>()->DataSet();
    EXPECT_FALSE(rows && rows->Active());
    for (TActionCore *const command : events.findChildren<TActionCore *>(QString(), Qt::FindDirectChildrenOnly)) {
        command->Refresh();
        EXPECT_FALSE(command->isVisible() && command->isEnabled()) << command->text().toStdString();
    }
    Person.Expect([](QDialog &refusal) {
        EXPECT_TRUE(TTestUser::Sees(refusal, "Nie masz uprawnień"));
        refusal.accept();
    });
    EXPECT_FALSE(EditItemsOf(event));
}

TEST_F(EventCards, ACardCountsTheStagesThatItHasJustGot)
{
    const QString order = SqlWork->GetStringValue("SELECT MIN(GUID) FROM zmng N WHERE rodzaj = 27 AND NOT EXISTS "
                                                  "(SELECT 1 FROM crm_commisions WHERE GUID = N.GUID)");
    TShlEComsPersist event({rzPlan});
    event.NewEvent(order);
    ASSERT_TRUE(event.ApplyChanges());
    TECommision card(event);
    TTestCard::With([&] { card.OpenRecord(event); },
                    [&](TEData &) {
                        EXPECT_TRUE(TTestUser::Sees(card, "Brak zdarzeń podległych"));
                        for (QAction *const action : card.findChildren<QAction *>())
                            if (action->text() == "Etapy z pozycji zamówienia")
                                action->trigger();
                        EXPECT_TRUE(TTestUser::Sees(card, "Zdarzeń podległych: "));
                        card.close();
                    });
}

TEST_F(EventCards, StagesStandForThePositionsOfAnOrder)
{
    const QString order = SqlWork->GetStringValue("SELECT N.GUID FROM zmng N JOIN zmpo P ON P.idnNg = N.GUID AND "
                                                  "P.wersja = N.wersja AND P.zrealizowano = 0 WHERE "
                                                  "N.rodzaj = 27 AND N.GUID NOT IN (SELECT GUID FROM crm_commisions) "
                                                  "GROUP BY N.GUID ORDER BY COUNT(*) DESC LIMIT 1");
    TShlEComsPersist event({rzRequest});
    event.NewEvent(order);
    ASSERT_TRUE(event.ApplyChanges());
    const int count = CreateStagesFromOrder(order);
    EXPECT_GT(count, 1);
    EXPECT_EQ(CreateStagesFromOrder(order), count);
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM crm_commisions WHERE ParentGUID = ?", order}), count)
        << "each position has one";

    const QString stage =
        SqlWork->GetStringValue({"SELECT GUID FROM crm_commisions WHERE ParentGUID = ? LIMIT 1", order});
    TShlEComsPersist item;
    ASSERT_TRUE(item.OpenEvent(stage));
    item.EditIfNeeded();
    item["Opis"]->SetValue("Malować na budowie");
    item["EndTime"]->SetValue(At("2031-03-05 12:00"));
    ASSERT_TRUE(item.ApplyChanges());
    EXPECT_TRUE(SyncCRMItems(order, stage));
    EXPECT_EQ(
        SqlWork->GetStringValue({"SELECT CONCAT(uwagi, ' ', DATE(terminrealizacji)) FROM zmpo WHERE GUID = ?", stage}),
        "Malować na budowie 2031-03-05");
    // What the order has become since is no older than its stage.
    SqlWork->ExecSQL({"UPDATE zmpo SET WartnetWal = WartnetWal + 100, towrnazwa = 'Balustrada' WHERE GUID = ?", stage});
    const TSqlText worth{"SELECT WartnetWal FROM zmpo WHERE GUID = ?", stage};
    const TDecimal amount = SqlWork->GetFloatValue(worth);
    EXPECT_EQ(Saved(stage, "Temat"), "Balustrada");
    EXPECT_EQ(Amount(stage, "Kwota"), amount);
    EXPECT_EQ(Saved(stage, "Opis"), "Malować na budowie");
    EXPECT_TRUE(SyncCRMItems(order));
    EXPECT_EQ(SqlWork->GetFloatValue(worth), amount);
    EXPECT_THROW(SyncCRMItems(order, order), EError);

    // Another amount gives another price, with which the position goes on.
    ASSERT_TRUE(item.OpenEvent(stage));
    item.EditIfNeeded();
    item["Kwota"]->SetValue(
        QVariant::fromValue(SqlWork->GetFloatValue({"SELECT ilosc * 750 FROM zmpo WHERE GUID = ?", stage})));
    ASSERT_TRUE(item.ApplyChanges());
    EXPECT_TRUE(SyncCRMItems(order, stage));
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT CONCAT(ROUND(WartnetWal / ilosc), ' ', Rodzaj_Przeliczenia) FROM zmpo "
                                       "WHERE GUID = ?",
                                       stage}),
              "750 0");

    // What nobody orders any more isn't done either.
    SqlWork->ExecSQL({"DELETE FROM zmpo WHERE GUID = ?", stage});
    EXPECT_EQ(Saved(stage, "Status").toInt(), int(csRejected));
    EXPECT_EQ(Saved(stage, "no_participate_in_calc_parent").toInt(), 1) << "it says nothing of its whole";
    EXPECT_EQ(Logged(stage).right(13), "CHANGE_STATUS");
}

} // namespace
