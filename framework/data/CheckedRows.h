#pragma once

#include <QList>
#include <QStringList>

#include "TPersistentDataSetShell.h"

/// For commands that go from one checked row to the next: lists drop the filters of their own that hide some of them.
/// The places of all that are shown now.
QList<int> ShowCheckedRows(TPersistentDataSetShell &shell);

/// Bookmarks of what people have marked there, and can see: what is done to each of them must stand on the list. Empty
/// when only the current row is meant.
QStringList ShowMarkedRows(TPersistentDataSetShell &shell);

// What people have marked in a list (MarkedRows), as the server's routines read it: session tables with the keys (idn
// and GUID, as far as the list has them) numbered in the order shown (lp).

/// Makes the table anew, by default "tb_" and the name of the list's main table; false when it stays empty.
bool CopyCheckedRowsToTempTable(TPersistentDataSetShell &shell, const QString &tableName = {},
                                TIfNoneChecked ifNone = icNothing);
void DropTempKeyTable(TPersistentDataSetShell &shell, const QString &tableName = {});

/// "temp_checked_" and the name of the list's main table.
QString GetCheckedTempTableName(TPersistentDataSetShell &shell);
/// Makes that table anew, with the list's own keys (of whatever field) in its only column GUID. Tells the user when no
/// row is checked: then the table is empty.
bool StoreCheckedInTempTable(TPersistentDataSetShell &shell);
void DropCheckedTempTable(TPersistentDataSetShell &shell);
