#pragma once

#include "C_Kalendarz.h"
#include "shell/start/TModule.h"

constexpr int siKalendarzPracy = 5021; // Kalendarz pracy

/// The company's calendar: feasts, church days, and the days that it has declared free or worked. It is read when
/// somebody first asks for a day, and when told to.
class TDKalendarz : public QObject, public TSysKalendarzPersist
{
    Q_OBJECT
public:
    TDKalendarz();
    ~TDKalendarz() override;

    bool IsWorkingDay(QDate date) override;
    bool IsHoliday(QDate date) override;
    bool IsFeast(QDate date) override;
    bool IsWorkingDayStrict(QDate date) override;

    void ReadAgain() override;
    /// A feast or church day of every year: once it is missing, it is added again and free as before.
    static bool ComesBack(QDate date);

private:
    struct TDay
    {
        bool Feast, Worked;
        int Kind;
    };

    /// Null for a day that the calendar does not name.
    const TDay *Find(QDate date);
    static void AddMissingFeasts(QHash<QDate, TDay> &days);

    TSysKalendarzPersist *const FFormer;
    QHash<QDate, TDay> FDays;
};

extern TModule<TDKalendarz> DKalendarz;
