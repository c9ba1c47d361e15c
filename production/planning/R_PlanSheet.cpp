#include "R_PlanSheet.h"

#include <xlsxwriter.h>

#include <QFile>

#include <numeric>

#include "platform/data/EError.h"

namespace {

constexpr lxw_row_t TitlesRow = 2, SumsRow = 3, FirstRow = 4;
constexpr lxw_col_t FirstColumn = 2; // behind products and their sums

QByteArray SumOf(lxw_row_t firstRow, lxw_col_t firstColumn, lxw_row_t lastRow, lxw_col_t lastColumn)
{
    char range[LXW_MAX_CELL_RANGE_LENGTH];
    lxw_rowcol_to_range(range, firstRow, firstColumn, lastRow, lastColumn);
    return QByteArray("=SUM(") + range + ")";
}

lxw_format *NewFormat(lxw_workbook *book, int size, bool bold, bool framed, bool coloured)
{
    lxw_format *const format = workbook_add_format(book);
    format_set_font_name(format, "Tahoma");
    format_set_font_size(format, size);
    if (bold)
        format_set_bold(format);
    if (framed)
        format_set_border(format, LXW_BORDER_HAIR);
    if (coloured)
        format_set_bg_color(format, 0xCCFFFF);
    return format;
}

} // namespace

void WritePlanSheet(const TPlanSheet &plan, const QString &fileName)
{
    lxw_workbook *const book = workbook_new(QFile::encodeName(fileName).constData());
    lxw_worksheet *const sheet = workbook_add_worksheet(book, "PLANER");
    lxw_format *const
        title = NewFormat(book, 10, true, false, false),
        *const small = NewFormat(book, 7, false, false, false), *const head = NewFormat(book, 8, true, true, true),
        *const column = NewFormat(book, 8, true, true, true), *const product = NewFormat(book, 8, false, true, true),
        *const cell = NewFormat(book, 8, false, true, false);
    format_set_align(head, LXW_ALIGN_RIGHT);
    format_set_align(column, LXW_ALIGN_CENTER);
    format_set_text_wrap(column);
    for (lxw_format *const number : {head, cell})
        format_set_num_format(number, "#,##0.######");
    const auto text = [&](lxw_row_t row, lxw_col_t x, const QString &value, lxw_format *format) {
        worksheet_write_string(sheet, row, x, value.toUtf8().constData(), format);
    };
    const auto last = lxw_row_t(FirstRow + plan.Lines.size() - 1);
    const auto lastColumn = lxw_col_t(FirstColumn + plan.Warehouses.size() - 1);

    text(0, 0, plan.Title, title);
    text(1, 0, plan.SubTitle, small);
    text(TitlesRow, 0, {}, head);
    text(TitlesRow, 1, "Magazyny:", head);
    text(SumsRow, 0, "Produkty:", product);
    text(SumsRow, 1, "Sumy:", head);
    for (lxw_col_t i = 0; i < plan.Warehouses.size(); ++i) {
        text(TitlesRow, FirstColumn + i, plan.Warehouses[i], column);
        TDecimal sum;
        for (const TPlanSheet::TLine &line : plan.Lines)
            sum += line.Quantities[i];
        if (!plan.Lines.isEmpty())
            worksheet_write_formula_num(sheet, SumsRow, FirstColumn + i,
                                        SumOf(FirstRow, FirstColumn + i, last, FirstColumn + i).constData(), head,
                                        sum.ToDouble());
    }
    for (int i = 0; i < plan.Lines.size(); ++i) {
        const auto row = lxw_row_t(FirstRow + i);
        text(row, 0, plan.Lines[i].Product, product);
        if (!plan.Warehouses.isEmpty())
            worksheet_write_formula_num(
                sheet, row, 1, SumOf(row, FirstColumn, row, lastColumn).constData(), head,
                std::accumulate(plan.Lines[i].Quantities.begin(), plan.Lines[i].Quantities.end(), TDecimal())
                    .ToDouble());
        for (int x = 0; x < plan.Lines[i].Quantities.size(); ++x)
            if (const TDecimal &quantity = plan.Lines[i].Quantities[x]; quantity.IsZero())
                worksheet_write_blank(sheet, row, lxw_col_t(FirstColumn + x), cell);
            else
                worksheet_write_number(sheet, row, lxw_col_t(FirstColumn + x), quantity.ToDouble(), cell);
    }

    worksheet_set_column(sheet, 0, 0, 44, nullptr);
    worksheet_set_column(sheet, 1, 1, 11, nullptr);
    if (!plan.Warehouses.isEmpty())
        worksheet_set_column(sheet, FirstColumn, lastColumn, 11, nullptr);
    worksheet_set_row(sheet, TitlesRow, 36, nullptr);
    worksheet_freeze_panes(sheet, FirstRow, FirstColumn);
    worksheet_set_landscape(sheet);
    worksheet_set_paper(sheet, 9); // A4
    worksheet_set_margins(sheet, 0.2, 0.2, 0.2, 0.2);
    if (const lxw_error error = workbook_close(book); error != LXW_NO_ERROR)
        throw EError(QString("Nie zapisano arkusza: %1").arg(QString::fromUtf8(lxw_strerror(error))));
}
