#include <xlsxwriter.h>

#include <cmath>

#include "ExportFormats.h"
#include "platform/data/EError.h"
#include "platform/data/Formats.h"
#include "platform/data/TDataSet.h"

namespace {

constexpr int MostRows = 1048575; // below the titles

/// A number's format as spreadsheets write it: they take a bare "%" for hundredths and letters for commands, and an
/// empty section hides numbers.
QByteArray NumberFormat(const TField &field)
{
    QStringList sections;
    for (QString section : FormatSections(field.DisplayFormat())) {
        section.remove(QStringLiteral("[00]"));
        if (section.isEmpty())
            break;
        QString format;
        bool isText = false;
        for (const QChar c : std::as_const(section)) {
            const bool isSign = isText || c == u'"' || QStringView(u"0#,.+- ").contains(c);
            isText ^= c == u'"';
            format += isSign ? QString(c) : u'"' + QString(c) + u'"';
        }
        sections += format;
    }
    return sections.isEmpty() ? "General" : sections.join(u';').toUtf8();
}

QByteArray DateFormat(const TField &field)
{
    static const QRegularExpression plain(QStringLiteral("^[ymdhns:./ -]+$"));
    const QString own = field.DisplayFormat().toLower();
    if (plain.match(own).hasMatch())
        return QString(own).replace(u'n', u'm').toUtf8();
    return field.DataType() == ftDate ? "yyyy-mm-dd" : field.DataType() == ftTime ? "hh:mm" : "yyyy-mm-dd hh:mm";
}

bool IsMoment(const TField &field)
{
    return field.DataType() == ftDate || field.DataType() == ftTime || field.DataType() == ftDateTime;
}

class TSheet
{
public:
    TSheet(const TExportedRows &rows, const QString &fileName) : FRows(rows)
    {
        lxw_workbook_options options{.constant_memory = LXW_TRUE};
        FBook = workbook_new_opt(QFile::encodeName(fileName).constData(), &options);
        FSheet = workbook_add_worksheet(FBook, nullptr);
        FTitle = workbook_add_format(FBook);
        format_set_bold(FTitle);
        format_set_text_wrap(FTitle);
        format_set_bg_color(FTitle, 0xEEEEEE);
        FHeading = workbook_add_format(FBook);
        format_set_bold(FHeading);
        for (const auto &[field, title, text] : rows.Columns) {
            const QByteArray format = field->IsNumeric() ? NumberFormat(*field)
                                      : IsMoment(*field) ? DateFormat(*field)
                                                         : QByteArray("General");
            // A point without digits behind it would stay in sight.
            static const QRegularExpression optional(QStringLiteral("\\.#+"));
            const QByteArray whole = QString::fromUtf8(format).remove(optional).toUtf8();
            const auto column = lxw_col_t(FFormats.size());
            worksheet_set_column(FSheet, column, column, qBound(6, field->DisplayWidth(), 60), nullptr);
            FFormats.push_back({{NewFormat(format, false), NewFormat(whole, false)},
                                {NewFormat(format, true), NewFormat(whole, true)}});
        }
        worksheet_freeze_panes(FSheet, 1, 0);
        worksheet_outline_settings(FSheet, LXW_TRUE, LXW_FALSE, LXW_FALSE, LXW_FALSE); // headings stand above
        for (size_t column = 0; column < rows.Columns.size(); ++column)
            WriteString(0, int(column), rows.Columns[column].Title, FTitle);
    }

    void Write(int number)
    {
        const TExportedRows::TLine &line = FRows.Lines[number];
        const int row = number + 1;
        if (line.Level > 0) {
            lxw_row_col_options level{.level = uint8_t(qMin(line.Level, 7))};
            worksheet_set_row_opt(FSheet, lxw_row_t(row), LXW_DEF_ROW_HEIGHT, nullptr, &level);
        }
        for (size_t column = 0; column < FRows.Columns.size(); ++column)
            if (line.Row >= 0)
                WriteValue(row, int(column), line.Row);
            else if (const std::optional<TDecimal> sum = SumIn(line, int(column)))
                WriteNumber(row, int(column), *sum, true);
            else
                WriteString(row, int(column), line.Texts.value(int(column)), FHeading);
    }

    void Save()
    {
        if (const lxw_error error = workbook_close(std::exchange(FBook, nullptr)); error != LXW_NO_ERROR)
            throw EError(QStringLiteral("Nie zapisano arkusza: %1").arg(QString::fromUtf8(lxw_strerror(error))));
    }

    ~TSheet()
    {
        if (FBook)
            workbook_close(FBook);
    }

private:
    struct TNumberFormats
    {
        lxw_format *Any, *Whole;
    };
    struct TColumnFormats
    {
        TNumberFormats OfRows, OfHeadings;
    };

    lxw_format *NewFormat(const QByteArray &numbers, bool bold)
    {
        lxw_format *const format = workbook_add_format(FBook);
        format_set_num_format(format, numbers.constData());
        if (bold)
            format_set_bold(format);
        return format;
    }

    /// What a heading says of a column of numbers is one.
    std::optional<TDecimal> SumIn(const TExportedRows::TLine &line, int column) const
    {
        const bool isNumber = column > 0 && FRows.Columns[column].Field->IsNumeric();
        const QString text = line.Texts.value(column);
        return isNumber && !text.isEmpty() ? ParseNumber(text) : std::nullopt;
    }

    void WriteNumber(int row, int column, const TDecimal &number, bool heading)
    {
        const TNumberFormats &formats = heading ? FFormats[column].OfHeadings : FFormats[column].OfRows;
        const double value = number.ToDouble();
        worksheet_write_number(FSheet, lxw_row_t(row), lxw_col_t(column), value,
                               value == std::floor(value) ? formats.Whole : formats.Any);
    }

    void WriteString(int row, int column, const QString &text, lxw_format *format)
    {
        constexpr qsizetype longest = 32767;
        const QString shown = text.size() <= longest
                                  ? text
                                  : QStringLiteral("Przekrocznoa ilosc znakow przy exporcie (%1) ").arg(text.size());
        worksheet_write_string(FSheet, lxw_row_t(row), lxw_col_t(column), shown.toUtf8().constData(), format);
    }

    void WriteValue(int row, int column, int place)
    {
        const TField &field = *FRows.Columns[column].Field;
        const QVariant value = FRows.DataSet->ValueAt(place, &field);
        const auto y = lxw_row_t(row);
        const auto x = lxw_col_t(column);
        if (const auto &text = FRows.Columns[column].Text; text && value.typeId() != QMetaType::Bool) {
            WriteString(row, column, text(place), nullptr);
        } else if (value.isNull()) {
            if (field.IsText())
                WriteString(row, column, QStringLiteral("pusta"), nullptr);
        } else if (HasOwnText(field)) {
            WriteString(row, column, FRows.DataSet->DisplayTextAt(place, &field), nullptr);
        } else if (value.typeId() == QMetaType::Bool) {
            worksheet_write_boolean(FSheet, y, x, value.toBool(), nullptr);
        } else if (const std::optional<TDecimal> number = ToDecimal(value)) {
            WriteNumber(row, column, *number, false);
        } else if (IsMoment(field) && (field.DataType() == ftTime || value.toDate().year() >= 1900)) {
            const QDate day = value.toDate();
            const QTime time = value.toTime();
            lxw_datetime moment{day.isValid() ? day.year() : 0,   day.month(),   day.day(),
                                time.isValid() ? time.hour() : 0, time.minute(), time.second() + time.msec() / 1000.0};
            if (!day.isValid())
                moment.month = moment.day = 0;
            if (!time.isValid())
                moment.min = 0, moment.sec = 0;
            worksheet_write_datetime(FSheet, y, x, &moment, FFormats[column].OfRows.Any);
        } else {
            WriteString(row, column, field.IsText() ? value.toString() : FRows.DataSet->DisplayTextAt(place, &field),
                        nullptr);
        }
    }

    const TExportedRows &FRows;
    lxw_workbook *FBook;
    lxw_worksheet *FSheet;
    lxw_format *FTitle, *FHeading;
    std::vector<TColumnFormats> FFormats;
};

} // namespace

bool WriteSheet(const TExportedRows &rows, const QString &fileName, const TExportProgress &progress)
{
    if (rows.Lines.size() > MostRows)
        throw EError(QStringLiteral("Arkusz mieści najwyżej %1 wierszy, a lista ma ich %2.")
                         .arg(MostRows)
                         .arg(rows.Lines.size()));
    TSheet sheet(rows, fileName);
    for (int line = 0; line < int(rows.Lines.size()); ++line) {
        if (!progress(line))
            return false;
        sheet.Write(line);
    }
    sheet.Save();
    return true;
}
