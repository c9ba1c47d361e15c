#pragma once

#include <QStringList>

/// The lines of a text, each cut into its cells. A cell in double quotes may hold separators, line ends and doubled
/// quotes. Empty lines are left out.
QList<QStringList> ParseCsv(const QString &text, QChar separator);

/// Makes the temporary table anew, with a text column for each cell of the first line and a row for each other line.
void LoadCsvIntoTempTable(const QString &text, QChar separator, const QString &table);
/// Imports a file that the user chooses; false when he chooses none.
bool ImportCsvToTempTable(QChar separator, const QString &table);
