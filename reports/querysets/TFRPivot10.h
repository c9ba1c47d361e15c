#pragma once

#include <QWidget>

#include "TPivotModel.h"
#include "TSQD.h"

class QChartView;
class QStackedWidget;
class QTableView;
class TFormView;

/// The result of a saved query, looked at across: which values stand in lines, which in columns, what is summed. As a
/// table or as a chart.
class TFRPivot10 : public QWidget
{
    Q_OBJECT
public:
    TFRPivot10(const TSQD &definition, TDataSet &rows);

    /// Counts the rows as they are now.
    void Refresh();

private:
    struct TAxis
    {
        QString Caption;
        QStringList Fields;
        QString Format;
    };
    void AddDimensions(const TSQD &definition);
    TFormElement Chooser(int &choice, const std::vector<TAxis> &choices, const QString &caption);
    void ShowChart();
    void ExportHtml();

    TDataSet &FDataSet;
    std::vector<TAxis> FDimensions, FAmounts;
    int FRow = 0, FColumn = 0, FAmount = 0;
    bool FAsChart = false;
    TPivotModel FModel;
    TFormView *FChoices;
    QStackedWidget *FPages;
    QTableView *FTable;
    QChartView *FChart;
};
