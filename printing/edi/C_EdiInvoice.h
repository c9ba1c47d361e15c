#pragma once

#include <QString>

/// Writes an invoice or a correction as the XML file that buyers' EDI systems read: into the folder, which ends with a
/// separator, or where the user says. False when there is no file; the user knows why.
bool ExportEdiInvoice(const QString &document, const QString &folder = {});
