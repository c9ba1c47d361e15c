#pragma once

#include "TCredentials.h"

// "Logowanie..." while the program is already at work. True with OK; the password field is always empty at first.

/// Lets the user in again; another one only when that is allowed.
bool LoginDialog(const QString &description, const QString &database, bool allowOther, TCredentials &credentials);
/// Asks a colleague.
bool LoginPrompt(TCredentials &credentials, const QString &caption);
