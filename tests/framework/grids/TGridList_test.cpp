#include "framework/grids/TGridList.h"

#include "framework/data/JDB.h"
#include "framework/data/SqlWork.h"
#include "framework/grids/TGridSearch.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "support/TTestServer.h"
#include "support/TTestUser.h"

namespace {

/// The goods of the sample company as a list window shows them.
class TGridListTest : public testing::Test
{
protected:
    void SetUp() override
    {
        Connection.SetParams(TTestServer::Instance().Params());
        Connection.Open();
        SqlWork->SetConnection(&Connection);
        Goods = SqlWork->OpenClientDataSet("SELECT t.GUID, t.symbol, t.Nazwa, j.Nazwa AS jm, t.cenaewid, t.cenazkpnet, "
                                           "t.cena_minimalna, t.vat, t.waga "
                                           "FROM TowrNg t LEFT JOIN Jednostki j ON j.idn = t.jednostka");
        const std::tuple<const char *, const char *, const char *> labels[] = {
            {"symbol", "Towar|Symbol", ""},
            {"Nazwa", "Towar|Nazwa", ""},
            {"jm", "J.m.", ""},
            {"cenaewid", "Cena|Netto|Ewidencyjna", "#,##0.00"},
            {"cenazkpnet", "Cena|Netto|Zakupu", "#,##0.00"},
            {"cena_minimalna", "Cena|Minimalna", "#,##0.00"},
            {"vat", "VAT %", ""},
            {"waga", "Waga jednostkowa (kg)", "#,##0.000"},
        };
        for (const auto &[name, label, format] : labels) {
            Goods->FieldByName(name)->SetDisplayLabel(label);
            Goods->FieldByName(name)->SetDisplayFormat(format);
        }
        Goods->FieldByName("GUID")->SetVisible(false);
        Sum = CreateAggregateField(Goods.get(), "SUMcena", "Razem", "Sum(cenaewid)");
        Goods->SetAggregatesActive(true);
        Source.SetDataSet(Goods.get());
        Grid.SetDataSource(&Source);
    }
    void TearDown() override { SqlWork->SetConnection(nullptr); }

    void Picture(const char *name)
    {
        if (const QString folder = qEnvironmentVariable("TEST_PICTURES"); !folder.isEmpty())
            Grid.grab().save(folder + "/" + name + ".png");
    }

    TSQLConnection Connection;
    std::unique_ptr<TClientDataSet> Goods;
    TDataSource Source;
    TField *Sum = nullptr;
    TGridList Grid;
};

} // namespace

TEST_F(TGridListTest, LooksLikeAList)
{
    QSet<int> checked{2, 3, 5};
    Grid.Model()->IsChecked = [&](int row) { return checked.contains(row); };
    Grid.SetIndicators(inOrdinal | inRowMarker | inCheck);
    Grid.SetFooterRowCount(1);
    Grid.OnAggregateField = [&](TField *column) { return column->FieldName() == "cenaewid" ? Sum : nullptr; };
    Grid.SortWhenTitleClick = true;
    Grid.SetFilterFieldName("jm");
    Grid.resize(1100, 500);
    Grid.show();
    TTestUser::TurnTo(Grid);
    Grid.SortAgent().SortByField("Nazwa");
    Picture("grid");
    TTestUser::Type(Grid, "rur");
    Picture("grid_search");
    QFont large = Grid.font();
    large.setPointSizeF(large.pointSizeF() * 2);
    Grid.setFont(large);
    Grid.resize(1900, 900);
    Picture("grid_large");
}
