#pragma once

#include "framework/data/ConnectionFile.h"

// What the installation tells this workstation: where databases are (dbxconnections.ini), and the account that the
// program has there (verolan.ekg, enciphered with the key in verolan.key).

/// VEROLAN_CONFIG, or the program's folder among the user's settings.
QString InstallationFolder();

/// The database the user wants to work with; asks when there are several. EAbort when he chooses none.
TNamedConnection ChooseDatabase();

/// Login and password of the program's account.
void ApplyCredentials(TConnectionParams &params);

/// What database/admin has enciphered for the workstations, so that no database can tell it. Empty for nothing; EError
/// when it was for another key than this workstation's.
QString Unsealed(const QString &secret);
