#pragma once

#include "framework/forms/TPopupPresenterItems.h"

class TClientDataSetBrowseShell;

// For windows that have documents or orders: by the key alone.

/// False while nobody prints documents; commands are hidden then.
bool CanPrintDocuments();
/// With the printouts that the company has for its kind.
bool PrintDocument(const QString &guid, TPrintKind kind, const QString &scenario = {});
/// The user chooses one of these.
bool PrintDocumentAs(const QString &guid, TPrintKind kind);
/// The documents that are checked in a list, or its current one: all in one preview, or each printed or mailed for
/// itself.
void PrintCheckedDocuments(TClientDataSetBrowseShell &list, TPrintKind kind);
/// False for printouts that are only for other users; commands for them are hidden.
bool MayPrintDocumentsWith(const QString &scenario);
/// A document has just been issued: prints it as the company wants it for this kind, or asks.
void PrintAfterIssue(const QString &guid, int kind);
