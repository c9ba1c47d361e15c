#include "documents/engine/C_DocTexts.h"
#include "documents/engine/C_KindRules.h"
#include "documents/engine/C_PozycjeRules.h"
#include "support/TTestDocuments.h"

namespace {

using PozycjeRules = TTestDocuments;

TEST_F(PozycjeRules, APositionNamesOnlyTheWarehousesThatItMovesGoodsIn)
{
    const std::tuple<TPositionPlace, int, int, TPositionPlace> cases[]{
        // header, quantity, value, position
        {{dkFaktura, 1, 2}, 5, 50, {dkFaktura, 1, 0}},
        {{dkPZ, 1, 2}, 5, 50, {dkPZ, 0, 2}},
        {{dkMM, 1, 2}, 5, 50, {dkMM, 1, 2}},
        {{dkSprzedazSrodka, 1, 2}, 1, 50, {dkSprzedazSrodka, 0, 0}},
        {{dkKorektaFaktury, 0, 2}, -1, -10, {dkKorektaFaktury, 0, 2}},
        {{dkKorektaFaktury, 0, 2}, 1, 10, {dkFaktura, 2, 0}},
        {{dkKorektaFaktury, 0, 2}, -1, 10, {dkKorektaFaktury, 0, 2}}, // fewer, but dearer
        {{dkKorektaFaktury, 0, 2}, 0, 10, {dkKorektaFaktury, 2, 0}},
        {{dkKorektaRachunku, 0, 2}, 1, 10, {dkRachunek, 2, 0}},
        {{dkKorektaEksportu, 0, 2}, 1, 10, {dkFakturaEksportowa, 2, 0}},
        {{dkKorektaZakupu, 1, 0}, -1, -10, {dkKorektaZakupu, 1, 0}},
        {{dkKorektaNabyciaUE, 1, 0}, 1, 10, {dkNabycieUE, 0, 1}},
        {{dkInwentaryzacja, 1, 0}, -3, 0, {dkNiedobor, 1, 0}},
        {{dkInwentaryzacja, 1, 0}, 0, 0, {dkNadwyzka, 0, 1}},
        {{dkRoznicaDostawy, 1, 0}, 2, 0, {dkNadwyzkaDostawy, 0, 1}}};
    for (const auto &[header, quantity, value, expected] : cases)
        EXPECT_TRUE(PlaceOfPosition(header, quantity, value) == expected) << header.Kind << " " << quantity;
}

TEST_F(PozycjeRules, PackagesAreWhole)
{
    EXPECT_EQ(CountOfPackages(10, 4), 3);
    EXPECT_EQ(CountOfPackages(8, 4), 2);
    EXPECT_EQ(CountOfPackages(-10, 4), -2);
    EXPECT_EQ(CountOfPackages(10, 0), 1);
    EXPECT_EQ(CountOfPackages(7, D("0.333333333333")), 21);
}

TEST_F(PozycjeRules, ADiscountMovesWithinTheUsersRange)
{
    EXPECT_EQ(DiscountRefusal(10, 15, {5, 5}), "");
    EXPECT_EQ(DiscountRefusal(10, 5, {5, 5}), "");
    EXPECT_EQ(DiscountRefusal(10, D("15.5"), {3, 5}),
              "Rabat tego kontrahenta wynosi 10,00,\nMasz uprawnienie do podwyższenia rabatu maksymalnie o 5,00 %");
    EXPECT_TRUE(DiscountRefusal(10, D("6.9"), {3, 5}).contains("obniżenia rabatu maksymalnie o 3,00"));
}

TEST_F(PozycjeRules, SharesAddUpToTheLastGrosz)
{
    EXPECT_TRUE(ShareOut(100, {1, 1, 1}) == (QList{D("33.33"), D("33.34"), D("33.33")}));
    EXPECT_TRUE(ShareOut(10, {1, 2, 0}) == (QList{D("3.33"), D("6.67"), D("0")}));
    EXPECT_TRUE(ShareOut(100, {100, 50, -50}) == (QList{D("100"), D("50"), D("-50")}));
    EXPECT_TRUE(ShareOut(D("100.02"), {100, 50, D("-49.99")}) == (QList{D("100.01"), D("50"), D("-49.99")}));
    EXPECT_TRUE(ShareOut(10, {0, 0}) == (QList{D("0"), D("0")}));
}

TEST_F(PozycjeRules, AnImportsCostGoesByValueAndItsDutyByRate)
{
    // 100 and 300 euro at 4.00; carriage of 80; the first pays 10 % on 400 + 20.
    const QList<TPurchaseShare> typed{{.NetInCurrency = 100, .DutyRate = 10, .Net = 400},
                                      {.NetInCurrency = 300, .Net = 1200}};
    const TPurchaseCosts costs{.Rate = 4, .Cost = 80, .Duty = 42};
    for (const auto &shares : {DistributeOverPositions(typed, costs),
                               DistributeOverPositions(DistributeOverPositions(typed, costs), costs)}) {
        EXPECT_TRUE(shares[0].Cost == 20 && shares[0].Duty == 42 && shares[0].Net == 462);
        EXPECT_TRUE(shares[1].Cost == 60 && shares[1].Duty == 0 && shares[1].Net == 1260);
    }
    // Nobody has a rate of duty: also those counted from gross bear it by their value, however often it is shared out.
    QList<TPurchaseShare> mixed{{.NetInCurrency = 300, .Net = 1200, .FromGross = true},
                                {.NetInCurrency = 100, .Net = 400}};
    for (int time = 0; time < 2; ++time) {
        mixed = DistributeOverPositions(mixed, {.Rate = 4, .Duty = 80});
        EXPECT_TRUE(mixed[0].Net == 1260 && mixed[1].Net == 420);
    }
    // A deposit that comes back is worth what it is, and so is a service.
    const QList<TPurchaseShare> withDeposit{{.NetInCurrency = 900, .Net = 900},
                                            {.NetInCurrency = 400, .Net = 400, .IsGoods = false}};
    for (const TPurchaseCosts &any : {TPurchaseCosts{.Cost = 50}, {.Duty = 50}}) {
        const auto shares = DistributeOverPositions(withDeposit, any);
        EXPECT_TRUE(shares[0].Net == 950 && shares[1].Net == 400);
    }
}

TEST_F(PozycjeRules, AStatusWithoutANameIsToldByItsBits)
{
    SqlWork->ExecSQL("INSERT INTO slowniki_pierwotne (Slownik_GUID, `VALUE`, DisplayValue) VALUES ('OperStatus', '72', "
                     "'U klienta')");
    const std::pair<int, const char *> cases[]{{10, "Aktywna (wydano)"}, {5, "Anulowana"},           {72, "U klienta"},
                                               {17, "Wysłana"},          {11, "Zamknięta (wydano)"}, {48, "Pakowanie"}};
    for (const auto &[status, text] : cases)
        EXPECT_EQ(DocumentStatusText(status), text);
}

TEST_F(PozycjeRules, WarehousesAreToldTheWayGoodsGo)
{
    const std::pair<int, const char *> cases[]{
        {dkMM, "Z magazynu \"A\" do magazynu \"B\" (1 -> 2)"},
        {dkFaktura, "Z magazynu \"A\" (1 ->)"},
        {dkPZ, "Do magazynu \"B\" (-> 2)"},
        {dkZlecenieProdukcyjne, "Materiały i surowce z \"A\", produkowany na \"B\" (2 ->)"},
        {dkZamowienieDoDostawcy, "Na magazyn \"A\" (-> 2)"},
        {dkKP, ""}};
    for (const auto &[kind, text] : cases)
        EXPECT_EQ(WarehouseFlowText(DocKinds(kind), {1, "A"}, {2, "B"}), text);
}

} // namespace
