#pragma once

#include <QDate>

/// Which days are worked and which is the next one. This one knows no calendar but the week: only Sundays are free.
class TSysKalendarzPersist
{
public:
    virtual ~TSysKalendarzPersist() = default;

    static bool IsSunday(QDate date) { return date.dayOfWeek() == Qt::Sunday; }
    static bool IsSaturday(QDate date) { return date.dayOfWeek() == Qt::Saturday; }

    virtual bool IsWorkingDay(QDate date) { return !IsSunday(date); }
    /// A Sunday or feast on which nobody works.
    virtual bool IsHoliday(QDate date) { return IsSunday(date); }
    virtual bool IsFeast(QDate) { return false; }
    bool IsSundayOrFeast(QDate date) { return IsSunday(date) || IsFeast(date); }
    /// Whether the calendar itself says that the day is worked.
    virtual bool IsWorkingDayStrict(QDate) { return false; }

    /// Colleagues may have changed days. For whoever decides by them or is about to paint them.
    virtual void ReadAgain() {}

    /// Whether Saturdays are free that the calendar does not name.
    void SetSaturdayFree(bool free) { FSaturdayFree = free; }

    // From the day after or before on. Where there is none within a hundred days, the next one.
    QDate NextWorkingDay(QDate date) { return Step(date, 1, &TSysKalendarzPersist::IsWorkingDay); }
    QDate PriorWorkingDay(QDate date) { return Step(date, -1, &TSysKalendarzPersist::IsWorkingDay); }
    QDate NextHoliday(QDate date) { return Step(date, 1, &TSysKalendarzPersist::IsHoliday); }
    QDate NextWorkingDayStrict(QDate date) { return Step(date, 1, &TSysKalendarzPersist::IsWorkingDayStrict); }

protected:
    bool IsFreeByWeek(QDate date) const { return IsSunday(date) || (FSaturdayFree && IsSaturday(date)); }

private:
    QDate Step(QDate date, int direction, bool (TSysKalendarzPersist::*test)(QDate));

    bool FSaturdayFree = false;
};

/// Never null.
extern TSysKalendarzPersist *SysKalendarz;
