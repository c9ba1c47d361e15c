#pragma once

#include "documents/buffer/D_OpngE.h"
#include "support/TTestDocuments.h"

/// Documents that are typed into the server's buffer.
class TTestBuffer : public TTestDocuments
{
protected:
    static TDecimal Stock(const QString &goods, int warehouse = 1)
    {
        return SqlWork->GetFloatValue({"SELECT ilosc FROM TowrPo WHERE idntowr = ? AND magazyn = ?", goods, warehouse});
    }
    /// Goods that lie in the first warehouse.
    static QString Bought(const QString &symbol, int quantity, const char *price = "5")
    {
        const QString goods = NewGoods(symbol);
        TDSprzedaz purchase;
        EXPECT_TRUE(purchase.NewDocument(
            {.Kind = dkFakturaZakupu, .KontrGUID = Contractor("STAHLWALD"), .TargetWarehouse = 1}));
        purchase.AddPosition(goods, quantity, D(price));
        EXPECT_TRUE(purchase.GetDocObject().ApplyChanges());
        return goods;
    }
    static bool Begin(TDOpngE &document, int kind = dkFaktura, int from = 1, int to = 0)
    {
        return document.NewDocument({.Kind = kind,
                                     .KontrGUID = Contractor(KindGroup(kind) == dgPurchases ? "STAHLWALD" : "WIELBUD"),
                                     .SourceWarehouse = from,
                                     .TargetWarehouse = to});
    }
};
