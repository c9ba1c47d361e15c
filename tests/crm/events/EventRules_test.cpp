#include "crm/events/C_CommisionKinds.h"
#include "crm/events/C_CommisionLooks.h"
#include "crm/events/C_CommisionTimes.h"
#include "platform/forms/TDataSetModel.h"
#include "support/Decimals.h"

namespace {

QDateTime March(int day, int hour, int minute = 0)
{
    return QDateTime(QDate(2030, 3, day), QTime(hour, minute));
}

TEST(EventRules, TimesAgree)
{
    EXPECT_EQ(UpdateTimeTriple({March(4, 8), {}, D("1.5")}, tcEndFromDuration).End, March(4, 9, 30));
    EXPECT_EQ(UpdateTimeTriple({March(4, 8), {}, 20}, tcEndFromDuration, 8).End, March(6, 12));
    EXPECT_EQ(UpdateTimeTriple({March(4, 9, 30), March(4, 12), 0}, tcDurationFromEnd).Duration, D("2.5"));
    const TTimeTriple halfTyped{March(4, 12), March(3, 14), 2};
    EXPECT_EQ(UpdateTimeTriple(halfTyped, tcDurationFromEnd), halfTyped);
    EXPECT_EQ(WhyTimesDisagree(halfTyped),
              "Zakończenie (03.03.2030 14:00) wypada przed rozpoczęciem (04.03.2030 12:00).");
    EXPECT_EQ(UpdateTimeTriple({March(4, 8), {}, 3}, tcDurationFromEnd).Duration, 3);
    EXPECT_FALSE(UpdateTimeTriple({{}, {}, 3}, tcEndFromDuration).End.isValid());
}

TEST(EventRules, OnlyOpenEventsAreLate)
{
    const QDateTime end = March(4, 8), deadline = March(5, 8);
    EXPECT_EQ(CalcDeadlineState(csReported, end, deadline, March(4, 7)).Text(), "");
    EXPECT_EQ(CalcDeadlineState(csReported, end, {}, March(4, 10, 40)).Text(),
              "Termin zakończenia upłynął 3 godz. temu");
    EXPECT_EQ(CalcDeadlineState(csReported, end, deadline, March(5, 8, 17)).Text(),
              "Ostateczny termin zakończenia został już przekroczony o 17 min.");
    EXPECT_EQ(CalcDeadlineState(csSuspended, end, deadline, March(5, 9)).State, dlDeadlinePassed);
    EXPECT_EQ(CalcDeadlineState(csDone, end, deadline, March(9, 9)).State, dlOnTime);
    EXPECT_FALSE(EndsAfterDeadline(March(5, 23), March(5, 23, 59)));
    EXPECT_TRUE(EndsAfterDeadline(March(6, 13), March(5, 23, 59)));
}

TEST(EventRules, Looks)
{
    EXPECT_EQ(CommisionStatusImageIndex(csToCheck, 100), 6);
    EXPECT_EQ(CommisionStatusImageIndex(csReported, 100), 3);
    for (const auto &[kind, subKind, image] : {std::tuple(10, 8, 19), {12, 2, 12}, {13, 0, 2}, {15, 3, 43}, {0, 1, 25}})
        EXPECT_EQ(CommisionKindImageIndex(kind, subKind), image);
    EXPECT_EQ(CommisionProgressText(D("99.500")), "99,5%");

    TCellParams cell{};
    SetCommisionFontByValues(rzNote, csDone, false, cell);
    EXPECT_TRUE(cell.Bold && !cell.StrikeOut && !cell.Color.isValid());
    SetCommisionFontByValues(rzTask, csDone, true, cell);
    EXPECT_TRUE(!cell.Bold && cell.StrikeOut && cell.Color == QColor(0, 128, 0));
}

} // namespace
