#pragma once

#include <QDate>
#include <QList>
#include <QMap>

#include "platform/data/TDecimal.h"

/// Days for which one yearly rate in per cent applies; the last day is the next period's first.
struct TRatePeriod
{
    QDate From, To;
    TDecimal Rate;
    bool operator==(const TRatePeriod &) const = default;
};

/// The rates in force between two dates. Each rate applies from its date on, until the next one; before the first there
/// is none.
QList<TRatePeriod> BuildRatePeriods(const QMap<QDate, TDecimal> &rates, QDate from, QDate to);
/// What an amount costs over the periods, a year having 365 days; with four places.
TDecimal InterestOverPeriods(const QList<TRatePeriod> &periods, const TDecimal &amount);
