#pragma once

#include <QString>

/// Has the user say how many pieces of each element of the sub-order are to be marked. True when he ended with OK: the
/// quantities are saved then.
bool ExecuteMarkingQuantities(const QString &caseGUID);
