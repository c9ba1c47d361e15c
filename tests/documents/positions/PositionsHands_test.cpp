// Positions are typed without looking.

#include "support/TTestClerk.h"
#include "support/TTestDocuments.h"
#include "support/TTestHands.h"
#include "support/Waits.h"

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

TEST_P(TPositionsHands, BelowThePositionsTheNextOneIsTyped)
{
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    sale.GetDocObject().Interactive = true;
    sale.AddPosition(SqlWork->GetStringValue("SELECT GUID FROM TowrNg WHERE symbol = 'BLG-0001'"), 1);
    {
        const Next<TEOppoZmpo> window([&](TEOppoZmpo &positions) {
            auto &table = *positions.findChild<TGridList *>();
            const QPoint below(50, table.viewport()->height() - 5);
            const QModelIndex cell = table.Model()->index(0, table.ColumnIndexOfField("towrsymb"));
            TTestHands hands(GetParam());
            hands.Click(*table.viewport(), table.visualRect(cell).center()).Click(*table.viewport(), below);
            hands.Type("PLA-0001").Key("Return").Type("7").Key("Return").Go();
            TTestCard::Save(positions);
        });
        ShowOppoZmpo(sale.GetDocObject(), sale.GetDocObject().GetPoFieldList());
    }
    QStringList typed;
    sale.Positions().ReadEachPosition([&] {
        typed += sale.Positions()["towrsymb"]->AsString() + ' ' +
                 sale.Positions()["ilosc"]->AsDecimal().Trimmed().ToString();
    });
    EXPECT_EQ(typed.join(", ").toStdString(), "BLG-0001 1, PLA-0001 7");
}

TEST_P(TPositionsHands, EnterEndsARowThatWasTypedAlongByTab)
{
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    sale.GetDocObject().Interactive = true;
    for (const char *const symbol : {"BLG-0001", "PLA-0001", "BLA-0001"})
        sale.AddPosition(SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol}), 1);
    {
        const Next<TEOppoZmpo> window([&](TEOppoZmpo &positions) {
            auto &table = *positions.findChild<TGridList *>();
            const QModelIndex cell = table.Model()->index(0, table.ColumnIndexOfField("ilosc"));
            TTestHands hands(GetParam());
            hands.Click(*table.viewport(), table.visualRect(cell).center());
            hands.Type("2").Key("Tab").Type("911").Key("Return").Type("3").Key("Tab").Type("922").Key("Return");
            hands.Type("4").Key("Tab").Type("933").Key("Tab").Type("0").Key("Up").Go();
            TTestCard::Save(positions);
        });
        ShowOppoZmpo(sale.GetDocObject(), sale.GetDocObject().GetPoFieldList());
    }
    QStringList typed;
    sale.Positions().ReadEachPosition([&] {
        for (const char *const field : {"ilosc", "cenanet", "rabat"})
            typed += sale.Positions()[field]->AsDecimal().Trimmed().ToString();
    });
    EXPECT_EQ(typed.join(' ').toStdString(), "2 911 0 3 922 0 4 933 0");
}

/// Its own window is only a larger cell.
TEST_P(TPositionsHands, APriceBehindTheDiscountIsTypedLikeAnyOther)
{
    TDSprzedaz sale;
    ASSERT_TRUE(sale.NewDocument({.Kind = dkFaktura, .KontrGUID = Contractor("WIELBUD"), .SourceWarehouse = 2}));
    sale.GetDocObject().Interactive = true;
    for (const char *const symbol : {"BLG-0001", "PLA-0001", "BLA-0001"})
        sale.AddPosition(SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol}), 1);
    {
        const Next<TEOppoZmpo> window([&](TEOppoZmpo &positions) {
            auto &table = *positions.findChild<TGridList *>();
            TDataSet &rows = *table.DataSet();
            for (rows.First(); !rows.Eof(); rows.Next()) {
                rows.Edit();
                rows["cenanet"]->SetText("100");
                rows.Post();
            }
            const auto at = [&table](const char *column, int row) {
                return table.visualRect(table.Model()->index(row - 1, table.ColumnIndexOfField(column))).center();
            };
            for (int price = 0; price < 3; ++price)
                Person.Expect([](QDialog &window) { EXPECT_SOON(!window.isVisible()); }); // the hands go on in it
            TTestHands hands(GetParam());
            hands.Click(*table.viewport(), at("CenaNetWalzRab", 3))
                .Type("97")
                .Wait(300)
                .Key("Up")
                .Type("98")
                .Wait(300)
                .Key("Return")
                .Go();
            hands.Click(*table.viewport(), at("CenaNetWalzRab", 1)).Type("99").Wait(300);
            hands.Click(*table.viewport(), at("ilosc", 3)).Wait(200).Type("6").Key("Return").Go();
            TTestCard::Save(positions);
        });
        ShowOppoZmpo(sale.GetDocObject(), sale.GetDocObject().GetPoFieldList());
    }
    QStringList typed;
    sale.Positions().ReadEachPosition([&] {
        for (const char *const field : {"ilosc", "CenaNetWalzRab"})
            typed += sale.Positions()[field]->AsDecimal().Trimmed().ToString();
    });
    EXPECT_EQ(typed.join(' ').toStdString(), "1 99 1 98 6 97");
}

INSTANTIATE_TEST_SUITE_P(Pauses, TPositionsHands, testing::Values(0, 200));

} // namespace
