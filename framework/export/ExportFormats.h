#pragma once

#include <functional>

#include "framework/grids/IDBExport.h"

/// Told how many lines are done; false stops the work.
using TExportProgress = std::function<bool(int line)>;

// Each writes one format and returns false when it was stopped. Texts are UTF-8.
bool WriteHTML(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress);
bool WriteXML(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress);
/// In columns, to be read in any editor.
bool WriteText(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress);
bool WriteCSV(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress);
bool WriteTab(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress);
/// Numbers stay numbers and dates dates; groups can be opened and closed there as well.
bool WriteSheet(const TExportedRows &rows, const QString &fileName, const TExportProgress &progress);
