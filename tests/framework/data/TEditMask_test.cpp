#include "framework/data/TEditMask.h"

TEST(TEditMask, ReadsWhatIsTypedWithItsSignsOrWithout)
{
    const struct
    {
        const char *Mask, *Typed, *Stored, *Shown;
    } cases[] = {{R"(000\-000\-00\-00;0;_)", "817-000 ", "refused", "refused"},
                 {R"(000\-000\-00\-00;0;_)", "817-123-45-67", "8171234567", "817-123-45-67"},
                 {"00-000;1;_", "35001", "35-001", "35-001"},
                 {"00-000", "350012", "refused", "refused"},
                 {"00-000", " ", "", ""},
                 {">LL<l<>a 990", "plXy 123", "PLxy 123", "PLxy 123"},
                 {"099/00", "7/26", "7/26", "7/26"}};
    for (const auto &one : cases) {
        const TEditMask mask(one.Mask);
        const QString stored = mask.Stored(one.Typed).value_or("refused");
        EXPECT_EQ(stored, one.Stored) << one.Typed;
        EXPECT_EQ(mask.Shown(stored), one.Shown) << one.Typed;
    }
}
