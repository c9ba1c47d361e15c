#pragma once

#include <QString>

/// For which work the wizard issues cards.
enum TCardsMethod {
    cmClassic = 0,          // of one sub-order and department
    cmDeviationsInBulk = 1, // of deviation cards, for many of both
    cmTechnologyInBulk = 2
};

/// Issues work cards for operations that have none; begins with that sub-order. True when it went to the end.
/// The user can choose another method, if he is asked.
bool ExecuteWorkCardsWizard(const QString &caseGUID, TCardsMethod method, bool asksMethod = false);
