#pragma once

#include <QVariant>

class TReport;
class TReportObject;

/// A window that takes part in the printout of its list: with rows of its own, names that only it knows, or another way
/// of writing a sum.
class IDBReportOwner
{
public:
    virtual ~IDBReportOwner() = default;

    /// The template has been read, the columns are not there yet.
    virtual void ReportPrepared(TReport &) {}
    /// Asked for every name of the template, after the list has answered.
    virtual void SupplyReportValue(const QString &, QVariant &) {}
    /// Before anything is printed; it may still be changed.
    virtual void ReportObjectPrint(TReportObject &) {}
    /// May change how the sum of a column is written.
    virtual void FormatReportValue(const QString &, const QVariant &, QString &) {}
};
