#include "Interest.h"

QList<TRatePeriod> BuildRatePeriods(const QMap<QDate, TDecimal> &rates, QDate from, QDate to)
{
    QList<TRatePeriod> periods;
    while (from < to) {
        const auto next = rates.upperBound(from);
        const TDecimal rate = next == rates.begin() ? TDecimal() : *std::prev(next);
        const QDate end = next == rates.end() ? to : qMin(next.key(), to);
        periods += {from, end, rate};
        from = end;
    }
    return periods;
}

TDecimal InterestOverPeriods(const QList<TRatePeriod> &periods, const TDecimal &amount)
{
    TDecimal sum;
    for (const TRatePeriod &period : periods)
        sum += amount * period.Rate * period.From.daysTo(period.To);
    return sum.DividedBy(365 * 100, 4);
}
