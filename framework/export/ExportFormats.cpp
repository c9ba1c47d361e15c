#include "ExportFormats.h"

#include "framework/data/SeenFields.h"
#include "platform/data/TClientDataSet.h"

TExportedRows TExportedRows::Of(TDataSet &dataSet)
{
    TExportedRows rows{.DataSet = &dataSet};
    for (TField *const field : dataSet.Fields())
        if (field->Visible() && MayBeSeen(*field))
            rows.Columns.push_back({field, field->DisplayLabel().replace(u'|', u' ')});
    for (int row = 0; row < dataSet.RecordCount(); ++row)
        rows.Lines.push_back({row});
    return rows;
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

/// Spreadsheets take a number with blanks between its digits for a text.
static QStringList WithWholeNumbers(const TExportedRows &rows, QStringList texts)
{
    static const QRegularExpression blank(QStringLiteral("(?<=\\d)[\\x{a0}\\x{202f} ](?=\\d{3}(?!\\d))"));
    for (qsizetype column = 0; column < texts.size(); ++column)
        if (rows.Columns[column].Field->IsNumeric())
            texts[column].remove(blank);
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
