#include "masterdata/Identifiers.h"

TEST(Identifiers, AccountsOfAnyCountry)
{
    for (const char *const right :
         {"", "44 9990 0256 0001 2345 0000 6789", "iban PL44999002560001234500006789",
          "HU42 1177 3016 1111 1018 0000 0000", "GB29 NWBK 6016 1331 9268 19", "ABA 0210/123"})
        EXPECT_EQ(AccountNumberFault(right), "") << right;
    for (const char *const wrong : {"44 9990 0256 0001 2345 0000 6780", "44 9990 0256 0001 2345 0000 678",
                                    "PL449990025600012345000067890", "HU43 1177 3016 1111 1018 0000 0000"})
        EXPECT_NE(AccountNumberFault(wrong), "") << wrong;
}
