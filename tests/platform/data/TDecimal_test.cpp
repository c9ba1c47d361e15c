#include "platform/data/EError.h"
#include "platform/data/TDecimal.h"
#include "support/Decimals.h"

TEST(TDecimal, ReadsWhatTheServerWrites)
{
    for (const QString text : {"0", "-0.05", "1234.50", "99999999999999999999999999999999999999", "1000000000000000000",
                               "10000000000000000000.5", "-12345678901234567890123456.789012345678"})
        EXPECT_EQ(TDecimal::Parse(text)->ToString(), text);
    for (const QString text : {"", "-", ".", ".5", "5.", "1.2.3", "1,5", "+1", " 1", "1e3", "12a",
                               "999999999999999999999999999999999999999"})
        EXPECT_FALSE(TDecimal::Parse(text)) << text.toStdString();
}

TEST(TDecimal, RoundsHalvesAwayFromZero)
{
    static const struct
    {
        const char *Value;
        int Scale;
        QString Rounded, Truncated;
    } cases[] = {{"2.345", 2, "2.35", "2.34"},  {"-2.345", 2, "-2.35", "-2.34"}, {"2.3449", 2, "2.34", "2.34"},
                 {"-0.004", 2, "0.00", "0.00"}, {"9.995", 2, "10.00", "9.99"},   {"7", 2, "7.00", "7.00"}};
    for (const auto &one : cases) {
        EXPECT_EQ(D(one.Value).Rounded(one.Scale).ToString(), one.Rounded);
        EXPECT_EQ(D(one.Value).Truncated(one.Scale).ToString(), one.Truncated);
    }
}

TEST(TDecimal, CalculatesAnInvoiceExactly)
{
    TDecimal net;
    for (int i = 0; i < 10; ++i)
        net += D("0.1");
    EXPECT_EQ(net, 1);
    const TDecimal vat = (D("1234.57") * D("0.23")).Rounded(2);
    EXPECT_EQ(vat.ToString(), "283.95");
    EXPECT_EQ((D("1234.57") + vat).ToString(), "1518.52");
    EXPECT_EQ(D("100").DividedBy(3, 2).ToString(), "33.33");
    EXPECT_EQ(D("-200").DividedBy(3, 2).ToString(), "-66.67");
    EXPECT_EQ(D("2").DividedBy(3, 37).ToString(), "0.6666666666666666666666666666666666667");
}

TEST(TDecimal, RefusesWhatDoesNotFit)
{
    const TDecimal large = D("99999999999999999999999999999999999999");
    EXPECT_THROW(large + large, EError);
    EXPECT_THROW(large * 10, EError);
    EXPECT_THROW(large.Rounded(2), EError);
    EXPECT_THROW(large.ToInt64(), EError);
    EXPECT_THROW(TDecimal(1).DividedBy(0, 2), EError);
    EXPECT_THROW(TDecimal::FromDouble(qInf()), EError);
    // Zeros at the end are no reason.
    EXPECT_EQ(D("1.00000000000000000000") * D("2.00000000000000000000"), 2);
}

TEST(TDecimal, OrdersByValueWhateverTheScale)
{
    EXPECT_EQ(D("1.5"), D("1.50"));
    EXPECT_LT(D("-1.51"), D("-1.5"));
    EXPECT_LT(D("0.00000000000000000001"), D("99999999999999999999999999999999999999"));
    EXPECT_GT(D("12345678901234567890.2"), D("12345678901234567890.1999999999999999"));
}

TEST(TDecimal, TakesFloatsAsPeopleSeeThem)
{
    EXPECT_EQ(TDecimal::FromDouble(0.1).ToString(), "0.1");
    EXPECT_EQ(TDecimal::FromDouble(1.005, 2).ToString(), "1.01");
    EXPECT_EQ(TDecimal::FromDouble(-1e20).ToString(), "-100000000000000000000");
    EXPECT_EQ(TDecimal::FromDouble(5e-324), 0);
    EXPECT_EQ(D("1234.57").ToDouble(), 1234.57);
}

TEST(TDecimal, IsReadableInsideVariants)
{
    const QVariant value = QVariant::fromValue(D("-12.50"));
    EXPECT_EQ(value.toString(), "-12.50");
    EXPECT_EQ(value.toDouble(), -12.5);
    EXPECT_EQ(value, QVariant::fromValue(D("-12.5")));
    TCurrency money = D("12.34565");
    money += D("0.00001");
    EXPECT_EQ(money.ToString(), "12.3457");
}
