#pragma once

#include <QDateTime>

#include "platform/data/TDecimal.h"

class TDataSet;

// The rules of an event's times.

/// Start, end and the hours between them, which have to agree. An event has two: the planned and the actual one.
struct TTimeTriple
{
    QDateTime Start, End;
    TDecimal Duration;
    bool operator==(const TTimeTriple &) const = default;
};

enum TTripleChange {
    tcStartMoved,
    tcEndFromDuration, // the duration has changed
    tcDurationFromEnd  // the end has
};
/// The triple in order again. Every hoursPerDay hours of the duration take a day. A missing date moves nothing, and
/// neither does an end before the start: people type its day before its hour.
TTimeTriple UpdateTimeTriple(TTimeTriple times, TTripleChange change, int hoursPerDay = 24);
/// What is wrong with the times; empty when nothing is.
QString WhyTimesDisagree(const TTimeTriple &times);

/// Whether a deadline is a whole day, to its end.
bool DeadlineEndsItsDay();
/// By more than the rounding to whole days forgives.
bool EndsAfterDeadline(const QDateTime &end, const QDateTime &deadline);

enum TDeadlineState { dlOnTime, dlEndPassed, dlDeadlinePassed };
struct TDelay
{
    TDeadlineState State = dlOnTime;
    TDecimal Hours; // whole ones, but for the first
    /// "Termin zakończenia upłynął 3 godz. temu"; empty when on time.
    QString Text() const;
};
/// Only an event that is reported or in progress can be late.
TDelay CalcDeadlineState(int status, const QDateTime &end, const QDateTime &deadline, const QDateTime &now);
/// Now. What stands below an event may last longer than it was to last itself.
TDelay DelayOf(const TDataSet &event);
