#pragma once

#include <QString>

// Wizards that change the times of many operations at once. Both tell whether that was saved.

/// The set-up time of one kind of operation. It begins at that sub-order.
bool ExecuteZmianyTPZWizard(const QString &caseGUID);
/// The hours of chosen work centres, by a percentage, for the object and all below it.
bool ExecutePrzeliczZlecenieWizard(const QString &guid);
