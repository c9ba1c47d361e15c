#pragma once

#include <QString>

/// Adds indicator operations to the root of a sub-order's tree, with inputs from its masses and areas. True when they
/// were saved.
bool ExecuteDefTOPOperWizard(const QString &caseGUID);
