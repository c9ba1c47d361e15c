#pragma once

#include "documents/engine/C_NgPo.h"
#include "framework/data/TClientDataSetBrowseShell.h"

/// The notebook of returns: goods that a contractor brings back, until a document takes them in.
class TShellZwroty : public TClientDataSetBrowseShell, public IDocumentSource
{
    Q_OBJECT
public:
    explicit TShellZwroty(const QString &contractor, int warehouse = 0);

    /// Below 0 takes back what was noted by mistake; never more than that.
    void AddReturnQuantity(const QString &goods, const TDecimal &quantity);
    bool HasReturns() const;
    void ShowReturns();

    /// A return of all that is noted.
    bool FillDocument(TOpenMode mode, TINgPoCOM &document) override;
    /// Inside the save of a return: what it takes in is no longer noted.
    static void StrikeOut(const QString &document);

private:
    const QString FContractor;
    const int FWarehouse;
};

// With a clerk; each asks for the contractor, beginning with this one.

/// The user notes goods that have come back, one after another.
void NoteReturns(const QString &contractor);
void ShowNotedReturns(const QString &contractor);
/// True when the return was saved.
bool IssueReturnDocument(const QString &contractor);
