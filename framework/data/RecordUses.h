#pragma once

#include <QVariant>

#include <functional>

#include "platform/data/TSqlText.h"

class TClientDataSetBrowseShell;
class TField;

/// The current row is in the database, whatever has been typed over it since. Nothing can use one that is not.
bool IsStored(const TClientDataSetBrowseShell &rows);

/// Rows of a dictionary stay as long as other records use them, and keep what those know them by. All raise with what
/// people call these records.
void CheckUnused(TClientDataSetBrowseShell &rows, const QVariant &storedKey);
/// Asks whether other records use the current row, which is about to be deleted.
void CheckUnused(TClientDataSetBrowseShell &rows);
/// Checks the current row as it is being typed: none of its changed fields may stand in other records.
void CheckKeysKept(TClientDataSetBrowseShell &rows);

/// For OnValidate, where a value says what the figures of other records mean, as the currency of a cash desk does: it
/// stays once there are any, which the statement finds by the row's number. Others are told the refusal.
std::function<void(TField *field)> KeptOnceUsed(const char *sql, const QString &refusal);

/// For OnValidate, where people tell the rows of a table by this value. Others may stand in the same table.
std::function<void(TField *field)> OnlyOne(const QString &table, const QString &key, const TSqlText &among = "TRUE");
