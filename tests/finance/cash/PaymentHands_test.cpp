// Payments are typed one after the other from a statement.

#include "../TTestFinance.h"
#include "finance/cash/E_KasaBank.h"
#include "support/TTestCard.h"
#include "support/TTestHands.h"

namespace {

class TPaymentHands : public TTestFinance, public testing::WithParamInterface<int> // the pause
{
protected:
    TPaymentHands() { EXPECT_TRUE(Payment.NewPayment(true, {}, QDate::currentDate())); }

    static int Count() { return SqlWork->GetIntegerValue("SELECT COUNT(*) FROM opng"); }

    /// An Enter too many has led him to the settlements, of which there are none yet.
    void TypeTwo(TEData &card) const
    {
        TTestHands hands(GetParam());
        hands.Click(*card.findChild<TFormView *>()->ControlOf("zaplacono")).Type("91").Key("Return");
        hands.Type("HALMET").Key("Return").Type("pierwsza").Key("Return").Key("Return");
        hands.Type("92").Key("Return").Type("HUTHURT").Key("Return").Type("druga").Key("ctrl+F10").Go();
    }

    TINgPoCOMKasaBank Payment{DKasaBank->OpenRaport({dgBank, 1})};
};

TEST_P(TPaymentHands, TheNextOneIsNotLostInATableWithoutRows)
{
    const int before = Count();
    TTestCard::With([this] { TEKasaBank(Payment).OpenRecord(Payment); },
                    [&](TEData &card) {
                        Person.Expect([](QDialog &message) {
                            EXPECT_TRUE(TTestUser::Sees(message, "nie trafiło do żadnego pola"));
                            TTestUser::Press(message, "OK");
                        });
                        TypeTwo(card);
                        EXPECT_TRUE(card.isVisible());
                        EXPECT_EQ(Count(), before);
                        TTestHands(GetParam()).Wait(1000).Key("ctrl+F10").Go(); // he knows it now
                        EXPECT_FALSE(card.isVisible());
                    });
    ExpectDocument(Payment.GetHeaderGUID(), "zaplacono=91");
}

INSTANTIATE_TEST_SUITE_P(Pauses, TPaymentHands, testing::Values(0, 100, 300));

} // namespace
