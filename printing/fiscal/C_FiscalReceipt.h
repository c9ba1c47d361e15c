#pragma once

#include <QString>

/// Whether a till registers documents of that kind: receipts and simplified bills.
bool HasFiscalReceipt(int kind);

/// Registers a document on the fiscal printer of this workstation. True when the receipt has come out and the document
/// says so; otherwise the user knows why not.
///
/// "paragon_printed" keeps two workstations from printing the same receipt: 0 becomes 2 before the printer hears of it,
/// and 1 afterwards. When nobody can tell whether it came out, the document stays at 2 until somebody has looked at the
/// printer and says so in the register ("Status").
bool PrintFiscalReceipt(const QString &document);
