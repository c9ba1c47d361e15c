#include "C_CsvImport.h"

#include "framework/data/JSql.h"
#include "framework/data/SqlWork.h"
#include "framework/forms/TextFiles.h"
#include "framework/props/JClasses.h"
#include "platform/data/EError.h"

QList<QStringList> ParseCsv(const QString &text, QChar separator)
{
    QList<QStringList> lines;
    QStringList cells;
    QString cell;
    bool quoted = false;
    const QString all = text + u'\n';
    for (qsizetype at = 0; at < all.size(); ++at) {
        const QChar letter = all[at];
        if (quoted) {
            if (letter != u'"' || all[at + 1] == u'"')
                cell += all[letter == u'"' ? ++at : at];
            else
                quoted = false;
        } else if (letter == u'"' && cell.isEmpty()) {
            quoted = true;
        } else if (letter == separator) {
            cells += std::exchange(cell, {}).trimmed();
        } else if (letter == u'\n' || letter == u'\r') {
            cells += std::exchange(cell, {}).trimmed();
            if (!cells.join(QString()).isEmpty())
                lines += cells;
            cells.clear();
        } else {
            cell += letter;
        }
    }
    if (quoted)
        throw EError("W pliku brakuje zamykającego cudzysłowu.");
    return lines;
}

void LoadCsvIntoTempTable(const QString &text, QChar separator, const QString &table)
{
    constexpr int rowsAtOnce = 200;
    const QList<QStringList> lines = ParseCsv(text, separator);
    if (lines.isEmpty())
        throw EError("Plik jest pusty.");
    QStringList names = lines.first();
    QList<TSqlText> columns;
    for (QString &name : names) {
        if (name.isEmpty())
            name = QString("kolumna%1").arg(columns.size() + 1);
        columns += TSqlText::Name(name) + " text";
    }
    SqlWork->ExecSQL("CREATE OR REPLACE TEMPORARY TABLE " + TSqlText::Name(table) + " (" +
                     TSqlText::Joined(columns, ", ") + ")");
    for (qsizetype first = 1; first < lines.size(); first += rowsAtOnce) {
        QList<QVariantList> rows;
        for (const QStringList &line : lines.mid(first, rowsAtOnce)) {
            QVariantList values;
            for (int column = 0; column < names.size(); ++column)
                values += line.value(column).isEmpty() ? QString("") : line[column];
            rows += values;
        }
        SqlWork->ExecSQL(BuildInsertSQL(table, names, rows));
    }
}

bool ImportCsvToTempTable(QChar separator, const QString &table)
{
    QString file;
    if (!DBScreenApp->OpenFileDialog(file, "txt", "Pliki tekstowe|*.txt;*.csv;*.tsv|Wszystkie pliki|*.*"))
        return false;
    LoadCsvIntoTempTable(ReadTextFile(file), separator, table);
    return true;
}
