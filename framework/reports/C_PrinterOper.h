#pragma once

#include <QList>
#include <QString>

// Printouts that the program asks for by the name of an operation, such as labels or receipts, go to the printer that
// this workstation's user has chosen for it.

struct TOperationPrinter
{
    QString Operation;
    QString Printer; // empty for the default one
};

/// The printer's name; empty for the default one, also for operations that nobody has set yet.
QString GetOperationPrinter(const QString &operation);

QList<TOperationPrinter> ReadPrintersInReg();
void WritePrintersInReg(const QList<TOperationPrinter> &printers);

/// Lets the user choose; true when he did.
bool EditPrintersOper();
