// Positions are typed without looking.

#include "support/TTestClerk.h"
#include "support/TTestDocuments.h"
#include "support/TTestHands.h"

using namespace TTestClerk;

namespace {

class TPositionsHands : public TTestDocuments, public testing::WithParamInterface<int>
{
};

TEST_P(TPositionsHands, ARefusedQuantityIsReplacedByWhatIsTypedNext)
{
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    sale.GetDocObject().Interactive = true;
    for (const char *const symbol : {"BLG-0001", "PLA-0001"})
        sale.AddPosition(SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol}), 1);
    {
        const Next<TEOppoZmpo> window([&](TEOppoZmpo &positions) {
            auto &table = *positions.findChild<TGridList *>();
            const QModelIndex cell = table.Model()->index(0, table.ColumnIndexOfField("ilosc"));
            TTestHands hands(GetParam());
            hands.Click(*table.viewport(), table.visualRect(cell).center()).Type("3,5,5").Key("ctrl+F10");
            hands.Type("36").Key("Return").Type("37").Key("Return").Go();
            TTestCard::Save(positions);
        });
        ShowOppoZmpo(sale.GetDocObject(), sale.GetDocObject().GetPoFieldList());
    }
    QStringList quantities;
    sale.Positions().ReadEachPosition(
        [&] { quantities += sale.Positions()["ilosc"]->AsDecimal().Trimmed().ToString(); });
    EXPECT_EQ(quantities, QStringList({"36", "37"}));
}

INSTANTIATE_TEST_SUITE_P(Pauses, TPositionsHands, testing::Values(0, 200));

} // namespace
