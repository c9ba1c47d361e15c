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
    /// The condition is about the goods T.
    TShellStanInwentaryzacji(int warehouse, QDate day, const TSqlText &goods = "TRUE");

    bool FillDocument(TOpenMode mode, TINgPoCOM &document) override;

protected:
    TSqlText GetDefaultSQL() override;

private:
    void AddPosition(TShlPo &position) const;

    const int FWarehouse;
    const QDate FDay;
    const TSqlText FGoods;
};

/// False when the user thought better of it.
bool AskStockTakingDay(QDate &day);
/// Which goods T are counted, as a condition. None when he does not say: then he puts them in one by one.
TSqlText AskCountedGoods();
/// What has come to the warehouse, or left it, since the current position's goods were put on the list. Nothing once
/// the count itself is booked.
TDecimal MovedWhileCounted(const TDataSet &header, const TDataSet &positions);
