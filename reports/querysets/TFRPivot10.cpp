#include "TFRPivot10.h"

#include "framework/forms/TextFiles.h"
#include "framework/props/Files.h"
#include "framework/props/JClasses.h"
#include "platform/data/TDataSet.h"
#include "platform/forms/TFormView.h"

#include <QtCharts>

/// More bars than these tell nothing.
static constexpr int MostBars = 30, MostSeries = 12;

TFRPivot10::TFRPivot10(const TSQD &definition, TDataSet &rows)
    : FDataSet(rows), FPages(new QStackedWidget), FTable(new QTableView), FChart(new QChartView)
{
    AddDimensions(definition);
    FChoices =
        new TFormView(Form{Row{Chooser(FRow, FDimensions, "&Wiersze:"), Chooser(FColumn, FDimensions, "&Kolumny:"),
                               Chooser(FAmount, FAmounts, "W&artości:"),
                               Input(FAsChart, "Pokaż w&ykres").OnChange([this] { Refresh(); }),
                               Button("&Html", [this] { ExportHtml(); })}},
                      this);
    FTable->setModel(&FModel);
    FTable->verticalHeader()->setDefaultSectionSize(fontMetrics().height() * 3 / 2);
    FChart->setRenderHint(QPainter::Antialiasing);
    FPages->addWidget(FTable);
    FPages->addWidget(FChart);
    auto *const column = new QVBoxLayout(this);
    column->addWidget(FChoices);
    column->addWidget(FPages, 1);
}

/// What the query names for lines, for columns and for sums; the user may exchange them. Several together are one
/// choice more.
void TFRPivot10::AddDimensions(const TSQD &definition)
{
    FDimensions.push_back({"(nie dziel)", {}, {}});
    for (const auto pane : {TViewDimItem::dvpRow, TViewDimItem::dvpCol, TViewDimItem::dvpSum}) {
        auto &choices = pane == TViewDimItem::dvpSum ? FAmounts : FDimensions;
        TAxis all;
        for (const auto &dimension : definition.ViewDimCollection) {
            const TField *const field = FDataSet.FindField(dimension->FieldName);
            if (dimension->ViewDimPane != pane || !field)
                continue;
            const QString label = dimension->DisplayName.isEmpty() ? field->DisplayLabel() : dimension->DisplayName;
            choices.push_back({label, {dimension->FieldName}, dimension->DisplayFormat});
            all.Caption += (all.Caption.isEmpty() ? "" : ", ") + label;
            all.Fields += dimension->FieldName;
        }
        if (pane != TViewDimItem::dvpSum && all.Fields.size() > 1)
            choices.push_back(all);
        if (pane != TViewDimItem::dvpSum && !all.Fields.isEmpty())
            (pane == TViewDimItem::dvpRow ? FRow : FColumn) = int(choices.size()) - 1;
    }
    FAmounts.push_back({"Liczba pozycji", {}, "#,##0"});
}

TFormElement TFRPivot10::Chooser(int &choice, const std::vector<TAxis> &choices, const QString &caption)
{
    TChoices texts;
    for (const TAxis &offered : choices)
        texts += {int(texts.size()), offered.Caption, {}};
    return Input(choice, caption).Choices(texts).OnChange([this] { Refresh(); });
}

void TFRPivot10::Refresh()
{
    const TAxis &amount = FAmounts[FAmount];
    if (FDataSet.Active())
        FModel.Fill(FDataSet, FDimensions[FRow].Fields, FDimensions[FColumn].Fields, amount.Fields.value(0),
                    amount.Format);
    FTable->resizeColumnsToContents();
    if (FAsChart)
        ShowChart();
    FPages->setCurrentIndex(FAsChart);
}

void TFRPivot10::ShowChart()
{
    const QStringList rows = FModel.RowLabels().mid(0, MostBars), columns = FModel.ColumnLabels().mid(0, MostSeries);
    auto *const bars = new QHorizontalStackedBarSeries;
    auto *const names = new QBarCategoryAxis;
    for (int row = int(rows.size()) - 1; row >= 0; --row) // they are drawn from below
        names->append(rows[row]);
    for (int column = 0; column < columns.size(); ++column) {
        auto *const set = new QBarSet(columns[column]);
        for (int row = int(rows.size()) - 1; row >= 0; --row)
            *set << FModel.Amount(row, column).ToDouble();
        bars->append(set);
    }
    names->setTruncateLabels(false);
    QFont small = font();
    small.setPointSizeF(small.pointSizeF() * 0.8);
    names->setLabelsFont(small);
    auto *const amounts = new QValueAxis;
    amounts->setLabelFormat("%.0f");
    auto *const chart = new QChart;
    chart->setLocalizeNumbers(true);
    chart->addSeries(bars);
    chart->addAxis(names, Qt::AlignLeft);
    chart->addAxis(amounts, Qt::AlignBottom);
    bars->attachAxis(names);
    bars->attachAxis(amounts);
    amounts->applyNiceNumbers();
    chart->setTitle(FAmounts[FAmount].Caption);
    chart->legend()->setVisible(columns.size() > 1);
    chart->legend()->setAlignment(Qt::AlignBottom);
    const std::unique_ptr<QChart> before(FChart->chart());
    FChart->setChart(chart);
}

/// For mails and spreadsheets.
void TFRPivot10::ExportHtml()
{
    const auto line = [](const QString &tag, const QStringList &cells) {
        QString html = "<tr>";
        for (const QString &cell : cells)
            html += QString("<%1>%2</%1>").arg(tag, cell.toHtmlEscaped());
        return html + "</tr>\n";
    };
    QStringList titles{QString()};
    for (int column = 0; column < FModel.columnCount(); ++column)
        titles += FModel.headerData(column, Qt::Horizontal, Qt::DisplayRole).toString();
    QString html = "<!DOCTYPE html><meta charset=\"utf-8\"><table border=\"1\" cellspacing=\"0\" cellpadding=\"4\">\n" +
                   line("th", titles);
    for (int row = 0; row < FModel.rowCount(); ++row) {
        QStringList cells{FModel.headerData(row, Qt::Vertical, Qt::DisplayRole).toString()};
        for (int column = 0; column < FModel.columnCount(); ++column)
            cells += FModel.index(row, column).data().toString();
        html += line("td", cells);
    }
    const QString file =
        QString("%1/%2.html").arg(GetTempSubFolder("Zestawienia"), QUuid::createUuid().toString(QUuid::WithoutBraces));
    WriteTextFile(file, html + "</table>\n");
    DBScreenApp->ShellOpen(file);
}
