#pragma once

#include "framework/forms/TPopupPresenterItems.h"
#include "reports/print/TRAutoPresentRep.h"

class TClientDataSetBrowseShell;

/// Prints documents and orders for the windows that have them, by the key alone.
class IDocumentPrinter
{
public:
    /// With the printouts that the company has for its kind.
    virtual bool Print(const QString &guid, TPrintKind kind, const QString &scenario = {}) = 0;
    /// The user chooses one of these.
    virtual bool PrintAs(const QString &guid, TPrintKind kind) = 0;
    /// The documents that are checked in a list, or its current one: all in one preview, or each printed or mailed for
    /// itself.
    virtual void PrintChecked(TClientDataSetBrowseShell &list, TPrintKind kind) = 0;
    /// False for printouts that are only for other users; commands for them are hidden.
    virtual bool MayPrintWith(const QString &scenario) = 0;
    /// A document has just been issued: prints it as the company wants it for this kind, or asks.
    virtual void PrintAfterIssue(const QString &guid, int kind) = 0;
    /// Labels for all numbered pieces of goods whose barcode has changed.
    virtual void PrintChangedLabels(TPrintKind kind) = 0;
};

/// Null while nobody prints documents.
inline IDocumentPrinter *DocumentPrinter = nullptr;

/// Commands are hidden otherwise.
inline bool CanPrintDocuments()
{
    return DocumentPrinter && RAutoPresentRep;
}
inline bool MayPrintDocumentsWith(const QString &scenario)
{
    return CanPrintDocuments() && DocumentPrinter->MayPrintWith(scenario);
}
