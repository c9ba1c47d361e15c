#include "C_CommisionTimes.h"

#include "C_CommisionKinds.h"
#include "framework/props/Dates.h"
#include "framework/props/TSetting.h"
#include "platform/data/Durations.h"
#include "platform/data/TDataSet.h"
#include "platform/data/TField.h"

TTimeTriple UpdateTimeTriple(TTimeTriple times, TTripleChange change, int hoursPerDay)
{
    if (!times.Start.isValid())
        return times;
    if (change != tcDurationFromEnd)
        times.End = AddWorkHours(times.Start, times.Duration, hoursPerDay);
    else if (times.End >= times.Start)
        times.Duration = HoursBetween(times.Start, times.End);
    return times;
}

QString WhyTimesDisagree(const TTimeTriple &times)
{
    const QString format = "dd.MM.yyyy HH:mm";
    return times.Start.isValid() && times.End.isValid() && times.End < times.Start
               ? QString("Zakończenie (%1) wypada przed rozpoczęciem (%2).")
                     .arg(times.End.toString(format), times.Start.toString(format))
               : QString();
}

static const TSetting<bool> EndsItsDay("", "CRM_WymusDeadLine23_59_59", true);

bool DeadlineEndsItsDay()
{
    return EndsItsDay();
}

bool EndsAfterDeadline(const QDateTime &end, const QDateTime &deadline)
{
    const auto nearestDay = [](const QDateTime &moment) { return moment.date().addDays(moment.time().hour() >= 12); };
    return end.isValid() && deadline.isValid() && nearestDay(end) > nearestDay(deadline);
}

QString TDelay::Text() const
{
    const QString hours = FormatDurationText("TH", Hours);
    switch (State) {
    case dlEndPassed:
        return QString("Termin zakończenia upłynął %1 temu").arg(hours);
    case dlDeadlinePassed:
        return QString("Ostateczny termin zakończenia został już przekroczony o %1").arg(hours);
    default:
        return {};
    }
}

TDelay CalcDeadlineState(int status, const QDateTime &end, const QDateTime &deadline, const QDateTime &now)
{
    if (status != csReported && status != csInProgress && status != csSuspended)
        return {};
    for (const auto &[state, term] : {std::pair(dlDeadlinePassed, deadline), std::pair(dlEndPassed, end)})
        if (term.isValid() && now > term) {
            const TDecimal hours = HoursBetween(term, std::max(now, term.addSecs(60)));
            return {state, hours > 1 ? hours.Rounded(0) : hours};
        }
    return {};
}

TDelay DelayOf(const TDataSet &event)
{
    return CalcDeadlineState(event["Status"]->AsInteger(),
                             std::max(event["EndTime"]->AsDateTime(), event["AGG_EndTime"]->AsDateTime()),
                             event["DeadLine"]->AsDateTime(), QDateTime::currentDateTime());
}
