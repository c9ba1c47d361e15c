#include "framework/data/SqlWork.h"
#include "masterdata/prices/C_PriceSettings.h"
#include "masterdata/prices/C_Prices.h"
#include "platform/data/TSQLDataSet.h"
#include "support/Decimals.h"
#include "support/TTestMasterdata.h"

namespace {

const TSetting<bool> EvidencePriceOnPW("", "PrzypisywacCenyEwidDoPW", false);

/// A gate costs 100 zł in class 1, 90 zł in class 2 and 25 euro in class 5; the euro stands at 4.20. The customer is of
/// class 1 and has 2 % of his own.
class PriceRules : public TTestMasterdata
{
protected:
    PriceRules()
    {
        Do("INSERT IGNORE INTO TowrNg (GUID, symbol, TreeNode, klasarabatowa, cenaewid, cenazkpnet) "
           "VALUES ('gate', 'GATE', '*|Wyroby|Bramy', 21, 60, 55), ('advance', 'Zaliczka 1', '*|Wyroby', 21, 0, 0)");
        Do("UPDATE TowrNg SET usluga = 1 WHERE GUID = 'advance'");
        Do("INSERT IGNORE INTO kontrah (GUID, Symbol, rabat) VALUES ('customer', 'CUST', 2), ('rep', 'REP', 5)");
        Do("INSERT IGNORE INTO cennik (guid, idntowr, klasa, cena) VALUES ('advance', 'advance', 1, 100)");
    }

    static void Do(const char *statements)
    {
        for (const QString &statement : QString(statements).split("; ", Qt::SkipEmptyParts))
            SqlWork->ExecSQL(TSqlText(qPrintable(statement)));
    }
    static void BeginAnew()
    {
        Do("DELETE FROM cennik WHERE idntowr = 'gate'; DELETE FROM matrab WHERE GUID IN ('m1', 'm2'); "
           "DELETE FROM oferty WHERE kontrGUID = 'customer'; DELETE FROM kursy WHERE idn_tab_kurs = 7; "
           "UPDATE kontrah SET klasarabatowa = 0 WHERE GUID = 'customer'; UPDATE klasycen SET czy_ceny_brt = 0; "
           "INSERT INTO kursy (idnwaluty, idn_tab_kurs, data, kurs, numer_tab_kurs) VALUES (978, 7, '2026-03-09', 4.2, "
           "''); "
           "INSERT INTO cennik (guid, idntowr, klasa, waluta, cena, waznoscod, waznoscdo) VALUES "
           "('g1', 'gate', 1, 0, 100, '2026-03-10', '2026-03-10'), ('g2', 'gate', 2, 0, 90, NULL, NULL), "
           "('g5', 'gate', 5, 978, 25, NULL, NULL)");
        FallsBackToFirstClass.Set(false), DiscountsExpire.Set(false), EvidencePriceOnPW.Set(false);
        HierarchicalDiscounts.Set(1), AsksDiscountCondition.Set(true);
    }

    using Q = TPriceQuestion &;
    static TPriceQuestion Question(const std::function<void(Q)> &change)
    {
        TPriceQuestion question{.Date = {2026, 3, 10},
                                .Goods = "gate",
                                .KontrGUID = "customer",
                                .PriceClass = 1,
                                .Discount = 2,
                                .RateTable = 7};
        if (change)
            change(question);
        return question;
    }
    static void InEuro(Q question) { question.Currency = 978, question.PositionRate = 4; }
    static void Buying(Q question) { question.SalePrices = false, question.Kind = dkFakturaZakupu; }

    static QString Text(const TPriceAnswer &answer)
    {
        return QString("%1%2 less %3, %4")
            .arg(answer.Price ? answer.Price->Trimmed().ToString() : "none", answer.Gross ? " gross" : "",
                 answer.Discount.Trimmed().ToString(),
                 answer.FromOffer ? "offer" : QString("class %1").arg(answer.PriceClass));
    }
    static QString Answer(const TPriceQuestion &question)
    try {
        const auto prices = PositionPrices(question);
        return prices.isEmpty() ? "nothing" : Text(prices.first());
    } catch (const EError &error) {
        return error.Message().left(21);
    }
};

constexpr char Branch[] = "INSERT INTO matrab (GUID, GuidK, towar, cennik, procent) VALUES ('m1', 'customer', "
                          "'*|Wyroby', 1, 8); ";
constexpr char Offer[] = "INSERT INTO oferty (GUID, kontrGUID, idntowr, cena, cenazaile, rabat, dataoferty) VALUES "
                         "('o1', 'customer', 'gate', 850, 10, 1, '2026-01-01'); ";

TEST_F(PriceRules, AnswerAsTheSalesmanWould)
{
    const auto classes = [](const char *more = "") {
        return QByteArray("UPDATE kontrah SET klasarabatowa = 12 WHERE GUID = 'customer'; ") + more;
    };
    const auto matrix = [](const char *change) {
        return Branch + QByteArray("UPDATE matrab SET ") + change + " WHERE GUID = 'm1'";
    };
    const auto second = [](const char *values) {
        return QByteArray(Branch) +
               "INSERT INTO matrab (GUID, GuidK, towar, cennik, procent, priorytet) VALUES "
               "('m2', 'customer', '*', " +
               values + ")";
    };
    const auto offer = [](const char *change) {
        return Offer + QByteArray("UPDATE oferty SET ") + change + " WHERE GUID = 'o1'";
    };
    const struct
    {
        const char *Name;
        QByteArray Books;
        std::function<void(Q)> Change;
        const char *Answer;
    } cases[]{
        {"his class and his discount", "", {}, "100 less 2, class 1"},
        {"a class without a price", "", [](Q q) { q.PriceClass = 3; }, "none less 2, class 3"},
        {"a gross class", "UPDATE klasycen SET czy_ceny_brt = 1 WHERE idn = 1", {}, "100 gross less 2, class 1"},
        {"his acquirer gives more", "", [](Q q) { q.AkwizytorGUID = "rep"; }, "100 less 5, class 1"},
        {"a promotion", "UPDATE cennik SET Cena_promocyjna = 80 WHERE guid = 'g1'", {}, "80 less 2, class 1"},
        {"that has ended", "UPDATE cennik SET Cena_promocyjna = 80 WHERE guid = 'g1'",
         [](Q q) { q.Date = q.Date.addDays(1); }, "100 less 2, class 1"},
        {"a listed price has the places that it has",
         "UPDATE cennik SET cena = 0.123 WHERE guid = 'g1'",
         {},
         "0.123 less 2, class 1"},
        {"no discount lowers an advance", Branch, [](Q q) { q.Goods = "advance"; }, "100 less 0, class 1"},

        {"a list in euro", "", [](Q q) { q.PriceClass = 5; }, "105 less 2, class 5"},
        {"a document in euro at a typed 4.00", "", InEuro, "25 less 2, class 1"},
        {"both: as it is listed", "", [](Q q) { q.PriceClass = 5, InEuro(q); }, "25 less 2, class 5"},
        {"no rate", "DELETE FROM kursy WHERE idn_tab_kurs = 7", [](Q q) { q.PriceClass = 5; }, "Brak kursu waluty EUR"},

        {"a class that he has chosen", Branch, [](Q q) { q.PriceClass = 2, q.ClassIsChosen = true; },
         "90 less 0, class 2"},
        {"and that has no price", Offer, [](Q q) { q.PriceClass = 3, q.ClassIsChosen = true; }, "nothing"},

        {"discount classes", classes(), {}, "90 less 6, class 2"},
        {"in euro", classes(), InEuro, "22.5 less 6, class 2"},

        {"the matrix before them", classes(Branch), {}, "100 less 8, class 1"},
        {"half a name is no branch", matrix("towar = '*|Wyroby|Bram'"), {}, "100 less 2, class 1"},
        {"its neighbour's discount", matrix("GuidT = 'wicket'"), {}, "100 less 2, class 1"},
        {"a class of goods", matrix("towar = '', klasarabattowar = 21"), {}, "100 less 8, class 1"},
        {"the cheaper row", second("2, 5, 0"), {}, "90 less 5, class 2"},
        {"25 euro are not cheaper", second("5, 0, 0"), {}, "100 less 8, class 1"},
        {"priority first", second("1, 1, 1"), {}, "100 less 1, class 1"},
        {"an amount, and his own discount",
         matrix("czy_rabat_kwotowy = 1, rabat_kwotowy = 15, procent = 0"),
         {},
         "85 less 2, class 1"},
        {"the amount or 13 %",
         matrix("czy_rabat_kwotowy = 1, rabat_kwotowy = 11, procent = 0") + "; " +
             second("1, 13, 0").mid(qstrlen(Branch)),
         {},
         "100 less 13, class 1"},
        {"more than it costs",
         matrix("czy_rabat_kwotowy = 1, rabat_kwotowy = 150, procent = 0"),
         {},
         "0 less 2, class 1"},
        {"nobody's sale", matrix("GuidK = ''"), [](Q q) { q.KontrGUID = ""; }, "100 less 2, class 1"},

        {"an offer before all", Branch + QByteArray(Offer), {}, "85 less 1, offer"},
        {"in euro", offer("waluta = 978, cena = 20, cenazaile = 0"), {}, "84 less 1, offer"},
        {"on its last day", offer("DataDo = '2026-03-10'"), {}, "85 less 1, offer"},
        {"and the day after", offer("DataDo = '2026-03-09'"), {}, "100 less 2, class 1"},
        {"which does not hide an older one",
         Offer + QByteArray("INSERT INTO oferty (GUID, kontrGUID, idntowr, cena, dataoferty, DataDo) VALUES ('o2', "
                            "'customer', 'gate', 70, '2026-02-01', '2026-02-28')"),
         {},
         "85 less 1, offer"},
        {"without a rate", "DELETE FROM kursy WHERE idn_tab_kurs = 7; " + QByteArray(Offer),
         [](Q q) { q.Currency = 978; }, "Brak kursu waluty EUR"},

        {"a purchase", "UPDATE cennik SET czyzakup = 1, cena = 70, rabat = 3 WHERE guid = 'g1'", Buying,
         "70 less 3, class 0"},
        {"in another currency", "UPDATE cennik SET czyzakup = 1 WHERE guid = 'g1'", [](Q q) { Buying(q), InEuro(q); },
         "nothing"},
        {"without a list", "", Buying, "nothing"},
        {"from production without a list", "", [](Q q) { Buying(q), q.Kind = dkPW; }, "55 less 0, class 0"},
        {"for own use", "", [](Q q) { Buying(q), q.Kind = dkRW; }, "55 less 0, class 0"},
        {"the supplier's offer", Offer, Buying, "85 less 1, offer"},
    };
    for (const auto &[name, books, change, answer] : cases) {
        BeginAnew();
        Do(books);
        EXPECT_EQ(Answer(Question(change)), answer) << name;
    }
}

TEST_F(PriceRules, FollowTheCompanysSettings)
{
    BeginAnew();
    FallsBackToFirstClass.Set(true);
    EXPECT_EQ(Answer(Question([](Q q) { q.PriceClass = 3; })), "100 less 2, class 1");
    EvidencePriceOnPW.Set(true);
    EXPECT_EQ(Answer(Question([](Q q) { Buying(q), q.Kind = dkPW; })), "60 less 0, class 0");
    EXPECT_EQ(Answer(Question([](Q q) { q.Kind = dkMinusPW; })), "60 less 0, class 0") << "though it names a class";
    Do(Branch);
    Do("UPDATE matrab SET waznosc = '2026-03-09' WHERE GUID = 'm1'");
    EXPECT_EQ(Answer(Question({})), "100 less 8, class 1");
    DiscountsExpire.Set(true);
    EXPECT_EQ(Answer(Question({})), "100 less 2, class 1");
    Do("UPDATE matrab SET waznosc = '2026-03-10' WHERE GUID = 'm1'");
    EXPECT_EQ(Answer(Question({})), "100 less 8, class 1");
    Do(Offer);
    HierarchicalDiscounts.Set(0);
    EXPECT_EQ(Answer(Question({})), "100 less 2, class 1");
    EXPECT_EQ(Answer(Question(Buying)), "85 less 1, offer");
    BeginAnew();
}

TEST_F(PriceRules, SayUnderWhichConditionAPriceHolds)
{
    BeginAnew();
    Do(Branch), Do(Offer);
    Do("UPDATE matrab SET warunek = 'cash' WHERE GUID = 'm1'; UPDATE oferty SET warunek = 'ten' WHERE GUID = 'o1'");
    QStringList prices;
    for (const TPriceAnswer &price : PositionPrices(Question({})))
        prices += price.Condition.section('"', 1, 1) + ": " + Text(price);
    EXPECT_EQ(prices.join("; "), "ten: 85 less 1, offer; cash: 100 less 8, class 1; : 100 less 2, class 1");
}

TEST_F(PriceRules, SayFromWhichDiscountAClerkMayDepart)
{
    const std::tuple<const char *, QByteArray, std::function<void(Q)>, const char *> cases[]{
        {"his own", "", {}, "2 to 2"},
        {"that of the matrix", Branch, {}, "8 to 8"},
        {"its condition may not have been met",
         Branch + QByteArray("UPDATE matrab SET warunek = 'cash' WHERE GUID = 'm1'"),
         {},
         "2 to 8"},
        {"or only that of the second",
         Branch + QByteArray("INSERT INTO matrab (GUID, GuidK, towar, cennik, procent) VALUES ('m2', 'customer', '*', "
                             "1, 20); UPDATE matrab SET warunek = 'cash' WHERE GuidK = 'customer'"),
         {},
         "2 to 20"},
        {"nor that of an offer",
         Offer + QByteArray("UPDATE oferty SET warunek = 'ten' WHERE GUID = 'o1'"),
         {},
         "1 to 2"},
        {"of a purchase the contractor's", "", Buying, "2 to 2"},
    };
    for (const auto &[name, books, change, expected] : cases) {
        BeginAnew();
        Do(books);
        const auto [least, most] = GetCatalogueDiscount(Question(change));
        EXPECT_EQ(least.Trimmed().ToString() + " to " + most.Trimmed().ToString(), expected) << name;
    }
}

/// Net prices stand in one column, whatever the price list and the offer are in.
TEST_F(PriceRules, ListHisDiscountsWithNetPricesAtHome)
{
    BeginAnew();
    Do("INSERT INTO matrab (GUID, GuidK, GuidT, cennik, procent) VALUES ('m1', 'customer', 'gate', 5, 10); "
       "INSERT INTO oferty (GUID, kontrGUID, idntowr, cena, waluta, dataoferty) VALUES ('o1', 'customer', 'gate', 20, "
       "978, '2026-01-01')");
    const TDecimal rate = SqlWork->GetFloatValue(
        "SELECT kurs FROM kursy WHERE idnwaluty = 978 AND idn_tab_kurs = 0 ORDER BY data DESC LIMIT 1");
    const auto expect = [](const TDecimal &listed, const TDecimal &offered) {
        const auto discounts =
            SqlWork->OpenQuery("CALL ad_k_tools('select_rabaty_matrab', 'customer', 0, '', '', '', '', '', '', '')");
        EXPECT_EQ((*discounts)["cena_przed"]->AsDecimal(), listed.Rounded(4));
        EXPECT_EQ((*discounts)["cena_po"]->AsDecimal(), (listed * D("0.9")).Rounded(2));
        EXPECT_EQ((*discounts)["cena_spec"]->AsDecimal(), offered.Rounded(4));
    };
    expect(25 * rate, 20 * rate);
    Do("UPDATE TowrNg SET vat = 15 WHERE GUID = 'gate'; UPDATE klasycen SET czy_ceny_brt = 1 WHERE idn = 5; "
       "UPDATE cennik SET waluta = 0, cena = 1230 WHERE guid = 'g5'; "
       "UPDATE oferty SET waluta = 0, cena = 1230, czy_ceny_brt = 1, rabat = 10 WHERE GUID = 'o1'");
    expect(1000, 900);
    BeginAnew();
}

} // namespace
