#pragma once

#include <QDate>

class TDataSet;

/// The day on which a document counts for VAT; none when it stays.
struct TVatDay
{
    QDate Day;
    bool IsAsked = false; // the clerk may want to type another
};

/// This field (in small letters) has changed: the day follows one of the document's other dates.
TVatDay VatDayAfter(const TDataSet &header, const QString &changed);
