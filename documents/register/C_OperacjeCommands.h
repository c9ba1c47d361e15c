#pragma once

#include <QVariantList>

#include "documents/guards/C_DocumentStatus.h"

class TClientDataSetBrowseShell;

// What is done to documents from a list of them, without opening them: to all that are chosen there. The list has the
// columns "GUID", "idn", "rodzaj" and "status"; it shows the change at once, and the activity log tells of it.

/// The user chooses another status; false when it stays.
bool ChangeDocumentStatus(TClientDataSetBrowseShell &list, int place);
/// Whether the till has printed that receipt. False without the right, or when it was so already.
bool SetFiscalReceiptPrinted(TClientDataSetBrowseShell &list, const QString &document, bool printed);
bool MayChangeFiscalStatus();

/// All that the list shows, after a question.
void CloseOperations(TClientDataSetBrowseShell &list);
void CloseOperation(TClientDataSetBrowseShell &list, bool keepProgressOpen);

// By the number that a scanner reads off the printout; false when the user gave up or there is no such document.
bool CloseByScannerIdn(TClientDataSetBrowseShell &list);
bool AskDocumentByScanner(const TClientDataSetBrowseShell &list, QString &document);
/// Asks for the label of a batch: gives its position.
bool AskBatchBarcode(const QString &preset, QString &position);
bool FindPositionByIdn(const QString &idn, QString &position);

/// Among the corrections of a document.
bool ChooseCorrection(const QString &document, QString &chosen, const QString &caption = {});
/// The chosen documents that invoices are made for.
QList<int> RowsToInvoice(const TClientDataSetBrowseShell &list);
/// A delivery that nobody will ever invoice no longer waits for it, or waits again.
void SwitchInvoicing(TClientDataSetBrowseShell &list);
/// Numbers those documents anew within each month, in the order of their arrival: "00001/02".
void RenumberMailBook(const QVariantList &documents);
