#pragma once

#include <QObject>

class TDataSet;
class TField;
class TShlOperacje;

/// What follows from a field of a trade document's header, whoever keeps the document while it is typed: the day when
/// it is due, its rate, its day of VAT. The document owns them.
class THeaderRules : public QObject
{
    Q_OBJECT
public:
    /// Rules for this header; they hold from its next opening on.
    explicit THeaderRules(TShlOperacje &header);

Q_SIGNALS:
    /// The clerk would not have it follow: he types it himself.
    void VatDateIsTyped();

private:
    void LookAtDueDate();
    void DueDateFollows();
    void VatDayFollows(const TField &date);

    TShlOperacje &FHeader;
    bool FIsDueTyped = false;
};

/// Whose paper says another day than his terms keeps it when the day of issue is corrected, or the customer named after
/// it brings his terms. Invalid for the usual one.
QDate TypedDueDate(const TDataSet &header);

/// A published rate follows the day; one that is typed stays.
void LetRateFollow(TShlOperacje &header);

/// The expected day of payment follows that date, if the company wants it to.
void SetExpectedPaymentDate(TDataSet &header, const QString &dateField);
