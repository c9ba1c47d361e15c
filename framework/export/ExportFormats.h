#pragma once

#include <functional>

#include "framework/grids/IDBExport.h"

/// Told how many lines are done; false stops the work.
using TExportProgress = std::function<bool(int line)>;

/// Shown by its own text, such as a duration or the name of a code: that is what people know it by.
bool HasOwnText(const TField &field);

// Each writes one format and returns false when it was stopped. Texts are UTF-8 where the format allows it.
bool WriteHTML(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress);
bool WriteXML(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress);
/// In columns, to be read in any editor.
bool WriteText(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress);
bool WriteCSV(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress);
bool WriteTab(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress);
/// A table, which word processors also open under their own ending.
bool WriteRTF(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress);
bool WriteDIF(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress);
bool WriteSYLK(const TExportedRows &rows, QIODevice &file, const TExportProgress &progress);
/// Numbers stay numbers and dates dates; groups can be opened and closed there as well.
bool WriteSheet(const TExportedRows &rows, const QString &fileName, const TExportProgress &progress);
