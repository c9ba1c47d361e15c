#include "ExportFormats.h"

#include <QStringEncoder>

#include "framework/data/SeenFields.h"
#include "platform/data/FieldLabels.h"
#include "platform/data/Formats.h"
#include "platform/data/TClientDataSet.h"
#include "platform/reports/RtfText.h"

TExportedRows TExportedRows::Of(TDataSet &dataSet)
{
    TExportedRows rows{.DataSet = &dataSet};
    for (TField *const field : dataSet.Fields())
        if (field->Visible() && MayBeSeen(*field))
            rows.Columns.push_back({field, LabelInText(*field)});
    for (int row = 0; row < dataSet.RecordCount(); ++row)
        rows.Lines.push_back({row});
    return rows;
}

bool HasOwnText(const TField &field)
{
    static const QStringList ofTexts{"TH", "TM", "#Fmt", "*"}; // durations, codes, periods
    return bool(field.OnGetText) || std::ranges::any_of(ofTexts, [&](const QString &beginning) {
               return field.DisplayFormat().startsWith(beginning);
           });
}

/// As people read them.
static QStringList TextsOf(const TExportedRows &rows, const TExportedRows::TLine &line)
{
    if (line.Row < 0)
        return line.Texts;
    QStringList texts;
    for (const auto &[field, title, text] : rows.Columns)
        texts += text ? text(line.Row) : rows.DataSet->DisplayTextAt(line.Row, field);
    return texts;
}

static QString OneLine(QString text)
{
    return text.replace(QLatin1String("\r\n"), QLatin1String(" ")).replace(u'\n', u' ').replace(u'\r', u' ');
}

static QStringList TitlesOf(const TExportedRows &rows)
{
    QStringList titles;
    for (const auto &[field, title, text] : rows.Columns)
        titles += title;
    return titles;
}

/// The titles and then every line, each made one text by the format.
static bool WriteLines(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress,
                       const std::function<QString(const QStringList &texts)> &join)
{
    file.write(join(TitlesOf(rows)).toUtf8());
    for (size_t line = 0; line < rows.Lines.size(); ++line) {
        if (!progress(int(line)))
            return false;
        file.write(join(TextsOf(rows, rows.Lines[line])).toUtf8());
    }
    return true;
}

bool WriteHTML(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress)
{
    file.write("<!DOCTYPE html>\n<html lang=\"pl\"><head><meta charset=\"utf-8\"><style>\n"
               "table{border-collapse:collapse;font:10pt sans-serif}th,td{border:1px solid #ccc;padding:2px 6px}\n"
               "th{background:#eee}.r{text-align:right}.g{font-weight:bold;background:#f6f6f6}\n"
               "</style></head><body><table>\n<tr>");
    for (const QString &title : TitlesOf(rows))
        file.write("<th>" + title.toHtmlEscaped().toUtf8() + "</th>");
    file.write("</tr>\n");
    for (size_t i = 0; i < rows.Lines.size(); ++i) {
        if (!progress(int(i)))
            return false;
        const TExportedRows::TLine &line = rows.Lines[i];
        const QStringList texts = TextsOf(rows, line);
        file.write(line.Row < 0 ? "<tr class=\"g\">" : "<tr>");
        for (size_t column = 0; column < rows.Columns.size(); ++column) {
            const bool isRight = rows.Columns[column].Field->Alignment().testFlag(Qt::AlignRight);
            QString text = texts.value(int(column)).toHtmlEscaped();
            file.write((isRight ? "<td class=\"r\">" : "<td>") + text.replace(u'\n', "<br>").toUtf8() + "</td>");
        }
        file.write("</tr>\n");
    }
    file.write("</table></body></html>\n");
    return true;
}

/// The rows and columns that people see, as datasets read them again.
bool WriteXML(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress)
{
    TClientDataSet packet;
    QList<TField *> fields;
    for (const auto &[field, title, text] : rows.Columns) {
        auto *const copy = new TField(field->DataType());
        copy->SetFieldName(field->FieldName());
        copy->SetSize(field->Size());
        copy->SetDataSet(&packet);
        fields += copy;
    }
    packet.SetLogChanges(false);
    packet.CreateDataSet();
    for (size_t line = 0; line < rows.Lines.size(); ++line) {
        if (!progress(int(line)))
            return false;
        const int row = rows.Lines[line].Row;
        if (row < 0)
            continue;
        packet.Append();
        for (qsizetype column = 0; column < fields.size(); ++column)
            fields[column]->SetValue(rows.DataSet->ValueAt(row, rows.Columns[column].Field));
        packet.Post();
    }
    file.write(packet.XMLData().toUtf8());
    return true;
}

bool WriteText(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress)
{
    constexpr int widest = 60;
    QList<int> widths;
    const auto measure = [&](const QStringList &texts) {
        for (qsizetype column = 0; column < texts.size(); ++column)
            widths[column] = qMin(widest, qMax(widths[column], int(texts[column].size())));
    };
    widths.resize(qsizetype(rows.Columns.size()));
    measure(TitlesOf(rows));
    for (const TExportedRows::TLine &line : rows.Lines)
        if (line.Row >= 0)
            measure(TextsOf(rows, line));
    return WriteLines(rows, file, progress, [&](const QStringList &texts) {
        QString line;
        for (qsizetype column = 0; column < texts.size(); ++column) {
            const QString text = OneLine(texts[column]);
            const bool isRight = rows.Columns[column].Field->Alignment().testFlag(Qt::AlignRight);
            line += isRight ? text.rightJustified(widths[column]) : text.leftJustified(widths[column]);
            line += QLatin1String("  ");
        }
        while (line.endsWith(u' '))
            line.chop(1);
        return line + QStringLiteral("\r\n");
    });
}

/// Spreadsheets take a number with blanks between its digits for a text, and the blank of a zero that isn't shown too.
static QStringList WithWholeNumbers(const TExportedRows &rows, QStringList texts)
{
    static const QRegularExpression blank(QStringLiteral("(?<=\\d)[\\x{a0}\\x{202f} ](?=\\d{3}(?!\\d))"));
    for (qsizetype column = 0; column < texts.size(); ++column)
        if (rows.Columns[column].Field->IsNumeric())
            texts[column] = texts[column].remove(blank).trimmed();
    return texts;
}

/// Spreadsheets here expect ";" between values, and take the file for UTF-8 only when it says so.
bool WriteCSV(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress)
{
    file.write("\xEF\xBB\xBF");
    return WriteLines(rows, file, progress, [&rows](const QStringList &shown) {
        QStringList texts = WithWholeNumbers(rows, shown);
        for (QString &text : texts)
            if (text.contains(u';') || text.contains(u'"') || text.contains(u'\n') || text.contains(u'\r'))
                text = u'"' + text.replace(u'"', QLatin1String("\"\"")) + u'"';
        return texts.join(u';') + QStringLiteral("\r\n");
    });
}

bool WriteTab(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress)
{
    return WriteLines(rows, file, progress, [&rows](const QStringList &shown) {
        QStringList texts = WithWholeNumbers(rows, shown);
        for (QString &text : texts)
            text = OneLine(text).replace(u'\t', u' ');
        return texts.join(u'\t') + QStringLiteral("\r\n");
    });
}

/// The definition of a row, with the columns as wide as the list has them and all of them on the page.
static QByteArray RtfRowStart(const TExportedRows &rows, int pageWidth, int &fontSize)
{
    constexpr int twipsOfLetter = 100, usualSize = 18, smallestSize = 10; // half points
    const auto widthOf = [](const TField *field) { return qBound(4, field->DisplayWidth(), 50) + 2; };
    int letters = 0;
    for (const TExportedRows::TColumn &column : rows.Columns)
        letters += widthOf(column.Field);
    const int twips = qMin(twipsOfLetter, pageWidth / qMax(letters, 1));
    fontSize = qMax(smallestSize, usualSize * twips / twipsOfLetter);
    QByteArray cells = "\\trgaph40";
    int right = 0;
    for (const TExportedRows::TColumn &column : rows.Columns) {
        for (const char *const side : {"t", "l", "b", "r"})
            cells += QByteArray("\\clbrdr") + side + "\\brdrs\\brdrw5";
        cells += "\\cellx" + QByteArray::number(right += widthOf(column.Field) * twips);
    }
    return cells;
}

bool WriteRTF(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress)
{
    int fontSize;
    const QByteArray cells = RtfRowStart(rows, 16838 - 2 * 720, fontSize);
    const auto write = [&](const QStringList &texts, const char *kindOfRow, bool bold) {
        QByteArray row = "\\trowd" + (kindOfRow + cells) + '\n';
        for (size_t column = 0; column < rows.Columns.size(); ++column) {
            const bool isRight = rows.Columns[column].Field->Alignment().testFlag(Qt::AlignRight);
            row += (isRight ? "\\pard\\intbl\\qr\\fs" : "\\pard\\intbl\\ql\\fs") + QByteArray::number(fontSize) +
                   (bold ? "{\\b " : "{") + RtfEscaped(texts.value(int(column))) + "}\\cell";
        }
        file.write(row + "\\row\n");
    };
    file.write("{\\rtf1\\ansi\\ansicpg1250\\deff0\\uc1{\\fonttbl{\\f0\\fswiss\\fcharset238 Arial;}}\n"
               "\\landscape\\paperw16838\\paperh11906\\margl720\\margr720\\margt720\\margb720\n");
    write(TitlesOf(rows), "\\trhdr", true);
    for (size_t line = 0; line < rows.Lines.size(); ++line) {
        if (!progress(int(line)))
            return false;
        write(TextsOf(rows, rows.Lines[line]), "", rows.Lines[line].Row < 0);
    }
    file.write("\\pard\\par}\n");
    return true;
}

/// A cell of a spreadsheet: a number with all its places, else what people read.
struct TExchangeCell
{
    std::optional<TDecimal> Number;
    QByteArray Text;
};

/// For formats that know no Unicode.
static bool WriteCells(const TExportedRows &rows, const TExportProgress &progress,
                       const std::function<void(int row, int column, const TExchangeCell &cell)> &write)
{
    QStringEncoder encode("windows-1250");
    const QStringList titles = TitlesOf(rows);
    for (int column = 0; column < titles.size(); ++column)
        write(0, column, {{}, encode(OneLine(titles[column]))});
    for (int number = 0; number < int(rows.Lines.size()); ++number) {
        if (!progress(number))
            return false;
        const TExportedRows::TLine &line = rows.Lines[number];
        const QStringList texts = TextsOf(rows, line);
        for (int column = 0; const auto &[field, title, text] : rows.Columns) {
            const bool isNumber = line.Row >= 0 && field->IsNumeric() && !text && !HasOwnText(*field);
            write(number + 1, column,
                  {isNumber ? ToDecimal(rows.DataSet->ValueAt(line.Row, field)) : std::nullopt,
                   encode(OneLine(texts.value(column)))});
            ++column;
        }
    }
    return true;
}

bool WriteDIF(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress)
{
    file.write(
        QString("TABLE\r\n0,1\r\n\"\"\r\nVECTORS\r\n0,%1\r\n\"\"\r\nTUPLES\r\n0,%2\r\n\"\"\r\nDATA\r\n0,0\r\n\"\"\r\n")
            .arg(rows.Columns.size())
            .arg(rows.Lines.size() + 1)
            .toLatin1());
    const bool whole = WriteCells(rows, progress, [&file](int, int column, const TExchangeCell &cell) {
        if (column == 0)
            file.write("-1,0\r\nBOT\r\n");
        // Spreadsheets read its numbers as their users write them.
        file.write(cell.Number ? "0," + cell.Number->ToString().replace(u'.', u',').toLatin1() + "\r\nV\r\n"
                               : "1,0\r\n\"" + QByteArray(cell.Text).replace('"', "\"\"") + "\"\r\n");
    });
    file.write("-1,0\r\nEOD\r\n");
    return whole;
}

bool WriteSYLK(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress)
{
    file.write("ID;PVerolan;N;E\r\n");
    const bool whole = WriteCells(rows, progress, [&file](int row, int column, const TExchangeCell &cell) {
        if (cell.Number || !cell.Text.isEmpty())
            file.write("C;Y" + QByteArray::number(row + 1) + ";X" + QByteArray::number(column + 1) + ";K" +
                       (cell.Number ? cell.Number->ToString().toLatin1()
                                    : '"' + QByteArray(cell.Text).replace(';', ";;") + '"') +
                       "\r\n");
    });
    file.write("E\r\n");
    return whole;
}
