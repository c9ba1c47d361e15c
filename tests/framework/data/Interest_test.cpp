#include "framework/data/Interest.h"

TEST(Interest, OverdueInvoiceAcrossAChangeOfRates)
{
    const QMap<QDate, TDecimal> rates{{QDate(2025, 1, 1), 10}, {QDate(2026, 1, 1), 12}};
    const auto periods = BuildRatePeriods(rates, QDate(2025, 12, 22), QDate(2026, 1, 11));
    EXPECT_EQ(periods, (QList<TRatePeriod>{{QDate(2025, 12, 22), QDate(2026, 1, 1), 10},
                                           {QDate(2026, 1, 1), QDate(2026, 1, 11), 12}}));
    EXPECT_EQ(InterestOverPeriods(periods, 3650).ToString(), "22.0000");
    // The last rate stays in force; before the first there is none.
    const auto interest = [&](int year) {
        return InterestOverPeriods(BuildRatePeriods(rates, QDate(year, 3, 1), QDate(year, 3, 11)), 3650);
    };
    EXPECT_EQ(interest(2030), 12);
    EXPECT_EQ(interest(2020), 0);
    EXPECT_TRUE(BuildRatePeriods(rates, QDate(2026, 1, 1), QDate(2026, 1, 1)).isEmpty());
}
