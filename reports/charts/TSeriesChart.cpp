#include "TSeriesChart.h"

#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"

#include <QtCharts>

namespace {

QStringList LabelsOfRows(TClientDataSet &rows, const QString &field)
{
    QStringList labels;
    for (int row = 0; row < rows.RecordCount(); ++row) // charts read every text as markup
        rows.ReadRow(row, [&] { labels += rows.FieldByName(field)->AsString().toHtmlEscaped(); });
    return labels;
}

QList<qreal> ValuesOfRows(TClientDataSet &rows, const QString &field)
{
    QList<qreal> values;
    for (int row = 0; row < rows.RecordCount(); ++row)
        rows.ReadRow(row, [&] { values += rows.FieldByName(field)->AsDecimal().ToDouble(); });
    return values;
}

void AddSeriesTo(QChart &chart, const TChartedColumn &look, const QList<qreal> &values)
{
    if (look.AsBars) {
        auto *const set = new QBarSet(look.Caption);
        set->append(values);
        auto *const bars = new QBarSeries;
        bars->append(set);
        return chart.addSeries(bars);
    }
    auto *const line = new QLineSeries;
    line->setName(look.Caption);
    line->setPointsVisible();
    for (int row = 0; row < values.size(); ++row)
        line->append(row, values[row]);
    chart.addSeries(line);
    if (look.OnRightAxis) // the chart has given it its colour
        line->setPen(QPen(line->color(), line->pen().widthF(), Qt::DashLine));
}

/// With 0 on it, and round numbers.
void FitAxis(QValueAxis &axis, const QList<qreal> &values)
{
    qreal least = 0, most = 1;
    for (const qreal value : values) {
        least = std::min(least, value);
        most = std::max(most, value);
    }
    constexpr qreal room = 1.05; // or the highest point would be cut in half
    axis.setRange(least * room, most * room);
    axis.applyNiceNumbers();
    axis.setLabelFormat(axis.max() - axis.min() < axis.tickCount() - 1 ? "%.1f" : "%.0f");
}

} // namespace

TSeriesChart::TSeriesChart(const QString &title, const QString &labelField, const QList<TChartedColumn> &series)
    : FTitle(title), FLabelField(labelField), FSeries(series), FView(new QChartView)
{
    FView->setRenderHint(QPainter::Antialiasing);
    FView->setMinimumSize(fontMetrics().averageCharWidth() * 125, fontMetrics().height() * 13);
    auto *const layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(FView);
}

void TSeriesChart::Draw(TClientDataSet &rows)
{
    auto *const chart = new QChart;
    const std::unique_ptr<QChart> before(FView->chart());
    FView->setChart(chart);
    chart->setTitle(FTitle.toHtmlEscaped());
    chart->setLocalizeNumbers(true);
    chart->setLocale(ChartLocale());
    chart->setMargins({4, 2, 4, 2});
    chart->layout()->setContentsMargins(0, 0, 0, 0);
    chart->legend()->setAlignment(Qt::AlignRight);
    if (rows.IsEmpty())
        return;

    auto *const labels = new QBarCategoryAxis;
    labels->append(LabelsOfRows(rows, FLabelField));
    labels->setTruncateLabels(false);
    chart->addAxis(labels, Qt::AlignBottom);
    for (const bool right : {false, true}) {
        QValueAxis *axis = nullptr;
        QList<qreal> all;
        for (const TChartedColumn &series : FSeries) {
            if (series.OnRightAxis != right)
                continue;
            if (!axis)
                chart->addAxis(axis = new QValueAxis, right ? Qt::AlignRight : Qt::AlignLeft);
            const QList<qreal> values = ValuesOfRows(rows, series.Field);
            AddSeriesTo(*chart, series, values);
            chart->series().last()->attachAxis(labels);
            chart->series().last()->attachAxis(axis);
            all += values;
        }
        if (axis) {
            FitAxis(*axis, all);
            axis->setGridLineVisible(!right);
        }
    }
}
