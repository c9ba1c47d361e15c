#include "masterdata/calendar/D_Kalendarz.h"

#include "framework/data/SqlWork.h"
#include "support/TTestLogin.h"

namespace {

TEST(TDKalendarz, WithoutCalendar)
{
    const QDate saturday(2026, 4, 4);
    EXPECT_EQ(SysKalendarz->NextWorkingDay(saturday), QDate(2026, 4, 6));
    EXPECT_EQ(SysKalendarz->NextWorkingDayStrict(saturday), saturday.addDays(101));
}

TEST(TDKalendarz, DaysOfTheYear)
{
    const TTestLogin login;
    const int missing = QDate::currentDate().year() + 1;
    SqlWork->ExecSQL("DELETE FROM kalendarz");
    SqlWork->ExecSQL("INSERT INTO kalendarz (data, roboczy, opis) VALUES ('2026-03-01', 1, 'inwentaryzacja'), "
                     "('2026-03-04', 0, 'dzień wolny'), ('2026-05-01', 1, 'pracujemy')");
    DKalendarz.Create();
    const struct
    {
        QDate Date;
        bool Working, Strict, Holiday, Feast;
    } days[] = {
        {{2026, 2, 12}, true, false, false, false},  // Tłusty czwartek
        {{2026, 2, 17}, true, false, false, false},  // Ostatki
        {{2026, 2, 18}, true, false, false, false},  // Popielec
        {{2026, 3, 1}, true, true, false, false},    // a Sunday that the company works
        {{2026, 3, 4}, false, false, false, false},  // a Wednesday that it does not
        {{2026, 3, 5}, true, true, false, false},    // not in the calendar
        {{2026, 3, 7}, true, true, false, false},    // a Saturday
        {{2026, 3, 8}, false, false, true, false},   // a Sunday
        {{2026, 3, 29}, false, false, true, false},  // Niedziela Palmowa
        {{2026, 4, 4}, true, false, false, false},   // Wielka Sobota
        {{2026, 4, 6}, false, false, true, true},    // Poniedziałek Wielkanocny
        {{2026, 5, 1}, true, true, false, false},    // what the company has entered stays
        {{2026, 11, 11}, false, false, true, true},  // Święto Niepodległości
    };
    for (const auto &day : days) {
        SCOPED_TRACE(day.Date.toString().toStdString());
        EXPECT_EQ(SysKalendarz->IsWorkingDay(day.Date), day.Working);
        EXPECT_EQ(SysKalendarz->IsWorkingDayStrict(day.Date), day.Strict);
        EXPECT_EQ(SysKalendarz->IsHoliday(day.Date), day.Holiday);
        EXPECT_EQ(SysKalendarz->IsFeast(day.Date), day.Feast);
    }
    EXPECT_EQ(SysKalendarz->NextWorkingDay({2026, 4, 3}), QDate(2026, 4, 4));
    EXPECT_EQ(SysKalendarz->PriorWorkingDay({2026, 4, 7}), QDate(2026, 4, 4));
    EXPECT_EQ(SysKalendarz->NextHoliday({2026, 4, 6}), QDate(2026, 4, 12));
    SysKalendarz->SetSaturdayFree(true);
    EXPECT_EQ(SysKalendarz->NextWorkingDay({2026, 3, 6}), QDate(2026, 3, 9));
    DKalendarz.Destroy();

    // A feast that is missing comes back; nothing else is written.
    const TSqlText count("SELECT COUNT(*) FROM kalendarz");
    const int all = SqlWork->GetIntegerValue(count);
    SqlWork->ExecSQL(TSqlText("DELETE FROM kalendarz WHERE data = ?", QDate(missing, 1, 1)));
    DKalendarz.Create();
    EXPECT_FALSE(SysKalendarz->IsWorkingDay({missing, 1, 1}));
    EXPECT_EQ(SqlWork->GetIntegerValue(count), all);
    DKalendarz.Destroy();
}

} // namespace
