#include <QVariantList>

#include "framework/data/FieldFormats.h"

#include "platform/data/TClientDataSet.h"
#include "support/Decimals.h"

TEST(FieldFormats, Sections)
{
    const auto joined = [](const QString &format) {
        const TFormatSections sections = SplitFormatSections(format);
        return sections.Positive + '|' + sections.Negative + '|' + sections.Zero;
    };
    EXPECT_EQ(joined("#,##0.00"), "#,##0.00|-#,##0.00|#,##0.00");
    EXPECT_EQ(joined("0\";\";(0)"), "0\";\"|(0)|0\";\"");
    EXPECT_EQ(joined(""), "###,###,##0.00|-###,###,##0.00|###,###,##0.00");

    TFMTBCDField field;
    SetFloatFieldDecimals(&field, 2);
    EXPECT_EQ(field.DisplayFormat() + ' ' + field.EditFormat(), "###,###,##0.00## 0.00##");
    SetFloatFieldDecimals(&field, 4, true);
    EXPECT_EQ(field.EditFormat(), "0.0000####");
    SetFloatFieldFormat(&field, 0, "Ilość", {.Zero = "\"brak\""});
    EXPECT_EQ(field.DisplayFormat(), "###,###,##0.####;-###,###,##0.####;\"brak\"");
}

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
