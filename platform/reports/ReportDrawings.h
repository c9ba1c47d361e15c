#pragma once

#include <QSizeF>
#include <QString>

class IReportValues;
class TReportDataSet;
class TBarcodeView;
class TChartView;

// Drawings that other libraries make, recorded in 1/96 inch.

struct TReportDrawing
{
    QByteArray Data; // of a QPicture; empty when there is none
    QSizeF Size;
    QString Error; // why there is none
};

TReportDrawing DrawBarcode(const TBarcodeView &view, const QString &text);
/// Walks through the dataset for it.
TReportDrawing DrawChart(const TChartView &view, const QString &title, TReportDataSet *dataSet, IReportValues &values);
