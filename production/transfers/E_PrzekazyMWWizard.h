#pragma once

#include <QString>

/// Hands finished details or elements of a sub-order on to another department. The user begins with the sub-order given
/// and may choose another, which the key is then. True when a transfer was made.
bool ExecutePrzekazyMWWizard(QString &caseGUID);
/// The wizard for a correction of the masses in the store of finished goods.
bool ExecuteKorektaMasWizard(QString &caseGUID);
