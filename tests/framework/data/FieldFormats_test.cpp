#include <QVariantList>

#include "framework/data/FieldFormats.h"

#include "platform/data/TClientDataSet.h"
#include "support/Decimals.h"

TEST(FieldFormats, PricesOfAPriceList)
{
    TClientDataSet prices;
    TField *const price = AddFloatField(&prices, fkData, "cena", "Cena", "#,##0.00 zł");
    EXPECT_EQ(price->EditFormat(), "0.00");
    EXPECT_EQ(AddFloatField(&prices, fkData, "Cena", "", ""), price);
    auto *const unit = new TStringField(&prices), *const currency = new TStringField(&prices);
    unit->SetFieldName("jm");
    unit->SetDataSet(&prices);
    currency->SetFieldName("waluta");
    currency->SetDataSet(&prices);
    EXPECT_EQ(AddFloatField(&prices, fkData, "jm", "", ""), nullptr);

    prices.CreateDataSet();
    prices.Append();
    prices.SetFieldValues("cena;jm;waluta", QVariantList{12.5, "kg", "EUR"});
    prices.Post();
    prices.MergeChangeLog();
    price->SetDisplayFormat("0.00");
    EXPECT_EQ(GetPriceText(price, currency, unit), "12,50 EUR/kg");
    EXPECT_EQ(GetPriceText(price, nullptr, nullptr), "12,50");

    SetCurrencyIfChanged(&prices, "cena", D("12.50"));
    EXPECT_FALSE(prices.IsEditing());
    SetCurrencyIfChanged(&prices, "cena", D("14"));
    EXPECT_TRUE(prices.IsEditing());
    EXPECT_EQ(FieldDelta(price), D("1.5"));
}
