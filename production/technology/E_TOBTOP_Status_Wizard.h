#pragma once

#include <QString>

enum TStatusMode { smConstruction, smTechnology };

/// Sets that status of the object and of what stands below it. True when it was saved.
bool ExecuteStatusWizard(const QString &guid, TStatusMode mode);
