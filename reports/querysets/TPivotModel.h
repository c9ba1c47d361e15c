#pragma once

#include <QAbstractTableModel>

#include <optional>

#include "framework/data/JSql.h"
#include "platform/data/TDecimal.h"

class TDataSet;

/// What stands in the cells.
enum TAggType { atSum, atCount, atAvg, atMin, atMax };

/// A column whose values divide the rows; dates by the period they lie in.
struct TPivotDimension
{
    QString FieldName;
    std::optional<TSQLPeriod> Period = {};
    QString Format = {}; // empty: as the list shows it
};

/// Only the rows with one value of a column are counted.
struct TPivotPage
{
    TPivotDimension Dimension;
    QString Label; // as ValuesOf gives it
};

struct TPivotAmount
{
    QString FieldName; // empty: rows are counted
    TAggType AggType = atSum;
    QString Format = {}; // empty: as the list shows it
};

/// Rows of a dataset counted together: a line for each value of some columns, a column for each value of others. Each
/// value of the first column has a line of its own with the sum of those below it. The last line and column hold the
/// totals.
class TPivotModel : public QAbstractTableModel
{
    Q_OBJECT
public:
    using QAbstractTableModel::QAbstractTableModel;

    void Fill(const TDataSet &dataSet, const QList<TPivotDimension> &rows, const QList<TPivotDimension> &columns,
              const TPivotAmount &amount, const QList<TPivotPage> &pages = {});
    /// What a dimension divides the rows into, in order.
    static QStringList ValuesOf(const TDataSet &dataSet, const TPivotDimension &dimension);

    /// What the first dimension divides into, or the next one where that is a single part: for charts. Places in the
    /// table.
    QList<int> MainRows() const { return FRows.Main(); }
    QList<int> MainColumns() const { return FColumns.Main(); }
    /// None where there are no rows.
    std::optional<TDecimal> Amount(int row, int column) const;
    /// A sum of several lines or columns.
    bool IsTotal(int row, int column) const { return FRows.IsTotal(row) || FColumns.IsTotal(column); }
    /// The amounts are days, which no chart can show as lengths.
    bool ShowsDays() const { return FShowsDays; }

    int rowCount(const QModelIndex &parent = {}) const override;
    int columnCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;

private:
    struct TPlace
    {
        QStringList Path; // empty for the total of all
        bool HasParts;
    };
    struct TSide
    {
        QList<TPlace> Places; // in the order of the table
        int Levels = 0;

        QList<int> Main() const;
        bool IsTotal(int place) const { return Places[place].HasParts || (Levels && Places[place].Path.isEmpty()); }
    };
    struct TCell
    {
        TDecimal Sum, Least, Most;
        int Count = 0;
        void Add(const TCell &other);
    };
    class TDivision;

    static TSide SideOf(const TDivision &division);

    TSide FRows, FColumns;
    QHash<std::pair<int, int>, TCell> FCells;
    TAggType FAggType = atSum;
    QString FFormat;
    bool FShowsDays = false; // the first or last one
};
