#include "shell/places/PhoneCall.h"

TEST(PhoneCall, DialsWhatPeopleMean)
{
    QSettings().remove("Telephony");
    const struct
    {
        const char *Written;
        bool Mobile;
        const char *Dialled;
    } numbers[] = {
        {"(058) 123-45 67", false, "0581234567"},
        {"+48 61 426 10 20", false, "614261020"},
        {"123-45-67", false, "1234567"},
        {"997-", false, ""},
        {"+48 601 234-567", true, "601234567"},
        {"1234567", true, ""},
        {"+48 58 123 45 67 wew.12", false, "581234567"},
        {"+49 30 123 45 678", false, "00493012345678"},
    };
    for (const auto &number : numbers)
        EXPECT_EQ(NumberToDial(number.Written, number.Mobile), number.Dialled) << number.Written;

    QSettings().setValue("Telephony/OutsideAccess", "0");
    EXPECT_EQ(NumberToDial("(058) 123 45 67", false), "00581234567");
    EXPECT_EQ(NumberToDial("601234567", true), "601234567");
    QSettings().remove("Telephony");
}
