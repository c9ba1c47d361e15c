#include <QComboBox>

#include "framework/data/SqlWork.h"
#include "framework/filters/TFilterConteners.h"
#include "platform/data/EError.h"
#include "production/taskcards/C_KartyZadaniowe.h"
#include "production/taskcards/E_KartyZadaniowe.h"
#include "support/TTestBooks.h"
#include "support/TTestKeys.h"
#include "support/TTestMasterdata.h"
#include "support/TTestScreen.h"
#include "support/TTestTable.h"

namespace {

class TTaskCards : public TTestMasterdata
{
protected:
    TTaskCards() : TTestMasterdata("mistrz") {}
    void TearDown() override { ExpectBooksInOrder(); }
};

TEST_F(TTaskCards, AnEventBelongsToTheDaysOnWhichItBeginsAndEnds)
{
    TShellKartyZadaniowe events;
    events.Day = QDate::currentDate().addDays(-2);
    events.Reopen();
    EXPECT_EQ(events.GetDataSet()->RecordCount(), 10);
    const QString worker = events["osobaguid"]->AsString();
    const QVariant begun = events["StartTime"]->Value(), ended = events["EndTime"]->Value();

    events.AddEvent(worker);
    EXPECT_EQ(events.GetDataSet()->RecordCount(), 11);
    EXPECT_EQ(events["StartTime"]->AsDateTime().time(), QTime(0, 0));
    events.EditIfNeeded();
    events["StartTime"]->SetText("7:30");
    EXPECT_EQ(events["StartTime"]->AsDateTime(), QDateTime(events.Day, QTime(7, 30)));
    events["EndTime"]->SetText("14");
    EXPECT_EQ(events["EndTime"]->AsDateTime(), QDateTime(events.Day, QTime(14, 0)));
    events["StartTime"]->SetText("22");
    events["EndTime"]->SetText("6");
    EXPECT_EQ(events["EndTime"]->AsDateTime(), QDateTime(events.Day.addDays(1), QTime(6, 0))) << "a night shift";
    events["StartTime"]->SetValue(QDateTime(events.Day.addDays(-1), QTime(21, 0)));
    events["StartTime"]->SetText("22");
    events["EndTime"]->SetText("21"); // a slip of the hand
    const auto refused = [&events] {  // the cell that he is led back to
        try {
            events.Save();
        } catch (const EError &refusal) {
            return refusal.Rows == events.GetDataSet() ? refusal.Field : QString();
        }
        return QString("saved");
    };
    ExpectTold(Person, "trwa ponad 16 godzin", "Nie");
    EXPECT_EQ(refused(), "EndTime");
    events.EditIfNeeded();
    events["EndTime"]->SetText("1:30");
    EXPECT_EQ(events["StartTime"]->AsDateTime(), QDateTime(events.Day.addDays(-1), QTime(22, 0)));
    EXPECT_EQ(events["EndTime"]->AsDateTime(), QDateTime(events.Day, QTime(1, 30)));
    events["K_ZAD_code"]->SetValue(SqlWork->GetStringValue("SELECT MIN(NrWewn) FROM pr_krng"));
    EXPECT_TRUE(events.Save());
    EXPECT_EQ(events["NrZlec"]->AsString(), "P-101/1/1");
    EXPECT_EQ(events["czas"]->Value().toTime().toString("hh:mm"), "03:30");
    EXPECT_TRUE(events["ModifiedManual"]->AsBoolean());
    EXPECT_TRUE(events["EventLog"]->AsString().contains("Wójcik Piotr, poprawka"));
    EXPECT_TRUE(events["EventLog"]->AsString().endsWith(" 00:00 - ?)")) << "as it was before";

    // Before its beginning nothing ends; what was typed stays.
    events.EditIfNeeded();
    events["EndTime"]->SetValue(QDateTime(events.Day.addDays(-3), QTime(1, 0)));
    EXPECT_EQ(refused(), "EndTime");
    events.CancelChanges();
    events.EditIfNeeded();
    EXPECT_THROW(events["StartTime"]->SetText("6,5"), EError) << "half past six, and not the 6th of May";
    events["StartTime"]->SetValue(QDateTime(events.Day, QTime(2, 0)));
    EXPECT_EQ(refused(), "StartTime");
    events.CancelChanges();

    // Nor does anybody work on two cards at once.
    events.EditIfNeeded();
    events["StartTime"]->SetValue(begun);
    events["EndTime"]->SetValue(ended);
    ExpectTold(Person, "W tym czasie zapisano już inną pracę", "Nie");
    EXPECT_THROW(events.Save(), EAbort);
    events.CancelChanges();

    const QVariant event = events.KeyValue();
    events.Day = events.Day.addDays(-1);
    events.Reopen();
    ASSERT_TRUE(events.LocateKey(event));
    const int place = events.GetDataSet()->RecNo();
    events.DeleteEvent();
    EXPECT_EQ(events.GetDataSet()->RecNo(), qMin(place, events.GetDataSet()->RecordCount())) << "its neighbour's";
    EXPECT_FALSE(events.LocateKey(event));
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT deleted FROM pr_k_zad_time_events WHERE idn = ?", event}), 1);
}

TEST_F(TTaskCards, HoursOnACardThatNobodyKnowsAreAskedAbout)
{
    TShellKartyZadaniowe events;
    events.Day = QDate::currentDate().addDays(-2);
    events.Reopen();
    events.AddEvent(events["osobaguid"]->AsString());
    events.EditIfNeeded();
    events["StartTime"]->SetText("21");
    events["EndTime"]->SetText("22");
    events["K_ZAD_code"]->SetValue("KR00099/27");
    ExpectTold(Person, "Nie ma karty o tym kodzie", "Nie");
    EXPECT_THROW(events.Save(), EAbort);
    events.EditIfNeeded();
    EXPECT_THROW(events["K_ZAD_code"]->SetText("0004"), EError) << "the next worker";
    for (const char *const known : {"SELECT MIN(NrWewn) FROM pr_krng", "SELECT 'KZ-MAL'"}) {
        events.EditIfNeeded();
        events["K_ZAD_code"]->SetValue(SqlWork->GetStringValue(known));
        EXPECT_TRUE(events.Save());
    }
    events.DeleteEvent();
}

TEST_F(TTaskCards, TheEventOfALentWorkerStaysWhereItIsTyped)
{
    TShellKartyZadaniowe events;
    events.Day = QDate::currentDate().addDays(-2);
    events.Reopen();
    const QVariant worker = events["osobaguid"]->Value();
    const QString brigade = SqlWork->GetStringValue({"SELECT GUID_workgroup FROM Pracownicy WHERE GUID = ?", worker});
    const QString lent = SqlWork->GetStringValue(
        {"SELECT GUID FROM Pracownicy WHERE GUID_workgroup <> ? ORDER BY GUID LIMIT 1", brigade});
    TFilterItem *const shown = events.GetFilters()->Filters.FindByField("GUID_workgroup");
    ASSERT_TRUE(shown && !lent.isEmpty());
    shown->Active = true;
    shown->ValueDown = brigade;
    events.Reopen();
    const int others = events.GetDataSet()->RecordCount();
    ASSERT_GT(others, 0);
    events.AddEvent(lent);
    for (const char *const hour : {"7:00", "8:00"}) {
        EXPECT_EQ(events["osobaguid"]->AsString(), lent);
        events.EditIfNeeded();
        events["StartTime"]->SetText(hour);
        EXPECT_TRUE(events.Save());
    }
    EXPECT_EQ(events["StartTime"]->AsDateTime().time(), QTime(8, 0));
    EXPECT_EQ(events.GetDataSet()->RecordCount(), others + 1);
}

TEST_F(TTaskCards, WhoGivesUpANewEventLeavesNone)
{
    const auto typed = [](int deleted) {
        return SqlWork->GetIntegerValue(
            {"SELECT COUNT(*) FROM pr_k_zad_time_events WHERE event_source = '' AND deleted = ?", deleted});
    };
    const int before = typed(0), gone = typed(1);
    Person.Expect([this](QDialog &window) {
        EXPECT_EQ(DoubleKeys(window).join(' '), "");
        EXPECT_EQ(TooLargeForSmallScreens(window).join('\n'), "");
        TTestUser::TakePicture(window);
        Person.Expect([](QDialog &workers) { TTestUser::Key(workers, Qt::Key_Return); });
        TTestUser::Key(window, Qt::Key_F2);
        TTestUser::TurnTo(window);
        TTestUser::TakePicture(window);
        window.close();
    });
    ShowKartyZadaniowe();
    EXPECT_EQ(typed(0), before);
    EXPECT_EQ(typed(1), gone + 1);
}

TEST_F(TTaskCards, TheFirstEventOfADayIsAskedForItsCardWhereCardsAreHeadings)
{
    SqlWork->ExecSQL("DELETE FROM pr_k_zad_time_events WHERE StartTime >= CURRENT_DATE"); // the readers of this morning
    Person.Expect([this](QDialog &window) {
        auto *const grouping = window.findChild<QComboBox *>();
        grouping->setCurrentText("Kod karty");
        Q_EMIT grouping->activated(grouping->currentIndex());
        Person.Expect([this](QDialog &workers) {
            Person.Expect([](QDialog &question) {
                TTestUser::Type(question, "KZ-7");
                TTestUser::Press(question, "OK");
            });
            TTestUser::Key(workers, Qt::Key_Return);
        });
        TTestUser::Key(window, Qt::Key_F2);
        TTestUser::TurnTo(window);
        window.close();
    });
    ShowKartyZadaniowe();
    EXPECT_EQ(SqlWork->GetIntegerValue("SELECT COUNT(*) FROM pr_k_zad_time_events WHERE K_ZAD_code = 'KZ-7'"), 1);
}

} // namespace
