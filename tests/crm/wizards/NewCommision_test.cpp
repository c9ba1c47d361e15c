#include "../contracts/TTestContracts.h"
#include "crm/events/C_ETasks.h"
#include "crm/frames/C_ChoiceLinkComms.h"
#include "crm/frames/E_ChoiceLinkComms.h"
#include "crm/frames/FR_StartEndDuration.h"
#include "crm/wizards/C_PlanElements.h"
#include "crm/wizards/C_WizardLists.h"
#include "crm/wizards/E_NewCommisionsWizard.h"
#include "crm/wizards/E_StatusCommisionsWizard.h"
#include "masterdata/search/FR_HR_Choice.h"
#include "support/TTestScreen.h"

namespace {

class TNewCommision : public TTestContracts
{
protected:
    static void Next(QDialog &wizard, const char *expected)
    {
        TTestUser::TurnTo(wizard);
        TTestUser::Key(wizard, Qt::Key_Return);
        EXPECT_TRUE(TTestUser::Sees(wizard, expected)) << expected;
        EXPECT_EQ(TooLargeForSmallScreens(wizard).join('\n'), "");
        TTestUser::TakePicture(wizard);
    }
    /// From the page of its data, with the persons proposed.
    void Save(QDialog &wizard)
    {
        Person.Expect([](QDialog &persons) { TTestUser::Press(persons, "OK"); });
        TTestUser::Press(wizard, "Następny >");
        TTestUser::TurnTo(wizard);
        TTestUser::TakePicture(wizard);
        TTestUser::Key(wizard, Qt::Key_Return);
    }
    static QString PartsOf(const QString &key)
    {
        return SqlWork->GetStringValue(
            {"SELECT GROUP_CONCAT(L.Nr, ':', C.Rodzaj, ':', C.Temat ORDER BY L.Nr SEPARATOR '|') FROM crm_commisions C "
             "JOIN crm_commision_link L ON L.Link_From = C.GUID AND L.Link_To = C.ParentGUID WHERE C.ParentGUID = ?",
             key});
    }
};

/// The first one of all: later on the last one chosen is proposed.
TEST_F(TNewCommision, AMeetingIsWithNobodyUnlessSomebodyWasChosen)
{
    Person.Expect([&](QDialog &wizard) {
        TTestUser::Type(wizard, "Pomiar");
        Save(wizard);
    });
    ExecuteNewCommisionsWizard({.Kind = rzTask, .AllowedKinds = {rzTask}, .KontrGUID = Wielbud}); // in his folder
    const QString kompol = SqlWork->GetStringValue("SELECT GUID FROM kontrah WHERE Symbol = 'KOMPOL'");
    for (const auto &[client, expected] : {std::pair("", QString()), {"wielbud", Wielbud}, {"kompol", kompol}}) {
        Person.Expect([&](QDialog &wizard) {
            TTestUser::TurnTo(wizard);
            TTestUser::Type(wizard, client);
            Next(wizard, "Trwa przez");
            TTestUser::Type(wizard, "Odbiór");
            Save(wizard);
        });
        const QString key = ExecuteNewCommisionsWizard({.Kind = rzMeeting, .AllowedKinds = {rzMeeting}});
        EXPECT_EQ(GetCommisionContractor(key), expected);
    }
}

TEST_F(TNewCommision, WorkingTimeIsAskedForItsHours)
{
    Person.Expect([this](QDialog &wizard) {
        for (const char *const typed : {"Praca zdalna", "05.01.2027", "7:00", "8"}) {
            TTestUser::Type(wizard, typed);
            TTestUser::Key(wizard, Qt::Key_Return);
        }
        Save(wizard);
    });
    const QString key = ExecuteNewCommisionsWizard({.Kind = rzWorkTime,
                                                    .AllowedKinds = {rzWorkTime},
                                                    .StartTime = At("2027-01-04 13:00"),
                                                    .EndTime = At("2027-01-04 13:30")});
    EXPECT_EQ(Saved(key, "StartTime"), At("2027-01-05 07:00"));
    EXPECT_EQ(Saved(key, "EndTime"), At("2027-01-05 15:00"));
}

TEST_F(TNewCommision, WhoeverWritesInsteadOfChoosingATemplateWritesTheTask)
{
    const QString pattern =
        CopyCommisionAsTemplate(Event({rzTask}, {}, {{"Temat", "Zamówić gazy"}, {"Opis", "Argon"}}));
    for (const bool chooses : {false, true}) {
        Person.Expect([&](QDialog &wizard) {
            TTestUser::TurnTo(wizard);
            if (chooses) {
                TTestUser::Key(wizard, Qt::Key_Down);
                TTestUser::Key(wizard, Qt::Key_Return);
            } else {
                TTestUser::Type(wizard, "Zamówić gazy");
            }
            Save(wizard);
        });
        const QString key = ExecuteNewCommisionsWizard({.Kind = rzTask, .AllowedKinds = {rzTask}});
        EXPECT_EQ(Saved(key, "CONCAT(Temat, ' ', Opis)"), chooses ? "Zamówić gazy Argon" : "Zamówić gazy .");
    }
    SqlWork->ExecSQL({"UPDATE crm_commisions SET template_osoba = 'nobody' WHERE GUID = ?", pattern}); // as it was
}

TEST_F(TNewCommision, WhatNobodyElseCarriesOutStandsInTheCalendarOfWhoeverArrangesIt)
{
    for (const auto &[kind, level, isHis] : {std::tuple(rzMeeting, int(plClient), true),
                                             {rzMeeting, int(plPerformer), false},
                                             {rzVisit, int(plResponsible), false},
                                             {rzTask, int(plClient), false}}) {
        TShlENewCommision event({});
        event.SetKind({kind});
        event.AddDefaultPersons();
        event.Persons.AddPerson(Colleague(), level);
        ASSERT_TRUE(event.Save());
        EXPECT_EQ(event.Persons.IsInOwnCalendar(), isHis) << kind << ' ' << level;
    }
}

TEST_F(TNewCommision, WhoeverIsResponsibleForATaskCarriesItOutWhereNobodyElseDoes)
{
    for (const auto &[kind, performers] : {std::pair(rzTask, 1), {rzRequest, 0}}) {
        TShlENewCommision event({});
        event.SetKind({kind});
        event.Elements = {{"Zmierzyć", "."}};
        event.AddDefaultPersons();
        event.Persons.AddPerson(Colleague(), plResponsible);
        ASSERT_TRUE(event.Save());
        EXPECT_EQ(event.Persons.PersonsOf(plPerformer).size(), performers);
        EXPECT_EQ(SqlWork->GetStringValue({"SELECT osoba FROM crm_usr_links JOIN crm_commisions C "
                                           "ON C.GUID = commisionGUID WHERE C.ParentGUID = ? AND poziom = ?",
                                           event.GetKeyValue(), int(plPerformer)}),
                  Colleague());
    }
}

TEST_F(TNewCommision, ARequestIsDividedIntoNumberedTasks)
{
    Person.Expect([&](QDialog &wizard) {
        Next(wizard, "Nie kreuj podzadań");
        TTestUser::Key(wizard, Qt::Key_Space);
        TTestUser::Key(wizard, Qt::Key_Tab);
        TTestUser::Type(wizard, "zmierzyć; wyciąć;;pospawać");
        TTestUser::Key(wizard, Qt::Key_Return, Qt::ControlModifier);
        TTestUser::TakePicture(wizard);
        Next(wizard, "Trwa przez");
        TTestUser::Type(wizard, "Naprawa bramy");
        Save(wizard);
    });
    const QString key = ExecuteNewCommisionsWizard({.KontrGUID = Wielbud});
    EXPECT_EQ(Saved(key, "Temat"), "Naprawa bramy");
    EXPECT_EQ(PartsOf(key), "1:8:zmierzyć|2:8:wyciąć|3:8:pospawać");
    EXPECT_EQ(PersonsOf(key), "0 biuro, 4 biuro, 4 kontakt21");
}

TEST_F(TNewCommision, WhatIsMadeInAContractorsFolderIsHis)
{
    Person.Expect([&](QDialog &wizard) {
        TTestUser::Type(wizard, "Pomiar");
        Save(wizard);
    });
    const QString key = ExecuteNewCommisionsWizard({.Kind = rzTask, .AllowedKinds = {rzTask}, .KontrGUID = Wielbud});
    EXPECT_EQ(GetCommisionContractor(key), Wielbud);
}

TEST_F(TNewCommision, AWeekPlanHasItsFiveDays)
{
    Person.Expect([&](QDialog &wizard) {
        Next(wizard, "wybierz rodzaj planu");
        for (int step = 0; step < ptWeek; ++step)
            TTestUser::Key(wizard, Qt::Key_Down);
        Next(wizard, "Tydzień");
        TTestUser::Type(wizard, "2027-03-03");
        Next(wizard, "Usuń element");
        for (const char *const typed : {"Pomiar", "u klienta", "Projekt"}) {
            TTestUser::Type(wizard, typed);
            TTestUser::Key(wizard, Qt::Key_Return);
        }
        TTestUser::Press(wizard, "< Wróć"); // another week keeps what was typed
        TTestUser::Type(wizard, "2027-03-10");
        Next(wizard, "Usuń element");
        TTestUser::Press(wizard, "Następny >"); // Enter is for the table
        Next(wizard, "Trwa przez");
        Save(wizard);
    });
    const QString key = ExecuteNewCommisionsWizard({.AllowedKinds = {rzPlan}});
    EXPECT_EQ(Saved(key, "StartTime"), At("2027-03-08 08:00"));
    EXPECT_EQ(Saved(key, "EndTime"), At("2027-03-12 16:00"));
    EXPECT_EQ(PartsOf(key), "1:1:Pomiar|2:1:Projekt|3:1:3. środa 03.10|4:1:4. czwartek 03.11|"
                            "5:1:5. piątek 03.12");
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(DATE_FORMAT(StartTime, '%e %H'), '-', "
                                       "DATE_FORMAT(EndTime, '%e %H') ORDER BY StartTime) FROM crm_commisions "
                                       "WHERE ParentGUID = ?",
                                       key}),
              "8 08-8 16,9 08-9 16,10 08-10 16,11 08-11 16,12 08-12 16");
}

TEST_F(TNewCommision, AFinishedTaskIsFollowedByACopyThatDoesNotStandUnderIt)
{
    const QString task = Event({rzTask}, {}, {{"Temat", "Pomiar"}});
    Person.Expect([&](QDialog &wizard) {
        Next(wizard, "Trwa przez");
        TTestUser::Key(wizard, Qt::Key_F10, Qt::ControlModifier);
        EXPECT_TRUE(TTestUser::Sees(wizard, "Czy chcesz kreować"));
        TTestUser::Key(wizard, Qt::Key_Down);
        Next(wizard, "Tworzone jest nowe zainicjowane zadanie");
        Person.Expect([&](QDialog &next) { Save(next); });
        TTestUser::Key(wizard, Qt::Key_Return);
    });
    const QString copy = ExecuteStatusCommisionsWizard(task, csDone);
    EXPECT_EQ(Saved(task, "Status"), int(csDone));
    EXPECT_EQ(Saved(copy, "CONCAT(Status, ParentGUID, ' ', Temat)"),
              "1 Dot.zd Id=" + Saved(task, "idn").toString() + " \"Pomiar\"");
}

TEST_F(TNewCommision, PassingOverAStatusOnTheWayLeavesNoTrace)
{
    const QString task = Event({rzTask});
    Person.Expect([](QDialog &wizard) {
        for (const Qt::Key key : {Qt::Key_Home, Qt::Key_Down, Qt::Key_Down, Qt::Key_Up, Qt::Key_Return})
            TTestUser::Key(wizard, key);
    });
    EXPECT_EQ(ExecuteStatusCommisionsWizard(task, AnyStatus, swSimple), task);
    EXPECT_EQ(Saved(task, "Status"), int(csInProgress));
    EXPECT_EQ(Amount(task, "Progress"), 0);
}

TEST_F(TNewCommision, AnEventGetsAnotherKind)
{
    const QString key = Event({rzNote});
    Person.Expect([](QDialog &wizard) {
        TTestUser::Key(wizard, Qt::Key_Up);
        Next(wizard, "Wizyta");
        TTestUser::Key(wizard, Qt::Key_Return);
    });
    EXPECT_TRUE(ExecuteCommisionKindWizard(key, rzNote));
    EXPECT_EQ(Saved(key, "Rodzaj"), int(rzVisit));
}

TEST_F(TNewCommision, AVisitEndsInTimeUnlessSomebodyHasTypedAnotherDay)
{
    for (const char *const typed : {"", "05.01.2031"}) {
        TShlENewCommision visit({});
        visit.SetKind({rzVisit});
        for (const char *const start : {"2031-01-04 09:00", "2031-01-02 09:00"}) { // first a later day, by mistake
            visit.SetTimes(At(start), At(start).addSecs(3600));
            if (*typed) {
                EXPECT_THROW(visit["DeadLine"]->SetText(typed + QString(" 16:00")), EError) << "would be lost";
                visit["DeadLine"]->SetText(typed);
            }
            visit.Post();
        }
        ASSERT_TRUE(visit.Save());
        EXPECT_EQ(Saved(visit.GetKeyValue(), "DAY(DeadLine)"), *typed ? 5 : 2);
    }
}

TEST_F(TNewCommision, ADeadlineTypedBeforeTheEndStays)
{
    TShlENewCommision visit({});
    visit.SetKind({rzVisit});
    visit.SetTimes(At("2031-01-04 09:00"), At("2031-01-31 09:00"));
    visit["DeadLine"]->SetText("20.01.2031");
    visit.Post();
    ASSERT_TRUE(visit.Save());
    EXPECT_EQ(Saved(visit.GetKeyValue(), "DAY(DeadLine)"), 20);
}

TEST_F(TNewCommision, ANoteIsBornDoneAndAnOrderGetsANumberOfItsOwn)
{
    TShlENewCommision note({.Opis = "\nTelefon z budowy\nProszą o atesty."});
    note.SetKind({rzNote});
    ASSERT_TRUE(note.Save());
    EXPECT_EQ(Saved(note.GetKeyValue(), "CONCAT_WS(' ', Status, ROUND(Progress), ROUND(Duration, 1), Temat)"),
              "3 100 0.0 Telefon z budowy");

    TShlENewCommision order({.ParentGUID = KeyOf("K-101")});
    order.SetKind(OrderKind);
    order.AddDefaultPersons();
    ASSERT_TRUE(order.Save());
    EXPECT_EQ(OfZlec(order.GetKeyValue(), "KontraktGUID"), KeyOf("K-101"));
    EXPECT_NE(OfZlec(order.GetKeyValue(), "nr_zlecenia"), "K-101");
    EXPECT_TRUE(PersonsOf(order.GetKeyValue()).contains("3 ALL"));
}

TEST_F(TNewCommision, WhoeverIsChosenWhileWritingIsNamedInTheDescription)
{
    Person.Expect([this](QDialog &wizard) {
        Next(wizard, "Opis:");
        TTestUser::Type(wizard, "Dzwoni ");
        QTimer comes;
        comes.callOnTimeout([&] {
            QWidget *const contractors = QApplication::activeModalWidget();
            if (contractors == &wizard)
                return;
            comes.stop();
            TTestUser::TurnTo(*contractors);
            TTestUser::Press(*contractors, "Wybierz");
        });
        comes.start(20);
        TTestUser::Key(wizard, Qt::Key_K, Qt::ControlModifier);
        TTestUser::TurnTo(wizard);
        TTestUser::Type(wizard, " w sprawie bramy");
        Save(wizard);
    });
    const QString key = ExecuteNewCommisionsWizard({.AllowedKinds = {rzNote}, .KontrGUID = Wielbud});
    EXPECT_EQ(Saved(key, "Opis"), "Dzwoni »" +
                                      SqlWork->GetStringValue({"SELECT nazwa FROM kontrah WHERE GUID = ?", Wielbud}) +
                                      "« w sprawie bramy");
}

TEST_F(TNewCommision, ATermDrawnInTheCalendarIsThereUnlessTheUserSaysOtherwise)
{
    TShlENewCommision term({.StartTime = At("2027-03-01 10:00"), .EndTime = At("2027-03-01 11:30")});
    term.SetKind({rzTerm});
    EXPECT_EQ(term["StartTime"]->AsDateTime(), At("2027-03-01 10:00"));
    term["StartTime"]->SetValue(At("2027-03-01 08:00"));
    term.SetKind({rzVisit}); // he has gone back
    ASSERT_TRUE(term.Save());
    EXPECT_EQ(Saved(term.GetKeyValue(), "EndTime").toDateTime(), At("2027-03-01 09:30"));

    TShlENewCommision day({.StartTime = At("2027-03-03 00:00"), .EndTime = At("2027-03-04 00:00")});
    day.SetKind({rzMeeting});
    day["StartTime"]->SetValue(At("2027-03-03 09:00"));
    EXPECT_LT(day["EndTime"]->AsDateTime(), At("2027-03-03 18:00"))
        << "a day of a month was clicked, and an hour typed";

    TShlENewCommision typed({});
    typed.SetKind({rzMeeting});
    const TDecimal proposed = typed["Duration"]->AsDecimal();
    for (const auto &[hours, kept] : {std::pair(proposed, false), {proposed + 5, true}}) {
        typed["Duration"]->SetValue(QVariant::fromValue(hours));
        typed.SetKind({rzRequest});
        EXPECT_EQ(typed["Duration"]->AsDecimal() == hours, kept) << "that of its kind, unless somebody has typed one";
    }

    TShlENewCommision meeting({.StartTime = At("2027-03-02 10:00"), .EndTime = At("2027-03-02 11:30")});
    meeting.SetKind({rzMeeting});
    meeting.AddDefaultPersons();
    ASSERT_TRUE(meeting.Save());
    EXPECT_TRUE(meeting.Persons.IsInOwnCalendar()) << "also without participants";
}

TEST_F(TNewCommision, ARoleOfATemplateThatNobodyStandsForIsLeftOut)
{
    const QString pattern = CopyCommisionAsTemplate(Event({rzMeeting}, {}, {{"Temat", "Odbiór"}, {"Duration", 3}}));
    SqlWork->ExecSQL({"INSERT INTO crm_usr_links (commisionGUID, osoba, poziom) VALUES (?, '[ZALOGOWANY]', 1), "
                      "(?, '[KONTRAHENT]', 2)",
                      pattern, pattern});
    TShellTemplateChoice offered;
    offered.OpenKind({rzMeeting});
    EXPECT_EQ(offered.GetDataSet()->RecordCount(), 2);
    EXPECT_EQ(offered.KeyValue(), ".");

    TShlENewCommision meeting({});
    meeting.SetKind({rzMeeting});
    meeting.UseTemplate(pattern);
    meeting.AddDefaultPersons();
    ASSERT_TRUE(meeting.Save());
    EXPECT_EQ(Saved(meeting.GetKeyValue(), "CONCAT(Temat, ROUND(Duration))"), "Odbiór3");
    EXPECT_EQ(PersonsOf(meeting.GetKeyValue()), "0 biuro, 1 biuro, 4 biuro");
}

TEST_F(TNewCommision, AnEventBelongsToTheClientChosenAndToNoOther)
{
    const auto person = [](const char *contact) {
        return SqlWork->GetStringValue({"SELECT GUID FROM osoby WHERE idnuser = ?", contact});
    };
    // The company's own people may belong to a contractor, too.
    SqlWork->ExecSQL(
        "UPDATE osoby SET kontrGUID = (SELECT GUID FROM kontrah WHERE Symbol = 'HUTHURT') WHERE idnuser = 'biuro'");
    const QString request = Event({rzRequest}, {}, {{"Temat", "Przegląd"}});
    for (const QString &reporter : {User->GetUserGUID(), person("kontakt24")})
        AddCommisionUserLink(request, reporter, plClient);
    const QString pattern = CopyCommisionAsTemplate(request);
    const auto goOn = [this](QDialog &wizard) {
        for (const char *const page : {"bez klienta", "Trwa przez"})
            Next(wizard, page);
        Save(wizard);
    };
    Person.Expect(goOn);
    const QString proposed = ExecuteNewCommisionsWizard({.SzablonGUID = pattern});
    EXPECT_EQ(PersonsOf(proposed), "0 biuro, 4 biuro, 4 kontakt24");
    Person.Expect(goOn);
    const QString chosen = ExecuteNewCommisionsWizard({.SzablonGUID = pattern, .KontrGUID = Wielbud});
    EXPECT_EQ(PersonsOf(chosen), "0 biuro, 4 biuro, 4 kontakt21");

    TShlENewCommision offer({.ParentGUID = proposed});
    offer.SetKind(OfferKind);
    // He goes back and chooses another one.
    for (const auto &[client, contact] : {std::pair(QString(), "kontakt24"), {Wielbud, "kontakt21"}}) {
        offer.Contractor = client;
        offer.ContractorPerson = person(contact);
        offer.AsksContractor = !client.isEmpty();
        offer.AddDefaultPersons();
    }
    ASSERT_TRUE(offer.Save());
    EXPECT_EQ(PersonsOf(offer.GetKeyValue()), "0 biuro, 4 biuro, 4 kontakt21");
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT kontrsymbol FROM zmng WHERE GUID = ?", offer.GetKeyValue()}), "WIELBUD");
}

TEST_F(TNewCommision, WhoTakesAnotherClientIsAskedForThePersonsOnceMore)
{
    const auto choose = [this](const char *contact) {
        Person.Expect([=](QDialog &persons) {
            const QString key = SqlWork->GetStringValue({"SELECT GUID FROM osoby WHERE idnuser = ?", contact});
            persons.findChild<TFRHR_Choice *>()->ShowPerson(key);
            TTestUser::Press(persons, "Dodaj osobę");
            TTestUser::Press(persons, "OK");
        });
    };
    Person.Expect([&](QDialog &wizard) {
        TTestUser::TurnTo(wizard);
        TTestUser::Type(wizard, "halmet");
        Next(wizard, "Trwa przez");
        TTestUser::Type(wizard, "Odbiór");
        choose("kontakt23"); // of HALMET
        TTestUser::Press(wizard, "Następny >");
        for (int i = 0; i < 2; ++i)
            TTestUser::Press(wizard, "< Wróć");
        TTestUser::TurnTo(wizard);
        TTestUser::Type(wizard, "wielbud");
        Next(wizard, "Trwa przez");
        choose("kontakt22"); // of WIELBUD
        TTestUser::Press(wizard, "Następny >");
        TTestUser::Press(wizard, "Zapisz");
    });
    const QString key = ExecuteNewCommisionsWizard({.Kind = rzMeeting, .AllowedKinds = {rzMeeting}});
    EXPECT_EQ(PersonsOf(key), "0 biuro, 1 kontakt22, 4 biuro, 4 kontakt21");
}

TEST_F(TNewCommision, WhatStandsUnderAnEventIsForItsClientWhereverHisPersonWorksByNow)
{
    const QString visit = Event({rzVisit}),
                  person = SqlWork->GetStringValue("SELECT GUID FROM osoby WHERE idnuser = 'kontakt24'");
    AddCommisionUserLink(visit, person, plClient);
    const QString client = GetCommisionContractor(visit);
    SqlWork->ExecSQL({"UPDATE osoby SET kontrGUID = ? WHERE GUID = ?", Wielbud, person});

    TShlENewCommision request({.ParentGUID = visit});
    request.SetKind({rzRequest});
    request.Elements = {{"Pomiar", "."}};
    request.AddDefaultPersons();
    ASSERT_TRUE(request.Save());
    TShlEItems tasks;
    tasks.SetMasterGUID(visit);
    ASSERT_TRUE(tasks.OpenForKeyWithDetails({}, omEdit));
    tasks.Append();
    tasks["Temat"]->SetValue("Wycena");
    ASSERT_TRUE(tasks.ApplyChanges());
    EXPECT_EQ(SqlWork->GetStringValue({"SELECT GROUP_CONCAT(Temat ORDER BY idn) FROM v_crm_events "
                                       "WHERE (ParentGUID = ? OR ParentGUID = ?) AND KontrGUID = ?",
                                       visit, request.GetKeyValue(), client}),
              SqlWork->GetStringValue({"SELECT CONCAT(Temat, ',Pomiar,Wycena') FROM crm_commisions WHERE GUID = ?",
                                       request.GetKeyValue()}));
}

TEST_F(TNewCommision, WhatSomebodyHasChosenAndTypedStaysWhenHeTakesAnotherTemplate)
{
    CopyCommisionAsTemplate(Event({rzRequest}, {}, {{"Temat", "Pomiar"}, {"Opis", "Zabrać dalmierz"}}));
    Person.Expect([this](QDialog &wizard) {
        TTestUser::TurnTo(wizard);
        TTestUser::Key(wizard, Qt::Key_Down); // the template
        for (const char *const page : {"Nie kreuj podzadań", "bez klienta"})
            Next(wizard, page);
        TTestUser::Type(wizard, "wielbud");
        Next(wizard, "Zabrać dalmierz");
        TTestUser::Type(wizard, "Pomiar bramy");
        for (int i = 0; i < 3; ++i)
            TTestUser::Press(wizard, "< Wróć");
        TTestUser::TurnTo(wizard);
        TTestUser::Key(wizard, Qt::Key_Home); // none
        for (const char *const page : {"Nie kreuj podzadań", "bez klienta", "Trwa przez"})
            Next(wizard, page);
        Save(wizard);
    });
    const QString key = ExecuteNewCommisionsWizard({.AllowedKinds = {rzRequest}});
    EXPECT_EQ(Saved(key, "CONCAT(Temat, Opis)"), "Pomiar bramy.");
    EXPECT_EQ(PersonsOf(key), "0 biuro, 4 biuro, 4 kontakt21");
}

TEST_F(TNewCommision, ARefusedContractMayStillBecomeAnotherClients)
{
    const auto people = [](const QString &contractor) {
        return SqlWork->GetIntegerValue({"SELECT COUNT(*) FROM osoby WHERE kontrGUID = ?", contractor});
    };
    const QString nobodys = SqlWork->GetStringValue(
        "SELECT GUID FROM kontrah WHERE deleted = 0 AND GUID NOT IN (SELECT kontrGUID FROM osoby)");
    TShellClientChoice clients;
    clients.Reopen();
    EXPECT_TRUE(clients.Offer(nobodys));

    TShlENewCommision contract({.nrwewn = "K-101"});
    contract.SetKind(ContractKind);
    contract.AddDefaultPersons();
    contract.Contractor = nobodys;
    EXPECT_THROW(contract.Save(), EError);
    EXPECT_EQ(people(nobodys), 0) << "nobody stands for him before there is something to stand for";
    contract.Contractor = Wielbud;
    contract.ContractorPerson = SqlWork->GetStringValue("SELECT GUID FROM osoby WHERE idnuser = 'kontakt21'");
    contract.EditIfNeeded();
    contract["nrwewn"]->SetValue("K-999");
    ASSERT_TRUE(contract.Save());
    EXPECT_EQ(PersonsOf(contract.GetKeyValue()), "0 biuro, 4 biuro, 4 kontakt21");

    TShlENewCommision request({});
    request.SetKind(OrderKind);
    request["nrwewn"]->SetValue("Z-400");
    request.SetKind({rzRequest}); // which isn't asked for a number
    request.AddDefaultPersons();
    request.Contractor = nobodys;
    ASSERT_TRUE(request.Save());
    EXPECT_EQ(people(nobodys), 1);
    EXPECT_EQ(Saved(request.GetKeyValue(), "nrwewn"), "");
}

TEST_F(TNewCommision, ProductionMakesItsOwnRecords)
{
    TShellKindChoice kinds;
    for (const auto &[kind, offered] :
         {std::pair{int(rzStage), 1}, {int(rzNote), 1}, {int(rzOrder), 1}, {int(rzOther), 2}, {int(rzWorkCard), 0}}) {
        kinds.OpenSubKinds(kind);
        EXPECT_EQ(kinds.GetDataSet()->RecordCount(), offered) << kind;
    }
}

TEST_F(TNewCommision, WhoOnlyLooksAtContractsMakesNoOrders)
{
    const auto give = [](int level) {
        TTestServer::Instance().Administer(
            {"UPDATE uprawnienia SET poziom = ? WHERE osobaguid = 'BIURO' AND miejsce = ?", level, ContractsRight});
        DVerolan->RefreshModel();
    };
    give(rlView);
    const auto restore = qScopeGuard([&] { give(rlEdit); });
    TShellKindChoice kinds;
    kinds.OpenKinds(AllCommisionKinds(), rzTask);
    EXPECT_TRUE(kinds.Locate("Rodzaj", int(rzTask)));
    EXPECT_FALSE(kinds.Locate("Rodzaj", int(rzOrder)));
    Person.Expect([](QDialog &refusal) {
        EXPECT_TRUE(TTestUser::Sees(refusal, "Nie masz uprawnień do tworzenia"));
        TTestUser::Press(refusal, "OK");
    });
    EXPECT_EQ(ExecuteNewCommisionsWizard({.Kind = rzOrder, .AllowedKinds = {rzOrder}}), "");
}

TEST_F(TNewCommision, OnlyTheUsersOwnContractorsAreOffered)
{
    SqlWork->ExecSQL("UPDATE kontrah SET ugrpGUID = 'KIEROWCY' WHERE Symbol = 'HALMET'");
    TShellClientChoice clients;
    clients.Reopen();
    EXPECT_TRUE(clients.Locate("Symbol", "WIELBUD"));
    EXPECT_FALSE(clients.Locate("Symbol", "HALMET"));
}

TEST_F(TNewCommision, TheSearchForLinksFindsNeitherTemplatesNorOtherPeoplesEvents)
{
    const QVariantMap topic{{"Temat", "Żuraw wieżowy"}};
    const QString own = Event({rzTask}, {}, topic), asking = Event({rzTask}, {}, topic),
                  other = Event({rzTask}, {}, topic);
    Event({rzNote}, {}, topic);
    CopyCommisionAsTemplate(own);
    SqlWork->ExecSQL({"UPDATE crm_usr_links SET osoba = ? WHERE commisionGUID = ?", Colleague(), other});

    Person.Expect([](QDialog &search) {
        TTestUser::Type(search, "żuraw");
        Next(search, "znaleziono pozycji:  1");
        TTestUser::Key(search, Qt::Key_T, Qt::ControlModifier | Qt::ShiftModifier);
        TTestUser::Key(search, Qt::Key_Return);
    });
    QStringList keys;
    EXPECT_TRUE(ExecuteChoiceLinkComms(asking, {rzTask}, keys));
    EXPECT_EQ(keys, QStringList{own});
}

TEST(TimeControls, FollowTheKind)
{
    const std::pair<QList<int>, TTimeControls> cases[] = {{{0, 8, 12, 13, 14, 15}, {.End = false}},
                                                          {{1, 4, 5, 10, 11}, {}},
                                                          {{2, 3}, {.End = false, .DeadLineTime = false}},
                                                          {{6, 7, 9}, {false, false, false, false, false}}};
    for (const auto &[kinds, controls] : cases)
        for (const int kind : kinds)
            EXPECT_TRUE(TTimeControls::OfKind(kind) == controls) << kind;
}

} // namespace
