#include "../events/TTestEvents.h"
#include "crm/calendar/C_Terminy.h"
#include "crm/calendar/FR_DoubleCalendar.h"
#include "crm/events/C_CommisionQueries.h"
#include "crm/frames/FR_CRMSearch.h"
#include "crm/home/C_CRMHome.h"
#include "crm/home/C_LicznikiHR.h"
#include "support/TTestBooks.h"
#include "support/TTestCard.h"

namespace {

TEST(DoubleMonth, TheDayGoesFromSideToSide)
{
    const QDate march(2027, 3, 10);
    const auto after = [&](bool onLeft, const std::function<void(TDoubleMonth &)> &change) {
        TDoubleMonth shown{march, onLeft};
        change(shown);
        return shown.Date.toString("yyyy-MM-dd") + (shown.OnLeft ? " left of " : " right of ") +
               shown.LeftMonth().toString("MM");
    };
    EXPECT_EQ(after(true, [](TDoubleMonth &m) { m.Step(1); }), "2027-04-10 right of 03");
    EXPECT_EQ(after(false, [](TDoubleMonth &m) { m.Step(-1); }), "2027-02-10 left of 02");
    EXPECT_EQ(after(true, [](TDoubleMonth &m) { m.Step(-1); }), "2027-02-10 right of 01");
    EXPECT_EQ(after(true, [](TDoubleMonth &m) { m.ChooseMonth(4); }), "2027-04-10 right of 03");
    EXPECT_EQ(after(false, [](TDoubleMonth &m) { m.ChooseMonth(2); }), "2027-02-10 left of 02");
    EXPECT_EQ(after(false, [](TDoubleMonth &m) { m.ChooseMonth(9); }), "2027-09-10 right of 08");
    EXPECT_EQ(after(true, [](TDoubleMonth &m) { m.ChooseYear(2030); }), "2030-03-10 left of 03");
}

class CRMHome : public TTestEvents
{
protected:
    void TearDown() override { ExpectBooksInOrder(); }

    static QString Topics(const TClientDataSetBrowseShell &list)
    {
        QStringList topics;
        const TDataSet &rows = *list.GetDataSet();
        for (int row = 0; row < rows.RecordCount(); ++row)
            topics += rows.ValueAt(row, rows["Temat"]).toString();
        return topics.join(", ");
    }
    /// From one hour to another, counted from now.
    static QString Task(const char *topic, int from, int to, int deadline, int priority = 4)
    {
        const QDateTime now = QDateTime::currentDateTime();
        return Event({rzTask}, {},
                     {{"Temat", topic},
                      {"StartTime", now.addSecs(from * 3600)},
                      {"Duration", to - from},
                      {"DeadLine", now.addSecs(deadline * 3600)},
                      {"Priorytet", priority}});
    }
};

TEST_F(CRMHome, ATaskThatCameBackFromTheCheckIsThereAgain)
{
    const QString task = Task("poprawić", -1, 1, 100);
    TShellTaskToday tasks;
    const auto isThere = [&] {
        tasks.Reopen();
        return tasks.LocateKey(task);
    };
    EXPECT_TRUE(isThere());
    SetCommisionStatus(task, csToCheck);
    EXPECT_FALSE(isThere());
    SetCommisionStatus(task, csInProgress);
    EXPECT_TRUE(isThere());
}

TEST_F(CRMHome, TasksOfTodayAndWhatIsLate)
{
    SqlWork->ExecSQL(
        "DELETE FROM crm_usr_links WHERE commisionGUID IN (SELECT GUID FROM crm_commisions WHERE Rodzaj = 8)");
    Task("dzisiaj", -1, 1, 100);
    Task("pilne", 0, 1, 100, 1);
    Task("spóźnione", -100, -90, -50);
    Task("za tydzień", 160, 170, 300);
    SetCommisionStatus(Task("zrobione", -1, 1, 100), csDone);
    // A colleague's is seen by him alone.
    const QString his = Task("kolegi", -1, 1, 100);
    SqlWork->ExecSQL({"UPDATE crm_usr_links SET osoba = ? WHERE commisionGUID = ?", Colleague(), his});

    TShellTaskToday tasks;
    tasks.Reopen();
    EXPECT_EQ(Topics(tasks), "dzisiaj, pilne");
    tasks.SetView(tvTodayByPriority);
    EXPECT_EQ(Topics(tasks), "pilne, dzisiaj");
    tasks.SetView(tvOverdueByTime);
    EXPECT_EQ(Topics(tasks), "spóźnione");
    EXPECT_TRUE(tasks["TerminAlert"]->AsString().startsWith("Ostateczny termin minął: "));
}

TEST_F(CRMHome, ATermStandsOnEachOfItsDays)
{
    const QDate monday(2031, 3, 10);
    const auto term = [](const char *topic, const QDateTime &start, int hours) {
        TShlEComsPersist event({rzMeeting});
        event.NewEvent();
        event["Temat"]->SetValue(topic);
        event["Duration"]->SetValue(hours);
        event["StartTime"]->SetValue(start);
        event.Persons.AddPerson(User->GetUserGUID(), plPerformer);
        EXPECT_TRUE(event.ApplyChanges());
    };
    term("targi", monday.startOfDay(), 48);
    term("narada", {monday, QTime(9, 0)}, 1);
    TShellTerminy terms;
    const auto on = [&](QDate day) {
        terms.From = terms.To = day;
        terms.Reopen();
        return Topics(terms);
    };
    EXPECT_EQ(on(monday), "targi, narada");
    EXPECT_EQ(terms["Godziny"]->AsString(), "cały dzień");
    EXPECT_EQ(on(monday.addDays(1)), "targi");
    EXPECT_EQ(on(monday.addDays(2)), "");
    EXPECT_EQ(CountTerms(monday, monday.addDays(30)), (QHash<QDate, int>{{monday, 2}, {monday.addDays(1), 1}}));

    const QDate next = monday.addDays(7); // three days from seven to seven
    term("urlop", {next, QTime(7, 0)}, 72);
    EXPECT_EQ(on(next.addDays(2)), "urlop");
    EXPECT_EQ(on(next.addDays(3)), "");
    EXPECT_EQ(CountTerms(next, next.addDays(6)),
              (QHash<QDate, int>{{next, 1}, {next.addDays(1), 1}, {next.addDays(2), 1}}));
}

TEST_F(CRMHome, SearchFindsWordsAndNumbers)
{
    const QString gate = Event({rzRequest}, {}, {{"Temat", "Brama przesuwna"}, {"Opis", "dla Halmetu"}});
    Event({rzNote}, {}, {{"Temat", "Brama garażowa"}});
    AddLogEntry(gate, {.Action = "ADD_COMMENT", .After = "Pęknięty zawias"});
    const auto found = [](const QString &phrase) {
        TShlCRMSearch events;
        events.Phrase = phrase;
        events.Reopen();
        return Topics(events);
    };
    EXPECT_EQ(found("brama halmetu"), "Brama przesuwna");
    EXPECT_EQ(found("pęknięty zawias"), "Brama przesuwna");
    EXPECT_EQ(found("przesuwna|garażowa").count("Brama"), 2);
    EXPECT_EQ(found("IDN = " + Saved(gate, "idn").toString()), "Brama przesuwna");
    EXPECT_EQ(found("id=brama"), "") << "no number, so it is looked for as it stands";
}

TEST_F(CRMHome, EnterOpensWhatWasFound)
{
    Event({rzRequest}, {}, {{"Temat", "Brama roletowa"}});
    TFRCRMSearch search("Powrót");
    TTestUser::TurnTo(search);
    search.setFocus();
    TTestUser::Type(search, "roletowa");
    TTestUser::Key(search, Qt::Key_Return);
    QString opened;
    TTestCard::With([&] { TTestUser::Key(search, Qt::Key_Return); },
                    [&](TEData &card) {
                        opened = card.windowTitle();
                        card.close();
                    });
    EXPECT_TRUE(opened.contains("Brama roletowa")) << opened.toStdString();
}

TEST_F(CRMHome, CountersLeaveOutWhatTheUserDoesNotSee)
{
    const auto counted = [](const QString &group) {
        TShellLicznikiHR counters;
        counters.Group = group;
        counters.Reopen();
        int changes = 0;
        for (; !counters.Eof(); counters.Next())
            changes += counters["zmian_razem"]->AsInteger();
        return changes;
    };
    const QString me = User->GetUserGUID();
    const int before = counted(me);
    const QString event = Event({rzTask});
    const int with = counted(me);
    EXPECT_GT(with, before);
    EXPECT_GE(counted(TShellOsobyTree::Root), with);
    SqlWork->ExecSQL({"UPDATE crm_usr_links SET osoba = ? WHERE commisionGUID = ?", Colleague(), event});
    EXPECT_EQ(counted(me), before);
}

} // namespace
