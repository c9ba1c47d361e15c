#pragma once

#include "platform/data/TFieldRef.h"

class TClientDataSetBrowseShell;

/// Choosing a record for code that has no window of its own: places, shells, data modules. True when the user chose.
namespace DBGuiSupport {

/// Begins with the row of that key, and gives the key of the row chosen. Nothing opens without a shell.
bool ChooseKeyInShell(TClientDataSetBrowseShell *shell, QVariant &key, const QString &caption = {});

} // namespace DBGuiSupport
