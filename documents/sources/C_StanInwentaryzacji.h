#pragma once

#include "documents/engine/C_NgPo.h"
#include "framework/data/TClientDataSetBrowseShell.h"

/// What the books have in a warehouse on a day. A stock-taking begins with it, to be counted:
///
///     TShellStanInwentaryzacji books(warehouse, day);
///     if (sale.NewDocument({.Kind = dkInwentaryzacja, .SourceWarehouse = warehouse}, &books))
class TShellStanInwentaryzacji : public TClientDataSetBrowseShell, public IDocumentSource
{
    Q_OBJECT
public:
    TShellStanInwentaryzacji(int warehouse, QDate day);

    bool FillDocument(TOpenMode mode, TINgPoCOM &document) override;

protected:
    TSqlText GetDefaultSQL() override;

private:
    void AddPosition(TShlPo &position) const;

    const int FWarehouse;
    const QDate FDay;
};

/// False when the user thought better of it.
bool AskStockTakingDay(QDate &day);
