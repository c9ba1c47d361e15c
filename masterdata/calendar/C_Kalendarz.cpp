#include "C_Kalendarz.h"

static TSysKalendarzPersist WeekOnly;
TSysKalendarzPersist *SysKalendarz = &WeekOnly;

QDate TSysKalendarzPersist::Step(QDate date, int direction, bool (TSysKalendarzPersist::*test)(QDate))
{
    int days = 1;
    while (days <= 100 && !(this->*test)(date.addDays(days * direction)))
        ++days;
    return date.addDays(days * direction);
}
