#pragma once

#include <QDate>

/// What somebody chose about days, for the next window of that kind. The next day begins anew, also in a program that
/// runs on: what nobody has chosen today is today's.
template <typename T>
class TChosenToday
{
public:
    T ValueOr(const T &initial, QDate today = QDate::currentDate()) const { return FDay == today ? FValue : initial; }
    void Choose(const T &value, QDate today = QDate::currentDate())
    {
        FValue = value;
        FDay = today;
    }

private:
    T FValue{};
    QDate FDay;
};
