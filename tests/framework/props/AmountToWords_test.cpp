#include "framework/props/AmountToWords.h"

#include "platform/data/EError.h"
#include "platform/data/TDecimal.h"
#include "support/Decimals.h"

static QString Words(TWordsMode mode, const QString &name, const QString &amount)
{
    return AmountToWords(mode, name, *TDecimal::Parse(amount));
}

TEST(AmountToWords, PolishDeclensions)
{
    static const struct
    {
        QString Amount, Words;
    } cases[] = {
        {"1", "jeden"},
        {"10", "dziesięć"},
        {"14", "czternaście"},
        {"20", "dwadzieścia"},
        {"99", "dziewięćdziesiąt dziewięć"},
        {"100", "sto"},
        {"219", "dwieście dziewiętnaście"},
        {"345", "trzysta czterdzieści pięć"},
        {"1000", "jeden tysiąc"},
        {"2000", "dwa tysiące"},
        {"5000", "pięć tysięcy"},
        {"10001", "dziesięć tysięcy jeden"},
        {"12000", "dwanaście tysięcy"},
        {"21000", "dwadzieścia jeden tysięcy"},
        {"22000", "dwadzieścia dwa tysiące"},
        {"101000", "sto jeden tysięcy"},
        {"112000", "sto dwanaście tysięcy"},
        {"124000", "sto dwadzieścia cztery tysiące"},
        {"1000000", "jeden milion"},
        {"3000004", "trzy miliony cztery"},
        {"31000000", "trzydzieści jeden milionów"},
        {"2000000000", "dwa miliardy"},
        {"999999999999",
         "dziewięćset dziewięćdziesiąt dziewięć miliardów dziewięćset dziewięćdziesiąt dziewięć "
         "milionów dziewięćset dziewięćdziesiąt dziewięć tysięcy dziewięćset dziewięćdziesiąt dziewięć"},
    };
    for (const auto &one : cases)
        EXPECT_EQ(Words(wmPolish, "", one.Amount), one.Words);
}

TEST(AmountToWords, CurrenciesAndHundredths)
{
    static const struct
    {
        TWordsMode Mode;
        QString Currency, Amount, Words;
    } cases[] = {
        {wmPolish, " zł.", "1234.56", "jeden tysiąc dwieście trzydzieści cztery zł. 56 gr."},
        {wmPolish, " zł.", "0", "zł."},
        {wmPolish, " zł.", "0.45", "zł. 45 gr."},
        {wmPolish, "zł.", "15.00", "piętnaście zł."},
        {wmPolish, "EUR", "12.50", "dwanaście EUR 50/100"},
        {wmPolish, "PLN", "-3.995", "minus cztery PLN"},
        {wmEnglish, "EUR", "12.50", "twelve EUR and fifty /100"},
        {wmEnglish, "EUR", "12", "twelve EUR only"},
        {wmEnglish, "EUR", "0.50", "no EUR and fifty /100"},
        {wmEnglish, "EUR", "115", "one hundred and fifteen EUR only"},
        {wmEnglish, "USD", "1234567",
         "one million, two hundred and thirty four thousand, five hundred and sixty seven USD only"},
        {wmDigits, "PLN", "120.5", "jeden dwa zero PLN pięć zero"},
    };
    for (const auto &one : cases)
        EXPECT_EQ(Words(one.Mode, one.Currency, one.Amount), one.Words);
    EXPECT_THROW(Words(wmPolish, "zł.", "1000000000000"), EError);
}

TEST(AmountToWords, PapersSayZero)
{
    EXPECT_EQ(AmountOnPaper("zł.", TDecimal(0)), "zero zł.");
    EXPECT_EQ(AmountOnPaper("zł.", D("-0.23")), "zero zł. 23 gr.");
    EXPECT_EQ(AmountOnPaper("zł.", D("0.995")), "jeden zł.");
}

TEST(AmountToWords, AsCustomersAbroadWriteThem)
{
    static const struct
    {
        QString Amount, English, German;
    } cases[] = {
        {"0.5", "zero EUR 50/100", "null EUR 50/100"},
        {"1", "one EUR", "ein EUR"},
        {"101", "one hundred and one EUR", "einhunderteins EUR"},
        {"30.05", "thirty EUR 05/100", "dreißig EUR 05/100"},
        {"21017.9", "twenty-one thousand seventeen EUR 90/100", "einundzwanzigtausendsiebzehn EUR 90/100"},
        {"1002345", "one million two thousand three hundred and forty-five EUR",
         "eine Million zweitausenddreihundertfünfundvierzig EUR"},
        {"3000000000", "three billion EUR", "drei Milliarden EUR"},
    };
    for (const auto &one : cases) {
        EXPECT_EQ(AmountAbroad("en", "EUR", *TDecimal::Parse(one.Amount)), one.English);
        EXPECT_EQ(AmountAbroad("de", "EUR", *TDecimal::Parse(one.Amount)), one.German);
    }
}
