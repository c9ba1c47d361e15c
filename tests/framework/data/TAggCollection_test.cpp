#include <QVariantList>

#include "framework/data/TAggCollection.h"

#include "framework/data/JDB.h"
#include "framework/data/TFlatCDSShell.h"
#include "platform/data/Formats.h"

namespace {

struct TInvoices : TFlatCDSShell
{
    TInvoices()
    {
        CheckFieldName = "checked";
        for (const char *name : {"netto", "ilosc", "checked"})
            CreateDataSetField<TFMTBCDField>(&FlatDataSet, name);
        FlatDataSet["netto"]->SetDisplayFormat("###,##0.00 zł");
        FlatDataSet.CreateDataSet();
        for (const QVariantList &row : {QVariantList{10.5, 2, 0}, {20, 3, 0}, {QVariant(), 7, 0}, {1200, 1, 0}}) {
            FlatDataSet.Append();
            FlatDataSet.SetFieldValues("netto;ilosc;checked", row);
            FlatDataSet.Post();
        }
    }
};

TEST(TAggCollection, SumsUpAListAndWhatIsCheckedInIt)
{
    TInvoices invoices;
    TAggCollection sums(invoices);
    sums += {.AssociateField = "netto", .DisplayFormat = "###,##0.00 zł", .RowExpr = "netto"};
    const auto shown = [&](bool ofChecked) {
        return sums.GetDisplayResult(sums[0], ofChecked).replace(u'\u00a0', ' ');
    };
    EXPECT_EQ(shown(false), "1 230,50 zł");
    EXPECT_EQ(shown(true), "");
    invoices.First();
    invoices.CheckCurrent(true);
    invoices.CheckCurrent();
    EXPECT_EQ(shown(true), "30,50 zł");
    EXPECT_EQ(sums.GetRowCount(true), 2);
    invoices.UncheckCurrent();
    EXPECT_EQ(shown(true), "10,50 zł");
    invoices.CheckAll();
    EXPECT_EQ(shown(true), shown(false));
    invoices.FlatDataSet.SetFilter("ilosc < 3");
    invoices.FlatDataSet.SetFiltered(true);
    EXPECT_EQ(shown(false), "1 210,50 zł");
    EXPECT_EQ(shown(true), "1 230,50 zł") << "commands work on all that is checked";
    EXPECT_EQ(sums.GetRowCount(true), 4);
    invoices.Close();
    EXPECT_EQ(shown(false), "");
}

TEST(TAggCollection, RowsWithoutAValueCountForNothing)
{
    TInvoices invoices;
    TAggCollection sums(invoices);
    const std::pair<const char *, const char *> cases[] = {
        {"netto * ilosc", "1281"}, {"SUM(netto * ilosc) / SUM(ilosc)", "98.54"},
        {"AVG(netto)", "410.17"},  {"MIN(netto)", "10.50"},
        {"MAX(netto)", "1200"},    {"PRODUCT(ilosc)", "42"},
        {"COUNT(netto)", "3"},     {"IIF(SUM(ilosc) = 0, 0, 100 * SUM(netto) / SUM(ilosc))", "9465.38"},
    };
    for (const auto &[expression, result] : cases) {
        TAggItem sum;
        sum.RowExpr = expression;
        const TDecimal value = ToDecimal(sums.GetResult(sum)).value_or(TDecimal());
        EXPECT_EQ(value.Rounded(2), *TDecimal::Parse(QString(result))) << expression;
    }
    sums.ByFieldValues = true;
    const TAggItem average{.AssociateField = "netto", .SumFunction = sfAvg};
    EXPECT_EQ(ToDecimal(sums.GetResult(average)).value_or(TDecimal()).Rounded(2), *TDecimal::Parse(QString("307.63")));
}

} // namespace
