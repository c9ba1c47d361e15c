#pragma once

#include <QString>

/// A right whose level 1 lets a person exchange sub-orders with the nesting system.
inline constexpr char AsterRight[] = "TESMAR_AsterImportExport";

/// The company has told where the nesting system's database is.
bool HasAsterDatabase();
/// Leads through one exchange of a sub-order: its plate details go out, or the plates on which they were laid come in.
/// True when the user went to the end.
bool ExecuteAsterWizard(bool isExport, const QString &caseGUID);
