#pragma once

#include "framework/forms/TPopupPresenterItems.h"

// For windows that have documents or orders: by the key alone.

/// False while nobody prints documents; commands are hidden then.
bool CanPrintDocuments();
/// With the printouts that the company has for its kind.
bool PrintDocument(const QString &guid, TPrintKind kind, const QString &scenario = {});
/// A document has just been issued: prints it as the company wants it for this kind, or asks.
void PrintAfterIssue(const QString &guid, int kind);
