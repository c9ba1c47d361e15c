#pragma once

#include <QString>

#include <functional>

/// Takes over the time registrations of the outside ERP Xpertis. All its registers are read first, and then replace the
/// earlier ones together: whatever fails or is cancelled raises, and leaves those. The same registrations twice change
/// nothing.
void ImportXpertisRegistrations(const std::function<void(const QString &line)> &log);

/// Finished registrations that stand beside no card, each with the reason.
QStringList UnplacedRegistrations();
