#include "TTestEvents.h"
#include "crm/log/C_CommisionHistory.h"
#include "platform/data/TDataSetProvider.h"
#include "support/TTestBooks.h"

namespace {

class EventSave : public TTestEvents
{
protected:
    void TearDown() override { ExpectBooksInOrder(); }

    static QString Links(const QString &event, const char *column = "o.idnuser")
    {
        return SqlWork->GetStringValue(
            "SELECT GROUP_CONCAT(l.poziom, ':', " + TSqlText(column) +
            TSqlText(" ORDER BY l.poziom, l.idn SEPARATOR ' ') FROM crm_usr_links l JOIN osoby o ON o.GUID = l.osoba "
                     "WHERE l.commisionGUID = ?",
                     event));
    }
};

TEST_F(EventSave, NewEventHasItsCreatorPersonsAndLog)
{
    TShlEComsPersist event({rzMeeting});
    ASSERT_TRUE(event.NewEvent());
    event["Temat"]->SetValue("Narada <produkcji>");
    event["www_public"]->SetValue(1);
    event["StartTime"]->SetValue(At("2030-03-04 08:00"));
    event["Duration"]->SetValue(QVariant::fromValue(D("1.5")));
    event["DeadLine"]->SetValue(At("2030-03-08 10:00"));
    event.Persons.AddPerson(Colleague(), plResponsible);
    event.Persons.AddPerson(Colleague(), plPerformer);
    event.Persons.AddPerson(Colleague(), plPerformer);
    ASSERT_TRUE(event.ApplyChanges());

    const QString key = event.GetKeyValue();
    EXPECT_EQ(Links(key), "0:biuro 1:admin 2:admin");
    EXPECT_EQ(Links(key, "l.w_terminarzu"), "0:0 1:1 2:1");
    EXPECT_EQ(Logged(key), "CREATE CHANGE_USERS");
    EXPECT_EQ(Saved(key, "EndTime"), At("2030-03-04 09:30"));
    EXPECT_EQ(Saved(key, "Work_EndTime"), At("2030-03-04 09:30"));
    EXPECT_EQ(Saved(key, "DeadLine"), At("2030-03-08 23:59").addSecs(59));
    EXPECT_EQ(Saved(key, "www_tag_text"), "<u><b>Narada &lt;produkcji&gt;</b></u><br>\n<br>");
    EXPECT_EQ(event.Persons.PersonsOf(plCreator), QStringList{User->GetUserGUID()});
    EXPECT_EQ(event.GetChangeCount(), 0);

    // The same shell saves again, and says nothing of what has not changed.
    event.Persons.SetPersons(plPerformer, {Colleague()});
    event.SetStatus(csToCheck);
    ASSERT_TRUE(event.ApplyChanges());
    EXPECT_EQ(Logged(key), "CREATE CHANGE_USERS CHANGE_STATUS CHANGE_PROGRESS");
    EXPECT_TRUE(event["Log_memo"]->AsString().contains("Zmieniono status zdarzenia (Do sprawdzenia)"));

    EXPECT_EQ(Amount(Event({rzNote}), "Progress"), 100);
}

TEST_F(EventSave, ALetterKeepsTheTimeThatItTook)
{
    const QString letter = Event({rzLetter});
    TShlEComsPersist event;
    ASSERT_TRUE(event.OpenEvent(letter));
    event.EditIfNeeded();
    event["Work_Duration"]->SetValue(QVariant::fromValue(D("1.5")));
    ASSERT_TRUE(event.ApplyChanges());
    EXPECT_EQ(Amount(letter, "Work_Duration"), D("1.5"));
}

TEST_F(EventSave, WhoMendsATopicSaysNothingOfItsTimes)
{
    for (const char *const number : {"14", "15", "18", "24", "30"}) { // meetings, a visit, a task and an appointment
        const QString key = QString("{6A000000-0000-4000-8000-0000000000%1}").arg(number);
        TShlEComsPersist event;
        ASSERT_TRUE(event.OpenEvent(key));
        event.EditIfNeeded();
        event["Temat"]->SetValue("Sala 3");
        ASSERT_TRUE(event.ApplyChanges());
        EXPECT_EQ(Logged(key), "CREATE CHANGE_TITLE") << number;
    }
}

TEST_F(EventSave, TheStartOfOneAndTheDurationOfAnotherMoveTheEnd)
{
    const std::pair<const char *, QVariant> typed[]{{"Duration", 5}, {"StartTime", At("2030-03-04 08:00")}};
    for (const int mineIs : {0, 1}) {
        const QString key = Event({rzTask}, {}, {{"StartTime", At("2030-03-04 07:00")}, {"Duration", 3}});
        TShlEComsPersist mine, colleagues;
        ASSERT_TRUE(mine.OpenEvent(key) && colleagues.OpenEvent(key));
        for (const auto &[event, change] : {std::pair{&mine, typed[mineIs]}, {&colleagues, typed[1 - mineIs]}}) {
            event->EditIfNeeded();
            (*event)[change.first]->SetValue(change.second);
        }
        ASSERT_TRUE(colleagues.ApplyChanges());
        EXPECT_THROW(mine.ApplyChanges(), EUpdateConflict);
        mine.RefreshRecord(); // as the message says
        EXPECT_TRUE(mine.ApplyChanges());
        EXPECT_EQ(Saved(key, "EndTime").toDateTime(), At("2030-03-04 13:00"));
    }
}

TEST_F(EventSave, WhatIsMovedToAnotherDayIsStillToEndInTime)
{
    const auto moved = [this](int kind, const char *deadline) {
        const QString key = Event({kind}, {}, {{"StartTime", At("2030-03-04 07:00")}, {"DeadLine", At(deadline)}});
        TShlEComsPersist card;
        card.OpenEvent(key);
        for (const char *const start : {"2030-03-06 07:00", "2030-03-05 07:00"}) { // first a later day, by mistake
            card.EditIfNeeded();
            card["StartTime"]->SetValue(At(start));
            card.Post();
        }
        EXPECT_TRUE(card.ApplyChanges());
        return Saved(key, "DAY(DeadLine)");
    };
    for (const int kind : {rzMeeting, rzTask}) {
        EXPECT_EQ(moved(kind, "2030-03-04 12:00"), 5);
        EXPECT_EQ(moved(kind, "2030-03-08 12:00"), 8) << "somebody has typed it";
    }
}

TEST_F(EventSave, ATaskThatIsPutOffBeginsOnItsNewDayUnlessSomebodyHasTypedAnother)
{
    const QString key = Event({rzTask}, {}, {{"StartTime", At("2030-03-04 07:00")}});
    const auto change = [&](const char *field, const char *start) {
        TShlEComsPersist card;
        card.OpenEvent(key);
        card.EditIfNeeded();
        card[field]->SetValue(At(start));
        EXPECT_TRUE(card.ApplyChanges());
        return Saved(key, "CONCAT(DAY(Work_StartTime), ' ', ROUND(Work_Duration))");
    };
    EXPECT_EQ(change("StartTime", "2030-03-06 07:00"), "6 0");
    EXPECT_EQ(change("Work_StartTime", "2030-03-05 07:00"), "5 0");
    EXPECT_EQ(change("StartTime", "2030-03-08 07:00"), "5 0");
}

TEST_F(EventSave, ALetterHasComeAndATaskIsAhead)
{
    const QDate day = QDate::currentDate().addDays(-40);
    for (const int kind : {rzLetter, rzTask}) {
        TShlEComsPersist event({kind});
        ASSERT_TRUE(event.NewEvent());
        event["StartTime"]->SetText(day.toString("d.M"));
        EXPECT_EQ(event["StartTime"]->AsDate() == day, kind == rzLetter);
    }
}

TEST_F(EventSave, FailedSaveWritesNothingAndCanBeRepeated)
{
    TShlEComsPersist event({rzTask});
    ASSERT_TRUE(event.NewEvent());
    event["ParentGUID"]->SetValue("{gone}");
    event.Persons.AddPerson(Colleague(), plResponsible);
    event.SetPendingComment("Pilne");
    const QString key = event.GetKeyValue();
    EXPECT_THROW(event.ApplyChanges(), EDatabaseError);
    EXPECT_FALSE(Saved(key, "idn").isValid());
    EXPECT_EQ(Links(key) + Logged(key), "");

    event.EditIfNeeded();
    event["ParentGUID"]->SetValue("");
    ASSERT_TRUE(event.ApplyChanges());
    EXPECT_EQ(Links(key), "0:biuro 1:admin");
    EXPECT_EQ(Logged(key), "CREATE ADD_COMMENT CHANGE_USERS");
}

TEST_F(EventSave, EventSavedWithinALargerSaveIsUndoneWithIt)
{
    TShlEComsPersist visit({rzVisit});
    ASSERT_TRUE(visit.NewEvent());
    visit.Persons.AddPerson(Colleague(), plPerformer);
    visit.SetPendingComment("Druga zmiana");
    for (const bool committed : {false, true}) {
        TSaveScope save(*SqlWork->GetConnection());
        ASSERT_TRUE(visit.ApplyChanges());
        if (committed)
            save.Commit();
    }
    EXPECT_EQ(Links(visit.GetKeyValue()), "0:biuro 2:admin");
    EXPECT_EQ(Logged(visit.GetKeyValue()), "CREATE ADD_COMMENT CHANGE_USERS");
    EXPECT_TRUE(visit["Log_memo"]->AsString().contains("Druga zmiana"));
}

TEST_F(EventSave, TwoPeopleCommentAtOnceAndPrivateWordsStayPrivate)
{
    const QString key = Event({rzRequest});
    TShlEComsPersist first, second;
    ASSERT_TRUE(first.OpenEvent(key) && second.OpenEvent(key));
    ASSERT_TRUE(first.AddCommisionComment("Pierwszy"));
    ASSERT_TRUE(second.AddCommisionComment("Drugi"));
    ASSERT_TRUE(second.AddCommisionComment("Tajny", lfPrivate));
    const QString history = Saved(key, "Log_memo").toString();
    EXPECT_TRUE(history.contains(QRegularExpression("(?s)Drugi.*Pierwszy")));
    EXPECT_FALSE(history.contains("Tajny") || history.contains("Dokonano zmian"));

    TShellCRMLog log;
    log.SetLogEvent(key);
    EXPECT_TRUE(log.Locate("jest", "Tajny"));
    const QString entry = log["guid"]->AsString();
    SqlWork->ExecSQL({"CALL crm_Tools('CRM_LOG_CHANGE_OPIS', ?, 'Cudzy', '', '', '', '', '')", entry});
    SqlWork->ExecSQL({"CALL crm_Tools('CRM_LOG_MAKE_PUBLIC', ?, '1', '', '', '', '', '')", entry});
    log.Reopen();
    EXPECT_TRUE(log.Locate("jest;publiczny", QVariantList{"Cudzy", 1}));
    SqlWork->ExecSQL({"UPDATE crm_log SET osobaguid = ? WHERE guid = ?", Colleague(), entry});
    log.Reopen();
    EXPECT_EQ(log.GetDataSet()->RecordCount(), 3);

    second.SetPendingComment({}, lfPublic);
    second.SetStatus(csInProgress);
    ASSERT_TRUE(second.ApplyChanges());
    log.Reopen();
    EXPECT_TRUE(log.Locate("zmiana_dotyczy;publiczny", QVariantList{"CHANGE_STATUS", 1})) << "also without a word";
}

TEST_F(EventSave, ProgressThatWasTypedOutlastsAMistypedStatus)
{
    TShlEComsPersist task({rzTask});
    ASSERT_TRUE(task.OpenForKey(Event({rzTask}, {}, {{"Progress", 40}}), omEdit));
    task.EditIfNeeded();
    task["Progress"]->SetValue(75);
    task.SetStatus(csDone);
    task.SetStatus(csInProgress);
    EXPECT_EQ(task["Progress"]->AsInteger(), 75);
    task.CancelChanges();
}

TEST_F(EventSave, HistoryEscapesWhatPeopleType)
{
    EXPECT_TRUE(ExtendHistory({}, "Dziś", {}, "C:\\{ż}\nb").contains("C:\\\\\\{\\u380?\\}\\par\r\nb"));
}

TEST_F(EventSave, VisitCostsTheHoursOfItsPerformers)
{
    TTestServer::Instance().Administer({"UPDATE osoby SET stawka_h = 80 WHERE GUID = ?", Colleague()});
    const QString plan = Event({rzPlan}), key = Event({rzVisit}, plan, {{"Duration", 2}});
    TShlEComsPersist visit;
    ASSERT_TRUE(visit.OpenEvent(key));
    visit.Persons.AddPerson(Colleague(), plPerformer);
    visit.Persons.EditIfNeeded();
    visit.Persons["wydajnosc"]->SetValue(50);
    ASSERT_TRUE(visit.ApplyChanges());
    EXPECT_EQ(Amount(plan, "koszt_calkowity"), 80); // 2 h * 80 * 50 %

    AddTimeSheet(key, Colleague(), At("2030-03-04 08:00"), D("2.25"), "Dojazd");
    EXPECT_THROW(AddTimeSheet(key, Colleague(), At("2030-03-04 08:00"), -3, "Pomyłka"), EError);
    AddTimeSheet(key, Colleague(), At("2030-03-04 08:00"), -1, "Pomyłka");
    AddTimeSheet(key, Colleague(), At("2030-03-04 10:00"), 3, "Pomiary");
    EXPECT_EQ(Amount(plan, "koszt_calkowity"), 170) << "whether or not the visit takes over the hours";
    ASSERT_TRUE(RecalcWorkDuration(key));
    ASSERT_TRUE(SetCommisionStatus(key, csDone));
    EXPECT_EQ(Amount(key, "Work_Duration"), D("4.25")) << "the plan does not overwrite the time sheets";
    EXPECT_EQ(Amount(plan, "koszt_calkowity"), 170);
}

TEST_F(EventSave, OnlyLinkedPersonsAndTheirGroupsMayOpenIt)
{
    const QString key = Event({rzRequest}), stranger = Colleague("nowy");
    EXPECT_TRUE(CheckCommisionAccess(key));
    EXPECT_TRUE(CheckCommisionAccess(key, Colleague())) << "an administrator";
    EXPECT_FALSE(CheckCommisionAccess(key, stranger));
    AddCommisionUserLink(key, "ALL", plInformed);
    AddCommisionUserLink(key, "ALL", plInformed);
    EXPECT_TRUE(CheckCommisionAccess(key, stranger));
    EXPECT_EQ(Links(CopyCommisionAsTemplate(key), "1"), "0:1 3:1");
}

} // namespace
