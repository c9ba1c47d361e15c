#pragma once

#include <QDate>

#include "platform/data/TDecimal.h"
#include "platform/data/TSqlText.h"

// A document is valued at the last rate published before its day, never at that of the day itself. Rates are those of
// the home currency, number 0, for one unit. Routines ask _Rate_Before.

/// Raises when there is none.
TDecimal GetExchangeRateBefore(int currency, int table, QDate day);
/// The table's number of that same rate; empty for the home currency and without a rate.
QString GetRateTableNumberBefore(int currency, int table, QDate day);
/// Today for the home currency and without a rate.
QDate GetRateDateBefore(int currency, int table, QDate day);

/// Whether it is the last one published before that day.
bool IsPublishedRate(const TDecimal &rate, int currency, int table, QDate day);
/// Whoever has left out a comma is asked: false for a rate that he doesn't mean. It is doubted where the last one
/// published before that day is less than half of it, or more than double.
bool AcceptsRate(const TDecimal &rate, int currency, int table, QDate day, const TDecimal &units = 1);

// At the rate that holds today, to four places.
TDecimal ToHomeCurrency(int currency, int table, const TDecimal &amount);
TDecimal FromHomeCurrency(int currency, int table, const TDecimal &amount);

/// A currency with its rate for some day, which may be missing: that is an error only for who needs it.
struct TCurrencyRate
{
    int Currency = 0;
    TDecimal Known; // 0: none
    QString Symbol;

    TDecimal Rate(QDate day) const;
    /// Columns "kurs" and "symbol_waluty" for a query that names the currency by this expression.
    static TSqlText Columns(const TSqlText &currency, int table, QDate day);
};
