#pragma once

#include <QString>

/// Writes the settings with which a contractor's copy of the order-entry program reaches the company, and gives him
/// the password that everybody begins with there.
void WriteOrderProgramSettings(const QString &contractorGUID, const QString &fileName);
