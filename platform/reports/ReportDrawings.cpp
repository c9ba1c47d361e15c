#include "ReportDrawings.h"

#include <QGraphicsScene>
#include <QtCharts>
#include <zint.h>

#include "PagePainter.h"
#include "ReportExpressions.h"
#include "TReportDataSet.h"
#include "TReportObjects.h"
#include "platform/data/Formats.h"

namespace {

/// The library pads, completes and capitalises what does not suit a code; a scanner would then read something else.
/// So each code takes only what it gives back unchanged.
struct TBarcodeKind
{
    const char *Names; // by which templates may get it
    int Symbology;
    const char *Takes;
    bool Checked = false; // the last digit is the check digit of GS1
    bool Lines = true;    // as high as one likes, with digits below
};

/// Goods have numbers of 8, 12 or 13 digits in one column: each is printed in the code that it belongs to.
constexpr const char *Retail = "EAN13 EAN8 UPCA";
constexpr const char *Anything = "(?s).+";

constexpr TBarcodeKind BarcodeKinds[] = {
    {Retail, BARCODE_EANX, "[0-9]{13}|[0-9]{8}", true},
    {Retail, BARCODE_UPCA, "[0-9]{12}", true},
    {"ITF14", BARCODE_ITF14, "[0-9]{14}", true},
    {"SSCC18", BARCODE_NVE18, R"((?:00|\(00\) ?)?\K[0-9]{18})", true},
    {"Code128", BARCODE_CODE128, R"([\x01-\x7f]+)"},
    {"GS1-128", BARCODE_GS1_128, "[ -~]+"},
    {"Code39", BARCODE_CODE39, "[-0-9A-Z. $/+%]+"},
    {"Code93", BARCODE_CODE93, R"([\x01-\x7f]+)"},
    {"Interleaved2of5", BARCODE_C25INTER, "(?:[0-9]{2})+"},
    {"Codabar", BARCODE_CODABAR, "[A-D][-0-9$:/.+]+[A-D]"},
    {"QR", BARCODE_QRCODE, Anything, false, false},
    {"DataMatrix", BARCODE_DATAMATRIX, Anything, false, false},
    {"PDF417", BARCODE_PDF417, Anything, false, false},
    {"Aztec", BARCODE_AZTEC, Anything, false, false},
};

bool HasRightCheckDigit(const QString &digits)
{
    int sum = 0;
    for (qsizetype i = 0; i < digits.size(); ++i)
        sum += digits[digits.size() - 1 - i].digitValue() * (i % 2 == 0 ? 1 : 3);
    return sum % 10 == 0;
}

/// What the library has to be given for a text; empty when the code does not take it.
QString ContentFor(const TBarcodeKind &kind, const QString &text)
{
    const QRegularExpression takes(QRegularExpression::anchoredPattern(QLatin1String(kind.Takes)));
    const QString taken = takes.match(kind.Checked ? text.trimmed() : text).captured();
    if (!kind.Checked || taken.isEmpty())
        return taken;
    return HasRightCheckDigit(taken) ? taken.chopped(1) : QString(); // it adds that digit itself
}

constexpr double BearerWidth = 3;      // in widths of the thinnest line
constexpr double DigitsHeight = 9;     // in widths of the thinnest line
constexpr double DigitsGap = 0.2;      // of their height, below the lines
constexpr double CapitalHeight = 0.72; // of the size of a letter

struct TSymbolDeleter
{
    void operator()(zint_symbol *symbol) const { ZBarcode_Delete(symbol); }
};

/// The symbol as people read it, in letters as large as the space below the lines and between longer ones allows.
void DrawDigits(QPainter &painter, const zint_symbol &symbol, double scale, QRectF space)
{
    QFont font(QStringLiteral("Noto Sans"));
    font.setHintingPreference(QFont::PreferNoHinting);
    AvoidLigatures(font);
    double size = space.height() * (1 - DigitsGap) / CapitalHeight;
    const auto widthOf = [&font](const QString &text) {
        font.setPixelSize(100);
        return QFontMetricsF(font).horizontalAdvance(text) / 100;
    };
    for (const zint_vector_string *text = symbol.vector->strings; text; text = text->next)
        if (text->width > 0)
            size = std::min(size,
                            text->width * scale /
                                widthOf(QString::fromUtf8(reinterpret_cast<const char *>(text->text), text->length)));
    for (const zint_vector_string *text = symbol.vector->strings; text; text = text->next) {
        const QString digits = QString::fromUtf8(reinterpret_cast<const char *>(text->text), text->length);
        const double width = widthOf(digits) * size;
        const double left = text->x * scale - (text->halign == 1 ? 0 : text->halign == 2 ? width : width / 2);
        // Letters of a whole number of dots, made as small as they have to be.
        painter.save();
        painter.translate(left, space.bottom());
        painter.scale(size / 100, size / 100);
        painter.setFont(font);
        painter.drawText(QPointF(), digits);
        painter.restore();
    }
}

/// Nothing when the library refuses the content.
TReportDrawing DrawSymbol(const TBarcodeView &view, const TBarcodeKind &kind, const QString &content)
{
    const std::unique_ptr<zint_symbol, TSymbolDeleter> symbol(ZBarcode_Create());
    symbol->symbology = kind.Symbology;
    symbol->input_mode = UNICODE_MODE | (kind.Symbology == BARCODE_GS1_128 ? GS1PARENS_MODE : 0);
    // The frame that it would put around an ITF-14 cannot be told from the lines: it gets none of any width.
    const bool bearers = kind.Symbology == BARCODE_ITF14;
    symbol->output_options = BARCODE_QUIET_ZONES | (bearers ? BARCODE_BIND : 0);
    symbol->show_hrt = kind.Lines && view.ShowText;
    const QByteArray bytes = content.toUtf8();
    if (ZBarcode_Encode_and_Buffer_Vector(symbol.get(), reinterpret_cast<const unsigned char *>(bytes.data()),
                                          int(bytes.size()), 0) >= ZINT_ERROR)
        return {};

    // The library counts in half widths of the thinnest line.
    const double scale = kind.Lines
                             ? view.Width / symbol->vector->width
                             : std::min(view.Width / symbol->vector->width, view.Height / symbol->vector->height);
    const double digits = symbol->show_hrt ? std::min(view.Height / 3, DigitsHeight * 2 * scale) : 0;
    const QSizeF size(symbol->vector->width * scale, kind.Lines ? view.Height : symbol->vector->height * scale);
    float usual = symbol->vector->height; // lines that are longer than the others frame the digits
    for (const zint_vector_rect *r = symbol->vector->rectangles; r; r = r->next)
        usual = std::min(usual, r->height);

    QPicture picture;
    QPainter painter(&picture);
    for (const zint_vector_rect *r = symbol->vector->rectangles; r; r = r->next) {
        const double bottom = r->height > usual ? size.height() - digits / 2 : size.height() - digits;
        painter.fillRect(kind.Lines ? QRectF(r->x * scale, 0, r->width * scale, bottom)
                                    : QRectF(r->x * scale, r->y * scale, r->width * scale, r->height * scale),
                         Qt::black);
    }
    if (bearers) { // a beam that leaves the lines sideways reads no shorter number
        const double thick = std::min(BearerWidth * 2 * scale, size.height() / 10);
        for (const double top : {0.0, size.height() - digits - thick})
            painter.fillRect(QRectF(0, top, size.width(), thick), Qt::black);
    }
    if (digits > 0)
        DrawDigits(painter, *symbol, scale, QRectF(0, size.height() - digits, size.width(), digits));
    painter.end();
    return {QByteArray(picture.data(), picture.size()), size, {}};
}

} // namespace

TReportDrawing DrawBarcode(const TBarcodeView &view, const QString &text)
{
    bool known = false;
    for (const TBarcodeKind &kind : BarcodeKinds) {
        if (!QString(kind.Names).split(u' ').contains(view.Code, Qt::CaseInsensitive))
            continue;
        known = true;
        const QString content = ContentFor(kind, text);
        if (TReportDrawing drawing = content.isEmpty() ? TReportDrawing() : DrawSymbol(view, kind, content);
            !drawing.Data.isEmpty())
            return drawing;
    }
    const QString error = known ? QStringLiteral("„%1” nie daje kodu kreskowego %2.").arg(text, view.Code)
                                : QStringLiteral("Nie ma kodu kreskowego rodzaju „%1”.").arg(view.Code);
    return {{}, {}, error};
}

namespace {

constexpr int ChartLetters = 9; // high, in 1/96 inch
const QColor ChartInk(0x40, 0x48, 0x4e);
const QColor ChartGrid(0xd5, 0xda, 0xde);

QFont ChartFont(bool bold = false)
{
    QFont font(QStringLiteral("Noto Sans"));
    font.setPixelSize(ChartLetters);
    font.setBold(bold);
    font.setHintingPreference(QFont::PreferNoHinting);
    AvoidLigatures(font);
    return font;
}

/// The chart's rows as Qt's series want them; like all texts of a chart, the categories are markup.
struct TChartData
{
    QStringList Categories;
    std::vector<QList<double>> Values; // by series
};

TChartData ReadChart(const TChartView &view, TReportDataSet &dataSet, IReportValues &values)
{
    const TReportExpression category(view.Category, values);
    std::vector<TReportExpression> series;
    for (const TChartSeries *s : ReportChildren<TChartSeries>(&view))
        series.emplace_back(s->Value, values);
    TChartData data{{}, std::vector<QList<double>>(series.size())};
    for (int row = 0; dataSet.MoveTo(row); ++row) {
        data.Categories += PlainText(category.Value(values)).toHtmlEscaped();
        for (size_t i = 0; i < series.size(); ++i) {
            const auto number = ToDecimal(series[i].Value(values));
            data.Values[i] += number ? number->ToDouble() : 0;
        }
    }
    return data;
}

/// Qt would shade all parts in one colour, and nobody could tell small ones apart.
void AddPie(QChart &chart, const TChartData &data)
{
    static const QColor colours[] = {0x1f3a4d, 0xf0a030, 0x4f9d69, 0xa8321e, 0x5b8fb9, 0x8a6fb0, 0xc9b458, 0x6b7780};
    auto *pie = new QPieSeries;
    for (qsizetype i = 0; i < data.Categories.size() && !data.Values.empty(); ++i)
        pie->append(data.Categories[i], data.Values[0][i])->setColor(colours[i % std::size(colours)]);
    for (QPieSlice *const part : pie->slices())
        part->setLabel(QStringLiteral("%1 – %2").arg(part->label(), FormatNumber("0.0%", part->percentage() * 100)));
    chart.addSeries(pie);
}

QAbstractBarSeries *NewBars(TChartView::TChartKind kind)
{
    switch (kind) {
    case TChartView::HorizontalBar:
        return new QHorizontalBarSeries;
    case TChartView::StackedBar:
        return new QStackedBarSeries;
    default:
        return new QBarSeries;
    }
}

void AddBars(QChart &chart, const TChartView &view, const TChartData &data)
{
    QAbstractBarSeries *bars = NewBars(view.Chart);
    const QList<TChartSeries *> series = ReportChildren<TChartSeries>(&view);
    for (qsizetype i = 0; i < series.size(); ++i) {
        auto *set = new QBarSet(series[i]->Title.toHtmlEscaped());
        set->append(data.Values[size_t(i)]);
        if (series[i]->Color.isValid())
            set->setColor(series[i]->Color);
        bars->append(set);
    }
    chart.addSeries(bars);
}

void AddLines(QChart &chart, const TChartView &view, const TChartData &data)
{
    const QList<TChartSeries *> series = ReportChildren<TChartSeries>(&view);
    for (qsizetype i = 0; i < series.size(); ++i) {
        auto *line = new QLineSeries;
        for (qsizetype row = 0; row < data.Categories.size(); ++row)
            line->append(double(row), data.Values[size_t(i)][row]);
        if (view.Chart == TChartView::Line) {
            line->setName(series[i]->Title.toHtmlEscaped());
            chart.addSeries(line);
        } else {
            auto *area = new QAreaSeries(line);
            line->setParent(area);
            area->setName(series[i]->Title.toHtmlEscaped());
            chart.addSeries(area);
        }
        if (series[i]->Color.isValid())
            line->setColor(series[i]->Color);
    }
}

void AddAxes(QChart &chart, const TChartView &view, const TChartData &data)
{
    const bool sideways = view.Chart == TChartView::HorizontalBar;
    auto *categories = new QBarCategoryAxis;
    categories->append(data.Categories);
    auto *numbers = new QValueAxis;
    chart.addAxis(categories, sideways ? Qt::AlignLeft : Qt::AlignBottom);
    chart.addAxis(numbers, sideways ? Qt::AlignBottom : Qt::AlignLeft);
    for (QAbstractSeries *series : chart.series()) {
        series->attachAxis(categories);
        series->attachAxis(numbers);
    }
    numbers->applyNiceNumbers();
    const bool whole = numbers->max() - numbers->min() >= numbers->tickCount();
    numbers->setLabelFormat(whole ? QStringLiteral("%.0f") : QStringLiteral("%.2f"));
    for (QAbstractAxis *axis : chart.axes()) {
        axis->setLabelsFont(ChartFont());
        axis->setLabelsColor(ChartInk);
        axis->setLinePenColor(ChartGrid);
        axis->setGridLineColor(ChartGrid);
    }
    categories->setGridLineVisible(false);
}

} // namespace

TReportDrawing DrawChart(const TChartView &view, const QString &title, TReportDataSet *dataSet, IReportValues &values)
{
    if (!dataSet)
        return {{}, {}, QStringLiteral("Wykres pyta o zestaw danych %1, którego nie ma.").arg(view.DataSet)};
    const TChartData data = ReadChart(view, *dataSet, values);
    if (data.Categories.isEmpty())
        return {};

    const QSizeF size(view.Width, view.Height);
    QGraphicsScene scene;
    auto *chart = new QChart;
    scene.addItem(chart);
    chart->setLocalizeNumbers(true);
    chart->setLocale(ChartLocale());
    chart->setBackgroundVisible(false);
    chart->setMargins(QMargins());
    chart->layout()->setContentsMargins(0, 0, 0, 0);
    chart->setTitle(title.toHtmlEscaped());
    chart->setTitleFont(ChartFont(true));
    chart->setTitleBrush(ChartInk);
    chart->legend()->setFont(ChartFont());
    chart->legend()->setLabelColor(ChartInk);
    if (view.Chart == TChartView::Pie)
        AddPie(*chart, data);
    else if (view.Chart == TChartView::Line || view.Chart == TChartView::Area)
        AddLines(*chart, view, data);
    else
        AddBars(*chart, view, data);
    if (view.Chart != TChartView::Pie)
        AddAxes(*chart, view, data);
    chart->legend()->setVisible(view.Legend);
    chart->resize(size);
    scene.setSceneRect(QRectF(QPointF(), size));

    QPicture picture;
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    scene.render(&painter, QRectF(QPointF(), size), QRectF(QPointF(), size));
    painter.end();
    return {QByteArray(picture.data(), picture.size()), size, {}};
}
