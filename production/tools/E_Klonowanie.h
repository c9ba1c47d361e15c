#pragma once

#include <QString>

// The wizards that copy work from one sub-order to another. Both begin at the sub-orders of the last cloning, or at the
// current one, and answer true when they have cloned.

/// Drawings, a single position or all of the construction, with its technology if asked.
bool ExecuteCloneTOBWizard(const QString &caseGUID);
/// Operations alone, to objects of the same symbols.
bool ExecuteCloneTOPWizard(const QString &caseGUID);

/// What speaks against cloning an object of one kind below one of another; empty when nothing does.
QString CloneWarning(int sourceKind, int targetKind);
