#pragma once

#include <QWidget>

#include "TSQD.h"

class QChart;
class QChartView;
class QComboBox;
class QLabel;
class QStackedWidget;
class QTableView;
class QToolBar;

/// The result of a saved query, looked at across: which values stand in lines, which in columns, what is summed. As a
/// table or as a chart.
class TFRPivot10 : public QWidget
{
    Q_OBJECT
public:
    TFRPivot10(const TSQD &definition, TDataSet &rows);

    /// Counts the rows as they are now; at the latest when it comes in sight.
    void Refresh();

protected:
    void showEvent(QShowEvent *event) override;

private:
    struct TDimension : TPivotDimension
    {
        QString Caption;
    };
    struct TAmount : TPivotAmount
    {
        QString Caption;
    };
    using TSide = std::vector<int>; // dimensions in use, one within the other; the first one (0) is none

    /// Above the table: which value of a page's dimension is counted.
    struct TPager
    {
        QLabel *Caption;
        QComboBox *Values;
        int Dimension = 0;
    };

    void AddChoices(const TSQD &definition);
    void AddDimension(const TViewDimItem &item, const TField &field, bool inUse);
    void AddAmount(const TViewDimItem &item, const TField &field);
    void BuildTools(QWidget *panel);
    TFormElement Chooser(int &choice, const TChoices &texts, const QString &caption);
    void AddChoosers(TFormElement &form, TSide &side, const QString &caption);
    QList<TPivotDimension> DimensionsOf(const TSide &side) const;

    QLayout *BuildPagers();
    void FillPagers();
    QList<TPivotPage> ChosenPages() const;
    QString Title() const;

    void Count();
    void ShowChart();
    QChart *MakeChart() const;
    void ExportHtml();

    TDataSet &FDataSet;
    std::vector<TDimension> FDimensions;
    std::vector<TAmount> FAmounts;
    TSide FRows, FColumns, FPageSide;
    std::vector<TPager> FPagers;
    int FAmount = 0;
    TPivotModel FModel;

    QToolBar *FTools;
    QStackedWidget *FPages;
    QTableView *FTable;
    QChartView *FChart;
};
