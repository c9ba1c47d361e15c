#include "crm/contracts/C_EKontraktyZlecenia.h"
#include "crm/frames/C_Budzet.h"
#include "documents/orders/D_Zamowienia.h"
#include "support/TTestDocuments.h"

namespace {

class EventGoods : public TTestDocuments
{
};

TEST_F(EventGoods, AnOrderKnowsWhatWasBoughtIssuedAndOrderedForItAndItsParts)
{
    const QString customer = Contractor("WIELBUD"), goods = NewGoods("NA-ZLECENIE");
    const QString whole = CreateCostOrder({"K", {}, "K-901", "Hala", customer});
    const QString part = CreateCostOrder({"KZ", whole, "Z-901", "Słupy", customer});
    const auto write = [&](const TNgTransact &start, const QString &order, int quantity) {
        TDSprzedaz document;
        ASSERT_TRUE(document.NewDocument(start));
        document.GetDocObject().Set("zlecenieGUID", order);
        document.AddPosition(goods, quantity, D("5"));
        ASSERT_TRUE(document.GetDocObject().ApplyChanges());
    };
    write({.Kind = dkPZ, .KontrGUID = Contractor("STAHLWALD"), .TargetWarehouse = 1}, whole, 10);
    write({.Kind = dkRW, .SourceWarehouse = 1}, part, 4);
    const TShlStanMagZdarzenia stock(whole);
    ASSERT_EQ(stock.GetDataSet()->RecordCount(), 1);
    ExpectValues(*stock.GetDataSet(), "stan=6 wart=30 ilp=10 ilr=4 wartrozch=20");

    // Of these deliveries only the invoice names the contract.
    const QString other = CreateCostOrder({"K", {}, "K-902", "Wiata", customer});
    SqlWork->ExecSQL({"UPDATE opng SET zlecenieGUID = ? WHERE GUID = ?", other,
                      SqlWork->GetStringValue(
                          "SELECT MIN(f.GUID) FROM opng f JOIN oppo p ON p.idnoperfin = f.GUID JOIN opng n ON n.GUID = "
                          "p.idnoper AND n.GUID <> f.GUID AND n.zlecenieGUID = '' JOIN oppo_wycena w ON w.idn = p.idn "
                          "WHERE f.FVRUdoWZ = 1 AND f.zlecenieGUID = '' AND f.deleted = 0")});
    const TShlStanMagZdarzenia invoiced(other);
    EXPECT_GT(invoiced.GetDataSet()->RecordCount(), 0);

    TDZamowienia order;
    ASSERT_TRUE(order.NewDocument({.Kind = dkZamowienieOdbiorcy, .KontrGUID = customer, .SourceWarehouse = 1}));
    order.AddPosition(goods, 3, D("9"));
    ASSERT_TRUE(order.GetDocObject().ApplyChanges());
    SqlWork->ExecSQL(
        {"INSERT INTO crm_obj_links (commisionGUID, Tabela, pole_klucz, Klucz) VALUES (?, 'zmng', 'GUID', ?)", part,
         order.GetDocObject().GetHeaderGUID()});
    const TShlZamowieniaZdarzenia orders(whole);
    ASSERT_EQ(orders.GetDataSet()->RecordCount(), 1);
    ExpectValues(*orders.GetDataSet(), "ilosc=3 zrealizowano=0 cenanet=9 wartnetto=27 wartpozost=27");
    ExpectBooksInOrder();
}

} // namespace
