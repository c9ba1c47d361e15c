#include "platform/data/EError.h"
#include "production/execution/C_KRzRules.h"
#include "support/Decimals.h"

namespace {

TEST(TKRzRules, PiecesTakeTheirShareOfTheHours)
{
    const struct
    {
        const char *Series, *Done, *Pool, *Hours, *Typed, *Pieces, *Settled;
    } cases[] = {
        {"10", "0", "7.5", "0", "3", "3", "2.25"},    {"3", "0", "10", "0", "1", "1", "3.33"},
        {"3", "2", "10", "6.66", "1", "1", "3.34"},   // the last piece takes the rest
        {"3", "3", "10", "10", "-1", "-1", "-3.33"},  // and taken back its own share
        {"10", "4", "10", "4", "8", "6", "6"},        // no more than there is to do
        {"10", "4", "10", "4.2", "-6", "-4", "-4.2"}, // nor than was done
        {"10", "4", "10", "10", "3", "3", "0"},       // the hours are used up
        {"10", "4", "10", "4", "0", "0", "0"},
    };
    for (const auto &one : cases) {
        SCOPED_TRACE(testing::Message() << one.Done << " of " << one.Series << ", " << one.Typed << " typed");
        const TSettlement settled =
            SettlePieces({D(one.Series), D(one.Done), D(one.Pool), D(one.Hours), {}}, D(one.Typed));
        EXPECT_EQ(settled.Pieces, D(one.Pieces));
        EXPECT_EQ(settled.Hours, D(one.Settled));
    }
}

TEST(TKRzRules, HoursGoAsFarAsThePool)
{
    const TSettledPosition position{10, 4, 10, 4, 6};
    const struct
    {
        const char *Pieces, *Typed, *Settled;
    } cases[] = {{"1", "6", "6"}, {"1", "6.5", "6"}, {"0", "-5", "-4"}, {"6", "1", "6"}, {"-4", "0", "-4"}};
    for (const auto &one : cases)
        EXPECT_EQ(SettleHours(position, D(one.Pieces), D(one.Typed)), D(one.Settled)) << one.Pieces << ' ' << one.Typed;
}

TEST(TKRzRules, HoursAndSharesStandForPieces)
{
    const TSettledPosition position{10, 2, D("3.756"), D("0.751"), D("3.005")};
    const struct
    {
        const char *Typed, *Pieces;
    } cases[] = {{"50%", "4"},       {"150 %", "8"},  {"3h", "8"}, {"3,01", "8"}, {"1.5", "3.994"},
                 {"1,5 H", "3.994"}, {"-0,75", "-2"}, {"0", "0"},  {"3:00", "8"}, {"1:30", "3.994"}};
    for (const auto &one : cases)
        EXPECT_EQ(PiecesTyped(position, one.Typed), D(one.Pieces)) << one.Typed;
    EXPECT_THROW(PiecesTyped(position, "3 godz"), EError);
    EXPECT_EQ(PiecesTyped({0, 0, 5, 0, 5}, "3h"), std::nullopt);
}

} // namespace
