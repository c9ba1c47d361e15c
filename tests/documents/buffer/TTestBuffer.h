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
    /// Numbered pieces of the goods come into the tool store with a document of that kind. Without one they join the
    /// document that is being edited.
    static QStringList MakePieces(const QString &goods, int count, const QString &document, int kind = dkInwentaryzacja,
                                  const QString &supplier = {})
    {
        QStringList pieces;
        for (; count > 0; --count) {
            pieces += NewGUIDString();
            SqlWork->ExecSQL({"INSERT INTO WIZ_new_egzemplarze (guid, ID_Session, ID_WIZ, idntowr, datagwarancji) "
                              "VALUES (?, @SYSTEM.Client.Session.GUID, '', ?, '2031-05-01')",
                              pieces.last(), goods});
        }
        TSaveScope save(*SqlWork->GetConnection());
        SqlWork->ExecSQL(
            {"CALL erp_instancje_tools('WIZ.create.egzemplarz.create.wstaw.do.op_instancje.z.WIZ_new_egzemplarze', ?, "
             "?, 1, '', '')",
             document, kind});
        SqlWork->ExecSQL({"CALL op_instancje_tools('OPER.APPLY', ?, ?, 201, '', '', '', '')", document, supplier});
        save.Commit();
        return pieces;
    }
    /// A numbered piece goes with the current position.
    static void AddPiece(TDOpngE &document, const QString &piece)
    {
        SqlWork->ExecSQL({"INSERT INTO oppo_instancje_e (GUID, guid_oppo, guid_instancji, ilosc, idnoper, dataoper) "
                          "VALUES (?, ?, ?, 1, ?, NOW())",
                          NewGUIDString(), document.Positions.KeyValue(), piece, document.Header.KeyValue()});
    }
    static bool Begin(TDOpngE &document, int kind = dkFaktura, int from = 1, int to = 0)
    {
        return document.NewDocument({.Kind = kind,
                                     .KontrGUID = Contractor(KindGroup(kind) == dgPurchases ? "STAHLWALD" : "WIELBUD"),
                                     .SourceWarehouse = from,
                                     .TargetWarehouse = to});
    }
};
