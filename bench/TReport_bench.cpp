#include <QPageLayout>
#include <QPageSize>
#include <QPdfWriter>
#include <QTemporaryDir>

#include "TBench.h"

#include "framework/data/JDB.h"
#include "framework/grids/TGridList.h"
#include "framework/props/Files.h"
#include "framework/reports/TColumnList.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TSQLConnection.h"
#include "platform/data/TSQLDataSet.h"
#include "platform/reports/ReportExport.h"
#include "platform/reports/TReport.h"

namespace {
constexpr double RowHeight = 14; // in 1/96 inch, as everything here
constexpr double LetterSize = 7;

struct TColumn
{
    const char *Name;
    double Width;
    bool Right;
};
constexpr TColumn Columns[] = {
    {"idn", 45, true},    {"symbol", 80, false}, {"nazwa", 190, false}, {"jm", 30, false},      {"cena", 60, true},
    {"brutto", 60, true}, {"ilosc", 60, true},   {"wartosc", 75, true}, {"magazyn", 55, false}, {"data", 60, false}};

/// A hundred thousand goods with ten columns of the kinds that lists have.
class TGoods : public TSQLDataSet
{
public:
    TGoods() : TSQLDataSet(nullptr, &FConnection)
    {
        FConnection.SetParams(BenchParams());
        FConnection.Open();
        SetCommandText("SELECT seq idn, CONCAT('T', LPAD(seq, 6, '0')) symbol,"
                       " CONCAT('Śruba z łbem sześciokątnym M', seq % 20 + 4, '×', seq % 90 + 10) nazwa, 'szt.' jm,"
                       " seq * 1.17 cena, seq * 1.44 brutto, seq % 1000 * 0.25 ilosc, seq * 4.21 wartosc,"
                       " CONCAT('MAG ', seq % 7) magazyn, DATE('2026-12-26') data"
                       " FROM seq_1_to_1000000 WHERE seq <= 100000");
        Open();
    }

private:
    TSQLConnection FConnection;
};

double Ours()
{
    TGoods goods;
    TDBReportDataSet data("towary", &goods);
    TReport report;
    report.AddDataSet(&data);
    auto *page = new TReportPage(&report);
    page->SetOrientation(TReportPage::Landscape);
    auto *band = new TReportBand(TReportBand::Data, page);
    band->DataSet = "towary";
    band->Height = RowHeight;
    double left = 0;
    for (const TColumn &column : Columns) {
        auto *memo = new TMemoView(band);
        memo->SetBounds(left, 0, column.Width, RowHeight);
        memo->Text = QStringLiteral("[towary.\"%1\"]").arg(QLatin1String(column.Name));
        memo->Look.FontSize = LetterSize;
        memo->Look.Frame = TReportLook::All;
        memo->Look.HAlign = column.Right ? TTextLook::Right : TTextLook::Left;
        memo->Look.VAlign = TTextLook::Middle;
        left += column.Width;
    }
    const QTemporaryDir folder;
    return Milliseconds([&] {
        report.Prepare();
        ExportPdf(*report.Pages(), folder.filePath("lista.pdf"));
    });
}

/// As people print it from its window: with wrapped texts, numbered rows and a foot on every page.
double FromItsWindow()
{
    TGoods goods;
    TDataSource source(nullptr, &goods);
    TGridList grid;
    grid.SetDataSource(&source);
    TDBReportDataSet data("Rows", &goods);
    const TDataSetPosition position(&goods); // as whoever prints a list keeps it
    const QTemporaryDir folder;
    return Milliseconds([&] {
        TReport report;
        report.LoadFromFile(FindReportFile("DBReport_.fr3", false, false));
        report.AddDataSet(&data);
        TColumnList list(grid);
        report.OnGetValue = [&](const QString &name, QVariant &value) { value = list.ValueOf(name); };
        list.BuildLayout(report);
        report.Prepare();
        ExportPdf(*report.Pages(), folder.filePath("lista.pdf"));
    });
}

/// The same texts and lines, drawn one after another.
double Reference()
{
    TGoods goods;
    QStringList texts;
    for (int row = 0; row < goods.RecordCount(); ++row)
        for (const TField *field : goods.Fields())
            texts += goods.DisplayTextAt(row, field);
    const QTemporaryDir folder;
    return Milliseconds([&] {
        QPdfWriter writer(folder.filePath("lista.pdf"));
        writer.setPageLayout(
            QPageLayout(QPageSize(QPageSize::A4), QPageLayout::Landscape, {10, 10, 10, 10}, QPageLayout::Millimeter));
        writer.setResolution(960);
        const double scale = 10;
        QPainter painter(&writer);
        QFont font("Noto Sans");
        font.setPointSizeF(LetterSize);
        painter.setFont(font);
        const int rowsOfPage = int(writer.height() / scale / RowHeight);
        const qsizetype rows = texts.size() / qsizetype(std::size(Columns));
        for (qsizetype row = 0; row < rows; ++row) {
            const double top = double(row % rowsOfPage) * RowHeight;
            if (row > 0 && top == 0)
                writer.newPage();
            double left = 0;
            for (size_t i = 0; i < std::size(Columns); ++i) {
                const TColumn &column = Columns[i];
                const QRectF cell((left + 3) * scale, top * scale, (column.Width - 6) * scale, RowHeight * scale);
                painter.drawText(cell, Qt::AlignVCenter | (column.Right ? Qt::AlignRight : Qt::AlignLeft),
                                 texts[row * qsizetype(std::size(Columns)) + qsizetype(i)]);
                left += column.Width;
                if (top == 0)
                    painter.drawLine(QPointF(left * scale, 0), QPointF(left * scale, rowsOfPage * RowHeight * scale));
            }
            painter.drawLine(QPointF(0, top * scale), QPointF(left * scale, top * scale));
        }
    });
}

const TBench Printing("a list of 100,000 rows to PDF, ms", 1.5, Ours, Reference);
const TBench PrintingWindow("a window's list of 100,000 rows to PDF, ms", 1.5, FromItsWindow, Reference);
} // namespace
