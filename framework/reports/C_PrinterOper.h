#pragma once

#include <QList>
#include <QString>

// Printouts for which the company has described no printer, labels for example, go to the one that this workstation's
// user has chosen for their kind: the operation, which is called as the printout is.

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
