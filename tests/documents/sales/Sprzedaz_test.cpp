#include "support/TTestDocuments.h"

namespace {

class Sprzedaz : public TTestDocuments
{
protected:
    TDSprzedaz Module;
    TINgPoCOMSprzed &Doc = Module.GetDocObject();
};

TEST_F(Sprzedaz, APurchaseIsSavedWithItsPositionsAndOpensAgain)
{
    const QString steel = NewGoods("STAL-1");
    ASSERT_TRUE(
        Module.NewDocument({.Kind = dkFakturaZakupu, .KontrGUID = Contractor("STAHLWALD"), .TargetWarehouse = 1}));
    Module.AddPosition(steel, 3, D("10.50"));
    Module.AddPosition(steel, 1, 100);
    ASSERT_TRUE(Doc.ApplyChanges());
    EXPECT_NE(Doc["nrdokmag"]->AsString(), "");
    EXPECT_EQ(Doc.GetChangeCount(), 0);
    const QString guid = Doc.GetHeaderGUID();

    ASSERT_TRUE(Module.OpenDocument(guid));
    ExpectValues(*Doc.GetNgDataSet(), "netto=131.50 vat=30.25 brutto=161.75 ilepoz=2");
    ExpectValues(*Doc.GetPoDataSet(), "lp=1 ilosc=3 Cwartnet=31.50 rodzaj=5 zmagazynu=0 domagazynu=1");
    EXPECT_EQ(Doc.Positions["idnoperfin"]->AsString(), guid);
    EXPECT_TRUE(Doc["LabelInfo4"]->AsString().startsWith("Sprzedający: (STAHLWALD)"));
    Doc.Positions.Append();
    ExpectValues(*Doc.GetPoDataSet(), "lp=3 ilosc=1");
    Doc.Positions.First();
    Doc.Positions.Delete();
    ASSERT_TRUE(Doc.ApplyChanges());
    ExpectValues(*Doc.GetNgDataSet(), "netto=100 ilepoz=1");
}

} // namespace
