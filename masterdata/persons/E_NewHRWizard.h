#pragma once

#include <QString>

class TShellEHR;

/// Asks who the new record of the shell is, and saves it, unless the user finds that he is there already. The key is
/// that of the new person or the one found.
bool RunNewPersonWizard(TShellEHR &person, QString &key);
