#pragma once

#include <QString>

class QDate;

/// Asks for a span of time: two dates (kind 0), a month (1), a quarter (2) or a year (3). True for "Wybierz"; the
/// arguments are changed only then.
bool EDateRangeExecute(const QString &caption, int &kind, QDate &from, QDate &to);
