#include "masterdata/Identifiers.h"
#include "masterdata/persons/C_Osoby.h"

namespace {

TEST(PersonRules, CheckDigits)
{
    EXPECT_TRUE(CheckPESEL("84031213743"));
    EXPECT_TRUE(CheckPESEL("04261539620")) << "the sum is a multiple of ten";
    for (const char *const wrong : {"84031213744", "8403121374", "8403121374x", ""})
        EXPECT_FALSE(CheckPESEL(wrong)) << wrong;
    EXPECT_TRUE(CheckNIP("7841122337"));
    for (const char *const wrong : {"7841122338", "784", "78411223x7", "0000000300"})
        EXPECT_FALSE(CheckNIP(wrong)) << wrong;
}

TEST(PersonRules, ThePeselBeginsWithTheDateOfBirth)
{
    const std::pair<QDate, QString> cases[]{
        {{1985, 3, 12}, "850312"}, {{2005, 3, 12}, "052312"}, {{2000, 12, 1}, "003201"}, {{1899, 1, 2}, "998102"}};
    for (const auto &[born, digits] : cases) {
        EXPECT_EQ(PeselFromBirthDate(born), digits);
        EXPECT_EQ(BirthDateFromPesel(digits + "12345"), born);
    }
    EXPECT_FALSE(BirthDateFromPesel("85131212345").isValid());
}

TEST(PersonRules, Addresses)
{
    EXPECT_EQ(ComposeAddress({"Długa", "12", "5", "80-001", "Gdańsk"}), "Długa 12/5, 80-001 Gdańsk");
    EXPECT_EQ(ComposeAddress({"", "12", "5", "", "Gdańsk"}, "brama"), "12/5, Gdańsk (brama)");
}

} // namespace
