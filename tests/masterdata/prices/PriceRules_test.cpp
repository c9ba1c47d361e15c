#include "masterdata/prices/C_PriceRules.h"
#include "support/Decimals.h"

namespace {

/// A gate costs 100 zł in class 1, 90 zł in class 2 and 25 euro in class 5; the euro stands at 4.20. The customer is of
/// class 1 and has 2 % of his own.
struct TGateSale : TPriceQuestion, TPriceFacts, TPricePolicy
{
    TGateSale()
    {
        Date = {2026, 3, 10}, Goods = "gate", KontrGUID = "customer", PriceClass = 1, Discount = 2;
        TreeNode = "*|Wyroby|Bramy", GoodsDiscountClass = 21, EvidencePrice = 60, LastPurchasePrice = 55;
        Prices = {{1, 100}, {2, 90}, {5, 25, Euro}};
    }
    void InEuro() { Currency = 978, DocumentCurrency = Euro, PositionRate = 4; }
    void Promotion(int price) { Prices[0].Promotional = price, Prices[0].PromotionFrom = Prices[0].PromotionTo = Date; }
    void ByClasses() { KontrDiscountClass = 11, ClassDiscount = {2, 6}; }
    void Buying() { SalePrices = false, Prices = {{.Price = 70, .Discount = 3}}; }
    void Refusing()
    {
        AsksDiscountCondition = true, Ask = [](const QString &) { return false; };
    }
    TMatrixRow &Row(const char *branch, int priceClass, int percent)
    {
        return Matrix.emplace_back(
            TMatrixRow{.GoodsPath = branch, .Contractor = "customer", .PriceClass = priceClass, .Percent = percent});
    }

    QString Answer() const
    try {
        const TPriceAnswer answer = PriceByRules(*this, *this, *this);
        return QString("%1%2 less %3, %4")
            .arg(answer.Price ? answer.Price->Trimmed().ToString() : "none", answer.Gross ? " gross" : "",
                 answer.Discount.ToString(), answer.FromOffer ? "offer" : QString("class %1").arg(answer.PriceClass));
    } catch (const EError &error) {
        return error.Message().left(21);
    }

    const TCurrencyRate Euro{978, D("4.20"), "EUR"};
};

TEST(PriceRules, AnswerAsTheSalesmanWould)
{
    using S = TGateSale &;
    const std::tuple<const char *, void (*)(S), const char *> cases[]{
        {"his class and his discount", [](S) {}, "100 less 2, class 1"},
        {"a class without a price", [](S s) { s.PriceClass = 3; }, "none less 2, class 3"},
        {"or the first one instead", [](S s) { s.PriceClass = 3, s.FallsBackToFirstClass = true; },
         "100 less 2, class 1"},
        {"a gross class", [](S s) { s.Prices[0].Gross = true; }, "100 gross less 2, class 1"},
        {"his acquirer gives more", [](S s) { s.AkwizytorGUID = "rep", s.AcquirerDiscount = 5; },
         "100 less 5, class 1"},
        {"a promotion", [](S s) { s.Promotion(80); }, "80 less 2, class 1"},
        {"that has ended", [](S s) { s.Promotion(80), s.Date = s.Date.addDays(1); }, "100 less 2, class 1"},
        {"that has no price", [](S s) { s.Promotion(0); }, "100 less 2, class 1"},

        {"a list in euro", [](S s) { s.PriceClass = 5; }, "105 less 2, class 5"},
        {"a document in euro at 4.00", [](S s) { s.InEuro(); }, "25 less 2, class 1"},
        {"both", [](S s) { s.PriceClass = 5, s.InEuro(); }, "26.25 less 2, class 5"},
        {"no rate", [](S s) { s.PriceClass = 5, s.Prices[2].Currency.Known = 0; }, "Brak kursu waluty EUR"},

        {"discount classes", [](S s) { s.ByClasses(); }, "90 less 6, class 2"},
        {"in euro", [](S s) { s.ByClasses(), s.InEuro(); }, "22.5 less 6, class 2"},

        {"the matrix before them", [](S s) { s.ByClasses(), s.Row("*|Wyroby", 1, 8); }, "100 less 8, class 1"},
        {"half a name is no branch", [](S s) { s.Row("*|Wyroby|Bram", 1, 8); }, "100 less 2, class 1"},
        {"its neighbour's discount", [](S s) { s.Row("*|Wyroby|Bramy", 1, 8).Goods = "wicket"; },
         "100 less 2, class 1"},
        {"a class of goods", [](S s) { s.Row("", 1, 8).GoodsDiscountClass = 21; }, "100 less 8, class 1"},
        {"the cheaper row", [](S s) { s.Row("*", 1, 12), s.Row("*", 2, 5); }, "90 less 5, class 2"},
        {"25 euro are not cheaper", [](S s) { s.Row("*", 5, 0), s.Row("*", 1, 0); }, "100 less 0, class 1"},
        {"priority first", [](S s) { s.Row("*", 2, 5), s.Row("*", 1, 1).Priority = 1; }, "100 less 1, class 1"},
        {"expired",
         [](S s) {
             s.Row("*", 1, 8).ValidUntil = {2026, 3, 9}, s.DiscountsExpire = true;
         },
         "100 less 2, class 1"},
        {"a condition not met", [](S s) { s.Row("*", 1, 8).Condition = "cash", s.Refusing(); }, "100 less 2, class 1"},
        {"nobody's sale", [](S s) { s.Row("*", 1, 8).Contractor = s.KontrGUID = ""; }, "100 less 2, class 1"},

        {"an offer before all",
         [](S s) {
             s.Row("*", 1, 8), s.Offers = {{850, 10, 1}};
         },
         "85 less 1, offer"},
        {"in euro",
         [](S s) {
             s.Offers = {{20, 0, 0, s.Euro}};
         },
         "84 less 0, offer"},
        {"without a rate", [](S s) { s.InEuro(), s.DocumentCurrency.Known = 0, s.Offers = {{85}}; },
         "Brak kursu waluty EUR"},
        {"declined", [](S s) { s.Offers = {{.Price = 85, .Condition = "ten"}}, s.Refusing(); }, "100 less 2, class 1"},
        {"both switched off", [](S s) { s.Row("*", 1, 8), s.Offers = {{85}}, s.HierarchicalDiscounts = false; },
         "100 less 2, class 1"},

        {"a purchase", [](S s) { s.Buying(); }, "70 less 3, class 0"},
        {"in another currency", [](S s) { s.Buying(), s.InEuro(); }, "none less 0, class 0"},
        {"without a list", [](S s) { s.Buying(), s.Prices = {}; }, "none less 0, class 0"},
        {"from production without a list", [](S s) { s.Buying(), s.Prices = {}, s.Kind = dkPW; }, "55 less 0, class 0"},
        {"the supplier's offer", [](S s) { s.Buying(), s.Offers = {{65}}, s.HierarchicalDiscounts = false; },
         "65 less 0, offer"},
        {"from production", [](S s) { s.Buying(), s.Kind = dkPW, s.EvidencePriceOnPW = true; }, "60 less 0, class 0"},
    };
    for (const auto &[name, arrange, answer] : cases) {
        TGateSale sale;
        arrange(sale);
        EXPECT_EQ(sale.Answer(), answer) << name;
    }
}

TEST(PriceRules, SayFromWhichDiscountAClerkMayDepart)
{
    using S = TGateSale &;
    const std::tuple<const char *, void (*)(S), const char *> cases[]{
        {"his own", [](S) {}, "2 to 2"},
        {"that of his class", [](S s) { s.ByClasses(); }, "6 to 6"},
        {"that of the matrix", [](S s) { s.Row("*", 1, 20); }, "20 to 20"},
        {"its condition may not have been met",
         [](S s) { s.Row("*", 1, 20).Condition = "cash", s.AsksDiscountCondition = true; }, "2 to 20"},
        {"or only that of the second",
         [](S s) {
             s.Row("*", 1, 5).Condition = "cash", s.Matrix[0].Priority = 1, s.AsksDiscountCondition = true;
             s.Row("*", 1, 20).Condition = "ten";
         },
         "2 to 20"},
        {"nor that of an offer", [](S s) { s.Offers = {{.Price = 85, .Condition = "ten"}}; }, "0 to 2"},
        {"of a purchase the contractor's", [](S s) { s.Buying(); }, "2 to 2"},
    };
    for (const auto &[name, arrange, expected] : cases) {
        TGateSale sale;
        arrange(sale);
        const auto [least, most] = CatalogueByRules(sale, sale, sale);
        EXPECT_EQ(least.ToString() + " to " + most.ToString(), expected) << name;
    }
}

} // namespace
