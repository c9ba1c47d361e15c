#pragma once

#include <QList>

class TDataSet;

/// Which rows a dataset shows in which order, for those who learn of a change only after it. Costs nothing until the
/// rows change.
class TShownRows
{
public:
    TShownRows() = default;
    explicit TShownRows(const TDataSet &dataSet);

    int Count() const { return int(FRows.size()); }
    /// As TDataSet::RowIdAt told it then.
    quint64 operator[](int place) const { return FFirstId + FRows[place]; }

private:
    QList<quint32> FRows;
    quint64 FFirstId = 0;
};
