#include "documents/guards/C_CreditLimits.h"

#include "support/Decimals.h"

namespace {

TEST(CreditLimits, LetPassWhatTheCardAndTheSellerAllow)
{
    const TCreditState card{.CreditLimit = 1000}, owing{.CreditLimit = 1000, .OpenCredit = 900};
    const TCreditState late{.CreditLimit = 1000, .OpenCredit = 900, .OverdueDays = 1};
    const TCreditState factored{.CreditLimit = 1000, .FactoringLimit = 100, .OpenFactoring = 200};
    const TCreditPolicy apart{.ChecksTotal = false}, seller{.SellerLimit = 500};
    const struct
    {
        TCreditState State;
        const char *Amount;
        bool PaysLater;
        TCreditPolicy Policy;
        bool Passes;
        const char *Told;
        bool AsksSeller = false;
    } cases[]{
        {card, "1000", true, {}, true, ""},
        {card, "1000.01", true, {}, false, "przekracza limit ustawiony na jego karcie"},
        {card, "5000", false, {}, true, ""},
        {owing, "200", false, {}, false, ""},
        {{.NoLimit = true, .OpenCredit = 9, .OverdueDays = 9}, "1", true, {}, true, ""},
        {late, "0", true, {}, false, "nierozliczone faktury powyżej 0 dni"},
        {late, "0", true, {.ChecksOverdue = false}, true, ""},
        {owing, "600", true, seller, true, "ale limit sprzedawcy (500,00 zł)"},
        {late, "600", true, seller, false, "ale limit sprzedawcy"},
        {owing, "600.01", true, seller, false, "przekracza limit", true},
        {factored, "900", true, {}, true, ""},
        {factored, "900", true, apart, false, "Faktoring kontrahenta (200,00 zł) przekracza limit (100,00 zł)"},
        {owing, "101", true, apart, false, "Kredyt kontrahenta"},
    };
    for (const auto &one : cases) {
        SCOPED_TRACE(&one - cases);
        const TCreditVerdict verdict = CreditByRules(one.State, D(one.Amount), one.PaysLater, one.Policy);
        EXPECT_EQ(verdict.Passes, one.Passes);
        EXPECT_EQ(verdict.AsksSeller, one.AsksSeller);
        EXPECT_TRUE(*one.Told ? verdict.Messages.join(' ').contains(one.Told) : verdict.Messages.isEmpty())
            << qPrintable(verdict.Messages.join(' '));
    }
}

} // namespace
