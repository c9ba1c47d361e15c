#pragma once

#include <QStringList>

class QMimeData;
class TDataSet;

// Rows on the clipboard: for this program with all they hold, for spreadsheets and editors as a table with tabs.

void CopyRowsToClipboard(TDataSet *dataSet, const QStringList &bookmarks);
bool HoldsRows(const QMimeData *clipboard);
/// Each becomes a new record of these rows, into which only those values go that people could have typed there: all
/// else follows by the rules of the record. Nothing happens when none were copied. The first one that is refused ends
/// it with an error.
void PasteRowsFromClipboard(TDataSet *dataSet);
