#include "framework/data/AmountToWordsTranslated.h"

#include "platform/data/TDecimal.h"
#include "support/TTestLogin.h"

TEST(AmountToWordsTranslated, NamesDigitsInTheLanguageOfTheCustomer)
{
    const TTestLogin login;
    const TDecimal amount = TDecimal::FromUnits(1205, 2);
    EXPECT_EQ(AmountToWordsTranslated(wmDigits, "EUR", "de", amount), "eins zwei EUR null fünf");
    EXPECT_EQ(AmountToWordsTranslated(wmDigits, "EUR", "ru", amount), "один два EUR ноль пять");
    EXPECT_EQ(AmountToWordsTranslated(wmDigits, "EUR", "uk", amount), "jeden dwa EUR zero pięć")
        << "nobody has translated it";
    EXPECT_EQ(AmountToWordsTranslated(wmEnglish, "EUR", "en", amount), AmountToWords(wmEnglish, "EUR", amount));
}
