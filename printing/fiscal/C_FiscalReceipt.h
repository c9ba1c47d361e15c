#pragma once

#include <QString>

/// Whether a till registers documents of that kind: receipts and simplified bills.
bool HasFiscalReceipt(int kind);

/// Registers a document on the fiscal printer of this workstation. True when the receipt has come out and the document
/// says so; otherwise the user knows why not.
///
/// "paragon_printed" keeps two workstations from printing the same receipt: 0 becomes 2 before the printer hears of it,
/// and 1 afterwards. When the program can't tell whether it came out, whoever printed it is asked; without an answer
/// the document stays at 2 until somebody says so in the register ("Status").
bool PrintFiscalReceipt(const QString &document);
