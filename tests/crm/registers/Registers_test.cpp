#include "../events/TTestEvents.h"
#include "crm/calendar/FR_PimNotes.h"
#include "crm/contracts/C_EKontraktyZlecenia.h"
#include "crm/eventtemplates/C_SzablonyCRM.h"
#include "crm/eventtemplates/E_SzablonyCRM.h"
#include "crm/frames/E_CRMSearch.h"
#include "crm/frames/FR_CrmDetal.h"
#include "crm/model/C_EventCommands.h"
#include "crm/registers/F_DBCUmowy.h"
#include "framework/data/IDBPlacesPersistant.h"
#include "framework/filters/TFilterConteners.h"
#include "framework/grids/TGridList.h"
#include "masterdata/calendar/C_Kalendarz.h"
#include "platform/forms/TPlannerView.h"
#include "shell/places/AppCenter.h"
#include "shell/places/SysIds.h"
#include "support/TTestBooks.h"
#include "support/TTestKeys.h"
#include "support/TTestMain.h"
#include "support/TTestMenu.h"

namespace {

class TEventRegisters : public TTestEvents
{
protected:
    void TearDown() override { ExpectBooksInOrder(); }

    static QString Named(TKindKey kind, const QString &topic, const QString &parent = {}, int level = plCreator)
    {
        const QString event = Event(kind, parent, {{"Temat", topic}});
        if (level != plCreator)
            AddCommisionUserLink(event, User->GetUserGUID(), level);
        return event;
    }
    static void GiveAway(const QString &event)
    {
        SqlWork->ExecSQL({"UPDATE crm_usr_links SET osoba = ? WHERE commisionGUID = ?", Colleague(), event});
    }
    static QTabBar &Drawers(QWidget &main) { return *main.findChild<QTabBar *>("Drawers"); }
};

TEST_F(TEventRegisters, AClerkFindsHerTasksAndFinishesOne)
{
    const QString mine = Named({rzTask}, "moje", {}, plPerformer), given = Named({rzTask}, "zlecone");
    TTestMain main(AppCenter->Find(siZadania)->NewWindow());
    TClientDataSetBrowseShell &tasks = TPlaces::Shell(siZadania);
    EXPECT_SOON(tasks.IsActive());
    EXPECT_EQ(DoubleKeys(main).join(' '), "");
    EXPECT_FALSE(tasks.LocateKey(given));
    ASSERT_TRUE(tasks.LocateKey(mine));

    Person.Expect([](QDialog &wizard) {
        TTestUser::Type(wizard, "Gotowe");
        for (int page = 0; page < 3; ++page)
            TTestUser::Key(wizard, Qt::Key_F10, Qt::ControlModifier);
    });
    TTestUser::TurnTo(main);
    TTestUser::Key(main, Qt::Key_F10, Qt::AltModifier);
    EXPECT_EQ(Saved(mine, "Status"), int(csDone));
    EXPECT_EQ(tasks["Status"]->AsInteger(), int(csDone));

    Drawers(main).setFocus();
    TTestUser::Key(main, Qt::Key_Right);
    Drawers(main).setFocus();
    TTestUser::Key(main, Qt::Key_Right);
    EXPECT_TRUE(tasks.LocateKey(given));
    TTestUser::TakePicture(main);
}

/// Whose wizard makes them: the first one's card is open by then.
TEST_F(TEventRegisters, TheNextTaskIsNoneOfTheFieldsOfTheLast)
{
    TTestMain main(AppCenter->Find(siZadania)->NewWindow());
    EXPECT_SOON(TPlaces::Shell(siZadania).IsActive());
    const auto begin = [this](QWidget &window, const char *topic) {
        Person.Expect([this, topic](QDialog &wizard) {
            TTestUser::Type(wizard, topic);
            Person.Expect([](QDialog &persons) { TTestUser::Press(persons, "OK"); });
            TTestUser::Press(wizard, "Następny >");
            TTestUser::Press(wizard, "Zapisz");
        });
        TTestUser::TurnTo(window);
        TTestUser::Key(window, Qt::Key_N, Qt::ControlModifier);
    };
    int cards = 0;
    QTimer hands;
    hands.callOnTimeout([&] {
        if (auto *const card = qobject_cast<TEData *>(QApplication::activeModalWidget()))
            ++cards == 1 ? begin(*card, "Projekt") : TTestUser::Key(*card, Qt::Key_Escape);
    });
    hands.start(20);
    begin(main, "Pomiar");
    hands.stop();
    EXPECT_EQ(cards, 2);
    const QString last = SqlWork->GetStringValue("SELECT GUID FROM crm_commisions ORDER BY idn DESC LIMIT 1");
    EXPECT_EQ(Saved(last, "Temat"), "Projekt");

    TTestCard::With([&] { OpenEvent(last); }, // from no list that could begin one
                    [](TEData &card) {
                        TTestUser::Key(card, Qt::Key_N, Qt::ControlModifier);
                        TTestUser::Type(card, "Wycena");
                        EXPECT_FALSE(card.HasChanges());
                        TTestUser::Key(card, Qt::Key_Escape);
                    });
}

TEST_F(TEventRegisters, AStatusIsGivenToTheTickedEventsAndNotToTheCurrentOne)
{
    QStringList events;
    for (const char *const topic : {"pierwsze", "drugie", "trzecie"})
        events += Named({rzTask}, topic, {}, plPerformer);
    TTestMain main(AppCenter->Find(siZadania)->NewWindow());
    TClientDataSetBrowseShell &tasks = TPlaces::Shell(siZadania);
    EXPECT_SOON(tasks.IsActive());
    TTestUser::TurnTo(main);
    for (const QString &event : events) {
        ASSERT_TRUE(tasks.LocateKey(event));
        if (event != events.last())
            TTestUser::Key(main, Qt::Key_T, Qt::ControlModifier);
    }
    Person.Expect([](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, "Liczba zdarzeń: 2.") && TTestUser::Sees(question, "pierwsze") &&
                    !TTestUser::Sees(question, "trzecie"));
        TTestUser::Press(question, "Tak");
    });
    TTestUser::Key(main, Qt::Key_F10, Qt::AltModifier);
    for (const QString &event : events)
        EXPECT_EQ(Saved(event, "Status"), int(event == events.last() ? csReported : csDone));
}

TEST_F(TEventRegisters, OnlyItsPeopleOpenAnEventOrSeeItBelowAnother)
{
    const QString plan = Named({rzPlan}, "plan"), seen = Named({rzTask}, "widoczne", plan),
                  hidden = Named({rzTask}, "ukryte", plan);
    GiveAway(hidden);
    TFRCrmDetal below("Test", SubordinateKinds);
    below.show();
    below.SetMasterKey(plan, false);
    ASSERT_EQ(below.Rows().GetDataSet()->RecordCount(), 1);
    EXPECT_EQ(below.Rows()["GUID"]->AsString(), seen);

    Person.Expect([](QDialog &refusal) {
        EXPECT_TRUE(TTestUser::Sees(refusal, "Nie masz uprawnień do tego rekordu."));
        refusal.accept();
    });
    EXPECT_FALSE(TPlaces::Place(siZadania)->ModifyItem(hidden, omEdit));
}

TEST_F(TEventRegisters, TickedAgreementsGetAStatusUnlessTheUserThinksBetter)
{
    const QString first = Named({rzAgreement}, "pierwsza", {}, plPerformer),
                  second = Named({rzAgreement}, "druga", {}, plPerformer),
                  third = Named({rzAgreement}, "trzecia", {}, plPerformer);
    TTestMain main(AppCenter->Find(siUmowy)->NewWindow());
    TClientDataSetBrowseShell &list = TPlaces::Shell(siUmowy);
    EXPECT_SOON(list.IsActive());
    for (const QString &event : {first, second}) {
        ASSERT_TRUE(list.LocateKey(event));
        list.CheckCurrent();
    }
    Person.Expect([](QDialog &statuses) { statuses.reject(); });
    ChooseFromDataMenu(main, {"Status...", "Zmień status dla zaznaczonych..."});
    EXPECT_EQ(Saved(first, "Status"), int(csReported));

    Person.Expect([](QDialog &statuses) {
        TTestUser::Key(statuses, Qt::Key_Down);
        TTestUser::Press(statuses, "OK");
    });
    ChooseFromDataMenu(main, {"Status...", "Zmień status dla zaznaczonych..."});
    EXPECT_EQ(Saved(first, "Status"), int(csInProgress));
    EXPECT_EQ(Saved(second, "Status"), int(csInProgress));
    EXPECT_EQ(Saved(third, "Status"), int(csReported));

    const QString order = CreateCostOrder({.Code = "Z", .Subject = "z zadaniem"});
    Event({rzTask}, order);
    list.Reopen();
    ASSERT_TRUE(list.LocateKey(order));
    list.CheckCurrent();
    Person.Expect([](QDialog &statuses) {
        for (int down = 0; down < 2; ++down)
            TTestUser::Key(statuses, Qt::Key_Down);
        TTestUser::Press(statuses, "OK");
    });
    Person.Expect([](QDialog &refusal) {
        EXPECT_TRUE(TTestUser::Sees(refusal, "Nie zmieniono statusu:") && TTestUser::Sees(refusal, "z zadaniem") &&
                    !TTestUser::Sees(refusal, "pierwsza"));
        TTestUser::Press(refusal, "OK");
    });
    ChooseFromDataMenu(main, {"Status...", "Zmień status dla zaznaczonych..."});
    EXPECT_EQ(Saved(first, "Status"), int(csDone));
    EXPECT_EQ(Saved(order, "Status"), int(csReported));
}

TEST_F(TEventRegisters, WhoGoesToAnEventFindsItInWhateverDrawer)
{
    const QString given = Named({rzTask}, "zlecone", {}, plResponsible);
    TTestMain main(AppCenter->Find(siZadania)->NewWindow());
    EXPECT_SOON(TPlaces::Shell(siZadania).IsActive());
    EXPECT_TRUE(GoToCommision(given));
    EXPECT_EQ(TPlaces::Shell(siZadania).KeyValue(), given);
    EXPECT_EQ(Drawers(main).currentIndex(), 2);
}

TEST_F(TEventRegisters, TheCalendarTurnsToTheTermThatSomebodyGoesTo)
{
    const QString term = Event({rzTerm}, {}, {{"Temat", "Odbiór hali"}, {"StartTime", At("2031-03-12 09:00")}});
    AddCommisionUserLink(term, User->GetUserGUID(), plPerformer);
    SqlWork->ExecSQL({"UPDATE crm_usr_links SET w_terminarzu = 1 WHERE commisionGUID = ?", term});
    TTestMain main(AppCenter->Find(siTerminarz)->NewWindow());
    EXPECT_SOON(TPlaces::Shell(siTerminarz).IsActive());
    const auto &calendar = *main.findChild<TFRPimNotes *>();
    ASSERT_TRUE(calendar.isVisible());
    EXPECT_EQ(calendar.CurrentEvent(), "");
    EXPECT_TRUE(GoToCommision(term));
    EXPECT_EQ(calendar.CurrentEvent(), term);
    TTestUser::TakePicture(main);

    const QDate day(2031, 3, 13);
    EXPECT_TRUE(SysKalendarz->IsWorkingDay(day));
    SqlWork->ExecSQL({"INSERT INTO kalendarz (data, roboczy) VALUES (?, 0)", day}); // as a colleague does
    TTestUser::Key(main, Qt::Key_F5);
    EXPECT_FALSE(SysKalendarz->IsWorkingDay(day));
}

TEST_F(TEventRegisters, MeetingsAreAlsoMadeFromTheListOfTerms)
{
    TTestMain main(AppCenter->Find(siTerminarz)->NewWindow());
    EXPECT_SOON(TPlaces::Shell(siTerminarz).IsActive());
    int kinds = 0;
    Person.Expect([&](QDialog &wizard) {
        if (const auto *const list = qobject_cast<TGridList *>(wizard.focusWidget()))
            kinds = list->DataSet()->RecordCount();
        wizard.reject();
    });
    TPlaces::Place(siTerminarz)->ModifyItem({}, omNew);
    EXPECT_EQ(kinds, 4);
}

TEST_F(TEventRegisters, TheCalendarShowsWhatTheFilterLeaves)
{
    for (const char *const topic : {"Odbiór hali", "Pomiar"})
        AddCommisionUserLink(Event({rzTerm}, {}, {{"Temat", topic}, {"StartTime", At("2031-04-16 09:00")}}),
                             User->GetUserGUID(), plPerformer);
    TTestMain main(AppCenter->Find(siTerminarz)->NewWindow());
    TPersistentDataSetBrowseShell &list = TPlaces::Shell(siTerminarz);
    EXPECT_SOON(list.IsActive());
    auto &calendar = *main.findChild<TFRPimNotes *>();
    calendar.GoToEvent({}, QDate(2031, 4, 16));
    const auto &shown = calendar.Planner()->Sheet().Events;
    EXPECT_EQ(shown.size(), 2);
    list.GetFilters()->Filters.SetEqualFilter("temat", "Pomiar");
    list.Reopen();
    ASSERT_EQ(shown.size(), 1);
    EXPECT_EQ(shown.front().Title, "Pomiar");
    TTestUser::TakePicture(main);
}

TEST_F(TEventRegisters, ATermOfSeveralPeopleIsMovedForAllAndLeftByOne)
{
    const QString meeting = Event(
        {rzMeeting}, {},
        {{"StartTime", At("2031-03-12 09:00")}, {"Duration", 1}, {"DeadLine", At("2031-03-12 23:59").addSecs(59)}});
    AddCommisionUserLink(meeting, "ALL", plPerformer);
    TTestMain main(AppCenter->Find(siTerminarz)->NewWindow());
    auto &calendar = *main.findChild<TFRPimNotes *>();
    calendar.GoToEvent(meeting, QDate(2031, 3, 12));
    EXPECT_EQ(calendar.CurrentEvent(), meeting);

    const TPlannerSpan later{At("2031-03-14 09:00"), At("2031-03-14 10:00")};
    for (const auto &[answer, day] : {std::pair("Nie", 12), {"Tak", 14}}) {
        Person.Expect([answer = answer](QDialog &question) { TTestUser::Press(question, answer); });
        calendar.Planner()->OnChange(meeting, later);
        EXPECT_EQ(Saved(meeting, "DAY(StartTime)"), day);
        EXPECT_EQ(Saved(meeting, "DAY(DeadLine)"), day) << "nobody had typed it";
    }
    SqlWork->ExecSQL({"UPDATE crm_commisions SET StartTime = StartTime + INTERVAL 30 MINUTE, AGG_StartTime = StartTime "
                      "WHERE GUID = ?",
                      meeting});
    Person.Expect([](QDialog &told) { TTestUser::Press(told, "OK"); });
    calendar.Planner()->OnChange(meeting, later);
    EXPECT_EQ(Saved(meeting, "MINUTE(StartTime)"), 30) << "a colleague's";

    SqlWork->ExecSQL({"UPDATE crm_commisions SET DeadLine = EndTime + INTERVAL 2 DAY WHERE GUID = ?", meeting});
    calendar.GoToEvent(meeting, QDate(2031, 3, 14));
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
    Person.Expect([](QDialog &question) {
        EXPECT_TRUE(TTestUser::Sees(question, "późniejsza niż deadline"));
        TTestUser::Press(question, "Nie");
    });
    calendar.Planner()->OnChange(meeting, {At("2031-03-20 09:00"), At("2031-03-20 10:00")});
    EXPECT_EQ(Saved(meeting, "DAY(StartTime)"), 14);

    Person.Expect([](QDialog &ways) { TTestUser::Press(ways, "OK"); });
    TTestUser::TurnTo(main);
    TTestUser::Key(main, Qt::Key_D, Qt::ControlModifier);
    TShellTerminy terms;
    terms.From = terms.To = QDate(2031, 3, 14);
    terms.Reopen();
    EXPECT_FALSE(terms.LocateKey(meeting));
    EXPECT_EQ(Saved(meeting, "Status"), int(csReported)) << "the others meet";
}

TEST_F(TEventRegisters, SearchLooksIntoWhatPeopleRead)
{
    const QString event = Named({rzTask}, "Odprawa");
    SetCommisionStatus(event, csInProgress);
    AddLogEntry(event, {"ADD_COMMENT", {}, "Zadzwonić do huty"});
    TShlCRMSearch search;
    for (const auto &[phrase, found] :
         {std::pair("huty odprawa", false), {"huty", true}, {"1045", false}, {"pard", false}}) {
        search.Phrase = phrase;
        search.Reopen();
        EXPECT_EQ(search.LocateKey(event), found) << phrase;
    }
}

TEST_F(TEventRegisters, SearchFindsWordsAndGivesWhatIsTicked)
{
    const QString found = Named({rzRequest}, "Pęknięta szyba w kabinie");
    QStringList events{"{before}"};
    Person.Expect([](QDialog &search) {
        TTestUser::Type(search, "szyba");
        TTestUser::Key(search, Qt::Key_Return);
        TTestUser::TakePicture(search);
        EXPECT_TRUE(TTestUser::Sees(search, "znaleziono pozycji: 1"));
        Named({rzTask}, "Zamówić szybę, szyba 4 mm");
        EXPECT_SOON(TTestUser::Sees(search, "znaleziono pozycji: 2"));
        TTestUser::Key(search, Qt::Key_T, Qt::ControlModifier);
        TTestUser::Key(search, Qt::Key_U, Qt::ControlModifier | Qt::ShiftModifier);
        EXPECT_TRUE(TTestUser::Sees(search, "Edytuj pozostałe filtry")) << "a key of this window, not of its list";
        TTestUser::TakePicture(search);
        TTestUser::Press(search, "OK");
    });
    EXPECT_TRUE(ExecuteCRMSearchDialog(events));
    EXPECT_EQ(events.join(' '), "{before} " + found);
}

TEST_F(TEventRegisters, ATemplateIsNoEventAndGoesWithItsPersons)
{
    Named({rzConclusion}, "Ustalenia z narady");
    const QString made = CreateTemplateOfKind({rzConclusion});
    ASSERT_TRUE(IsCommisionTemplate(made));
    TShellSzablonyCRM templates(TKindKey{rzConclusion});
    EXPECT_TRUE(templates.LocateKey(made));
    EXPECT_FALSE(CheckCommisionAccess("{none}"));

    Person.Expect([](QDialog &wizard) {
        TTestUser::Key(wizard, Qt::Key_Home);
        for (int kind = 0; kind < rzConclusion; ++kind)
            TTestUser::Key(wizard, Qt::Key_Down);
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Type(wizard, "Wzór ustaleń");
        TTestUser::TakePicture(wizard);
        TTestUser::Press(wizard, "Zapisz");
    });
    ShowTemplates();
    EXPECT_EQ(Saved(made, "Temat"), "Wzór ustaleń");

    DeleteTemplate(made);
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM crm_usr_links WHERE commisionGUID = ?", made}), 0);
    const QString event = Named({rzConclusion}, "zwykłe");
    DeleteTemplate(event);
    EXPECT_EQ(Saved(event, "Temat"), "zwykłe");
    EXPECT_EQ(CreateTemplateOfKind({rzTerm, 7}), "");
}

} // namespace
