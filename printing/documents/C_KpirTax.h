#pragma once

#include <QHash>
#include <QString>

#include "platform/data/TDecimal.h"

// The income tax of somebody who keeps a book of revenue and expenses.

/// What the company has set for a year. The rates are per cent.
struct TIncomeTaxScale
{
    TDecimal TaxFree, FirstThreshold, SecondThreshold;
    TDecimal BasicRate, RateAboveFirst, RateAboveSecond, ReducedAboveFirst, ReducedAboveSecond;

    static TIncomeTaxScale OfYear(int year);
    QString Text() const;
};

TDecimal IncomeTaxRate(const TIncomeTaxScale &scale, bool reduced, const TDecimal &taxBase);

/// A year's sums: the columns of the book, and what the accountant adds to them.
struct TKpirYear
{
    TDecimal Revenue, Purchases, IncidentalCosts, Expenses;
    TDecimal OpeningStock, ClosingStock, ExemptIncome, SocialInsurance, Deductions, Reliefs;

    /// With what the accountant has added. A new year begins with the stock that the last one ended with.
    static TKpirYear Read(int year);
    void Save(int year) const; // only that
};

/// By the names under which templates know them.
QHash<QString, TDecimal> ComputeKpirTax(const TIncomeTaxScale &scale, const TKpirYear &year);
