#include "framework/props/Dates.h"

#include "platform/data/TDecimal.h"

static const QDateTime Monday(QDate(2010, 5, 3), QTime(14, 30));

TEST(Dates, PolishTexts)
{
    EXPECT_EQ(FormatDatePolish(Monday, true, true), "poniedziałek 3 maja 2010 (14:30)");
    EXPECT_EQ(FormatDatePolish(Monday.date()), "3 maja 2010");
    EXPECT_EQ(FormatDatePolishShort(Monday, false, true), "pon. 3 maja 2010 godz. 14:30");
    EXPECT_EQ(FormatDateRange(Monday.date(), Monday.date()), "3 maja 2010");
    EXPECT_EQ(FormatDateRange(Monday.date(), Monday.date().addDays(2), true), "Od 3 maja 2010\r\ndo 5 maja 2010");
}

TEST(Dates, Periods)
{
    EXPECT_EQ(MonthRange(2, 2024), (TDateRange{QDate(2024, 2, 1), QDate(2024, 2, 29)}));
    EXPECT_EQ(MonthRange(0, 2024), YearRange(2024));
    EXPECT_EQ(QuarterRange(4, 2024), (TDateRange{QDate(2024, 10, 1), QDate(2024, 12, 31)}));
    EXPECT_EQ(QuarterRange(5, 2024), YearRange(2024));
    EXPECT_EQ(QuarterOf(QDate(2024, 3, 31)), 1);

    const auto years = FillYearList(5, 10, true, 2010);
    EXPECT_EQ(years.first().Text + ' ' + years[1].Text + ' ' + years.last().Text, "(Brak) rok 2005 rok 2020");
    EXPECT_EQ(FillMonthList()[3].Text, "marzec");
    EXPECT_EQ(FillQuarterList()[1].Text, "II     kwi - cze");
}

TEST(Dates, Easter)
{
    for (const QDate sunday : {QDate(1818, 3, 22), QDate(1954, 4, 18), QDate(1981, 4, 19), QDate(2010, 4, 4),
                               QDate(2038, 4, 25), QDate(2049, 4, 18), QDate(2076, 4, 19), QDate(2106, 4, 18)})
        EXPECT_EQ(EasterSunday(sunday.year()), sunday);
}

TEST(Dates, WorkingTime)
{
    EXPECT_EQ(AddWorkHours(Monday, 10, 8), Monday.addDays(1).addSecs(2 * 3600));
    EXPECT_EQ(AddWorkHours(Monday, *TDecimal::Parse(u"30.5"), 24), Monday.addDays(1).addSecs(6 * 3600 + 1800));
    EXPECT_EQ(HoursBetween(Monday, Monday.addSecs(90 * 60 + 59)).ToString(), "1.5000");
}
