#pragma once

#include <QAbstractTableModel>

#include "platform/data/TDecimal.h"

class TDataSet;

/// Rows of a dataset counted together: a line for each value of some columns, a column for each value of others, and in
/// the cells the sum of an amount, or how many rows there are. The last line and column hold the totals.
class TPivotModel : public QAbstractTableModel
{
    Q_OBJECT
public:
    using QAbstractTableModel::QAbstractTableModel;

    /// Fields by name; without an amount rows are counted.
    void Fill(TDataSet &dataSet, const QStringList &rows, const QStringList &columns, const QString &amount,
              const QString &format = {});

    // For charts: without the totals
    QStringList RowLabels() const { return FRows; }
    QStringList ColumnLabels() const { return FColumns; }
    TDecimal Amount(int row, int column) const { return FCells.value({row, column}); }

    int rowCount(const QModelIndex &parent = {}) const override;
    int columnCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;

private:
    QStringList FRows, FColumns;
    /// Totals stand behind the last row and column.
    QHash<std::pair<int, int>, TDecimal> FCells;
    QString FFormat;
};
