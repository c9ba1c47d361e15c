#pragma once

#include <QStringList>

class TDataSet;

// Rows on the clipboard: for this program with all they hold, for spreadsheets and editors as a table with tabs.

void CopyRowsToClipboard(TDataSet *dataSet, const QStringList &bookmarks);
/// Appends the rows as new records with keys of their own; nothing happens when none were copied. The first one that is
/// refused ends it with an error.
void PasteRowsFromClipboard(TDataSet *dataSet);
