#include <QtTest/QTest>

#include "TTestEvents.h"
#include "crm/links/FR_OsobyLink.h"
#include "framework/forms/TActionCore.h"
#include "framework/grids/TGridList.h"
#include "framework/props/Values.h"
#include "masterdata/search/FR_HR_Choice.h"
#include "support/TTestBooks.h"

namespace {

class EventPersons : public TTestEvents
{
protected:
    /// In the choice that will open: puts the person into the first drawer.
    void Choose(const QString &person)
    {
        Person.Expect([=](QDialog &choice) {
            choice.findChild<TFRHR_Choice *>()->ShowPerson(person);
            TTestUser::Press(choice, "Dodaj osobę");
            TTestUser::Press(choice, "OK");
        });
    }
    static QAction *Command(TFROsobyLink &frame, const QString &caption)
    {
        for (QAction *const action : frame.findChild<TGridList *>()->actions())
            if (action->text() == caption)
                return action;
        throw EError("no command " + caption);
    }
};

TEST_F(EventPersons, FramesOfTheLevelsEditTheEventsLinks)
{
    TShlEComsPersist visit({rzVisit});
    ASSERT_TRUE(visit.NewEvent());
    visit["Duration"]->SetValue(2);
    visit.Persons.AddPerson("ALL", plResponsible);
    QWidget card;
    auto *const responsible = new TFROsobyLink(visit.Persons, plResponsible);
    auto *const performers = new TFROsobyLink(visit.Persons, plPerformer);
    auto *const column = new QVBoxLayout(&card);
    column->addWidget(responsible);
    column->addWidget(performers);
    TTestUser::TurnTo(card);
    EXPECT_EQ(performers->title(), "Biorą udział");

    Choose(Colleague());
    performers->setFocus();
    TTestUser::Key(card, Qt::Key_Insert);
    EXPECT_EQ(visit.Persons.PersonsOf(plPerformer), QStringList{Colleague()});
    EXPECT_EQ(responsible->findChild<TGridList *>()->model()->rowCount(), 1);
    EXPECT_EQ(performers->findChild<TGridList *>()->model()->rowCount(), 1);
    TTestUser::TurnTo(card);
    TTestUser::TakePicture(card);

    Person.Expect([](QDialog &rates) {
        TTestUser::Type(rates, "60");
        TTestUser::Press(rates, "OK");
    });
    auto *const rates = static_cast<TActionCore *>(Command(*performers, "Stawki i wydajność"));
    rates->Refresh(); // a test is never idle
    ASSERT_TRUE(rates->isEnabled());
    rates->trigger();

    Person.Expect([](QDialog &rates) {
        EXPECT_EQ(rates.findChild<QLineEdit *>()->text(), "") << "a clerk does not read rates";
        TTestUser::Press(rates, "OK");
    });
    rates->trigger();

    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
    TTestUser::TurnTo(card);
    responsible->setFocus();
    TTestUser::Key(card, Qt::Key_Delete);
    ASSERT_TRUE(visit.ApplyChanges());
    EXPECT_EQ(visit.Persons.PersonsOf(plResponsible), QStringList());
    EXPECT_EQ(visit["koszt_wlasny"]->AsDecimal(), 120);
    ExpectBooksInOrder();
}

TEST_F(EventPersons, TheNextCommandIsForWhoWasAdded)
{
    TShlEComsPersist visit({rzVisit});
    ASSERT_TRUE(visit.NewEvent());
    TFROsobyLink performers(visit.Persons, plPerformer);
    TTestUser::TurnTo(performers);
    for (const QString &person : {Colleague(), Colleague("zcwik")}) {
        Choose(person);
        Command(performers, "Dodaj osobę")->trigger();
    }
    Person.Expect([](QDialog &question) { TTestUser::Press(question, "Tak"); });
    Command(performers, "&Usuń osobę")->trigger();
    EXPECT_EQ(visit.Persons.PersonsOf(plPerformer), QStringList{Colleague()});
}

TEST_F(EventPersons, EachPerformerCostsTheHoursThatHeHasNotedElseTheDuration)
{
    const QString visit = Event({rzVisit}, {}, {{"Duration", 4}});
    SqlWork->ExecSQL({"DELETE FROM crm_usr_links WHERE commisionGUID = ?", visit});
    const QList<std::tuple<QString, int, int>> performers{{Colleague("biuro"), 35, 2}, {Colleague("hpajak"), 32, 3}};
    for (const auto &[person, rate, hours] : performers)
        SqlWork->ExecSQL({"INSERT INTO crm_usr_links (commisionGUID, osoba, poziom, Stawka_h) VALUES (?, ?, ?, ?)",
                          visit, person, int(plPerformer), rate});
    EXPECT_EQ(GetPersonalCost(rzVisit, visit), 4 * (35 + 32));
    for (const auto &[cost, performer] :
         {std::pair(2 * 35 + 4 * 32, performers[0]), {2 * 35 + 3 * 32, performers[1]}}) {
        const auto &[person, rate, hours] = performer;
        SqlWork->ExecSQL(
            {"INSERT INTO crm_log (guid, commissionguid, osobaguid, zmiana_dotyczy, modify_date, Time_Sheet) VALUES "
             "(?, ?, ?, 'TIME_SHEET', NOW(), ?)",
             NewGUIDString(), visit, person, hours});
        EXPECT_EQ(GetPersonalCost(rzVisit, visit), cost);
        ASSERT_TRUE(RecalcWorkDuration(visit));
        EXPECT_EQ(GetPersonalCost(rzVisit, visit), cost) << "the hours of all together are nobody's";
    }

    // Who is taken out without having noted hours costs nothing any more.
    TShlEComsPersist event;
    ASSERT_TRUE(event.OpenEvent(visit));
    event.Persons.AddPerson(Colleague("zcwik"), plPerformer);
    event.Persons.EditIfNeeded();
    event.Persons["stawka_h"]->SetValue(10);
    ASSERT_TRUE(event.ApplyChanges());
    const TDecimal with = Amount(visit, "koszt_wlasny");
    EXPECT_EQ(with, 2 * 35 + 3 * 32 + 4 * 10);
    event.Persons.SetPersons(plPerformer, {std::get<0>(performers[0]), std::get<0>(performers[1])});
    ASSERT_TRUE(event.ApplyChanges());
    EXPECT_EQ(Amount(visit, "koszt_wlasny"), 2 * 35 + 3 * 32);
}

TEST_F(EventPersons, AllLevelsOfASavedEventAreChosenAtOnce)
{
    const QString event = Event({rzRequest});
    Choose(Colleague());
    ASSERT_TRUE(EditEventPersons(event, "Reklamacja"));
    EXPECT_EQ(Logged(event), "CREATE CHANGE_USERS");

    SqlWork->ExecSQL({"DELETE FROM crm_usr_links WHERE commisionGUID = ? AND poziom = 0", event});
    Person.Expect([](QDialog &refusal) {
        EXPECT_TRUE(TTestUser::Sees(refusal, "Nie masz uprawnień do tego rekordu."));
        refusal.accept();
    });
    EXPECT_FALSE(EditEventPersons(event));
}

} // namespace
