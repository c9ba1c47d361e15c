#pragma once

#include <QString>

/// What the assistant for one sub-order is to do.
enum TWorkCardOperation {
    woChosenByUser = -1, // settle a card, change its pool, print it, or take over a transfer
    woCloseAtDepartment = 5,
    woConfirmTransfers = 6,
    woReopenAtDepartment = 8
};

/// Begins with that sub-order, which is the one chosen afterwards. True when something was done.
bool ExecuteKartyPracyWizard(QString &caseGUID, TWorkCardOperation operation);
