#pragma once

#include <QDate>

/// The year whose values count: bonuses, categories. While the company keeps no books here it is that of the calendar.
inline int AccountingYear()
{
    return QDate::currentDate().year();
}
