#include "documents/prices/C_PositionPrice.h"
#include "documents/prices/C_PriceFloor.h"
#include "framework/data/SqlWork.h"
#include "framework/props/IUser.h"
#include "masterdata/currencies/C_ExchangeRates.h"
#include "support/TTestBooks.h"
#include "support/TTestMasterdata.h"
#include "support/TTestPosition.h"

namespace {

/// An invoice of the sample company with one position.
class PositionPrice : public TTestMasterdata
{
protected:
    PositionPrice() : TTestMasterdata("biuro")
    {
        Position.Set("ilosc=1");
        Position.CalculateOnChange();
    }

    static QString Goods(const char *symbol)
    {
        return SqlWork->GetStringValue({"SELECT GUID FROM TowrNg WHERE symbol = ?", symbol});
    }

    void Choose(const char *customer, const char *goods, int currency = 0)
    {
        Header = SqlWork->OpenClientDataSet(
            {"SELECT 1 AS rodzaj, CURRENT_DATE AS datawystaw, ? AS Waluta, 0 AS Idn_tab_kurs, "
             "GUID AS KontrGUID, AkwizytorGUID, klasacenowa, klasarabatowa, rabat FROM kontrah WHERE Symbol = ?",
             currency, customer});
        const TDataSet &row = *Header;
        Terms = {true, row["AkwizytorGUID"]->AsString(), row["klasacenowa"]->AsInteger(), row["rabat"]->AsDecimal()};
        Position["idntowr"]->SetValue(Goods(goods));
        Position["kurs"]->SetValue(QVariant::fromValue(GetExchangeRateBefore(currency, 0, QDate::currentDate())));
    }
    void Price() { ApplyPriceListPrice(Position, *Header, Terms); }

    TTestPosition Position;
    std::unique_ptr<TClientDataSet> Header;
    TPricingTerms Terms;
};

TEST_F(PositionPrice, FollowsEachCustomersTermsInFourRoundTrips)
{
    const auto trips = [] { return SqlWork->GetRowValues("SHOW SESSION STATUS LIKE 'Questions'")[1].toInt(); };
    const std::tuple<const char *, const char *, int, const char *> sales[]{
        {"MLECZ", "BRA-0001", 0, "cenanet=7965 rabat=0 idncennik=1"},
        {"MLECZ", "PRZ-0001", 0, "cenanet=741 rabat=0"},
        {"LOGPARK", "BRA-0001", 0, "cenanet=7646.40 rabat=3 idncennik=4"},
        {"OGRODZENIA", "BRA-0001", 0, "cenanet=7327.80 rabat=8 idncennik=2 wartnet=6741.58"},
        {"MOSTBUD", "SRU-0001", 0, "cenanet=0.49 rabat=0 idncennik=2"},
        {"NORDTOR", "BRA-0001", 978, "cenanet=1968 rabat=6 idncennik=5"},
        {"STAHLWALD", "SLU-0001", 978, "cenanet=560 rabat=0"},
        {"STAHLWALD", "SRU-0001", 978, "cenanet=560 rabat=4"}};
    for (const auto &[customer, goods, currency, expected] : sales) {
        SCOPED_TRACE(std::string(customer) + " " + goods);
        Choose(customer, goods, currency);
        const int before = trips();
        Price();
        EXPECT_LE(trips() - before - 1, 4);
        Position.Expect(expected);
    }
    ExpectBooksInOrder();
}

TEST_F(PositionPrice, KeepsGrossAndNetApart)
{
    SqlWork->ExecSQL("UPDATE klasycen SET czy_ceny_brt = 1 WHERE idn = 3");
    Choose("GMINA", "BAL-0001");
    Price();
    Position.Expect("Rodzaj_Przeliczenia=5 cenabrt=652.05 wartbrt=652.05 cenanet=530.12");
    Choose("MLECZ", "BAL-0001");
    Price();
    Position.Expect("Rodzaj_Przeliczenia=0 cenanet=567 wartbrt=697.41");
    Choose("NORDTOR", "SRU-0001");
    Price();
    Position.Expect("cenanet=567 wartbrt=697.41");
}

TEST_F(PositionPrice, TakesTheRateBeforeTheDayOrNone)
{
    SqlWork->ExecSQL(
        "INSERT INTO kursy (idnwaluty, data, kurs, numer_tab_kurs) VALUES (978, '2001-03-02', 3.7, '44/A'), "
        "(978, '2001-03-05', 3.8, '45/A')");
    const QDate monday(2001, 3, 5);
    EXPECT_EQ(GetExchangeRateBefore(978, 0, monday).ToString(), "3.7");
    EXPECT_EQ(GetRateTableNumberBefore(978, 0, monday), "44/A");
    EXPECT_EQ(GetRateDateBefore(978, 0, monday), QDate(2001, 3, 2));
    EXPECT_THROW(GetExchangeRateBefore(978, 0, {2001, 3, 2}), EError);

    Choose("NORDTOR", "BRA-0001");
    Position.Set("cenanet=5");
    TFieldRef(Header->FieldByName("datawystaw")).Assign(QDate(2001, 3, 2));
    EXPECT_THROW(Price(), EError);
    Position.Expect("cenanet=5 rabat=0");
}

TEST_F(PositionPrice, IsOfferedAnewForAnotherCustomerAndWarnsBelowTheFloor)
{
    Choose("SZKOŁA2", "BAL-0001");
    Position.Set("cenanet=461.99");
    Position.Post();
    EXPECT_TRUE(CheckPositionsPriceFloor(Position, dkFaktura, true).endsWith("cena po rabacie: 461,99\ncena: 462,00"));
    EXPECT_EQ(CheckPositionsPriceFloor(Position, dkInwentaryzacja, true), "") << "nothing is sold there";
    EXPECT_EQ(CheckSalePriceFloor(Goods("BAL-0001"), "", dkFaktura, 462), "");
    EXPECT_EQ(CheckSalePriceFloor(Goods("BAL-0001"), "", dkPZ, 1), "");

    SqlWork->ExecSQL("UPDATE klasycen SET czy_ceny_brt = 0 WHERE idn = 3");
    ReapplyPricesForContractor(Position, *Header, Terms);
    Position.Expect("cenanet=652.05 rabat=5");
    EXPECT_EQ(CheckPositionsPriceFloor(Position, dkFaktura, true), "");

    SqlWork->ExecSQL("UPDATE TowrNg SET cenazkpnet = 0, cena_minimalna = 0 WHERE symbol = 'BLG-0001'");
    EXPECT_NE(CheckSalePriceFloor(Goods("BLG-0001"), "", dkFaktura, 4), "") << "the supplier asks 4.10";
}

TEST_F(PositionPrice, WarnsWithoutThePurchasePriceWhoMayNotSeeIt)
{
    SqlWork->ExecSQL("UPDATE TowrNg SET cena_minimalna = 0 WHERE symbol = 'SLU-0001'");
    TTestServer::Instance().Administer(
        {"REPLACE INTO uprawnienia (osobaguid, miejsce, poziom) VALUES (?, 'GlobWidocznoscCenZakupu', 0)",
         User->GetUserGUID()});
    DVerolan->RefreshModel();
    EXPECT_TRUE(CheckSalePriceFloor(Goods("SLU-0001"), "", dkFaktura, 1000).endsWith("000,00"));
}

TEST_F(PositionPrice, ListsTheDiscountsOfWholeBranches)
{
    const auto count = [](const char *path) {
        return SqlWork->OpenClientDataSet(BuildDiscountMatrixListSQL(mlOfGoods, "none", path) + " AND M.towar <> ''")
            ->RecordCount();
    };
    EXPECT_EQ(count("*|Złącza|Śruby"), 1);
    EXPECT_EQ(count("*|Złączarki"), 0);

    // One on all goods is also for those that nobody has put into a branch.
    SqlWork->ExecSQL("UPDATE matrab SET towar = '*' WHERE towar = '*|Wyroby|Bramy i ogrodzenia'");
    SqlWork->ExecSQL("UPDATE TowrNg SET TreeNode = '' WHERE symbol = 'BRA-0001'");
    EXPECT_EQ(count(""), 2);
    Choose("OGRODZENIA", "BRA-0001");
    Price();
    Position.Expect("rabat=8");
}

} // namespace
