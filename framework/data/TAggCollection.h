#pragma once

#include <QList>
#include <QVariant>

class TAggLinkFieldList;
class TPersistentDataSetShell;

enum TSumFunction { sfSUM, sfMul, sfAvg, sfMin, sfMax };

struct TAggItem
{
    QString AssociateField; // the column it belongs to
    QString DisplayLabel;
    QString DisplayFormat;
    TSumFunction SumFunction = sfSUM;
    /// "Sum(ilosc * cena)", or only what is summed up of each row.
    QString RowExpr;
};

/// The sums of a list for panels beside it: over all rows shown, and over the checked ones. They follow every change by
/// themselves.
class TAggCollection : public QList<TAggItem>
{
public:
    explicit TAggCollection(const TPersistentDataSetShell &shell) : FShell(shell) {}

    /// Adds the sums that stand below the columns of the list.
    void AddFromAggregateLinks(const TAggLinkFieldList &links);

    /// Sums up the values of the columns, whatever the expressions say, and so not as the list itself does. A row
    /// without a value counts in averages then.
    bool ByFieldValues = false;

    /// None while the list is closed or has nothing to sum up.
    QVariant GetResult(const TAggItem &item, bool ofChecked = false) const;
    QString GetDisplayResult(const TAggItem &item, bool ofChecked = false) const;
    int GetRowCount(bool ofChecked = false) const;

private:
    QVariant Aggregate(const QString &expression, bool ofChecked) const;

    const TPersistentDataSetShell &FShell;
};
