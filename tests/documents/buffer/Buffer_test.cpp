#include "documents/buffer/D_OpngE.h"
#include "documents/corrections/C_CorrectionSource.h"
#include "support/TTestDocuments.h"

namespace {

class Buffer : public TTestDocuments
{
protected:
    static QString Goods(const char *symbol) { return SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol}); }
};

TEST_F(Buffer, InvoiceIsTypedSavedAndOpenedAgain)
{
    const QString goods = NewGoods("BUF-1");
    TDSprzedaz purchase;
    ASSERT_TRUE(purchase.NewDocument({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("STAHLWALD"), .TargetWarehouse = 1}));
    purchase.AddPosition(goods, 10, D("5"));
    ASSERT_TRUE(purchase.GetDocObject().ApplyChanges());

    TDOpngE sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 1}));
    EXPECT_EQ(sale.Header["kontrsymbol"]->AsString(), "WIELBUD");
    sale.AddPosition(goods, 3, D("9.99"));
    ExpectValues(*sale.Positions.GetDataSet(), "wartnet=29.97 wartvat=6.89 wartbrt=36.86");
    ExpectValues(*sale.Header.GetDataSet(), "netto=29.97 vat=6.89 brutto=36.86");
    ASSERT_TRUE(sale.ApplyChanges());
    const QString guid = sale.Header.KeyValueAsString();
    sale.Close();
    EXPECT_EQ(SqlWork->GetIntegerValue({"SELECT Calc_Ver FROM opng WHERE GUID = ? AND nrdokfin <> ''", guid}), 3);
    EXPECT_TRUE(SqlWork->GetFloatValue({"SELECT ilosc FROM TowrPo WHERE idntowr = ? AND magazyn = 1", goods}) == 7);

    ASSERT_TRUE(sale.OpenDocument(guid));
    sale.Positions.Set("ilosc", 4);
    sale.Positions.Post();
    ASSERT_TRUE(sale.ApplyChanges());
    sale.Close();
    EXPECT_TRUE(SqlWork->GetFloatValue({"SELECT ilosc FROM TowrPo WHERE idntowr = ? AND magazyn = 1", goods}) == 6);
    ExpectBooksInOrder();
}

} // namespace
