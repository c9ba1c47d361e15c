#pragma once

#include <QVariant>

class TDBAppShellModify;

/// Rows of a dictionary stay as long as other records use them, and keep what those know them by. Both raise with what
/// people call these records.
void CheckUnused(TDBAppShellModify &rows, const QVariant &key);
/// Of the current row, as it is being typed: none of its changed fields may stand in other records.
void CheckKeysKept(TDBAppShellModify &rows);
