#include "GridReport.h"

#include "framework/data/JDB.h"
#include "framework/grids/TGridList.h"
#include "framework/props/JClasses.h"
#include "platform/forms/TFormDialog.h"
#include "platform/reports/ReportExport.h"
#include "platform/reports/ReportPrinting.h"
#include "platform/reports/TPreparedPages.h"
#include "platform/reports/TReport.h"
#include "platform/reports/TReportDataSet.h"
#include "platform/reports/TReportPreview.h"

namespace {

struct TColumn
{
    QString Caption, FieldName, Sum;
    double Width; // millimetres
    bool Right;
};

std::vector<TColumn> ColumnsOf(const TGridList &grid)
{
    constexpr double character = 1.6, padding = 3;
    std::vector<TColumn> columns;
    const TDataSetModel &model = *grid.Model();
    for (int place = 0; place < model.columnCount(); ++place) {
        const int column = grid.horizontalHeader()->logicalIndex(place);
        TField *const field = model.FieldAt(column);
        if (field && !grid.isColumnHidden(column))
            columns.push_back({.Caption = model.Caption(column).replace(u'|', u' '),
                               .FieldName = field->FieldName(),
                               .Sum = grid.FooterRowCount() > 0 ? grid.OnFooterText(field, 0) : QString(),
                               .Width = model.Width(column) * character + padding,
                               .Right = field->Alignment().testFlag(Qt::AlignRight)});
    }
    return columns;
}

/// Text that is no expression, whatever stands in it.
QString Plain(QString text)
{
    return text.replace(u'[', u'(').replace(u']', u')').toHtmlEscaped();
}

/// A band with a cell for each column.
QString Band(const char *name, const char *attributes, const char *look, const std::vector<TColumn> &columns,
             const std::function<QString(const TColumn &)> &text)
{
    QString band = QStringLiteral("<%1 Height=\"5\" %2>").arg(QLatin1String(name), QLatin1String(attributes));
    double left = 0;
    for (const TColumn &column : columns) {
        band +=
            QStringLiteral("<Memo Left=\"%1\" Width=\"%2\" Height=\"5\" Style=\"%3\" HAlign=\"%4\" WordWrap=\"yes\" "
                           "Grow=\"yes\" FillHeight=\"yes\">%5</Memo>")
                .arg(left, 0, 'f', 1)
                .arg(column.Width, 0, 'f', 1)
                .arg(QLatin1String(look), column.Right ? QStringLiteral("Right") : QStringLiteral("Left"),
                     text(column));
        left += column.Width;
    }
    return band + QStringLiteral("</%1>").arg(QLatin1String(name));
}

QByteArray TemplateOf(const std::vector<TColumn> &columns, const QString &caption)
{
    constexpr double portrait = 186, landscape = 273;
    const double width = std::accumulate(columns.begin(), columns.end(), 0.0,
                                         [](double sum, const TColumn &column) { return sum + column.Width; });
    const bool sideways = width > portrait;
    const QString page = QStringLiteral(R"(<Report Title="%1">
        <Style Name="Default" FontSize="8"/>
        <Style Name="Head" FontSize="7" Bold="yes" Frame="Bottom" FrameWidth="0.75"/>
        <Style Name="Row" Frame="Bottom" FrameWidth="0.25" FrameColor="#d0d0d0"/>
        <Style Name="Sum" Bold="yes"/>
        <Style Name="Quiet" FontSize="7" TextColor="#606060"/>
        <Page Paper="A4" Orientation="%2" LeftMargin="12" RightMargin="12" TopMargin="12" BottomMargin="10">
        <ReportTitle Height="12"><Memo Width="%3" Height="9" FontSize="14" Bold="yes">%1</Memo></ReportTitle>%4
        <PageFooter Height="6"><Memo Top="1" Width="%5" Height="5" Style="Quiet">[V_Foot]</Memo>
        <Memo Left="%5" Top="1" Width="30" Height="5" Style="Quiet" HAlign="Right">Strona [Page] z [TotalPages]</Memo>
        </PageFooter></Page></Report>)");
    const double paper = sideways ? landscape : portrait;
    const QString bands =
        Band("DataHeader", "Repeat=\"yes\"", "Head", columns,
             [](const TColumn &column) { return Plain(column.Caption); }) +
        Band("Data", "Name=\"Rows1\" DataSet=\"Rows\"", "Row", columns,
             [](const TColumn &column) {
                 return QStringLiteral("[Rows.\"%1\"]").arg(column.FieldName.toHtmlEscaped());
             }) +
        Band("DataFooter", "", "Sum", columns, [](const TColumn &column) { return Plain(column.Sum); });
    return page
        .arg(Plain(caption), sideways ? QStringLiteral("Landscape") : QStringLiteral("Portrait"),
             QString::number(paper), bands, QString::number(paper - 30))
        .toUtf8();
}

void Print(const TPreparedPages &pages)
{
    if (TPrintOptions options; AskPrintOptions(pages, options))
        PrintPages(pages, options);
}

void SaveAsPdf(const TPreparedPages &pages, const QString &caption)
{
    QString fileName = caption;
    if (DBScreenApp->SaveFileDialog(fileName, QStringLiteral("pdf"), QStringLiteral("Dokument PDF|*.pdf")))
        ExportPdf(pages, fileName);
}

void Preview(TReport &report, const QString &caption)
{
    auto *const view = new TReportPreview;
    TFormDialog window(caption);
    const int line = window.fontMetrics().height();
    window.setObjectName(QStringLiteral("GridReport"));
    view->setMinimumSize(line * 50, line * 34);
    window.SetForm(Form{Control(view)});
    window.AddSideButton(
        QStringLiteral("&Drukuj..."), [view] { Print(*view->Pages()); }, QStringLiteral("document-print"));
    window.AddSideButton(
        QStringLiteral("Zapisz jako &PDF..."), [&] { SaveAsPdf(*view->Pages(), caption); },
        QStringLiteral("document-save"));
    window.AddButton(QStringLiteral("Zamknij"), mrCancel);
    QTimer::singleShot(0, view, [&] { view->Prepare(report); });
    window.exec();
    view->Cancel();
}

} // namespace

void PrintGrid(const TGridList &grid, const QString &caption, TPrintKind kind)
{
    TDataSet *const dataSet = grid.DataSet();
    if (!dataSet || dataSet->IsEmpty())
        return;
    const TDataSetPosition position(dataSet);
    TReport report;
    TDBReportDataSet rows(QStringLiteral("Rows"), dataSet);
    report.AddDataSet(&rows);
    report.OnGetValue = [](const QString &name, QVariant &value) {
        if (name == QLatin1String("V_Foot"))
            value = AppSupport ? AppSupport->GetPrintedByText(true, {}) : QString();
    };
    report.LoadFromText(TemplateOf(ColumnsOf(grid), caption));
    if (kind == pkPreview)
        return Preview(report, caption);
    report.Prepare();
    Print(*report.Pages());
}
