#pragma once

#include <QWidget>

class QChartView;
class TClientDataSet;

/// One column of the rows in a chart.
struct TChartedColumn
{
    QString Field, Caption;
    bool AsBars = false;      // instead of a line
    bool OnRightAxis = false; // for figures of another size; such a line is dashed
};

/// Columns of a dataset as lines and bars, with the rows from left to right.
class TSeriesChart : public QWidget
{
public:
    /// Each row is called by what it holds in that field.
    TSeriesChart(const QString &title, const QString &labelField, const QList<TChartedColumn> &series);

    /// The rows as they are now.
    void Draw(TClientDataSet &rows);

private:
    const QString FTitle, FLabelField;
    const QList<TChartedColumn> FSeries;
    QChartView *const FView;
};
