#include "documents/sources/C_CopySource.h"

#include "../stock/TTestStock.h"

namespace {

class CopySource : public TTestStock
{
};

TEST_F(CopySource, TakesADocumentInOnce)
{
    Buy(9, 5, 10);
    Begin({dkFaktura, 2, 1, 0, 2});
    const auto header = SqlWork->OpenClientDataSet("SELECT * FROM opng WHERE FALSE");
    header->Append();
    header->SetFieldValues("GUID;rodzaj;KontrGUID;zmagazynu;Waluta",
                           QVariantList{NewGUIDString(), int(dkFaktura), Contractor("WIELBUD"), 1, 0});
    header->Post();
    TDSprzedaz copy;
    TCopySource source(*header, *Doc.GetPoDataSet());
    ASSERT_TRUE(copy.NewDocument(source.Start(dkWZ), &source));
    ASSERT_TRUE(copy.GetDocObject().ApplyChanges());
    EXPECT_EQ(copy.GetDocObject().GetHeaderGUID(), (*header)["GUID"]->AsString());
    ExpectValues(*copy.GetDocObject().GetNgDataSet(), "netto=200 rodzaj=10");
    ExpectStock(1, "ilosc=3");
    EXPECT_THROW(source.Start(), EError);
    ExpectBooksInOrder();
}

} // namespace
